/**
 * What was done before the app was in use: questions 900 to 909. A view starts with the edited entry, or with none, and
 * reports the new one. `withEntry` adds it to the others when the editor saves.
 */
import {utcMillisText, utcText} from '@/core/time';
import type {EarlierDose, EarlierEntry, EarlierType, InputOf, Stored} from '@/scenariomodel/answerForms';
import type {AnswerUser, QuestionDefinition} from '@/scenariomodel/types';

import {listOf, optionAt} from './options';
import type {PressRule} from './presses';
import {typedNumber} from './typedNumbers';

type EntryRule<Type extends EarlierType, Press> = PressRule<Type, Press, EarlierEntry<Type>>;

/** The value is a chosen position, yes or no, or an energy. A chosen energy is a number, and a typed one a text. */
export const earlierValue = <Value>(
  {text}: QuestionDefinition,
  _record: unknown,
  value: Value,
  now: Date,
): {value: Value; text?: string; time: string} => ({value, text, time: utcText(now)});

export const earlierRhythm: EntryRule<'radioHeartRhythm', number> = (_question, _record, value, now) => ({
  value,
  time: utcMillisText(now),
});

/** A dose chosen from the question's list. */
export const chosenDose: EntryRule<'dosageSelect', number> = ({options}, _record, value, now) => {
  const option = optionAt(options, value);
  return {value, dosage: option?.text, answer_id: option?.id, time: utcText(now)};
};

/** A typed dose in mg. */
export const typedDose: EntryRule<'preCodeFreeTextDosage', {dosage: string; route: string}> = (
  {text},
  _record,
  {dosage: typed, route},
  now,
) => {
  const dosage = typedNumber(typed);
  return {value: `${dosage} mg ${route}`, dosage, route, text, time: utcText(now)};
};

type Entry = EarlierEntry;
type EarlierRecord = Stored<EarlierType | 'hiddenTime' | 'cbFreeText'>;

function storedEntries({type}: QuestionDefinition, record: EarlierRecord): Entry[] {
  const {history, answer}: {history?: unknown; answer?: unknown} = record ?? {};
  if (type !== 'hiddenTime') return listOf<Entry>(history ?? answer);
  return [answer ?? []].flat().map((each) => (typeof each === 'string' ? {time: each} : (each as Entry)));
}

/** The entry with which an editor opens. Undefined means a new one. */
export function editedEntry(
  question: QuestionDefinition,
  record: EarlierRecord,
  editIndex: number,
): Entry | undefined {
  const entry = optionAt(storedEntries(question, record), editIndex);
  return entry && inFormOf(question, entry);
}

/**
 * Converts an entry to the form of its question's type. Answers stay when a code is changed from adult to pediatric, or
 * back, but the types store entries differently. Values that only one side knows, such as a pulse that is too slow,
 * stay unchanged.
 */
function inFormOf({type, text}: QuestionDefinition, entry: Entry): Entry {
  const {value} = entry;
  switch (type) {
    case 'radioMultiChoice':
      return typeof value === 'boolean' ? {...entry, value: Number(value)} : entry;
    case 'radioBoolean':
      return value === 0 || value === 1 ? {...entry, value: value === 1} : entry;
    case 'preCodePALSShock':
      return typeof value === 'number' ? {...entry, value: String(value)} : entry;
    case 'preCodeFreeTextDosage': {
      const {dosage, route} = entry as EarlierDose;
      if (dosage === undefined || route !== undefined) return entry;
      const plain = dosage.replace(/\s*mg$/, '');
      return {...entry, dosage: plain, route: '', value: `${plain} mg `, text};
    }
    default:
      return entry;
  }
}

interface Saving {
  /** The position of the edited entry, or -1 for a new one. */
  editIndex: number;
  /** When it happened. */
  time: Date;
  user: AnswerUser;
}

/** Makes the input that stores an entry. A new entry goes to the end, and an edited one replaces the old one. */
export function withEntry(
  question: QuestionDefinition,
  record: EarlierRecord,
  entry: Entry,
  {editIndex, time, user}: Saving,
): InputOf<EarlierType | 'hiddenTime' | 'cbFreeText'> {
  const saved = {...entry, time: utcText(time), user};
  const before = storedEntries(question, record);
  const after =
    editIndex in before
      ? before.map((each, place) => (place === editIndex ? saved : each))
      : [...before, saved];
  const history = after.filter((each) => each != null).map((each) => inFormOf(question, each));
  return (
    ['radioHeartRhythm', 'cbFreeText'].includes(question.type) ? {history} : history
  ) as InputOf<EarlierType>;
}
