/** What the medical record says that is new, for questions that were looked at. Changes nothing. */
import type {StoreState} from '@/core/store';
import {isLater} from '@/core/time';
import {
  meaningOf,
  newestFirst,
  numberIn,
  reportOf,
  type EmrReading,
  type Report,
} from '@/questiontypes/operations/emr';
import {EmrPatientSelectors} from '@/scenariomodel/emr/selectors';
import type {AnswerRecord, QuestionDefinition, ScenarioCustom} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {isWeight} from './asked';
import {pageOf, Steps} from './event';

const {getBloodPressures, getLabsOf, getLastCompleteSet} = EmrPatientSelectors;

/** A question, and what the newest reading or result that can be read says of it. */
export interface Newest extends Report {
  step: number;
  question: QuestionDefinition;
  answer: AnswerRecord | undefined;
  /** What the question rests on until now. */
  linked: EmrReading | undefined;
  reading: EmrReading;
}

/** What somebody is asked about. */
export interface News extends Newest {
  /** It answers if they want it. Otherwise it only stands beside what was found later. */
  answers: boolean;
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
      const answer = answerOf(state.scenario.answers, question.id);
      const linked = answerOf(state.scenario.custom.vitals, question.id);
      if (isWeight(question) || !(answer ?? linked)) return [];
      const reports = readingsFor(state, question).flatMap((reading) => {
        const report = reportOf(question, reading);
        return report ? {...report, step, question, answer, linked, reading} : [];
      });
      return newestFirst(reports, ({time}) => time).slice(0, 1);
    }),
  );

const isPressure = ({name}: QuestionDefinition) => name === 'HypotensionSevere';

function readingsFor(state: StoreState, question: QuestionDefinition): readonly EmrReading[] {
  const {vital, lab = []} = question;
  if (!vital) return getLabsOf(state, lab);
  const vitals = isPressure(question) ? getBloodPressures(state) : getLastCompleteSet(state);
  return vitals.filter(({vitals_type_id}) => vital.includes(vitals_type_id));
}

/** Temperature, heart rate and respiration rate are taken together, and replace the old ones together. */
export const isOfSet = ({question}: Newest): boolean => Boolean(question.vital) && !isPressure(question);

/** Somebody has answered after it. */
const isOutdated = ({answer, time}: Newest) => isLater(answer?.time, time);

/** It is worse than the answer. A result changes a sign either way. */
const isOther = (one: Newest) =>
  one.question.type === 'emrLabResult'
    ? one.value !== Boolean(one.answer) && !isOutdated(one)
    : meaningOf(one.question, one, one.answer) === 'answers';

/** A question rests on its sample already, or on a later one. There are two about the lactate. */
const isTaken = ({reading, time}: Newest, all: readonly Newest[]) =>
  all.some(
    ({linked}) =>
      linked?.InternalAnalyteID === reading.InternalAnalyteID &&
      numberIn(linked?.Value) !== null &&
      !isLater(time, linked?.LabDate),
  );

/** `seen` has the time of the newest reading that there was before, for each question. */
export function newsOf(newest: readonly Newest[], seen: ScenarioCustom['READINGS_SEEN']): News[] {
  const news = newest
    .filter((one) => seen?.[one.question.id] !== one.time && !isTaken(one, newest) && isOther(one))
    // a lactate answers one question
    .filter(({reading}, place, all) => all.findIndex((one) => one.reading === reading) === place);
  const isSetNew = news.some(isOfSet);
  return newest
    .filter((one) => news.includes(one) || (isSetNew && isOfSet(one)))
    .map((one) => ({...one, answers: news.includes(one) || !isOutdated(one)}));
}

/** "Lactate 5.0" */
export function textOf({question, reading}: Newest): string {
  const [name] = (question.text ?? '').split(/ [<>]/);
  const short = isPressure(question) ? 'BP' : question.type === 'triQuestionLac' ? 'Lactate' : name;
  return `${short} ${reading.reading ?? reading.Value}`;
}
