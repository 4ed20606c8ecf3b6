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

const {EVENT_NOTES, EVENT_LEAD_PROVIDER_SUMMARY} = ScenarioKeys;

/** Wide enough for anything that was documented after the fact. */
const TEN_YEARS = 10 * 365.25 * 24 * 60 * 60 * 1000;

/** The document of a resuscitation, by time: its phases, then what belongs to the whole. */
export function buildCodeBlueDocument(event: Code, showSummaries: boolean): DocumentSection[] {
  const {answers} = event;
  const steps = stepsWithAllAnswers(event.steps, answers);
  const code = {steps, answers, now: event.now};
  const sections = [
    ...phasesOf(steps, answers).map(({text, startTime}, place) =>
      section(text, phaseRows(code, place), place ? {startTime} : {stepIndex: 0}),
    ),
    ...endSections(code),
    section('Notes', writtenRows(answers, 'notes')),
  ];
  const disposition = steps[ENDCODE_DISPOSITION_STEP_NUMBER];
  if (disposition) {
    const rows = stepRows(disposition.questions, answers);
    sections.push(section(DocumentTexts.ENDCODEDISPOSITION_TEXT, rows, {key: 'endCodeDisposition'}));
  }
  sections.push(section('Totals', totalRows(code)));
  if (showSummaries) sections.push(summarySection(writtenRows(answers, 'summaries')));

  const earlier = earlierRows(code);
  if (earlier.length) sections.unshift(section(steps[7]!.text, earlier));
  return sections.map((each) => ({...each, data: sortedRows(each.data, steps)}));
}

/** What was done before the code was documented. */
export function earlierRows({steps, answers, now}: Code): DocumentEntry[] {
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

/** The texts that the team writes for the whole code, by the name of their list. */
export const WRITTEN = {notes: EVENT_NOTES, summaries: EVENT_LEAD_PROVIDER_SUMMARY} as const;

/** Those that were struck out or replaced stay readable. */
export function writtenRows(answers: ScenarioAnswers, list: keyof typeof WRITTEN): DocumentEntry[] {
  const rows = (list === 'notes' ? notesOf : summariesOf)(answers).map(({entry, position}) => {
    const {text, time, user} = entry;
    const id = `${list}${position}`;
    return {id, index: position, text, time, user, ...ownMarks(answers, id)};
  });
  return [...rows, ...replacedRows(answers, list)].map((row) => ({
    ...row,
    [list]: true,
    type: WRITTEN[list],
  }));
}
