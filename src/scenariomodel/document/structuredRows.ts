/** Rows of the answers that hold answers of their own: devices, groups of interventions, vascular and airway access. */
import {ADDED, isChoice} from '@/questiontypes/operations/access';
import {isRecord, listOf, numberedOption, optionAt} from '@/questiontypes/operations/options';

import type {AccessChoice, AccessPlace, RecordOf} from '../answerForms';
import type {AnswerUser, QuestionOption} from '../types';
import {counterText, withUnit} from './interventionRows';
import {getEntryDeleted, isLineStruckOut, isMarkOf, ownMarks, topMarks} from './marks';
import type {RowContext} from './rowShapes';
import type {DocumentEntry} from './types';
import {isWithin, milliseconds} from './window';

/**
 * Without a window nothing is shown. The start belongs to the window and the end does not, so a
 * time on the border of two adjoining windows falls into the later one; an unreadable time becomes
 * NaN and fails the comparison.
 */
const shownIn =
  ({window}: Pick<RowContext, 'window'>) =>
  (time: unknown): boolean =>
    !!window && time != null && isWithin(milliseconds(time), window, 'start');

/** A device that was attached, and a defibrillator that was charged in advance, maybe before any was chosen. */
export function deviceRows(context: RowContext<RecordOf<'selectDevice'>>): DocumentEntry[] {
  const {question, record, answers, ordinal} = context;
  const shown = shownIn(context);
  /** Older phones struck out all rows of a device and phase as one. */
  const shownAt = new Map<string, number>();
  return listOf(record.history).flatMap((entry) => {
    if (!entry) return [];
    const option = optionAt(question.options, entry.answer);
    const charge = entry.preChargeDefib;
    // Missing parts are left out of the id: question 7 with charge 9 but no device, at ordinal 2,
    // gives "7-9-2".
    const place = [question.id, option?.id, charge?.id, ordinal].filter((part) => part != null).join('-');
    // Must be called only for a row that is really pushed, since each call moves the counter: the
    // first row of a place has the bare id, the next ones end in "-1" and "-2". An entry that
    // shows both a device and a charge uses up two numbers when their places agree, as they do
    // here.
    const common = () => {
      const others = shownAt.get(place) ?? 0;
      shownAt.set(place, others + 1);
      const id = others ? `${place}-${others}` : place;
      // The row's own mark comes first, and the one on the bare place stands in for it; that is
      // how a single old mark reaches all rows of the place.
      const deleted = getEntryDeleted(answers, id) ?? getEntryDeleted(answers, place);
      return {id, index: entry.answer, ...ownMarks(answers, id), deleted};
    };
    const rows: DocumentEntry[] = [];
    if (option && shown(entry.analyze)) {
      rows.push({
        ...common(),
        question_id: question.id,
        text: question.buttonText,
        time: entry.analyze ?? undefined,
        user: entry.user ?? record.user,
        answer: `${option.text}: Yes`,
      });
    }
    // The charge has a time of its own, so it may fall into another window than the device of the
    // same entry, or be shown with no device at all.
    if (charge && shown(charge.time)) {
      rows.push({
        ...common(),
        question_id: `${charge.id}${ordinal}`,
        text: charge.text,
        time: charge.time,
        user: entry.user ?? record.user,
        answer: charge.value ? 'Yes' : charge.value,
      });
    }
    return rows;
  });
}

/** Ventilator settings are named with their group: "RR" alone would say nothing. */
const SETTINGS_QUESTIONS = [412, 413];

