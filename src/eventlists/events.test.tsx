/*
 * Checks what a card in the events list shows and what a tap on it does. Clocks and patient lines
 * are computed from plain entries, with the present time fixed for the clocks. Taps and the way
 * back from loading work on a test store, whose route changes are collected in an array. The
 * signed-in user is number 7 throughout, so an owner of 7 or 8 decides whether an event is the
 * user's own.
 */
import {AppConfig} from '@/core/config';
import {openDialogs} from '@/platform/dialogs';
import type {EventListEntry} from '@/scenariomodel/events/state';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {ScenarioAnswers} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';

import {careTypeOf} from './careTypes';
import {openActiveEvent} from './operations';
import {patientLine, placeDetails} from './patientLine';
import {wayBack} from './screens/LoadingView';

/**
 * Each clock row counts back from this moment, so the expected texts don't depend on when the
 * tests run.
 */
const NOW = new Date('2026-03-05T16:00:00Z');
const ago = (seconds: number) => new Date(NOW.getTime() - seconds * 1000).toISOString();
/**
 * Takes the seconds before now, oldest first, and makes them start, end, start and so on. An odd
 * number of marks leaves the last stretch running.
 */
const marks = (...seconds: number[]) => ({
  history: seconds.map((past, index) => ({answer: index % 2 ? 'end' : 'start', time: ago(past)})),
});

describe('the clock of a card', () => {
  // Times without a pulse add up: marks at 4000, 3000 and 100 seconds ago give 1000 + 100 = 1100
  // seconds, "18m:20s". An end 40 seconds ago cuts the second stretch to 60, so 1060 seconds make
  // "17m:40s".
  test.each<[string, number, object, string | undefined]>([
    ['sepsis without time zero', 1, {}, undefined],
    ['sepsis with an empty one', 1, {2164: {answer: ''}}, undefined],
    ['sepsis from the medical record', 6, {2164: {answer: ago(3725)}}, '1h:02m'],
    ['stroke', 2, {5104: {SelectionText: ago(65)}}, '1m:05s'],
    ['heart attack', 5, {51050: {selectionText: ago(90000)}}, '1d:01h'],
    ['an unreadable time', 5, {51050: {selectionText: 'soon'}}, undefined],
    ['a code with one start, under a minute', 3, {103: {startTime: ago(45)}}, '45s'],
    ['minutes', 3, {103: {startTime: ago(65)}}, '1m:5s'],
    ['hours', 3, {103: {startTime: ago(3725)}}, '1h:2m'],
    ['a full hour', 3, {103: {startTime: ago(3600)}}, '1h:0m'],
    ['days', 3, {103: {startTime: ago(90000)}}, '1d:1h'],
    ['ended', 3, {103: {startTime: ago(65), end: ago(5), display: '1m:00s'}}, '1m:00s'],
    ['a code with two times without a pulse', 3, {103: marks(4000, 3000, 100)}, '18m:20s'],
    ['both over', 3, {103: marks(4000, 3000, 100, 40)}, '17m:40s'],
    ['a code that has not begun', 3, {}, undefined],
    ['unknown care', 9, {2164: {answer: ago(60)}}, undefined],
  ])('%s', (_, typeId, answers, text) => {
    expect(careTypeOf(typeId).clock(answers as ScenarioAnswers, NOW)).toBe(text);
  });
});

/**
 * Blank initials, room and facility keep each row down to what it names itself. The first argument
 * overrides the scenario, the second the entry around it.
 */
const entryOf = (scenario: object, fields: object = {}): EventListEntry => ({
  status: 'active',
  owner_id: 7,
  created_on: ago(60),
  scenario: {...startScenario, typeId: 1, initials: '', room: '', facility: '', ...scenario},
  ...fields,
});

