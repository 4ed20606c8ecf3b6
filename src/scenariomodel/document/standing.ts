/**
 * The answers without anything that is struck out. Interventions show these, and a press starts from them. The stored
 * record keeps the rest.
 */
import {weakMapMemoize} from 'reselect';

import {stepsWithAllAnswers} from '@/protocols';
import {isChoice} from '@/questiontypes/operations/access';
import {isRecord, listOf} from '@/questiontypes/operations/options';

import type {AccessChoice, AccessPlace, ShockEntry, TeamArrivalMark} from '../answerForms';
import {ScenarioKeys} from '../keys';
import {counted, isShock} from '../scenario/joining';
import type {QuestionDefinition, Scenario, ScenarioAnswers} from '../types';
import {answerOf} from '../utils';
import {isEarlier, questionIdOf} from './marks';
import {rowsOfQuestion} from './phases';
import {entriesOfPlace} from './structuredRows';
import type {DocumentEntry} from './types';
import {isWithin, milliseconds} from './window';

export type OpenCode = Pick<Scenario, 'steps' | 'answers'>;
type Rows = ReturnType<typeof rowsOfQuestion>;
/** The stored answer of a question, whatever its type. */
type Answer = any;

export const answersThatStand = ({steps, answers}: OpenCode): ScenarioAnswers =>
  answers[ScenarioKeys.EVENT_DOC_DELETED_ENTRIES] ? standing(steps, answers) : answers;

const standing = weakMapMemoize((loaded: Scenario['steps'], answers: ScenarioAnswers): ScenarioAnswers => {
  const steps = stepsWithAllAnswers(loaded, answers); // an adult's drug was struck out, and the patient is a child
  const marked = new Set(
    Object.keys(answers[ScenarioKeys.EVENT_DOC_DELETED_ENTRIES] ?? {}).map(questionIdOf),
  );
  const questions = steps.flatMap((step) => step.questions).filter(({id}) => marked.has(id));
  const changed = questions.map((question) => [question.id, whatStands(question, {steps, answers})]);
  return {...answers, ...Object.fromEntries(changed)};
});

function whatStands(question: QuestionDefinition, code: OpenCode): Answer {
  const record: Answer = answerOf(code.answers, question.id);
  const rows = rowsOfQuestion(question, code);
  const struckOut = rows.filter(({row}) => row.deleted);
  if (!struckOut.length) return record;
  if (hasPlaces(question, record)) return withPlacesThatStand(record, struckOut);
  if (struckOut.length === rows.length) return undefined;

  if (question.type === 'teamArrivals') {
    const marks = listOf<TeamArrivalMark>(record.answer.subAnswers);
    const isStruckOut = (id: string) => struckOut.some(({row}) => row.id === id);
    const subAnswers = marks.filter(({text}) => !isStruckOut(`${question.id}-${text}`));
    return {...record, answer: {...record.answer, subAnswers}};
  }
  const list = Array.isArray(record.history) ? 'history' : 'answer';
  if (!Array.isArray(record[list]) || question.type === 'cbStaff') return record; // staff have one place for each role
  const entries = record[list].filter(
    (entry: Answer, place: number) => !struckOut.some(({row}) => isRowOf(entry, place, question, row)),
  );
  const left = {...record, [list]: entries};
  if (question.type === 'interCounter') return counted(left);
  if (question.type === 'shockSequence')
    return {...left, answer: record.answer - shocksIn(record.history) + shocksIn(entries)};
  if (list === 'answer' || !isEarlier(question.id)) return left;
  // the record repeats its newest entry
  const {value, time = record.time} = entries.findLast(isRecord) ?? record;
  return {...left, answer: value, time};
}

function isRowOf(entry: Answer, place: number, {type}: QuestionDefinition, row: DocumentEntry): boolean {
  if (type === 'compressionTimer' || type === 'medTimer') return entry.value === row.index;
  if (type === 'selectDevice') return entry.analyze === row.time;
  // the id of a row ends with the place of its entry, unless it tells what was chosen
  return place === (typeof row.index === 'number' ? row.index : Number(String(row.id).split('-').at(-1)));
}

const shocksIn = (steps: ShockEntry[]): number => steps.filter(isShock).length;

