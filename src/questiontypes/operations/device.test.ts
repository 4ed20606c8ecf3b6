/*
 * Presses on the device question run through the rules for choosing, analysing and charging in
 * advance. Each result is a bare input, so it is wrapped as a stored record before the next rule
 * reads it. Fixed clock times make the recorded texts comparable.
 */
import {initialCB} from '@/protocols';
import {ann, bob} from '@/scenariomodel/testing/code';

import {analysisStarted, chargedInAdvance, deviceChosen, getQuestionComponentAnswer} from './index';

const question = initialCB(true).steps[1]!.questions.find(({id}: {id: number}) => id === 201)!;

const at = (second: number) => new Date(Date.UTC(2026, 2, 5, 16, 0, second));
/**
 * Holds for seconds 0 to 9 only, as the zero before the digit is fixed.
 */
const text = (second: number) => `2026-03-05T16:00:0${second}Z`;
const charged = (second: number, answer: number) => ({
  answer,
  preChargeDefib: {
    id: 25,
    name: 'preChargeDefibrillator',
    text: 'Pre-Charge Defibrillator',
    value: true,
    time: text(second),
  },
});
const stored = (input: object | null) => ({id: 201, type: 'selectDevice', ...input}) as any;

test('a device is chosen twice, charged in advance and analyses', () => {
  const first = deviceChosen(question, null, 0, at(1));
  const aed = {answer: 0, deviceTime: text(1), analyze: null};
  expect(first).toEqual({...aed, history: [aed]});

  const second = deviceChosen(question, stored(first), 1, at(2));
  // The analysis fills in the last choice instead of adding one, and the charge goes behind it
  // although its time, second 3, is earlier than second 4.
  const analysed = analysisStarted(question, stored(second), {charged: at(3)}, at(4));
  const defib = {answer: 1, deviceTime: text(2), analyze: text(4)};
  expect(analysed).toEqual({...defib, history: [aed, defib, charged(3, 1)]});
});

test.each([
  ['nothing', null, {}],
  ['only a charge', {answer: -1, history: [{answer: -1}]}, {answer: -1}],
])('with %s recorded, the usual device analyses', (_case, before, entry) => {
  // No device was chosen, so position 1 comes from the option marked as initial, and the time of
  // the analysis also serves as the device time.
  const defib = {answer: 1, deviceTime: text(4), analyze: text(4)};
  const result = analysisStarted(question, before && stored(before), {charged: null}, at(4));
  expect(result).toEqual({...defib, history: before ? [entry, defib] : [defib]});
});

test('whoever starts the analysis is its author, not whoever chose the device', () => {
  const chosen = getQuestionComponentAnswer(question, deviceChosen(question, null, 1, at(1)), ann);
  const press = analysisStarted(question, chosen, {charged: null}, at(4));
  expect(getQuestionComponentAnswer(question, press, bob)).toMatchObject({history: [{user: bob}]});
});

test('a charge while compressions go on is recorded, and taken back', () => {
  const device = stored(deviceChosen(question, null, 1, at(1)));
  const withCharge = stored(chargedInAdvance(question, device, true, at(5)));
  expect(withCharge).toEqual({...device, history: [...device.history, charged(5, 1)]});
  expect(chargedInAdvance(question, withCharge, false, at(6))).toEqual(device);
  // The last entry is a choice and not a charge, so there is nothing to take back.
  expect(chargedInAdvance(question, device, false, at(6))).toBeNull();
});
