/*
 * Tables of the rules that pick the bars and tabs of an event, with no rendering: headerOf and
 * footerOf are pure functions of an EventView. Every row overrides a few flags of one base view,
 * an own code that is running, so a row names just what differs from it. The first two tables take
 * codes, the next the pathways, where header and footer are checked together. The last two cover
 * the texts for a patient's place and name.
 */
import {confirmObserverLeaveCB} from '@/scenariomodel/scenario/asking';

import {footerOf, headerOf, type EventView} from './eventFrame';
import {nameLines, placeText, shortName} from './patientTexts';

/**
 * Care type 3 is the code; other numbers go down the branch of the pathways. The flags describe
 * the owner, signed in and connected, during a pulseless phase.
 */
const ownRunningCode: EventView = {
  careType: 3,
  isArchived: false,
  isWatched: false,
  isTabOff: false,
  isFinished: false,
  isPulseless: true,
  isSignedIn: true,
  isSocketOpen: true,
};
const watched = {isWatched: true};
const finished = {isFinished: true};

/** "eventBar to EventsMain, codeBar" */
const pieces = (view: Partial<EventView>) =>
  headerOf({...ownRunningCode, ...view}).map((each) => {
    if (each.piece === 'codeBar') return each.canEnd ? 'codeBar with END' : 'codeBar';
    if (each.piece !== 'eventBar') return each.piece;
    // The home target may be a function, which has no readable text, so it is compared by identity
    // and named "question" here.
    return `eventBar${each.back ? ' with back' : ''} to ${each.home === confirmObserverLeaveCB ? 'question' : String(each.home)}`;
  });

// The owner keeps the mini timers without a socket, a watcher loses them. Archived is tested
// before watched, so the archived row gets the patient bar although somebody else leads. Type 99
// has no steps and ends after the connection.
test.each<[string, Partial<EventView>, string[]]>([
  ['own, running', {isSocketOpen: false}, ['backBar', 'codeBar with END', 'connection', 'miniTimers']],
  ['own, with a pulse', {isPulseless: false}, ['backBar', 'codeBar with END', 'connection']],
  ['own, finished', finished, ['eventBar to EventsMain', 'codeBar', 'connection']],
  ['own, closed', {isTabOff: true}, ['eventBar to EventsMain', 'codeBar', 'connection']],
  ['watched live', watched, ['eventBar to question', 'codeBar', 'connection', 'miniTimers']],
  ['watched', {...watched, isSocketOpen: false}, ['eventBar to question', 'codeBar', 'connection']],
  ['watched, finished', {...watched, ...finished}, ['eventBar to EventsMain', 'codeBar', 'connection']],
  [
    'archived',
    {...watched, isArchived: true},
    ['eventBar with back to EventsMain', 'patientBar', 'connection'],
  ],
  [
    'of a kind that this version does not know',
    {careType: 99, ...watched},
    ['eventBar with back to EventsMain', 'connection'],
  ],
])('the header of a code: %s', (_, view, expected) => {
  expect(pieces(view)).toEqual(expected);
});

// An archived event has the home tab just for those signed in. Before the sign-in the code falls
// through to its usual tabs, and hasModeTab is true there because the base view is not finished.
// Type 4 is neither code nor pathway and has no tabs.
test.each<[string, Partial<EventView>, ReturnType<typeof footerOf>]>([
  ['own, running', {}, {tabs: 'code', hasModeTab: true}],
  ['own, finished', finished, {tabs: 'code', hasModeTab: false}],
  ['own, closed', {isTabOff: true}, {tabs: 'viewer', events: confirmObserverLeaveCB}],
  ['watched, finished', {...watched, ...finished}, {tabs: 'viewer', events: 'EventsMain'}],
  ['archived', {...watched, isArchived: true}, {tabs: 'home'}],
  ['archived, before the sign-in', {isArchived: true, isSignedIn: false}, {tabs: 'code', hasModeTab: true}],
  ['no care', {careType: 4}, undefined],
])('the tabs of a code: %s', (_, view, expected) => {
  expect(footerOf({...ownRunningCode, ...view})).toEqual(expected);
});

const archived = {isArchived: true};
// The third column joins the back target and the last bar. Own running events lead back to their
// steps, watched or archived ones to EventsMain. Before the sign-in an archived stroke keeps its
// pathway tabs, while a heart attack gets the viewer's.
test.each<[string, Partial<EventView>, string, ReturnType<typeof footerOf>]>([
  ['sepsis', {careType: 1}, 'SepsisSteps pathwayBar', {tabs: 'pathway'}],
  ['sepsis from the record', {careType: 6}, 'SepsisStepsEMR pathwayBar', {tabs: 'pathway'}],
  ['a stroke', {careType: 2}, 'StrokeSteps pathwayBar', {tabs: 'pathway'}],
  ['a heart attack', {careType: 5}, 'HeartAttackSteps pathwayBar', {tabs: 'pathway'}],
  [
    'a watched stroke',
    {careType: 2, ...watched},
    'EventsMain pathwayBar',
    {tabs: 'viewer', events: 'EventsMain'},
  ],
  ['an archived stroke', {careType: 2, ...watched, ...archived}, 'EventsMain patientBar', {tabs: 'home'}],
  [
    'an archived stroke before the sign-in',
    {careType: 2, ...archived, isSignedIn: false},
    'EventsMain patientBar',
    {tabs: 'pathway'},
  ],
  [
    'an archived heart attack before the sign-in',
    {careType: 5, ...archived, isSignedIn: false},
    'EventsMain patientBar',
    {tabs: 'viewer', events: 'EventsMain'},
  ],
])('the bars of %s', (_, given, expected, tabs) => {
  const view = {...ownRunningCode, ...given};
  // Taking the pieces apart by position also fixes their order: event bar, connection, then the
  // bar of the patient or the pathway.
  const [bar, connection, patient] = headerOf(view);
  expect(bar).toMatchObject({piece: 'eventBar', home: 'EventsMain'});
  expect(connection).toEqual({piece: 'connection'});
  expect(`${String((bar as {back?: unknown}).back)} ${patient!.piece}`).toBe(expected);
  expect(footerOf(view)).toEqual(tabs);
});

// The dash stands just between an area and a room, and a room without an area keeps its leading
// space. With the long area name the room is left out.
test.each([
  [{}, 'Add Loc ...'],
  [{area: 'ICU', room: '12'}, 'ICU - Room 12...'],
  [{area: 'ICU'}, 'ICU...'],
  [{room: '12', bed: 'B'}, ' Room 12 Bed B...'],
  [{area: 'Emergency Department', room: '12'}, 'Emergency Department...'],
])('a hospital without names knows the patient by the place %j', (patient, text) => {
  expect(placeText(patient)).toBe(text);
});

// With a last name, the first line is the last name with its comma, and the short form cuts the
// first name to one letter: "Lee, A ". Without one the first name stays whole. The trailing spaces
// are part of the result.
test.each([
  [null, ['Add ', 'Patient'], 'Add Pt '],
  [{first_name: 'Ann', last_name: ''}, ['Ann', ''], 'Ann '],
  [{first_name: 'Ann', last_name: 'Lee'}, ['Lee, ', 'Ann'], 'Lee, A '],
])('the names of %j', (patient, lines, short) => {
  expect([nameLines(patient), shortName(patient)]).toEqual([lines, short]);
});