/** Items of a group of interventions: ticked, counted or typed. */
export function interventionGroupRows(context: RowContext<RecordOf<'interCheckAndCount'>>): DocumentEntry[] {
  const {question, record, answers} = context;
  const shown = shownIn(context);
  if (!record.answer) return [];
  return listOf(record.subAnswers).flatMap((item, place) => {
    const option = numberedOption(question.options, item?.index);
    if (!option) return [];
    const itemId = `${question.id}-${item.index}`;
    // Text and index stand before the spread, so a caller may replace them. The user comes after
    // it and falls back from the entry to the item and then to the record.
    const row = (id: string, fields: DocumentEntry): DocumentEntry => ({
      id,
      question_id: question.id,
      index: place,
      text: option.text,
      ...fields,
      user: fields.user ?? item.user ?? record.user,
      ...topMarks(answers, id, question.id),
    });

    // A ticked item has one time and gives at most one row; counted and typed ones have a history
    // and give a row for each entry that is shown.
    if (option.type !== 'interCounter' && option.type !== 'cbFreeText') {
      if (!shown(item.time)) return [];
      const answer = option.docText || question.docText || 'Drawn';
      return [row(itemId, {time: item.time, answer})];
    }
    const history = listOf(item.history);
    // The position counts the whole history, also entries outside the window. If the first of two
    // lies in an earlier section, the second still ends in "-1", so its marks are found under the
    // same id.
    return history.flatMap((entry, position) => {
      if (!shown(entry?.time)) return [];
      const id = `${itemId}-${position}`;
      const {time, user} = entry;
      if (option.type === 'interCounter') {
        const answer = counterText(history, position, option.unit, itemId, answers);
        return [row(id, {time, user, index: position, answer})];
      }
      const text = SETTINGS_QUESTIONS.includes(question.id)
        ? `${question.text}: ${option.text}`
        : option.text;
      return [row(id, {time, user, text, answer: withUnit(entry.value, option.unit)})];
    });
  });
}

/** What was chosen in a group of an access: its choices are plain texts. */
const chosenText = (group: QuestionOption | undefined, position: unknown) =>
  optionAt(listOf<string>(group?.options), position);

/** Vascular access: for each kind a list of sites, each with a size, a place and the like. */
export function vascularAccessRows(context: RowContext<RecordOf<'ivaccess'>>): DocumentEntry[] {
  const {question, record} = context;
  if (!record.answer) return [];
  // Options and answers are matched by position: `kind` is the place of the option and also the
  // key of its sites in the stored answer. Reordering the options would put stored sites under the
  // wrong kind.
  const rows = listOf(question.options).flatMap((option, kind) =>
    listOf(record.subAnswers?.[kind]).flatMap((site, number) => {
      if (!isRecord(site)) return [];
      const place = {option, kind, site, number};
      // A site may hold plain values under one common time and choices with times of their own.
      // The first function passes over records and the second takes only choices, so both can run
      // on the same site.
      return [...plainSiteRow(context, place), ...timedSiteRows(context, place)];
    }),
  );
  return rows.map((row) => withMarks(context, row));
}

interface Site {
  option: QuestionOption;
  kind: number;
  site: AccessPlace;
  number: number;
}

function plainSiteRow(
  context: RowContext<RecordOf<'ivaccess'>>,
  {option, kind, site, number}: Site,
): DocumentEntry[] {
  const {question, record} = context;
  if (!shownIn(context)(site.time)) return [];
  const lines = listOf<QuestionOption>(option.options).flatMap((detail, position) => {
    const value = site[position];
    if (value == null || isRecord(value)) return [];
    // The value is tried as a position among the detail's choices; where none stands there, the
    // value itself is printed.
    return `\n${detail.text}: ${chosenText(detail, value) ?? value}`;
  });
  if (!lines.length) return [];
  return [
    {
      id: `${question.id}-${kind}-${number}`,
      index: `${kind}-${number}`,
      text: question.text,
      time: site.time,
      answer: `${option.text} Site #${number + 1}${lines.join('')}`,
      user: site.user ?? record.user,
    },
  ];
}

function timedSiteRows(
  context: RowContext<RecordOf<'ivaccess'>>,
  {option, kind, site, number}: Site,
): DocumentEntry[] {
  const {question, ordinal} = context;
  // The choices of one site may be spread over several phases, so the id carries the ordinal to
  // keep their rows apart. The plain row has one time and does without it.
  const place = {
    id: `${question.id}-${kind}-${number}-${ordinal}`,
    index: `${kind}-${ordinal}`,
    text: `${option.text} #${number + 1}`,
  };
  return placeRows(context, site, place, (entry) =>
    listOf<QuestionOption>(option.options)
      .map((detail, position) => {
        const given = site[position];
        // `includes` compares by identity: the entry must hold the very objects of the site.
        // Copying choices while grouping them would leave every line empty.
        if (!isChoice(given) || !entry.includes(given)) return '';
        const chosen = chosenText(detail, given.value);
        const typed = given.textEntry ? `(${given.textEntry}) \n` : '';
        return `${detail.text} : ${chosen ? `${chosen} ` : ''}\n ${typed}`;
      })
      .join(''),
  );
}

