/** The device at the patient. Each choice, each analysis and each charge in advance is an entry in its history. */
import {utcText} from '@/core/time';
import type {DeviceEntry, RecordOf} from '@/scenariomodel/answerForms';
import type {QuestionDefinition} from '@/scenariomodel/types';

import {listOf} from './options';
import type {PressRule} from './presses';

/** The position of the chosen device. The default is the protocol's usual device. */
export function chosenDevice(
  {options}: QuestionDefinition,
  record: Partial<RecordOf<'selectDevice'>> | null | undefined,
): number {
  const chosen = record?.answer ?? -1;
  return chosen >= 0 ? chosen : (options?.findIndex((option) => option?.initial) ?? -1);
}

export const deviceChosen: PressRule<'selectDevice', number> = (_question, record, answer, now) => {
  const choice = {answer, deviceTime: utcText(now), analyze: null};
  return {...choice, history: [...listOf<DeviceEntry>(record?.history), choice]};
};

const charge = (
  {preChargeDefib}: QuestionDefinition,
  answer: number | undefined,
  time: Date,
): DeviceEntry[] =>
  preChargeDefib ? [{answer, preChargeDefib: {...preChargeDefib, value: true, time: utcText(time)}}] : [];

/** Runs for "Analyze Now". The press brings the time of a charge in advance, if there was one. */
export const analysisStarted: PressRule<'selectDevice', {charged: Date | null}> = (
  question,
  record,
  {charged},
  now,
) => {
  const analyze = utcText(now);
  const answer = chosenDevice(question, record);
  const earlier = listOf<DeviceEntry>(record?.history);
  const isChosen = (record?.answer ?? -1) >= 0 && earlier.length > 0;
  const deviceTime = (isChosen && record?.deviceTime) || analyze;
  // whoever starts the analysis may not have chosen the device
  const last = isChosen ? {...earlier.at(-1), user: undefined, analyze} : {answer, deviceTime, analyze};
  const before = isChosen ? earlier.slice(0, -1) : earlier;
  const charges = charged ? charge(question, answer, charged) : [];
  return {answer, deviceTime, analyze, history: [...before, last, ...charges]};
};

/** Records that the defibrillator was charged during compressions, or takes that back. */
export const chargedInAdvance: PressRule<'selectDevice', boolean> = (question, record, isCharged, now) => {
  const history = listOf<DeviceEntry>(record?.history);
  if (!isCharged) {
    return record && history.at(-1)?.preChargeDefib ? {...record, history: history.slice(0, -1)} : null;
  }
  if (!question.preChargeDefib) return null;
  if (record) return {...record, history: [...history, ...charge(question, record.answer, now)]};
  const time = utcText(now);
  return {
    answer: -1,
    deviceTime: time,
    analyze: time,
    history: [{answer: -1}, ...charge(question, -1, now)],
  };
};
