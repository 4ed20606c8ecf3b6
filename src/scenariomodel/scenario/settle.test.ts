/*
 * Checks what becomes of a user's unsent work when the server's copy arrives. One test runs settle
 * through a real store; the others call unsavedText with the state before, this phone's copy and
 * the server's copy, and compare the message. Clock times given to `at` appear six hours earlier
 * in the text, so 10:02:00 reads 04:02.
 */
import {createAppStore} from '@/shell/testing';

import {setEventActive} from '../events/lists';
import {at, codeBlue, record, twoCycles} from '../testing/code';
import type {Scenario} from '../types';
import {updateCustom} from './answering';
import {settle, unsavedText} from './settle';
import {startScenario} from './state';

const ANN = 7;

test('what a screen has shown since the last entry stays after a look at the server’s copy', () => {
  const {dispatch, getState} = createAppStore();
  dispatch({type: 'SET_USER_ID', payload: ANN});
  const sent = {
    ...startScenario,
    ...{patient_scenario_id: 'local', serverId: 42, typeId: 3, ownerId: ANN},
    custom: {CB_MODE: 2, SHOW_EPINEPHRINE: false},
  };
  // The list holds the event as fully sent, so the flag set below differs from what the entry has,
  // and only the open event knows of it.
  dispatch(
    setEventActive([{scenario: sent, owner_id: ANN, status: 'active', created_on: '', pending: false}]),
  );
  dispatch({type: 'SET_SCENARIO', payload: sent});
  dispatch(updateCustom('SHOW_EPINEPHRINE', true));

  // The server still has the flag as false. Its `custom` is a new object, so the parts can't pass
  // as equal by identity.
  const there = {...sent, custom: {...sent.custom}};
  expect(dispatch(settle({scenario: there})).custom.SHOW_EPINEPHRINE).toBe(true);
  expect(getState().scenario.custom.SHOW_EPINEPHRINE).toBe(true);
});

const dose = (clock: string, value: number) => ({startTime: at(clock), dosage: '1 mg', value});
/**
 * The record repeats its latest dose beside the history, which holds all of them.
 */
const given = (...history: ReturnType<typeof dose>[]) => ({
  answers: {202: record(202, 'medTimer', {...history.at(-1), dosageCount: history.length, history})},
});

// Doses are matched by time, not by number: with an earlier dose in front, the user's doses 1 and
// 2 become 2 and 3 and still count as saved. In the last case both sides have a dose 1, yet
// neither of the user's is there, so the text starts at 04:02.
test.each([
  ['nothing where the new owner has gone on', [dose('10:02:00', 1), dose('10:05:00', 2)], ''],
  [
    'nothing where a dose came before them',
    [dose('10:01:00', 1), dose('10:02:00', 2), dose('10:05:00', 3)],
    '',
  ],
  ['of the one that the new owner has not got', [dose('10:02:00', 1)], '04:05'],
  ['of both, from the first on', [dose('10:01:00', 1)], '04:02'],
])('whoever has given two doses and lost the event hears %s', (_what, there, since) => {
  const here = given(dose('10:02:00', 1), dose('10:05:00', 2)) as unknown as Scenario;
  const text = unsavedText({}, here, given(...there));
  // These bare events give no lines to list, so the sentence ends in a full stop instead of a
  // colon.
  expect(text).toBe(since && ` What you entered since ${since} was not saved.`);
});

test('what was not saved is listed with its times, so that the new owner can be told', () => {
  // Without these two records the known copy lacks one dose and the charge and shock lines. The
  // dose is the earliest, hence "since 04:02".
  const {301: _shocks, 202: _doses, ...known} = twoCycles;
  expect(unsavedText({answers: known}, codeBlue(), {answers: known}).split('\n')).toEqual([
    ' What you entered since 04:02 was not saved:',
    '04:02 Epinephrine: 1 mg',
    '04:03 Charge Defibrillator: 200 Joules',
    '04:03 Clear and Deliver Shock: 200 Joules',
  ]);
});

test('an entry of the same second that was saved does not stand among the lost ones', () => {
  const notes = (...texts: string[]) => ({
    EVENT_NOTES: {notes: texts.map((text) => ({text, time: at('10:02:00')}))},
  });
  const known = {answers: notes('saved')} as unknown as Scenario;
  const here = codeBlue(notes('saved', 'lost'));
  // Both notes fall in the second of the lost one, so time alone would list both. "saved" drops
  // out because the same line stands in the known copy.
  expect(unsavedText(known, here, known).split('\n').slice(1)).toEqual(['04:02 lost']);
});

test('a time limit that has passed on both phones is no entry that was lost', () => {
  // The two outcomes differ only in the user, which must not make them separate entries.
  const decidedBy = (id: number) => ({answers: {stepOneOutcome: {id: 9, time: at('10:02:00'), user: {id}}}});
  expect(unsavedText({}, decidedBy(ANN) as unknown as Scenario, decidedBy(8) as unknown as Scenario)).toBe(
    '',
  );
});

test('a photo that another phone’s photo has given a new number counts as saved', () => {
  const photo = (id: string, imageNumber: number) => ({id, imageNumber, text: id, time: at('10:02:00')});
  const photos = (...list: object[]) => ({answers: {CB_PHOTOS: {photos: list}}}) as unknown as Scenario;
  const here = photos(photo('own', 0));
  expect(unsavedText({}, here, photos(photo('other', 0), photo('own', 1)))).toBe('');
  // The pattern allows no digit after "Photo: ", so the line must name the photo by its text and
  // not by a number.
  expect(unsavedText({}, here, photos(photo('other', 0)))).toMatch(/\d\d:\d\d Photo: \D+$/);
});

test('a patient who was changed and answers that were taken back are named too, unless that was saved', () => {
  const patient = (last_name: string) => ({patient: {first_name: 'Joan', last_name, room: '14'}, room: '14'});
  const before = codeBlue(twoCycles);
  const {300: _rhythm, ...others} = twoCycles;
  // Striking out is an entry of its own, made at 10:06:00. That gives "since 04:06", although the
  // answers taken back are from 04:02 and 04:03.
  const strikeOut = {EVENT_DOC_DELETED_ENTRIES: {'202-1': {time: at('10:06:00')}}};
  const here = {...codeBlue({...others, ...strikeOut}), ...patient('Marsh')} as Scenario;
  expect(unsavedText(before, here, before).split('\n')).toEqual([
    ' What you entered since 04:06 was not saved:',
    'Taken back: 04:02 Epinephrine: 1 mg',
    expect.stringMatching(/^Taken back: 04:03 .*/),
    'Patient: Joan Marsh, room 14',
  ]);
  expect(unsavedText(before, here, here)).toBe('');
  // Here the phone has changed nothing since `before`, so nothing is reported even though the
  // server's copy differs.
  expect(unsavedText(here, here, before)).toBe('');
});
