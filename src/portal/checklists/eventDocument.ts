/** The document of a stored event, with its summary, as a reviewer reads it. */
import {checkedAnswers, checkedProtocol} from '@/core/fromOutside';
import {CareScenarioIds} from '@/scenariomodel/constants';
import {transform, type DocumentSection} from '@/scenariomodel/document';
import {ScenarioKeys} from '@/scenariomodel/keys';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {OutcomeRecord, ProtocolStep, Scenario} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

export interface DocumentInfo {
  scenarioId: string | number;
  /** Stroke: the scale before and after treatment. */
  preNih: number;
  postNih: number;
  /** Code blue: the question that holds the total time. */
  totalId: string;
  initials: string;
  room: string;
  facility: string;
  typeId: number;
  threeHourBundleCompleted: OutcomeRecord | null;
  sixHourBundleCompleted: OutcomeRecord | null;
  patient: Scenario['patient'];
}

/** The answer to GET "/facility/scenario/value": a document that is ready, or the event that it is made from. */
export type ScenarioValueReply =
  | {transformed: true; scenario: {info: DocumentInfo; entries: any}}
  | {transformed: false; scenario: Scenario; meta: {steps: ProtocolStep[]}};

const BEFORE_TREATMENT = 1;
const AFTER_TREATMENT = 4;
const TOTAL_TIME = 3;

export function documentOf(reply: ScenarioValueReply): {
  info: DocumentInfo;
  content: {entries?: DocumentSection[]};
} {
  if (reply.transformed) return {info: reply.scenario.info, content: reply.scenario.entries};
  const {steps} = checkedProtocol({steps: reply.meta.steps});
  const answers = checkedAnswers(reply.scenario.answers);
  const event = {...startScenario, ...reply.scenario, steps, answers};
  return {info: transformInfo(event), content: {entries: transform(event)}};
}

export function transformInfo(event: Scenario): DocumentInfo {
  const {answers, steps, typeId, initials, room, facility, patient} = event;
  const isStroke = typeId === CareScenarioIds.STROKEID;
  const isCode = typeId === CareScenarioIds.CODEBLUEID;
  return {
    scenarioId: event.patient_scenario_id,
    preNih: isStroke ? points(event, BEFORE_TREATMENT) : 0,
    postNih: isStroke ? points(event, AFTER_TREATMENT) : 0,
    totalId: isCode ? String(steps[0]?.questions[TOTAL_TIME]?.id ?? '') : '',
    initials,
    room,
    facility,
    typeId,
    threeHourBundleCompleted: answers[ScenarioKeys.THREE_HOUR_BUNDLE_COMPLETE_OUTCOME] ?? null,
    sixHourBundleCompleted: answers[ScenarioKeys.SIX_HOUR_BUNDLE_COMPLETE_OUTCOME] ?? null,
    patient,
  };
}

/** Of the options that were chosen. The first one of a question never counts here, whatever its score. */
function points({steps, answers}: Scenario, step: number): number {
  const scores = steps[step]?.questions.map(({id, options}): number => {
    const chosen = answerOf(answers, id)?.selectedIndex;
    return chosen ? (options?.[chosen]?.score ?? 0) : 0;
  });
  return (scores ?? []).reduce((sum, score) => sum + score, 0);
}