/**
 * In milliseconds, with a strict comparison: 29,999 apart is still one entry, 30,000 is not.
 */
const ONE_ENTRY = 30_000;

/**
 * What was chosen for a site or an airway, by time. What one user chose within half a minute is one entry: each value
 * stands under its own time and author.
 */
export function entriesOfPlace(
  place: AccessPlace,
  isShown: (time: unknown) => boolean,
  user?: AnswerUser,
): AccessChoice[][] {
  const authorOf = (choice: AccessChoice) => (choice.user ?? place.user ?? user)?.id;
  const entries: AccessChoice[][] = [];
  // Keys that aren't numbers, such as `time` and `user`, become NaN and drop out here. `flat` lets
  // a single choice and a list of them be treated alike.
  Object.entries(place)
    .flatMap(([group, given]) => (Number(group) >= 0 ? [given as AccessPlace[number]].flat() : []))
    .filter((choice): choice is AccessChoice => isChoice(choice) && isShown(choice.time))
    .sort((one, other) => milliseconds(one.time) - milliseconds(other.time))
    .forEach((choice) => {
      // The half minute runs from the first choice of the entry, not from the previous one:
      // choices of one user at 0, 20 and 40 seconds give [0, 20] and [40]. Only the latest entry
      // is looked at, so another user's choice in between also begins a new one.
      const [first] = entries.at(-1) ?? [];
      const isSameEntry =
        first &&
        authorOf(first) === authorOf(choice) &&
        milliseconds(choice.time) - milliseconds(first.time) < ONE_ENTRY;
      if (isSameEntry) entries.at(-1)!.push(choice);
      else entries.push([choice]);
    });
  return entries;
}

/** The entries of a site or an airway in one phase. */
function placeRows(
  context: RowContext<RecordOf<'ivaccess' | 'airwayAccess'>>,
  place: AccessPlace,
  {id, ...fields}: DocumentEntry,
  linesOf: (entry: AccessChoice[]) => string,
): DocumentEntry[] {
  const {question, record, answers} = context;
  const entries = entriesOfPlace(place, shownIn(context), record.user);
  // Ids are numbered before empty rows are filtered out, so dropping one doesn't shift the others,
  // and `entries[number]` still belongs to the row being tested. An entry without text stays only
  // if it contains the choice under `ADDED`.
  const rows = entries
    .map((entry, number) => ({
      id: number ? `${id}-${number}` : id,
      ...fields,
      time: entry[0]!.time,
      answer: linesOf(entry),
      user: entry[0]!.user ?? place.user ?? record.user,
    }))
    .filter(({answer}, number) => answer || entries[number]!.includes(place[ADDED] as AccessChoice));
  // older phones had one row for the whole phase, and struck it out as one
  const mark = rows.length > 1 && getEntryDeleted(answers, id);
  // Rebuilds the single row of the phase from all its entries, to test whether the mark was set on
  // that row or on something else under the same id.
  const whole = {time: rows[0]?.time, answer: linesOf(entries.flat())};
  if (!mark || !isMarkOf(mark, question, whole)) return rows;
  // The mark's `entry` names the whole row and fits none of its parts, so each copy goes without
  // it.
  return rows.map((row) => ({...row, deleted: {...mark, entry: undefined}}));
}

/**
 * A mark that the row already brings, as from `placeRows`, goes before the one found under its id;
 * the spread alone would overwrite it.
 */
const withMarks = ({question, answers}: RowContext, row: DocumentEntry): DocumentEntry => {
  const marks = topMarks(answers, row.id, question.id);
  return {...row, question_id: question.id, ...marks, deleted: row.deleted ?? marks.deleted};
};

export function airwayRows(context: RowContext<RecordOf<'airwayAccess'>>): DocumentEntry[] {
  const {record} = context;
  if (!record.answer) return [];
  // A list holds several airways, a single record holds one airway in a simpler form; an answer of
  // neither shape gives no rows.
  const rows = Array.isArray(record.subAnswers)
    ? severalAirwayRows(context, record.subAnswers)
    : isRecord(record.subAnswers)
      ? oneAirwayRows(context, record.subAnswers)
      : [];
  return rows.map((row) => withMarks(context, row));
}

