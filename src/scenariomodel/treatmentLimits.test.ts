/*
 * Checks the limits of two drugs to the second, and the sum of the stroke scale. The events are
 * plain objects with only the steps, answers and flags that each function is given.
 */
import {againstFibrinolysis} from './fibrinolysis';
import {Questions, ScenarioKeys} from './keys';
import {isTooLate} from './strokeDrug';
import {strokeScale} from './strokeScale';

const HOUR = 3600;
const at = (seconds: number) => new Date(Date.parse('2024-03-05T00:00:00Z') + seconds * 1000).toISOString();
const since = {answer: true, SelectionText: at(0)};

// Exactly 4.5 hours, 16,200 s, is still in time; one second more is too late.
test.each([
  [4.5 * HOUR, false],
  [4.5 * HOUR + 1, true],
])('IV TPA that was ordered %i seconds after the patient was well is too late: %s', (seconds, expected) => {
  const order = {id: 1, name: 'IVTPAOrdered', type: 'boolean'};
  const steps = [[], [], [], [order]].map((questions) => ({text: '', questions}));
  const answers = {[Questions.STROKE_LAST_NORMAL]: since, 1: {answer: true, time: at(seconds)}};
  expect(isTooLate({steps, answers, custom: {[ScenarioKeys.TPA_ORDERED]: true}})).toBe(expected);
});

// Here the limit itself already counts: 43,200 s speak against the drug, 43,199 s don't.
test.each([
  [12 * HOUR - 1, false],
  [12 * HOUR, true],
])('%i seconds between a heart attack and its drug speak against it: %s', (seconds, expected) => {
  const answers = {
    [Questions.HEART_ATTACK_ONSET]: since,
    [ScenarioKeys.STEP_FOUR_SECONDARY_OUTCOME]: {id: 1, time: at(seconds)},
  };
  expect(againstFibrinolysis({answers}) !== '').toBe(expected);
});

test('the scale of a stroke adds up what was chosen, and nothing for a comment', () => {
  const options = [{score: 0}, {score: 2}];
  const questions = [
    {id: 1, name: '', type: 'dropDownCounter', options},
    {id: 2, name: '', type: 'dropDownCounter', options},
    {id: 3, name: '', type: 'FreeText'},
  ];
  // Question 1 points at its second option, worth 2. Question 2 has no answer and question 3 only
  // text, so neither adds to the sum or spoils it.
  const event = {steps: [{text: '', questions}], answers: {1: {selectedIndex: 1}, 3: {answer: 'Weak'}}};
  expect(strokeScale(event, 0)).toBe(2);
});