/** Old events hold one airway instead of the list. */
export const hasPlaces = ({type}: QuestionDefinition, record: Answer): boolean =>
  !!record && (type === 'ivaccess' || (type === 'airwayAccess' && Array.isArray(record.subAnswers)));

/** Changes all sites or airways of an answer. The name of each says where it stands, as the ids of its rows do. */
export const changePlaces = (
  places: unknown,
  change: (place: AccessPlace, name: string) => AccessPlace,
  name = '',
): unknown =>
  Array.isArray(places)
    ? places.map((place, number) => place && change(place, `${name}${number}`))
    : Object.fromEntries(
        Object.entries(Object(places)).map(([kind, sites]) => [
          kind,
          changePlaces(sites, change, `${kind}-`),
        ]),
      );

export function withoutChoices(
  place: AccessPlace,
  isGone: (choice: AccessChoice, group: number) => boolean,
): AccessPlace {
  const left = {...place};
  for (const group of Object.keys(place).map(Number).filter(Number.isInteger)) {
    const given = place[group];
    const checks = Array.isArray(given) && given.filter((check) => !isGone(check, group));
    if (checks && checks.length) left[group] = checks;
    else if (checks || (isChoice(given) && isGone(given, group))) delete left[group];
  }
  return left;
}

/**
 * Sites and airways keep their numbers. If all of one is struck out, it is empty and can be entered anew. If all of
 * them are, the answer is false.
 */
function withPlacesThatStand(record: Answer, struckOut: Rows): Answer {
  const choicesGone = (place: AccessPlace, name: string) =>
    struckOut.flatMap(({row, window}) => {
      if (!window || !`${row.id}`.startsWith(`${record.id}-${name}-`)) return [];
      const isShown = (time: unknown) => isWithin(milliseconds(time), window, 'start');
      return entriesOfPlace(place, isShown, record.user).filter(([first]) => first!.time === row.time);
    });
  let isAnyLeft = false;
  const subAnswers = changePlaces(record.subAnswers, (place, name) => {
    const gone = choicesGone(place, name).flat();
    const left = withoutChoices(place, (choice) => gone.includes(choice));
    const isEmptied = gone.length > 0 && !Object.keys(left).some((group) => Number(group) >= 0);
    isAnyLeft ||= !isEmptied;
    return isEmptied ? {} : left;
  });
  return {...record, answer: isAnyLeft, subAnswers};
}

/** What a press has made of the answer that stands, with all that was struck out before. */
export function withStruckOut(question: QuestionDefinition, value: Answer, code: OpenCode): Answer {
  const stored: Answer = answerOf(code.answers, question.id);
  const shown: Answer = answersThatStand(code)[question.id];
  if (!stored || !value || shown === stored) return value;
  if (hasPlaces(question, value))
    return {...value, subAnswers: wholePlaces(value.subAnswers, shown?.subAnswers, stored.subAnswers)};
  if (question.type === 'teamArrivals') {
    const marks = wholeList(value.subAnswers, shown?.answer.subAnswers, stored.answer.subAnswers);
    // a team that is paged anew has one mark for it
    return {...value, subAnswers: [...new Map(marks.map((mark) => [mark.text, mark])).values()]};
  }
  if (Array.isArray(value)) return wholeList(value, shown?.history, stored.history);
  if (!Array.isArray(value.history)) return value;
  const history = wholeList(value.history, shown?.history, stored.history);
  if (question.type === 'interCounter') return counted({...value, history});
  if (question.type !== 'shockSequence') return {...value, history};
  return {...value, history, answer: stored.answer + value.answer - (shown?.answer ?? 0)};
}

/** The stored list with what the press has added, and without what it took back. */
function wholeList(now: Answer[], shown: Answer[] = [], stored: Answer[]): Answer[] {
  const kept = stored.filter((entry) => now.includes(entry) || !shown.includes(entry));
  return [...kept, ...now.filter((entry) => !stored.includes(entry))];
}

/** A place that the press has changed is as it is now. */
function wholePlaces(now: Answer, shown: Answer, stored: Answer): Answer {
  if (now === shown) return stored;
  if (Array.isArray(now))
    return now.map((place, number) => (place === shown?.[number] ? stored[number] : place));
  return Object.fromEntries(
    Object.entries(now).map(([kind, sites]) => [kind, wholePlaces(sites, shown?.[kind], stored?.[kind])]),
  );
}