describe('the patient of a card', () => {
  const place = {room: '12', facility: 'Main'};
  const twin = {first_name: '', last_name: 'Berg', external_patient_id: '4711', emr_patient_id: '9'};
  // The second column is the line in the active list, the third the one in the archive. They
  // differ only where the area is known: there the active card has the place elsewhere, and its
  // line stays empty.
  test.each<[object, string, string]>([
    [{initials: 'AB', ...place}, 'PT: AB | 12, Main', 'PT: AB | 12, Main'],
    [{initials: 'AB'}, 'PT: AB', 'PT: AB'],
    [place, 'RM: 12, Main', 'RM: 12, Main'],
    [{room: '12', patient: {area: 'NICU', room: '12'}}, '', 'RM: 12'], // the card says "NICU - Room 12"
    [{facility: 'Main'}, '', ''],
    [{initials: 'Ber', patient: twin, room: '2'}, 'PT: Ber | MRN: 4711 | 2', 'PT: Ber | MRN: 4711 | 2'],
    [{initials: 'I Ber', patient: {...twin, first_name: 'Ida'}}, 'PT: I Ber', 'PT: I Ber'],
  ])('%j', (scenario, active, archived) => {
    expect(patientLine(entryOf(scenario)).text).toBe(active);
    expect(patientLine(entryOf(scenario), true).text).toBe(archived);
  });

  test('one customer reads names, the day of birth as it was entered, and whether the record has it', () => {
    // The config is shared by the whole file, so the flag is set back at the end for the tests
    // that follow.
    AppConfig.larkspurUser = true;
    const patient = {first_name: 'Ann', last_name: 'Featherstonehaugh', dob: '1960-01-31T06:00:00Z'};
    const answers = {stepOneOutcome: {id: 4}};
    // The last name is cut to ten letters. The outcome makes this a sepsis, so a redox_sent of 1
    // is told as true.
    expect(patientLine(entryOf({patient, answers}, {redox_sent: 1}))).toEqual({
      text: 'A Feathersto | 01/31/1960',
      isInRecord: true,
    });
    // midnight east of Greenwich is still the day before in UTC
    const east = {...patient, dob: '1960-01-30T15:00:00Z'};
    // Without answers there is no sepsis outcome, and nobody asks about the record. 15:00 UTC on
    // the 30th is midnight of the 31st at UTC+9, the day that was entered.
    expect(patientLine(entryOf({patient: east}))).toEqual({
      text: 'A Feathersto | 01/31/1960',
      isInRecord: undefined,
    });
    AppConfig.larkspurUser = false;
  });

  // The area leads the text: without it, a room and a bed give nothing.
  test.each([
    [{area: 'ICU', room: '7', bed: 'B'}, 'ICU - Room 7 Bed B'],
    [{area: 'ICU', bed: 'B'}, 'ICU - Bed B'],
    [{area: 'ICU'}, 'ICU'],
    [{room: '7', bed: 'B'}, ''],
  ])('%j lies in %s', (patient, text) => {
    expect(placeDetails(entryOf({patient}).scenario)).toBe(text);
  });
});

describe('a tap on a card', () => {
  const phone = () => {
    const routes: string[] = [];
    const app = createAppStore((route) => routes.push(route));
    app.operations.setUserInfo(7, 'Ann', 'Lee', 'North', 'RN');
    return {...app, routes};
  };

  test('opens what was made offline from the phone alone', () => {
    const {dispatch, getState, routes} = phone();
    // A serverId of 0 marks the event as unsent, so it is loaded from the entry itself and no
    // server is asked.
    const made = entryOf({
      typeId: 5,
      ownerId: 7,
      status: 'active',
      patient_scenario_id: 'local',
      serverId: 0,
    });
    dispatch(openActiveEvent(made));
    expect(getState().scenario.patient_scenario_id).toBe('local');
    expect(routes).toEqual(['LoadingView', 'HeartAttackSteps']);
  });

  test('asks first who is no member of the team', () => {
    const {dispatch, routes} = phone();
    // User 7 is neither the owner nor a member, so the tap ends in the question and no route
    // changes before it is answered.
    dispatch(openActiveEvent(entryOf({serverId: 42}, {owner_id: 8, user_has_access: false})));
    expect(routes).toEqual([]);
    expect(openDialogs()).toMatchObject([{title: 'Event Access Override'}]);
  });
});

// The first row meets every condition for going back to the code. Each of the others breaks a
// single one, and that is enough to end at the list.
test.each([
  ['a running code of the user', {}, {}, 'MainCompressionCB'],
  ['a code that is over', {custom: {CB_MODE: 4}}, {}, 'EventsMain'],
  ["somebody else's code", {ownerId: 8}, {}, 'EventsMain'],
  ['a code that was only opened', {}, {disableActiveTab: true}, 'EventsMain'],
  ['a stroke', {typeId: 2}, {}, 'EventsMain'],
] as const)('back from loading within %s', (_, scenario, app, route) => {
  const state = createAppStore().getState();
  // The row's fields come last, so they replace the running code of user 7 that is set up here.
  const code = {...state.scenario, typeId: 3, ownerId: 7, custom: {CB_MODE: 2}, ...scenario};
  const here = {...state.app, lastPatientRoute: 'MainCompressionCB', disableActiveTab: false, ...app};
  const user = {...state.user, UserId: 7};
  expect(wayBack({...state, scenario: code, app: here, user})).toBe(route);
});
