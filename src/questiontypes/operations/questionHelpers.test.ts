/*
 * Checks the helpers that screens share, along with the press rules they build on. The team test
 * passes the answer from each press back in as the stored record of the next press, so the presses
 * depend on their order. The search and reset tests pass in plain callbacks, which makes the
 * visible sub-groups and the sequence of calls observable without a store or a server.
 */
import type {TeamArrivalAnswer} from '@/scenariomodel/answerForms';
import type {QuestionDefinition, QuestionGroup} from '@/scenariomodel/types';

import {isButtonActive, onTeamArrivalButtonPress, submitMultiFreeTextAnswers} from './presses';
import {handleSearchMeds, resetPatient, teamArivalsTypeActive} from './questionHelpers';

const team: QuestionDefinition = {
  id: 41152,
  name: 'ICUTeam',
  type: 'teamArrivals',
  text: 'ICU Team',
  groups: ['Team Arrivals'],
};

test('a team is paged, arrives, and both marks can be taken back', () => {
  let record: {answer: TeamArrivalAnswer} | null = null;
  let now = new Date('2024-03-05T16:00:00Z');
  const press = (text: string) => {
    record = {answer: onTeamArrivalButtonPress(team, record, text, now)!};
  };

  press('Paged');
  const first = '2024-03-05T16:00:00Z';
  const paged = {text: 'Paged', time: first};
  expect(record).toEqual({
    answer: {id: 41152, text: 'ICU Team', name: 'ICUTeam', time: first, subAnswers: [paged]},
  });

  now = new Date('2024-03-05T16:01:00Z');
  press('Arrived');
  // The answer keeps the time of the first press, and each mark has its own time in its
  // sub-answer.
  expect(record!.answer).toMatchObject({
    time: first,
    subAnswers: [paged, {text: 'Arrived', time: '2024-03-05T16:01:00Z'}],
  });
  expect(teamArivalsTypeActive('Team Arrivals', [team], {41152: record})).toBe(true);

  press('Paged');
  expect(isButtonActive(record, 'Paged')).toBeUndefined();
  press('Arrived');
  // The record stays behind with an empty list, so a group counts as active by its number of
  // sub-answers, not by having a record.
  expect(record!.answer.subAnswers).toEqual([]);
  expect(teamArivalsTypeActive('Team Arrivals', [team], {41152: record})).toBe(false);
});

test('several values make one entry, once all are there', () => {
  const now = new Date();
  const pacing = {
    ...team,
    text: 'Transcutaneous pacing',
    items: [{id: 'a', unit: 'mA'}, {id: 'b', unit: 'rate'}, {id: 'c'}],
  };
  // The single space for b counts as missing, and one missing value holds back the whole entry.
  expect(submitMultiFreeTextAnswers(pacing, null, {a: '70', b: ' ', c: '1'}, now)).toBeNull();

  const earlier = {value: 'earlier'};
  const values = {a: '.5', b: '80 ', c: '1'};
  // Values are joined in item order with their units: .5 gains its zero, "80 " loses its space,
  // and c has no unit.
  const entry = expect.objectContaining({value: ' 0.5 mA 80 rate 1 ', text: 'Transcutaneous pacing'});
  expect(submitMultiFreeTextAnswers(pacing, {history: [earlier]}, values, now)).toEqual([earlier, entry]);
});

describe('the search for a medication', () => {
  const med = (id: number, text: string, ...groups: string[]): QuestionDefinition => ({
    id,
    name: '',
    type: '',
    text,
    groups,
  });
  // Only the first group of a question counts, so 3 stays hidden behind "Other". A plain string in
  // place of the list, as in 5, matches no group.
  const questions = [
    med(1, 'Propofol', 'Sedatives'),
    med(2, 'Propofol (0.5mg/kg)', 'RSI Meds'),
    med(3, 'Propofol drip', 'Other', 'Sedatives'),
    med(4, 'PEEP', 'Vent Settings'),
    {...med(5, 'Propofol access'), groups: 'Sedatives'},
  ];
  const currentGroup: QuestionGroup = {
    name: 'Meds',
    groups: [{name: 'Sedatives'}, {name: 'RSI Meds', modes: [1, 3]}, {name: 'Vent Settings'}],
  };
  const search = (text: string, cbMode: number, showVent = false) =>
    handleSearchMeds(
      text,
      {questions, cbMode, getShowBipap: () => true, getShowVent: () => showVent},
      {currentGroup},
    ).map(({id}) => id);

  test.each([
    ['', 2, false, []],
    ['PROPO', 2, false, [1]],
    ['propo', 3, false, [1, 2]],
    ['peep', 2, false, []],
    ['peep', 2, true, [4]],
  ])('"%s" in mode %i', (text, cbMode, showVent, found) => {
    expect(search(text, cbMode, showVent)).toEqual(found);
  });
});

test('a reset takes the patient off on the server before it does here', () => {
  const calls: unknown[][] = [];
  resetPatient({
    scenarioId: 'local-1',
    updateScenarioPatient: (...args) => calls.push(args),
    resetScenarioPatient: (...args: unknown[]) => calls.push(args),
  });
  // The empty second list is the local reset, so the order of the two entries is what matters
  // here.
  expect(calls).toEqual([['local-1', '', '', '', expect.objectContaining({first_name: '', dob: null})], []]);
});
