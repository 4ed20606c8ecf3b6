/**
 * Vascular access sites and airways. Each is a record. Its keys are the positions of groups ("Site", "Size", "Status"),
 * and its values are what was chosen there: {value, time, user}, or a list of these. Old events only have the position.
 */
import type {AccessChoice, AccessPlace, RecordOf} from '@/scenariomodel/answerForms';
import type {AnswerUser, BackendRecord, QuestionDefinition, QuestionOption} from '@/scenariomodel/types';

import {recordOf, type Answer} from './answers';
import {withUser} from './history';
import {isRecord, listOf, optionAt} from './options';
import {rowOf, type Transform} from './rows';

/**
 * Where a site or an airway keeps when it was added: as a choice, because it has an entry in the document as well. No
 * protocol has a group at this position.
 */
export const ADDED = 99;

export const newPlace = (time: string): AccessPlace => ({time, [ADDED]: {time}});

/** Whether this is a choice with its time, and not a list or only a position. */
export const isChoice = (chosen: AccessPlace[number]): chosen is AccessChoice => isRecord(chosen);

/** The server's code for a choice. If a name was typed instead, the group's only code is used. */
const codeOf = ({answerIds}: QuestionOption, value: unknown) =>
  optionAt(listOf<number>(answerIds), value === true ? 0 : value);

/** Adds the user to new sites and choices. Those that have a user keep it. */
function withUsers(place: AccessPlace, groups: readonly QuestionOption[], user?: AnswerUser): AccessPlace {
  const stamped: AccessPlace = {...withUser([place], user)[0]};
  groups.forEach((_, position) => {
    const chosen = stamped[position];
    if (Array.isArray(chosen)) stamped[position] = withUser(chosen, user);
    else if (isChoice(chosen)) stamped[position] = withUser([chosen], user)[0];
  });
  return stamped;
}

const groupsOf = (kind: QuestionOption) => listOf<QuestionOption>(kind.options);

export const answerVascularAccess: Answer<'ivaccess'> = (question, value, user) => {
  if (value == null) return null;
  const subAnswers = {...value.subAnswers};
  listOf(question.options).forEach((kind, position) => {
    const sites = subAnswers[position];
    if (!Array.isArray(sites)) return;
    subAnswers[position] = sites.map((site) => withUsers(site, groupsOf(kind), user));
  });
  return recordOf(question, {...value, subAnswers});
};

export const vascularAccessRows: Transform<'ivaccess'> = (question, record) => {
  if (!record?.answer) return null;
  const sites = listOf(question.options).flatMap((kind, position) =>
    listOf(record.subAnswers?.[position]).map((site) => ({site, groups: groupsOf(kind)})),
  );
  return sites.flatMap(({site, groups}, number) => siteRows(question, record, site, groups, String(number)));
};

function siteRows(
  question: QuestionDefinition,
  record: RecordOf<'ivaccess'>,
  site: AccessPlace,
  groups: QuestionOption[],
  userdata: string,
) {
  const rows: BackendRecord[] = [];
  if (!site) return rows;
  const bareCodes: number[] = [];
  groups.forEach((group, position) => {
    const chosen = site[position];
    const code = codeOf(group, isChoice(chosen) ? chosen.value : chosen);
    if (code === undefined) return;
    if (!isChoice(chosen)) bareCodes.push(code);
    else rows.push(rowOf(question, madeBy(chosen, site, record), {answer_id: [code], userdata}));
  });
  if (bareCodes.length) {
    rows.push(rowOf(question, madeBy(site, record), {answer_id: [1, ...bareCodes], userdata}));
  }
  return rows;
}

/** The time of the first source, and the first user that any source names. */
const madeBy = (...sources: Pick<AccessChoice, 'time' | 'user'>[]) => ({
  time: sources[0]!.time,
  user: sources.find((source) => source.user)?.user,
});

export const answerAirways: Answer<'airwayAccess'> = (question, value, user) => {
  if (value == null) return null;
  if (!value.answer || !Array.isArray(value.subAnswers)) return recordOf(question, value);
  const groups = listOf(question.options);
  const subAnswers = value.subAnswers.map((airway) => withUsers(airway, groups, user));
  return recordOf(question, {...value, subAnswers});
};

export const airwayRows: Transform<'airwayAccess'> = (question, record) => {
  if (!record?.answer) return null;
  const {subAnswers} = record;
  if (!Array.isArray(subAnswers)) {
    return isRecord(subAnswers) ? singleAirwayRows(question, record, subAnswers) : [];
  }
  return subAnswers.flatMap((airway, number) =>
    chosenIn(question, airway).map(({code, chosen}) => {
      const site = String(number);
      const userdata = chosen.freeText ? JSON.stringify({site, data: chosen.freeText}) : site;
      return rowOf(question, madeBy(chosen, airway, record), {answer_id: [code], userdata});
    }),
  );
};

/** Everything that was chosen for an airway, in the order of the groups. */
const chosenIn = (question: QuestionDefinition, airway: AccessPlace) =>
  listOf(question.options).flatMap((group, position) =>
    [airway?.[position]].flat().flatMap((chosen) => {
      if (!isChoice(chosen)) return [];
      const code = codeOf(group, chosen.value);
      return code === undefined ? [] : {code, chosen};
    }),
  );

/**
 * Makes the rows of an old event, which has only one airway. Its plain choices share one row, and each check of its
 * position has its own.
 */
function singleAirwayRows(
  question: QuestionDefinition,
  record: RecordOf<'airwayAccess'>,
  airway: AccessPlace,
): BackendRecord[] {
  const {user} = record;
  const codes = listOf(question.options).flatMap((group, position) =>
    isRecord(airway[position]) ? [] : (codeOf(group, airway[position]) ?? []),
  );
  const checks = chosenIn(question, airway).map(({code, chosen}) =>
    rowOf(question, {user, time: chosen.time}, {answer_id: [code], userdata: chosen.freeText}),
  );
  return codes.length ? [rowOf(question, {user, time: airway.time}, {answer_id: codes}), ...checks] : checks;
}
