/** What the medical record says that is new, for questions that were looked at. Changes nothing. */
import type {StoreState} from '@/core/store';
import {isLater} from '@/core/time';
import {meaningOf, NOT_MET, reportOf, type EmrReading, type Report} from '@/questiontypes/operations/emr';
import {lactatesFor, readable} from '@/scenariomodel/emr/filling';
import {EmrPatientSelectors} from '@/scenariomodel/emr/selectors';
import {ScenarioKeys} from '@/scenariomodel/keys';
import type {AnswerRecord, QuestionDefinition} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {isWeight} from './asked';
import {pageOf, Steps, type SepsisEvent} from './event';
import {signsOf} from './screening';
import {keySigns} from './severity';

const {getLabsOf, getVitalSets} = EmrPatientSelectors;

type Answer = AnswerRecord & {answer?: unknown};

/** A question, and what the newest reading or result that can be read says of it. */
export interface Newest extends Report {
  step: number;
  question: QuestionDefinition;
  answer: Answer | undefined;
  /** What the question rests on until now, if it can be read. */
  linked: Report | undefined;
  reading: EmrReading;
  /** Tells it from others, also from what the laboratory said before. */
  mark: string;
}

/** The pages that readings and results answer. */
const COMPARED = [
  [Steps.SIRS, 0],
  [Steps.SEVERITY, 0],
  [Steps.TREATMENT, 1],
] as const;

export const newestReadings = (state: StoreState): Newest[] =>
  COMPARED.flatMap(([step, page]) =>
    pageOf(state.scenario, step, page).flatMap((question) => {
      const {answers, custom} = state.scenario;
      // a lactate that wasn't repeated yet is compared with the first one
      const first = isLactate(question) ? keySigns(state.scenario).lactate : undefined;
      const answer = answerOf(answers, question.id) ?? first;
      const linked = answerOf(custom.vitals, question.id);
      const [newest] = isWeight(question) ? [] : readable(question, readingsFor(state, question));
      const isMissing =
        step === Steps.SIRS && isLater(newest?.report.time, custom[ScenarioKeys.VITAL_SET_TIME]);
      if (!newest || !(answer ?? linked ?? (question.vital && isMissing))) return [];
      const {link: reading, report} = newest;
      const mark = `${report.time} ${shown(reading)}`;
      return {...report, step, question, answer, linked: linked && reportOf(question, linked), reading, mark};
    }),
  );

/**
 * Good news that waits for the page of its question: of an organ, and of the white cells that were pending when an infection
 * was found.
 */
export const waitsForItsPage = (event: SepsisEvent, {question, linked, value}: Newest): boolean =>
  question.type === 'emrLabResult'
    ? !value
    : question.name === 'WBCcount' && value === NOT_MET && !linked && signsOf(event) === 'some';

const isLactate = ({type}: QuestionDefinition) => type === 'triQuestionLac';

function readingsFor(state: StoreState, question: QuestionDefinition): readonly EmrReading[] {
  const {vital, lab = []} = question;
  if (isLactate(question)) return lactatesFor(state, question);
  if (!vital) return getLabsOf(state, lab);
  return [...getVitalSets(state).values()]
    .flat()
    .filter(({vitals_type_id}) => vital.includes(vitals_type_id));
}

/** It is worse than the answer, and nobody has answered after it. A result changes a sign either way, as corrected ones do. */
export function isNews({question, answer, linked, value, time}: Newest): boolean {
  const isCorrected = linked?.time === time && linked?.value !== value;
  if (linked && !isCorrected && !isLater(time, linked.time)) return false;
  if (!isCorrected && question.type !== 'emrLabResult')
    return meaningOf(question, {value, time}, answer) === 'answers';
  return value !== (answer?.answer ?? false) && !isLater(answer?.time, time);
}

const shown = ({reading, Value}: EmrReading) => reading ?? Value;

/** "Lactate 5.0" */
export function textOf({question, reading}: Newest): string {
  const [name] = (question.text ?? '').split(/ [<>]/);
  const short = question.name === 'HypotensionSevere' ? 'BP' : isLactate(question) ? 'Lactate' : name;
  return `${short} ${shown(reading)}`;
}
