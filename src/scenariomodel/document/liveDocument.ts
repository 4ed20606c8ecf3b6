/**
 * The document of the open code, as its screens show it. Screens ask for it on every change of the event. Its parts are
 * texts, so a screen compares them by value and only draws what has changed.
 */
import {weakMapMemoize} from 'reselect';

import {present} from '@/core/present';
import {wholeSeconds} from '@/core/time';
import {stepsWithAllAnswers} from '@/protocols';

import {ENDCODE_DISPOSITION_STEP_NUMBER, Questions} from '../keys';
import {DocumentTexts} from '../constants';
import type {Scenario, ScenarioAnswers} from '../types';
import {answerOf} from '../utils';
import {earlierRows, endSections, noteRows, summaryRows} from './codeBlueLayout';
import {getEntryComments, getEntryDeleted} from './marks';
import {isCare, phaseRows, phasesOf, sortedRows, stepRows, type Code} from './phases';
import {calcStartTime, pulselessPeriods} from './pulseless';
import {totalRows} from './totals';
import type {DocumentEntry} from './types';

/** The parsed text of `getDocSections`. */
export interface DocSections {
  sections: {text: string; key: string}[];
  /** When each section began; null for those that belong to the whole code. */
  cycleTimes: (string | null)[];
}

type OpenCode = Pick<Scenario, 'answers' | 'steps'>;

const STAFF = 'Resuscitation Staff';
const NOTES = 'Notes';
const TOTALS = 'Totals';
const {
  EARLIER_TEXT: EARLIER,
  LEADPROVIDERSUMMARY_TEXT: SUMMARY,
  ENDCODEDISPOSITION_TEXT: DISPOSITION,
} = DocumentTexts;

function listSections({steps, answers}: OpenCode): DocSections {
  const phases = phasesOf(steps, answers).map(({text, startTime}) => ({text, time: startTime ?? null}));
  const untimed = (text: string) => ({text, time: null});
  const isAnswered = ({id}: {id: number}) => answerOf(answers, id) !== undefined;

  const hasCycles = Boolean(answerOf(answers, Questions.COMPRESSIONS)?.history);
  const hasCompressions = !hasCycles && steps[1]?.questions.some(isAnswered);
  const ends = endSections({steps, answers}).filter(({data, text}) => text !== STAFF || data.length);
  const outcomes = ends.filter(({text}) => text !== STAFF).map(({text}) => untimed(text));
  // Care that no compressions came before follows the outcome.
  const care = hasCycles ? [] : phases.filter(isCare);

  const all = [
    untimed(EARLIER),
    ...phases.filter((phase) => !care.includes(phase)),
    ...(hasCompressions ? [untimed(steps[1]!.text)] : []),
    ...outcomes,
    ...care,
    ...(ends.length > outcomes.length ? [untimed(STAFF)] : []),
    ...(steps[ENDCODE_DISPOSITION_STEP_NUMBER]?.questions.some(isAnswered) ? [untimed(DISPOSITION)] : []),
    ...[NOTES, TOTALS, SUMMARY].map(untimed),
  ];
  return {sections: all.map(({text}) => ({text, key: text})), cycleTimes: all.map(({time}) => time)};
}

function rowsOf(code: Code, title: string): DocumentEntry[] {
  const {steps, answers} = code;
  const phases = phasesOf(steps, answers);
  const place = phases.findIndex(({text}) => text === title);
  if (place >= 0) {
    const rows = phaseRows(code, place);
    // The time without a pulse stands with the compressions. A patient who never lost it has one of 0 seconds.
    return phases[place]!.cycle ? rows : rows.filter(({id}) => !String(id).startsWith('timepulseless'));
  }
  switch (title) {
    case EARLIER:
      return earlierRows(code);
    case DISPOSITION:
      return stepRows(steps[ENDCODE_DISPOSITION_STEP_NUMBER]?.questions, answers);
    case NOTES:
      return noteRows(answers);
    case SUMMARY:
      return summaryRows(answers);
    case TOTALS:
      // Nothing given reads as no answer here, also where an empty list says so.
      return totalRows(code).map((row) => (row.answer === '0' ? {...row, answer: null} : row));
    default:
      return endSections(code).find(({text}) => text === title)?.data ?? [];
  }
}

/** Whether a text of the section grows with time: the totals, and the phase in which the patient has no pulse. */
function countsOn({steps, answers}: OpenCode, title: string): boolean {
  if (title === TOTALS) return true;
  if (pulselessPeriods(answers).at(-1)?.end) return false;
  return phasesOf(steps, answers).findLast((phase) => phase.startTime && !isCare(phase))?.text === title;
}

const sectionsText = weakMapMemoize((steps: Scenario['steps'], answers: ScenarioAnswers) =>
  JSON.stringify(listSections({steps, answers})),
);

/** The sections in their order, as the text of a `DocSections`. */
const getDocSections = ({steps, answers}: OpenCode): string =>
  sectionsText(stepsWithAllAnswers(steps, answers), answers);

/**
 * Makes a reader of one section, which remembers what it read last: its list of `DocumentEntry` as a text. A title that
 * isn't in the document gives nothing.
 */
function getSectionData(): (event: OpenCode, title: string, now?: Date) => string | undefined {
  let read: {from: readonly unknown[]; text?: string} = {from: []};
  return ({steps: loaded, answers}, title, now = present()) => {
    const steps = stepsWithAllAnswers(loaded, answers);
    const from = [steps, title, answers, countsOn({steps, answers}, title) && wholeSeconds(now)];
    if (from.some((each, place) => each !== read.from[place]))
      read = {from, text: textOf({steps, answers, now}, title)};
    return read.text;
  };
}

function textOf(code: Code, title: string): string | undefined {
  const {sections}: DocSections = JSON.parse(getDocSections(code));
  if (!sections.some(({key}) => key === title)) return undefined;
  const rows = rowsOf(code, title);
  const isList = title === NOTES || title === SUMMARY; // an edited text keeps its place
  return JSON.stringify(isList ? rows : sortedRows(rows, code.steps));
}

export const EventDocumentSelectors = {
  getDocSections,
  getSectionData,
  calcStartTime,
  getEntryComments,
  getEntryDeleted,
};
