/** What the document of sepsis, a stroke or a heart attack says beside its entries. */
import {readTime} from '@/core/time';
import {pickedTimeText} from '@/questiontypes/operations/yesNoWithTime';
import type {DocumentSection} from '@/scenariomodel/document';
import {Questions, ScenarioKeys} from '@/scenariomodel/keys';
import type {OutcomeKey, OutcomeRecord, ScenarioAnswers} from '@/scenariomodel/types';
import {answerOf, getInitials} from '@/scenariomodel/utils';

const HOUR_MS = 3_600_000;

const BUNDLES: Record<string, {key: OutcomeKey; hours: number} | undefined> = {
  '3 Hour Treatment Bundle': {key: ScenarioKeys.THREE_HOUR_BUNDLE_COMPLETE_OUTCOME, hours: 3},
  '6 Hour Treatment Bundle': {key: ScenarioKeys.SIX_HOUR_BUNDLE_COMPLETE_OUTCOME, hours: 6},
};

/** How a bundle of treatments was completed, counted from time zero; undefined for all else. */
export function bundleState(title: string, answers: ScenarioAnswers): 'in time' | 'late' | undefined {
  const bundle = BUNDLES[title];
  const record: OutcomeRecord | undefined = bundle && answerOf(answers, bundle.key);
  if (!bundle || !record) return undefined;
  const zero = readTime(pickedTimeText(answerOf(answers, Questions.SEPSIS_TIME_ZERO)));
  const completed = readTime(record.time);
  const isInTime = zero && completed && completed.getTime() <= zero.getTime() + bundle.hours * HOUR_MS;
  return isInTime ? 'in time' : 'late';
}

/** "A LEE RN = Ann Lee RN" for everybody who has owned the event. */
export function ownerLegend(document: readonly DocumentSection[]): string[] {
  const names = document
    .flatMap(({data}) => data)
    .map((row) => (row.target_user_name || row.source_user_name || '').trim())
    .filter(Boolean);
  return [...new Set(names)].map((name) => `${getInitials({name}).replace(' by ', '')} = ${name}`);
}