/**
 * Zero counts as given: it is the position of the first choice, and a plain truth test would lose
 * it.
 */
const isGiven = (value: unknown): boolean => value != null && value !== '';

const withFreeText = (text: string | undefined, freeText: unknown): string =>
  freeText ? `${text ?? ''}: ${freeText}` : (text ?? '');

function oneAirwayRows(context: RowContext, airway: AccessPlace): DocumentEntry[] {
  const {question, record} = context;
  const shown = shownIn(context);
  const options = listOf(question.options);
  const rows: DocumentEntry[] = [];

  if (shown(airway.time)) {
    const text = options
      .map((option, position) => {
        const value = airway[position];
        if (!isGiven(value) || Array.isArray(value)) return '';
        return `${position ? '\n' : ''}${option.text}: ${chosenText(option, value) ?? ''}`;
      })
      .join('');
    // The id contains the text itself, so a changed answer gets another id and no longer finds the
    // marks of the earlier one.
    rows.push({
      id: `${question.id}-${text}`,
      index: text,
      text: question.text,
      time: airway.time,
      answer: text,
      user: airway.user ?? record.user,
    });
  }

  // Grows with each option that has values, before their times are tested, so an id doesn't depend
  // on the window. With values under "A" and "B", the second label holds both headings.
  let label = '';
  options.forEach((option, position) => {
    const given = listOf<AccessChoice>(airway[position]);
    if (!given.length) return;
    label += `\n${option.text}: `;
    for (const element of given) {
      if (!shown(element?.time)) continue;
      rows.push({
        id: `${question.id}-${label}`,
        index: label,
        text: option.text,
        time: element.time,
        answer: withFreeText(chosenText(option, element.value), element.freeText),
        user: element.user ?? record.user,
      });
    }
  });
  return rows;
}

function severalAirwayRows(
  context: RowContext<RecordOf<'airwayAccess'>>,
  airways: AccessPlace[],
): DocumentEntry[] {
  const {question, answers, ordinal} = context;
  const options = listOf(question.options);
  // Counts over all airways of the answer, before the window is applied, so an airway has the same
  // number in each section.
  const kinds = new Map<string, number>();

  return airways.flatMap((airway, number) => {
    if (!isRecord(airway)) return [];
    const {0: kind} = airway;
    const kindText = chosenText(options[0], isChoice(kind) ? kind.value : kind);
    const kindLine = `${options[0]?.text}: ${kindText}\n`;
    const isStruckOut = isLineStruckOut(answers, `${question.id}-${number}`, kindLine);
    // "Endotracheal Tube #2": airways are counted by kind, where the kind is known
    const count = (kinds.get(kindText ?? '') ?? 0) + 1;
    // A struck-out airway doesn't use up its number: if the first of two tubes is struck out, the
    // second is "#1" as well.
    if (kindText && !isStruckOut) kinds.set(kindText, count);
    const linesOf = (entry: AccessChoice[]) =>
      options
        .map((option, position) => {
          const given = airway[position];
          const textOf = (value: unknown) => chosenText(option, value);
          if (Array.isArray(given)) {
            const texts = given
              .filter((element) => entry.includes(element))
              .map(({value, freeText}) => `${withFreeText(textOf(value), freeText)}\n`);
            return texts.length ? `${option.text}: ${texts.join('')}` : '';
          }
          if (!isChoice(given) || !entry.includes(given)) return '';
          // With free text the heading of the option is left out and the chosen text takes its
          // place before the colon.
          return given.freeText
            ? `${withFreeText(textOf(given.value), given.freeText)}\n`
            : `${option.text}: ${textOf(given.value) ?? ''}\n`;
        })
        .join('');
    const place = {id: `${question.id}-${number}-${ordinal}`, index: `${number}-${ordinal}`};
    return placeRows(context, airway, place, linesOf).map((row) => {
      // A struck-out airway keeps the name of its kind only in rows that begin with the kind's
      // line; its other rows are named by its place in the list, counted from one.
      const isNamed = kindText && (!isStruckOut || String(row.answer).startsWith(kindLine));
      return {...row, text: isNamed ? `${kindText} #${count}` : `Airway Access #${number + 1}`};
    });
  });
}
