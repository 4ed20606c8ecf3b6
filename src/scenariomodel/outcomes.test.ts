/*
 * Checks the text that lists show for an event, first from stored outcomes alone, then with a
 * clock that may have run past the limit for the drug. The first table gives events without a
 * status, so no time limit touches them. The second one gives a status and a fixed time to each
 * event, and also checks that asking twice yields the same object. The last test covers the
 * comparison of two times on which the limits rely.
 */
import {eventAt, getEventsOutcome, getLatestOutcome, outcomeIdToString} from './outcomes';

/**
 * These two serve both as rows of a history, where only the time counts, and as stored outcomes:
 * 54 is the candidate for the drug, 52 is PCI only.
 */
const morning = {id: 54, time: '2026-03-05T08:00:00Z'};
const evening = {id: 52, time: '2026-03-05T19:00:00Z'};
const deceased = {500: {answer: 1, history: [morning, evening]}};
/**
 * The id is that of the question and the index of its history row, and the entry is the time of
 * that row. Only the last row decides a code's end: striking out 500-1 leaves it pending, while
 * striking out 500-0 changes nothing.
 */
const struckOut = (id: string, entry: string) => ({EVENT_DOC_DELETED_ENTRIES: {[id]: {entry}}});

test.each([
  ['sepsis by its latest step', 1, {stepOneOutcome: {id: 1}, stepTwoOutcome: {id: 4}}, 'PATIENT HAS SEPSIS'],
  ['sepsis without an outcome', 6, {stepOneOutcome: null}, 'Outcome Pending'],
  ['stroke by its first step', 2, {stepOneOutcome: {id: 9}, stepFourOutcome: {id: 10}}, outcomeIdToString(9)],
  ['a code that goes on', 3, {}, 'Outcome Pending'],
  ['a code with a pulse lost again', 3, {500: {answer: null, history: [{answer: 0}]}}, 'Outcome Pending'],
  ['a resuscitated patient', 3, {500: {answer: 0}}, 'PATIENT RESUSCITATED'],
  ['a deceased patient', 3, {500: {answer: 1}}, 'PATIENT DECEASED'],
  ['an outcome that is struck out', 3, {...deceased, ...struckOut('500-1', evening.time)}, 'Outcome Pending'],
  ['an earlier one that is', 3, {...deceased, ...struckOut('500-0', morning.time)}, 'PATIENT DECEASED'],
  [
    'STEMI with fibrinolysis',
    5,
    {stepOneOutcome: {id: 50}, stepFourOutcome: {id: 54}},
    'STEMI-FIBRONLYTIC CANDIDATE',
  ],
  [
    'STEMI whose 12 hours have passed',
    5,
    {stepThreeOutcome: {id: 50}, stepFourOutcome: morning, stepThreeSecondaryOutcome: evening},
    'STEMI-PCI ONLY',
  ],
  [
    'STEMI whose 12 hours have passed after the drug',
    5,
    {
      stepThreeOutcome: {id: 50},
      stepFourOutcome: morning,
      stepFourSecondaryOutcome: {id: 62},
      stepThreeSecondaryOutcome: evening,
    },
    'STEMI-FIBRONLYTIC THERAPY INITIATED',
  ],
  ['STEMI alone', 5, {stepOneOutcome: {id: 50}, stepFourOutcome: {id: 56}}, 'STEMI'],
  ['a HEART score alone', 5, {stepFiveOutcome: {id: 57}, stepFourOutcome: {id: 54}}, 'HIGH RISK HEART SCORE'],
])('%s', (_, typeId, answers, text) => {
  // Where several outcomes stand, their order decides. A heart attack with 54, 52 and 62 shows 62,
  // the drug that was given; without 62 it shows 52. A step four outcome other than 54 adds
  // nothing, so 50 with 56 is plain STEMI.
  expect(getEventsOutcome({typeId, answers})).toBe(text);
});

const at = (time: string) => `2026-03-05T${time}Z`;
/**
 * Last seen normal at 08:30, so four and a half hours end at 13:00. That second is still in time,
 * and 13:00:01 is late.
 */
const lastNormal = {5104: {answer: true, SelectionText: at('08:30:00')}};
/**
 * No first step outcome is stored here. Once it is late, 9 is filled in there and goes before the
 * 10 of step four.
 */
const stroke = {typeId: 2, status: 'active', answers: {...lastNormal, stepFourOutcome: {id: 10}}};
const onset = {51040: {answer: true, SelectionText: at('08:30:00')}};
/**
 * Twelve hours from 08:30 end at 20:30, and unlike with the stroke, that very second is already
 * too late.
 */
const stemi = {
  typeId: 5,
  status: 'active',
  answers: {...onset, stepThreeOutcome: {id: 50}, stepFourOutcome: {id: 54, time: at('09:00:00')}},
};
const drug = {stepFourSecondaryOutcome: {id: 62}};
/**
 * With this onset the twelve hours ended at 08:00, an hour before the decision for the drug at
 * 09:00, so the stored 54 no longer counts.
 */
const corrected = {51040: {answer: true, SelectionText: '2026-03-04T20:00:00Z', time: at('09:02:00')}};

test.each([
  ['a stroke in time', '13:00:00', stroke, 'PATIENT IS AN IV TPA CANDIDATE'],
  ['a stroke a second late', '13:00:01', stroke, 'PATIENT IS NOT AN IV TPA CANDIDATE'],
  ['one whose drug was ordered', '13:00:01', {...stroke, custom: {tpaOrdered: true}}, outcomeIdToString(10)],
  ['one that was ended', '13:00:01', {...stroke, status: 'complete'}, 'PATIENT IS AN IV TPA CANDIDATE'],
  ['one that nobody has judged yet', '13:00:01', {...stroke, answers: lastNormal}, outcomeIdToString(9)],
  ['a STEMI in time', '20:29:59', stemi, 'STEMI-FIBRONLYTIC CANDIDATE'],
  ['a STEMI after 12 hours', '20:30:00', stemi, 'STEMI-PCI ONLY'],
  [
    'one whose onset was corrected after the decision',
    '09:02:00',
    {...stemi, answers: {...stemi.answers, ...corrected}},
    'STEMI-PCI ONLY',
  ],
  [
    'one whose drug was given',
    '20:30:00',
    {...stemi, answers: {...stemi.answers, ...drug}},
    'STEMI-FIBRONLYTIC THERAPY INITIATED',
  ],
])('too late for the drug, while nobody has the event open: %s', (_, time, event, text) => {
  const now = new Date(at(time));
  expect(getEventsOutcome(event, now)).toBe(text);
  // toBe compares identity: an equal copy would fail, be it of an event in time or of one with a
  // filled-in outcome.
  expect(eventAt(event, now)).toBe(eventAt(event, now)); // no screen is drawn anew for it
});

test('the later of two outcomes, the first one at the same time', () => {
  const user = {id: 1, email: '', name: '', title: ''};
  const [early, late] = ['2026-03-05T10:00:00Z', '2026-03-05T10:00:01Z'].map((time) => ({id: 1, user, time}));
  expect(getLatestOutcome(early!, late!)).toBe(late);
  expect(getLatestOutcome(late!, early!)).toBe(late);
  // The copy has the same time but is another object, which shows that the first argument wins a
  // tie.
  expect(getLatestOutcome(early!, {...early!})).toBe(early);
});
