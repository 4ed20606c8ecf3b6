/** The outcome of a code, its staff and the disposition. */
import {recordsOf} from '@/core/fromOutside';
import {formatTime, utcText} from '@/core/time';
import type {OutcomeEntry, RecordOf, Stamp} from '@/scenariomodel/answerForms';
import {CodeEnds, Questions} from '@/scenariomodel/keys';
import {Outcomes} from '@/scenariomodel/outcomes';
import type {BackendRecord} from '@/scenariomodel/types';
import {answerOf} from '@/scenariomodel/utils';

import {recordOf, type Answer} from './answers';
import {codeOf, isCleared, listOf, optionAt} from './options';
import {oneRow, rowOf, type Transform} from './rows';

/** The outcome is sent in the same form as a pathway's. After a lost pulse, the answer has no outcome. */
export const outcomeRows: Transform<'cbOutcome'> = (question, record) => {
  const outcomes: OutcomeEntry[] = record?.history ?? (record ? [record] : []);
  return recordsOf<OutcomeEntry>(outcomes).flatMap(({answer, time, user}): BackendRecord[] => {
    if (answer == null) return [];
    const outcome_id =
      answer === CodeEnds.RESUSCITATED ? Outcomes.PATIENT_REVIVED_ID : Outcomes.PATIENT_DECEASED_ID;
    return [{user_id: (user ?? record?.user)?.id, outcome_id, time}];
  });
};

/** A name that stays as it was keeps its time and author. */
export const answerStaff: Answer<'cbStaff'> = (question, names, user, scenario) => {
  const before = answerOf(scenario?.answers, Questions.STAFF);
  const stampOf = (name: string, position: number): Stamp =>
    before?.answer?.[position] === name ? staffStamp(before, position) : {time: utcText(), user};
  const stamps = listOf(names).flatMap((name, position) =>
    name ? [[position, stampOf(name, position)] as const] : [],
  );
  return recordOf(question, {answer: names ?? [], stamps: Object.fromEntries(stamps)});
};

/** When the name for a role was entered, and by whom. */
export const staffStamp = ({stamps, time, user}: Partial<RecordOf<'cbStaff'>>, position: number): Stamp =>
  stamps?.[position] ?? {time, user};

/** One row for each role with a name, in the order of the roles. */
export const staffRows: Transform<'cbStaff'> = (question, record) =>
  listOf(record?.answer).flatMap<BackendRecord>((name, position) => {
    const role = optionAt(question.options, position);
    if (!name || !role) return [];
    return rowOf(question, staffStamp(record!, position), {answer_id: [codeOf(role)], userdata: name});
  });

export const answerDisposition: Answer<'basicText'> = (question, value, user) =>
  isCleared(value) ? null : recordOf(question, {answer: value, answer_id: 1 as const, time: utcText(), user});

export const dispositionRow = oneRow((question, record: RecordOf<'basicText'>) => ({
  answer_id: [1],
  userdata: record.answer,
}));

/** The server expects this date with a blank at the end, where other times have their time zone. */
export const dispositionDateRow = oneRow((question, {answer}: RecordOf<'basicDate'>) => ({
  answer_id: [1],
  userdata: formatTime(answer, 'MMMM Do YYYY, h:mm A ') || answer,
}));
