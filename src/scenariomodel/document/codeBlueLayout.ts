/*
 * Puts the document of a code together from its protocol steps and stored answers.
 * `buildCodeBlueDocument` passes the steps through `stepsWithAllAnswers` once, and the sections
 * that need steps are built from that result. Sections are pushed in reading order, except that
 * the rows from before the code go to the front when there are any. Rows are sorted only at the
 * end, so the helpers need not return them in order.
 */
import {stepsWithAllAnswers} from '@/protocols';

import {DocumentTexts} from '../constants';
import {ENDCODE_DISPOSITION_STEP_NUMBER, ScenarioKeys} from '../keys';
import type {ScenarioAnswers} from '../types';
import {answerOf} from '../utils';
import {ownMarks, replacedRows} from './marks';
import {allRows, phaseRows, phasesOf, sortedRows, stepRows, type Code} from './phases';
import {notesOf, safeRows, section, summariesOf, summarySection} from './sections';
import {totalRows} from './totals';
import type {DocumentEntry, DocumentSection} from './types';

/** Wide enough for anything that was documented after the fact. */
const TEN_YEARS = 10 * 365.25 * 24 * 60 * 60 * 1000;

/** The document of a resuscitation, by time: its phases, then what belongs to the whole. */
export function buildCodeBlueDocument(event: Code, showSummaries: boolean): DocumentSection[] {
  const {answers} = event;
  const steps = stepsWithAllAnswers(event.steps, answers);
  const code = {steps, answers, now: event.now};
  // The first phase is tied to step 0, each later one to the time at which it starts.
  const sections = [
    ...phasesOf(steps, answers).map(({text, startTime}, place) =>
      section(text, phaseRows(code, place), place ? {startTime} : {stepIndex: 0}),
    ),
    ...endSections(code),
    section('Notes', noteRows(answers)),
  ];
  const disposition = steps[ENDCODE_DISPOSITION_STEP_NUMBER];
  if (disposition) {
    const rows = stepRows(disposition.questions, answers);
    sections.push(section(DocumentTexts.ENDCODEDISPOSITION_TEXT, rows, {key: 'endCodeDisposition'}));
  }
  sections.push(section('Totals', totalRows(code)));
  if (showSummaries) sections.push(summarySection(summaryRows(answers)));

  // Rows can only come from the questions of step 7, so that step exists wherever there is a row,
  // which is what the `!` rests on.
  const earlier = earlierRows(code);
  if (earlier.length) sections.unshift(section(steps[7]!.text, earlier));
  return sections.map((each) => ({...each, data: sortedRows(each.data, steps)}));
}

/** What was done before the code was documented. */
export function earlierRows({steps, answers, now}: Code): DocumentEntry[] {
  // Some row builders act differently with a window than without: staff names, for one, give no
  // rows inside one.
  const window = {from: now.getTime() - TEN_YEARS, to: now.getTime() + TEN_YEARS};
  return (steps[7]?.questions ?? []).flatMap((question) => [
    ...safeRows(question, answers, {window, ordinal: 1}),
    ...replacedRows(answers, question.id),
  ]);
}

/** How the code ended and who was there. */
export const endSections = ({steps, answers}: Pick<Code, 'steps' | 'answers'>): DocumentSection[] =>
  (steps[4]?.questions ?? [])
    .filter(({id}) => answerOf(answers, id) !== undefined)
    .map((question) =>
      section(question.docText ?? question.text ?? '', allRows(question, answers), {
        key: question.text ?? '',
        stepIndex: 4,
      }),
    );

export const noteRows = (answers: ScenarioAnswers): DocumentEntry[] =>
  notesOf(answers).map(({entry: {text, time, user}, position}) => {
    // The same id goes to the row and to `ownMarks`, so the marks belong to this note: position 2
    // gives `notes2`.
    const id = `notes${position}`;
    const type = ScenarioKeys.EVENT_NOTES;
    return {id, index: position, text, time, user, notes: true, type, ...ownMarks(answers, id)};
  });

export const summaryRows = (answers: ScenarioAnswers): DocumentEntry[] =>
  summariesOf(answers).map(({entry: {text, time}, position}) => {
    // A prefix of its own keeps a summary apart from the note at the same position.
    const id = `summaries${position}`;
    const type = ScenarioKeys.EVENT_LEAD_PROVIDER_SUMMARY;
    return {id, index: position, text, time, summaries: true, type, ...ownMarks(answers, id)};
  });
