/*
 * Checks how answers by hand, charted readings, step outcomes and sepsis time zero change
 * together. Each test opens an event in a fresh store, enters answers by the names of their
 * questions or replaces the medical record, and dispatches the same fill operations that pages use
 * on opening. It then reads answers, outcome ids and time zero from the store. When newer readings
 * are worse than the answers, a dialog asks first; the helpers find that dialog and press one of
 * its buttons. Hours matter throughout, since a reading and an answer by hand are weighed by their
 * times.
 */
import {sepsisProtocol} from '../../../server/protocols/sepsis';

import {cancelDialogs, closeDialog, openDialogs} from '@/platform/dialogs';
import {buildPathwayDocument} from '@/scenariomodel/document/pathwayLayout';
import {answerAll} from '@/scenariomodel/scenario/answering';
import type {QuestionDefinition} from '@/scenariomodel/types';
import {createAppStore} from '@/shell/testing';

import {
  answerInfection,
  answerOrders,
  catchUpOnInfection,
  catchUpOnSeverity,
  chooseRecord,
  chooseVitals,
  fillFromRecord,
  handleEvaluateSevSepAnser,
  handleSirsTestAnswer,
  handleSixHourAnswer,
  handleThreeHourAnswer,
  type TakeAnswers,
} from './answering';
import {timeZeroOf} from './event';
import {fillEvaluated, fillScreening, fillSeverity, fillSixHours} from './fromRecord';

/**
 * The two kinds of sepsis events: the first is answered by hand, the second is also fed from the
 * medical record.
 */
const [PLAIN, FED] = [1, 6];
const at = (hour: number) => `2024-03-05T${String(hour).padStart(2, '0')}:00:00Z`;
/**
 * The readings of a set share one time and come as temperature, pulse, breaths. So slice(0, 2)
 * leaves out the breaths, and slice(1, 2) keeps the pulse alone.
 */
const set = (hour: number, temperature: string, pulse: string, breaths: string) =>
  [temperature, pulse, breaths].map((reading, place) => ({
    vitals_type_id: [1, 2, 4][place],
    reading,
    read_at: at(hour),
  }));
/**
 * The hour is also the LabID. Two results of one kind and hour are therefore the same sample with
 * a corrected value, while another hour makes another sample.
 */
const result = (InternalAnalyteID: number, Value: string, hour: number) => ({
  ...{InternalAnalyteID, Value},
  LabDate: at(hour),
  LabID: hour,
});
/**
 * As the tests expect it, 15 gives answer 0 (raised), 8 gives answer 2 (not raised), and 1 means
 * that the count is pending.
 */
const whiteCount = (Value: string, hour = 12) => result(9, Value, hour);
/**
 * The answers have three grades: 1.9 gives 0, 2.4 gives 1 and 4.4 gives 2, which is the grade of a
 * shock.
 */
const lactate = (Value: string, hour: number) => result(6, Value, hour);

function open(typeId: number, record: object = {}) {
  const app = createAppStore();
  app.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  app.operations.setSepsisMetadata(sepsisProtocol);
  app.operations.create({typeId, ownerId: 7});
  app.operations.setFullPatient(record);
  const event = () => app.getState().scenario;
  const named = (name: string): QuestionDefinition =>
    event()
      .steps.flatMap((step) => step.questions)
      .find((question) => question.name === name)!;
  // Each entry is dispatched by itself, in the order of the keys, like one tap after another. The
  // order matters where answers exclude each other.
  const enter = (take: TakeAnswers, inputs: Record<string, unknown>) =>
    Object.entries(inputs).forEach(([name, value]) => app.dispatch(take([{question: named(name), value}])));
  const answerTo = (name: string) => event().answers[named(name).id]?.answer;
  // One id for each step, null while it is undecided. Step one gives 1 for SIRS, 2 for none and 3
  // while the white cells are pending; step two 4 for an infection and 5 for none; step three 7
  // for a severe sepsis, 12 for none and 8 for a shock, which is also the 8 of step four.
  const outcomes = () =>
    (['One', 'Two', 'Three', 'Four'] as const).map(
      (step) => event().answers[`step${step}Outcome`]?.id ?? null,
    );
  /** As the page does whenever it opens. */
  const fill = () => app.dispatch(fillFromRecord(event().steps[0]!.questions, handleSirsTestAnswer));
  return {...app, event, named, enter, answerTo, outcomes, fill};
}

/**
 * Two criteria are met, temperature and pulse, which is just enough for SIRS. Taking one back is
 * enough to undo it.
 */
const HAS_SIRS = {Temperature: true, HeartRate: true, RespirationRate: false, WBCcount: 2};

test('another set of vitals keeps what was found about infection and severity', () => {
  const {dispatch, enter, fill, outcomes, event, answerTo} = open(FED, {
    vitals: [...set(10, '98', '120', '26'), ...set(11, '102', '80', '26')],
    labs: [whiteCount('8')],
  });
  fill();
  enter(answerInfection, {GUInfectionPresent: [0]});
  enter(handleEvaluateSevSepAnser, {HypotensionSevere: true, LactateSevere: 0});
  // The page has taken the later set, of 11: temperature and breaths are met there, and time zero
  // is the time of that set.
  expect(outcomes()).toEqual([1, 4, 7, null]);
  expect(new Date(timeZeroOf(event())!)).toEqual(new Date(at(11)));

  // temperature alone would leave one criterion for a moment
  dispatch(chooseVitals(at(10)));
  expect(['Temperature', 'HeartRate', 'RespirationRate'].map(answerTo)).toEqual([false, true, true]);
  // The set of 10 meets pulse and breaths instead. It has to be taken as a whole: a moment with
  // one criterion would mean no SIRS and clear the later steps.
  expect(outcomes()).toEqual([1, 4, 7, null]);
  expect(new Date(timeZeroOf(event())!)).toEqual(new Date(at(10)));
});

describe('newer vitals that are worse', () => {
  // Some of the tests below freeze the clock, and the next one must not inherit that.
  afterEach(() => jest.useRealTimers());
  const pressure = (hour: number, reading: string) => ({vitals_type_id: 5, reading, read_at: at(hour)});
  // Nothing in CALM meets a criterion; in SICK, an hour later, all three vitals do, and the
  // pressure is low.
  const CALM = [...set(9, '98', '80', '16'), pressure(9, '130/80')];
  const SICK = [...set(10, '103.2', '134', '30'), pressure(10, '82/40')];

  /** Opens the page, and answers its question, if it has one. */
  const visit = (app: ReturnType<typeof open>, opens: typeof fillScreening, choice: 'Yes' | 'No') => {
    // Dialogs of earlier visits may still be open, so the new one is found by its place after
    // them.
    const before = openDialogs().length;
    app.dispatch(opens());
    // The list of steps fills too, so it is run after the page. Both together may ask at most one
    // question, which the next expectation checks.
    app.dispatch(fillEvaluated(opens === fillSeverity));
    const asked: any = openDialogs()[before];
    expect(openDialogs().length - before).toBe(asked ? 1 : 0);
    if (asked) closeDialog(asked, asked.buttons.find(({text}: {text: string}) => text === choice).onPress);
    // The title, or undefined if nothing was asked. Then the choice that the test passed has had
    // no effect.
    return asked?.title;
  };
  const screened = (vitals: object[], labs = [whiteCount('8')]) => {
    const app = open(FED, {vitals, labs});
    // The first readings have no answers to replace, so they must be taken without a question.
    expect(visit(app, fillScreening, 'Yes')).toBeUndefined();
    return {...app, refresh: (newer: object[]) => app.operations.setFullPatient({vitals: newer, labs})};
  };

  test('are asked about once, and replace the old ones if somebody wants them', () => {
    const app = screened(CALM);
    expect(app.outcomes()[0]).toBe(2);
    app.refresh([...CALM, ...SICK]);
    // A refused set is not offered again: the second visit stays silent although it would say yes,
    // and the outcome is still 2.
    expect(visit(app, fillScreening, 'No')).toBe('New Patient Data');
    expect(visit(app, fillScreening, 'Yes')).toBeUndefined();
    expect(app.outcomes()[0]).toBe(2);

    app.refresh([...CALM, ...SICK, ...set(11, '103.2', '80', '30')]);
    expect(visit(app, fillScreening, 'Yes')).toBe('New Patient Data');
    // The pulse is false because the newest one is 80. The 134 of 10 o'clock was refused and is no
    // longer the latest.
    expect(['Temperature', 'HeartRate', 'RespirationRate'].map(app.answerTo)).toEqual([true, false, true]);
    expect([app.outcomes()[0], new Date(timeZeroOf(app.event())!)]).toEqual([1, new Date(at(11))]);

    app.dispatch(chooseVitals(at(9))); // the newer ones stood beside them
    expect(visit(app, fillScreening, 'Yes')).toBeUndefined();
  });

  test('that nobody has answered are asked about again, by one question at a time', () => {
    const app = screened(CALM);
    visit(app, fillSeverity, 'Yes');
    const titles = (vitals: object[]) => {
      app.refresh(vitals);
      app.dispatch(fillEvaluated());
      return openDialogs().map(({message}) => message?.split('\n').at(-1));
    };
    const lower = [...CALM, pressure(10, '82/44')];
    // The same readings twice leave one open dialog, and a still lower pressure replaces it
    // instead of adding a second.
    expect([titles(lower), titles(lower)]).toEqual([['BP 82/44'], ['BP 82/44']]);
    expect(titles([...lower, pressure(11, '76/40')])).toEqual(['BP 76/40']);
    cancelDialogs(); // as the phone does when it locks
    // A dialog that was closed without a choice counts as not answered, unlike a "no", so the
    // question comes again.
    expect([visit(app, fillSeverity, 'Yes'), app.answerTo('HypotensionSevere')]).toEqual([
      'New Patient Data',
      true,
    ]);
  });

  // At 9 the pulse of 96 is the only criterion met, so the outcome is 2. Time zero is when a
  // second one joins it: in the second row that is the count of 14, not the later one of 16.
  test.each<[string, object[], object[]]>([
    ['vitals and white cells', set(14, '102.2', '118', '24'), [whiteCount('17', 14)]],
    ['white cells alone', [], [whiteCount('15', 14), whiteCount('17', 16)]],
    ['vitals alone', set(14, '102.2', '118', '24'), []],
  ])('begin time zero when they show SIRS: %s', (_, later, counts) => {
    const early = set(9, '98.9', '96', '16');
    const app = screened(early, [whiteCount('9.4', 9)]);
    expect(app.outcomes()[0]).toBe(2);
    app.operations.setFullPatient({
      vitals: [...early, ...later],
      labs: [whiteCount('9.4', 9), ...counts],
    });
    expect(visit(app, fillScreening, 'Yes')).toBe('New Patient Data');
    expect([app.outcomes()[0], new Date(timeZeroOf(app.event())!)]).toEqual([1, new Date(at(14))]);
  });

  // At 9 only the pulse is met, and the pending count stands in for the second criterion, so time
  // zero is 9 at first. A count of 7.4 takes that away, and SIRS then begins with the vitals of
  // 14, whether the count was drawn before or after them.
  test.each([
    ['that came before them', [10]],
    ['that comes after them', [undefined, 15]],
  ])('begin time zero if only a pending white-cell count spoke for SIRS: one %s', (_, counted) => {
    const early = set(9, '98.6', '96', '16');
    const app = screened(early, []);
    expect(new Date(timeZeroOf(app.event())!)).toEqual(new Date(at(9)));
    for (const hour of counted) {
      const labs = hour ? [whiteCount('7.4', hour)] : [];
      app.operations.setFullPatient({vitals: [...early, ...set(14, '102.2', '118', '24')], labs});
      // This page fills nothing itself, so only the list of steps is at work here.
      visit(app, () => () => undefined, 'Yes');
    }
    expect([app.outcomes()[0], new Date(timeZeroOf(app.event())!)]).toEqual([1, new Date(at(14))]);
  });

  test('a pending white-cell count that speaks for SIRS, typed by hand, leaves time zero alone', () => {
    const app = screened(set(9, '98.6', '96', '16'), []);
    // The count now really is a second criterion beside the pulse of 9, so there is no reason to
    // move time zero.
    app.enter(handleSirsTestAnswer, {WBCcount: 0});
    expect([app.outcomes()[0], new Date(timeZeroOf(app.event())!)]).toEqual([1, new Date(at(9))]);
  });

  describe('replace what they are worse than', () => {
    const CRITERIA = ['Temperature', 'HeartRate', 'RespirationRate'];
    // Pairs each answer with the reading that is kept beside it, so that a right answer with the
    // wrong reading is noticed.
    const shown = (app: ReturnType<typeof open>) =>
      CRITERIA.map((name) => [app.answerTo(name), app.event().custom.vitals?.[app.named(name).id]?.reading]);

    test.each([
      ['complete', set(9, '99.1', '96', '16')],
      ['without respiration rate', set(9, '99.1', '96', '16').slice(0, 2)],
    ])('in a set that was %s', (_, early) => {
      const app = screened(early);
      // The pulse of 118 is followed by one of 88, alone, at 11. The newest is what counts, and it
      // is no worse than 96, so 96 stays while temperature and breaths come from 10 o'clock.
      app.refresh([...early, ...set(10, '102.2', '118', '28'), ...set(11, '', '88', '').slice(1, 2)]);
      expect(visit(app, () => () => undefined, 'Yes')).toBe('New Patient Data');
      expect(shown(app)).toEqual([
        [true, '102.2'],
        [true, '96'],
        [true, '28'],
      ]);
    });

    test('and what was missing, also where nothing is worse', () => {
      const early = set(9, '99.1', '96', '16').slice(0, 2);
      const app = screened(early);
      expect(visit(app, fillScreening, 'Yes')).toBeUndefined();
      // Only the missing breaths are taken. 98.6 and 92 are no worse than what stands, so those
      // two keep their readings, and time zero becomes 10, when the second criterion was met.
      app.refresh([...early, ...set(10, '98.6', '92', '26')]);
      expect([visit(app, fillScreening, 'Yes'), shown(app)]).toEqual([
        'New Patient Data',
        [
          [false, '99.1'],
          [true, '96'],
          [true, '26'],
        ],
      ]);
      expect([app.outcomes()[0], new Date(timeZeroOf(app.event())!)]).toEqual([1, new Date(at(10))]);
    });

    test('but not what somebody has found since', () => {
      jest.useFakeTimers({now: new Date(at(11))});
      const early = set(9, '99.1', '96', '24');
      const app = screened(early);
      // Pressed at 11, so it is newer than the 28 charted at 10 and stands. The 28 charted at 12
      // is later than the press and does replace it.
      app.enter(handleSirsTestAnswer, {RespirationRate: false});
      app.refresh([...early, ...set(10, '102.2', '88', '28')]);
      expect(visit(app, fillScreening, 'Yes')).toBe('New Patient Data');
      expect(shown(app).map(([answer]) => answer)).toEqual([true, true, false]);

      app.enter(answerInfection, {SkinInfectionPresent: [1]});
      app.refresh([...early, ...set(12, '98', '80', '28')]);
      expect(visit(app, fillScreening, 'Yes')).toBe('New Patient Data');
      expect([shown(app).map(([answer]) => answer), app.outcomes()[0]]).toEqual([[true, true, true], 1]);
    });
  });

  test('fill the page without a question where the first readings were of other kinds', () => {
    const weight = {vitals_type_id: 13, reading: '70000', read_at: at(8)};
    // Neither a weight nor a pressure answers a SIRS criterion. The later set therefore replaces
    // nothing, and is taken without a question or a warning.
    for (const early of [[weight], [weight, pressure(8, '130/80')]]) {
      const app = screened(early);
      expect(visit(app, fillSeverity, 'Yes')).toBeUndefined();
      app.refresh([...early, ...set(10, '102.4', '121', '28')]);
      expect(visit(app, fillScreening, 'No')).toBeUndefined();
      expect([app.outcomes()[0], new Date(timeZeroOf(app.event())!)]).toEqual([1, new Date(at(10))]);
      expect(app.event().custom.VITAL_WARNING_MESSAGE).toBeFalsy();
    }
  });

  // Worse means that an answer would change for the worse, not that a number is higher: 104 after
  // 103 meets the same criterion and asks nothing. Readings from before the set in use do not
  // count at all.
  test.each<[string, object[]]>([
    ['better', set(10, '98', '80', '16')],
    ['as bad', set(10, '104', '80', '16')],
    ['older', set(8, '98', '134', '30')],
  ])('are no others: %s', (_, others) => {
    const vitals = set(9, '103', '80', '16');
    const app = screened(vitals);
    app.refresh([...vitals, ...others]);
    expect(visit(app, fillScreening, 'Yes')).toBeUndefined();
  });

  test('a lower blood pressure is asked about where the severity is evaluated', () => {
    const app = screened(CALM);
    const kept = () => app.event().custom.vitals?.[app.named('HypotensionSevere').id]?.reading;
    expect([visit(app, fillSeverity, 'Yes'), kept()]).toEqual([undefined, '130/80']);
    app.enter(handleEvaluateSevSepAnser, {CreatinineSevere: true});
    app.refresh([...CALM, pressure(10, '140/90')]);
    expect(visit(app, fillSeverity, 'Yes')).toBeUndefined();
    // Refused, so 130/80 is kept and the same reading asks no more. The one of 12 o'clock is
    // another reading and asks again.
    app.refresh([...CALM, pressure(11, '82/40')]);
    expect([visit(app, fillSeverity, 'No'), kept()]).toEqual(['New Patient Data', '130/80']);
    expect(visit(app, fillSeverity, 'Yes')).toBeUndefined();
    app.refresh([...CALM, pressure(12, '80/40')]);
    expect([visit(app, fillSeverity, 'Yes'), kept()]).toEqual(['New Patient Data', '80/40']);
    // Accepting a pressure must not touch the creatinine that was answered by hand.
    expect(['HypotensionSevere', 'CreatinineSevere'].map(app.answerTo)).toEqual([true, true]);
  });

  test('results are asked about too, and a lactate that was taken is not measured again', () => {
    const labs = [whiteCount('8', 7), lactate('1.4', 7)];
    const app = screened([...SICK.slice(0, 3), pressure(9, '130/80')], labs);
    app.enter(answerInfection, {SkinInfectionPresent: [1]});
    const shown = () => ['WBCcount', 'LactateSevere', 'RemeasureLactateShockTreatment'].map(app.answerTo);
    expect([visit(app, fillSeverity, 'Yes'), shown()]).toEqual([undefined, [2, 0, undefined]]);
    app.operations.setFullPatient({
      vitals: CALM,
      labs: [...labs, whiteCount('18.2', 10), lactate('5.2', 10)],
    });
    expect(visit(app, fillScreening, 'Yes')).toBe('New Patient Data');
    // The lactate of 10 o'clock has replaced the first one, so it must not also answer the repeat.
    expect([visit(app, fillSixHours, 'Yes'), shown()]).toEqual([undefined, [0, 2, undefined]]);

    const measured = [...labs, lactate('5.2', 10), lactate('1.9', 12)];
    app.operations.setFullPatient({vitals: CALM, labs: measured});
    // 1.9 at 12 is later than the first lactate and fills the empty repeat without a question. The
    // 4.4 of 13 is worse than that answer, so it has to ask.
    expect([visit(app, fillSixHours, 'Yes'), shown()]).toEqual([undefined, [0, 2, 0]]);
    app.operations.setFullPatient({vitals: CALM, labs: [...measured, lactate('4.4', 13)]});
    expect([visit(app, fillSixHours, 'Yes'), shown()]).toEqual(['New Patient Data', [0, 2, 2]]);
  });

  test('are named in the question, which comes on the list of steps too; a "no" stands', () => {
    const vitals = [...CALM, pressure(9, '132/70')];
    const labs = [whiteCount('8', 7), lactate('1.3', 7), result(4, '0.8', 7)];
    const app = screened(vitals, labs);
    app.enter(answerInfection, {SkinInfectionPresent: [1]});
    app.dispatch(fillSeverity());
    /** What the question names on the list of steps. */
    const refresh = (choice: 'Yes' | 'No') => {
      // Here only the list of steps runs, and the last line of the message names the readings in
      // question.
      const before = openDialogs().length;
      app.dispatch(fillEvaluated());
      const asked: any = openDialogs()[before];
      if (asked) closeDialog(asked, asked.buttons.find(({text}: {text: string}) => text === choice).onPress);
      return asked?.message.split('\n').at(-1);
    };
    expect(refresh('Yes')).toBeUndefined();
    const worse = {vitals: [...vitals, pressure(10, '78/40')], labs: [...labs, result(4, '2.6', 10)]};
    app.operations.setFullPatient(worse);
    // One question names both readings, and one "no" refuses both.
    expect([refresh('No'), refresh('Yes')]).toEqual(['Creatinine 2.6, BP 78/40', undefined]);
    app.operations.setFullPatient({...worse, labs: [...worse.labs, lactate('5.0', 11)]});
    // Only the new lactate is named; what was refused before does not come back with it.
    expect([refresh('Yes'), refresh('Yes')]).toEqual(['Lactate 5.0', undefined]);
    app.operations.setFullPatient({vitals, labs: [...labs, result(1, '0.4', 12), result(4, '0.9', 12)]});
    expect(refresh('Yes')).toBeUndefined(); // changes nothing
    // The refused pressure is still false, and the accepted lactate stays at 2 although the last
    // record no longer contains it.
    expect(['HypotensionSevere', 'LactateSevere'].map(app.answerTo)).toEqual([false, 2]);
  });

  test('only a later lactate than the first one stands as the repeat', () => {
    const labs = [whiteCount('8', 7), lactate('2.4', 9)];
    const app = screened([...SICK.slice(0, 3), pressure(9, '132/70')], labs);
    const shown = () => {
      const names = ['LactateSevere', 'RemeasureLactateShockTreatment'];
      return names.map((name) => [
        app.answerTo(name),
        app.event().custom.vitals?.[app.named(name).id]?.Value,
      ]);
    };
    const refresh = (...newer: object[]) => {
      // The list grows from call to call, as a record does, so earlier samples remain beside the
      // new one.
      labs.push(...(newer as typeof labs));
      app.operations.setFullPatient({vitals: CALM, labs});
    };
    app.enter(answerInfection, {SkinInfectionPresent: [1]});
    app.dispatch(fillSeverity());
    refresh(lactate('1.8', 10));
    app.dispatch(fillSixHours());
    expect(shown()).toEqual([
      [1, '2.4'],
      [0, '1.8'],
    ]);

    const chosen = lactate('6.2', 11);
    refresh(chosen);
    // The user makes the lactate of 11 the first one. The 1.8 of 10 is now older than the first
    // and can no longer be its repeat, so that answer and remeasureLactate are cleared.
    app.dispatch(chooseRecord(app.named('LactateSevere'), chosen, handleEvaluateSevSepAnser));
    app.dispatch(fillSixHours());
    expect(shown()).toEqual([
      [2, '6.2'],
      [undefined, undefined],
    ]);
    expect(app.event().custom.remeasureLactate).toBe(-1);

    refresh(lactate('3.1', 12));
    app.dispatch(fillSixHours());
    // The 3.1 of 12 belongs to the repeat, so the page of the first lactate must not ask about it.
    expect(visit(app, fillSeverity, 'Yes')).toBeUndefined();
    expect(shown()).toEqual([
      [2, '6.2'],
      [1, '3.1'],
    ]);
  });

  test('a pressure that was charted alone is taken, and a worse one asked about', () => {
    const app = screened(CALM.slice(0, 3));
    // The pressure was charted an hour before the vitals in use, but its question has no answer
    // yet, so it is taken without asking.
    app.refresh([...CALM.slice(0, 3), pressure(8, '124/70')]);
    expect([visit(app, fillSeverity, 'Yes'), app.answerTo('HypotensionSevere')]).toEqual([undefined, false]);
    app.refresh([...CALM.slice(0, 3), pressure(10, '84/50')]);
    expect([visit(app, fillSeverity, 'Yes'), app.answerTo('HypotensionSevere')]).toEqual([
      'New Patient Data',
      true,
    ]);
  });

  test('a result that was drawn before somebody pressed "pending" is taken when it is accepted', () => {
    jest.useFakeTimers({now: new Date(at(11))});
    const app = screened(CALM, [whiteCount('8', 7)]);
    // "Pending" is no finding. An answer by hand at 11 would outlast a result of 10, but here the
    // result is offered, and accepting it gives 0.
    app.enter(handleSirsTestAnswer, {WBCcount: 1});
    app.operations.setFullPatient({vitals: CALM, labs: [whiteCount('18.2', 10)]});
    expect([visit(app, fillScreening, 'Yes'), app.answerTo('WBCcount')]).toEqual(['New Patient Data', 0]);
  });

  test('a result is asked about although a later sample was spoilt', () => {
    // The last sample has no number, so the 2.6 before it must still count as the newest
    // creatinine.
    const labs = [whiteCount('8', 7), result(4, '2.6', 9), result(4, 'hemolyzed', 10)];
    const app = screened(CALM, labs);
    expect([visit(app, fillSeverity, 'Yes'), app.answerTo('CreatinineSevere')]).toEqual([
      'New Patient Data',
      true,
    ]);
  });

  test('are asked about also where the respiration rate is missing, each reading for itself', () => {
    const app = screened(CALM);
    // No complete set is charted after 9, so each reading is judged alone: the temperature of 10,
    // the pulse of 11, and the old breaths. Both criteria are met from 11 on, which becomes time
    // zero.
    app.refresh([...CALM, ...set(10, '102.9', '124', '').slice(0, 2), ...set(11, '', '118', '').slice(1, 2)]);
    expect(visit(app, fillScreening, 'Yes')).toBe('New Patient Data');
    expect(['Temperature', 'HeartRate', 'RespirationRate'].map(app.answerTo)).toEqual([true, true, false]);
    expect([app.outcomes()[0], new Date(timeZeroOf(app.event())!)]).toEqual([1, new Date(at(11))]);
    // The time of the chosen set stays at 9, because single readings are not a set.
    expect(app.event().custom.VITAL_SET_TIME).toBe(at(9));
    expect(visit(app, fillScreening, 'Yes')).toBeUndefined();
  });

  test('that somebody has refused answer nothing later, and stand beside the answer', () => {
    jest.useFakeTimers({now: new Date(at(8))});
    const app = open(FED);
    const criteria = {Temperature: true, HeartRate: false, RespirationRate: false, WBCcount: 1};
    app.enter(handleSirsTestAnswer, criteria);
    const record = {vitals: set(9, '103', '130', '16'), labs: [whiteCount('8.1', 9)]};
    app.operations.setFullPatient(record);
    expect(visit(app, () => () => undefined, 'No')).toBe('New Patient Data');
    // The refusal was given on the list of steps, but it also holds on the page. Even the pending
    // count is not filled, and 8.1 only stands beside it.
    expect(visit(app, fillScreening, 'Yes')).toBeUndefined();
    expect(Object.keys(criteria).map(app.answerTo)).toEqual(Object.values(criteria));
    expect(app.event().custom.vitals?.[app.named('WBCcount').id]?.Value).toBe('8.1');
    expect(app.outcomes()[0]).toBe(3);
    // A sample that nobody has refused may ask again, and this one settles the pending count.
    app.operations.setFullPatient({...record, labs: [...record.labs, whiteCount('15', 10)]});
    expect([visit(app, fillScreening, 'Yes'), app.answerTo('WBCcount')]).toEqual(['New Patient Data', 0]);
  });

  describe('of the lactate', () => {
    const NAMES = ['LactateSevere', 'RemeasureLactateShockTreatment'];
    // Leads to a severe sepsis with its treatment entered and a first lactate of grade 1, from the
    // record or by hand. By hand it is entered before the page fills, so that the page finds it
    // answered.
    const severe = (first: 'record' | 'hand', ...labs: object[]) => {
      jest.useFakeTimers({now: new Date(at(10))});
      const app = open(FED, {vitals: [...SICK.slice(0, 3), pressure(9, '120/80')], labs});
      app.dispatch(fillScreening());
      app.enter(answerInfection, {SkinInfectionPresent: [1]});
      if (first === 'hand') app.enter(handleEvaluateSevSepAnser, {LactateSevere: 1});
      app.dispatch(fillSeverity());
      for (const name of ['BloodCulturesTreatment', 'AdministerAntibioticsTreatment', 'IVFluidsInitiated'])
        app.enter(handleThreeHourAnswer, {[name]: true});
      expect(app.outcomes()).toEqual([1, 4, 7, null]);
      const refresh = (...newer: object[]) => app.operations.setFullPatient({labs: [...labs, ...newer]});
      const isTreated = () => Boolean(app.event().answers.threeHourBundleCompleteOutcome);
      return {...app, refresh, isTreated};
    };

    // The first lactate and the repeat may each come from the record or from a person; all four
    // ways must end alike.
    test.each([
      ['record', 'by hand'],
      ['record', 'not'],
      ['hand', 'by hand'],
      ['hand', 'not'],
    ] as const)(
      'a shock that comes after a severe sepsis is its repeat: first by %s, repeated %s',
      (first, repeated) => {
        const labs = first === 'record' ? [whiteCount('8', 7), lactate('2.8', 9)] : [whiteCount('8', 7)];
        const app = severe(first, ...labs);
        jest.setSystemTime(new Date(at(12)));
        if (repeated === 'by hand') app.enter(handleSixHourAnswer, {RemeasureLactateShockTreatment: 0});
        // Drawn after the first lactate and after a repeat entered at 12, so it belongs to the
        // repeat. Step three stays at 7, step four becomes 8, and the finished treatment is not
        // opened again, which would happen if it replaced the first.
        app.refresh(lactate('4.4', 13));
        expect(visit(app, () => () => undefined, 'Yes')).toBe('New Patient Data');
        expect([NAMES.map(app.answerTo), app.outcomes(), app.isTreated()]).toEqual([
          [1, 2],
          [1, 4, 7, 8],
          true,
        ]);
        // Opening both pages again must not move the result to the other question.
        app.dispatch(fillSeverity());
        app.dispatch(fillSixHours());
        expect([visit(app, fillSeverity, 'Yes'), NAMES.map(app.answerTo)]).toEqual([undefined, [1, 2]]);
        app.enter(answerInfection, {NoneOfThesePresent: true}); // a wrong tap
        expect(visit(app, fillSeverity, 'Yes')).toBeUndefined();
      },
    );

    test('a "no" to the repeat stands on its page', () => {
      const app = severe('record', whiteCount('8', 7), lactate('2.8', 9));
      app.refresh(lactate('4.4', 13));
      expect(visit(app, () => () => undefined, 'No')).toBe('New Patient Data');
      // Without the refusal this page would have filled the empty repeat by itself.
      expect([visit(app, fillSixHours, 'Yes'), NAMES.map(app.answerTo)]).toEqual([undefined, [1, undefined]]);
    });

    test('a result that the laboratory corrects is asked about, either way', () => {
      const app = severe('record', whiteCount('8', 7), lactate('2.8', 9));
      const corrected = (value: string) => {
        // The hour, and with it the LabID, stays the same, so this is the old sample with a new
        // value. Unlike a newer sample, it is asked about also when it is better: 4.8 leads to 8,
        // and 1.8 back to 12.
        app.operations.setFullPatient({labs: [whiteCount('8', 7), lactate(value, 9)]});
        return [visit(app, fillSeverity, 'Yes'), app.answerTo('LactateSevere'), app.outcomes()[2]];
      };
      expect(corrected('4.8')).toEqual(['New Patient Data', 2, 8]);
      expect(corrected('4.8')).toEqual([undefined, 2, 8]);
      expect(corrected('1.8')).toEqual(['New Patient Data', 0, 12]);
    });
  });

  test('time zero stays when they are accepted', () => {
    const early = set(9, '103', '120', '16');
    const app = screened(early);
    // Temperature and pulse made SIRS at 9 already. Breaths that are met at 12 add a third
    // criterion, but no new beginning.
    app.refresh([...early, ...set(12, '103', '120', '30')]);
    expect(visit(app, fillScreening, 'Yes')).toBe('New Patient Data');
    expect([app.answerTo('RespirationRate'), new Date(timeZeroOf(app.event())!)]).toEqual([
      true,
      new Date(at(9)),
    ]);
  });

  test('never replace what somebody has found after them', () => {
    jest.useFakeTimers({now: new Date(at(11))});
    const app = screened(CALM);
    app.dispatch(fillSeverity());
    app.enter(handleSirsTestAnswer, {Temperature: true, HeartRate: true});
    app.enter(handleEvaluateSevSepAnser, {HypotensionSevere: true, CreatinineSevere: true});
    // Charted an hour before the answers by hand. The better values must lose against these, while
    // the breaths of 24 are worse than a charted answer and cause the question.
    const charted = [...set(10, '98', '80', '24'), pressure(10, '124/70')];
    app.operations.setFullPatient({
      vitals: [...CALM, ...charted],
      labs: [whiteCount('8'), result(4, '0.8', 10), result(1, '2.4', 10)],
    });
    expect(visit(app, fillScreening, 'Yes')).toBe('New Patient Data');
    visit(app, fillSeverity, 'Yes');
    const criteria = ['Temperature', 'HeartRate', 'RespirationRate', 'HypotensionSevere', 'CreatinineSevere'];
    expect(criteria.map(app.answerTo)).toEqual(criteria.map(() => true));
    // The breaths were met at 10, but the second criterion came only with the presses of 11.
    expect([app.outcomes()[0], new Date(timeZeroOf(app.event())!)]).toEqual([1, new Date(at(11))]);
  });
});

// All three sets meet all criteria, so only the chosen hour can move time zero.
test('once an infection is found, chosen vitals move time zero only earlier', () => {
  const {dispatch, enter, fill, event} = open(FED, {
    vitals: [9, 10, 14].flatMap((hour) => set(hour, '103.2', '134', '30')),
    labs: [whiteCount('8')],
  });
  const zeroAfter = (hour: number) => {
    dispatch(chooseVitals(at(hour)));
    return new Date(timeZeroOf(event())!);
  };
  fill();
  expect(zeroAfter(10)).toEqual(new Date(at(10)));
  // Before an infection is found, time zero follows the choice in both directions. Afterwards 14
  // leaves it at 10, and only 9 moves it.
  expect(zeroAfter(14)).toEqual(new Date(at(14)));
  expect(zeroAfter(10)).toEqual(new Date(at(10)));
  enter(answerInfection, {SkinInfectionPresent: [1]});
  expect(zeroAfter(14)).toEqual(new Date(at(10)));
  expect(zeroAfter(9)).toEqual(new Date(at(9)));
});

test('a refresh fills what no reading answers, and a pending white-cell count; the rest stays', () => {
  const {operations, enter, fill, answerTo, outcomes, event} = open(FED, {
    vitals: set(10, '98', '120', '16'),
  });
  fill();
  // One criterion and no count yet: the missing count is answered as pending, which gives outcome
  // 3 and not 2.
  expect([answerTo('WBCcount'), outcomes()[0], event().custom.stepMessages?.[0]]).toEqual([
    1,
    3,
    'PATIENT MAY HAVE SIRS. WBC RESULTS PENDING.',
  ]);
  enter(handleSirsTestAnswer, {RespirationRate: true});
  operations.setFullPatient({
    vitals: [...set(10, '98', '120', '16'), ...set(12, '102', '80', '16')],
    labs: [whiteCount('15')],
  });
  // This fill does not ask, so it may only add. The fever of 12 stays out because the temperature
  // has an answer, the breaths by hand remain, and only the pending count gives way to the 15.
  fill();
  expect(['Temperature', 'HeartRate', 'RespirationRate', 'WBCcount'].map(answerTo)).toEqual([
    false,
    true,
    true,
    0,
  ]);
  expect([outcomes()[0], event().custom.stepMessages?.[0], event().custom.buttonStates?.[0]]).toEqual([
    1,
    '',
    3,
  ]);
});

test('readings that the record has lost still give time zero', () => {
  const {operations, dispatch, fill, answerTo, event} = open(FED, {
    vitals: [...set(9, '98', '80', '16'), ...set(11, '102', '120', '26')],
  });
  fill();
  // The set of 11 is gone from the record. Its readings are kept with the event, and time zero is
  // worked out from those.
  operations.setFullPatient({vitals: set(9, '98', '80', '16'), labs: [whiteCount('15')]});
  fill();
  expect([answerTo('Temperature'), answerTo('WBCcount')]).toEqual([true, 0]);
  expect(new Date(timeZeroOf(event())!)).toEqual(new Date(at(11)));
  dispatch(chooseVitals(at(9)));
  // The set of 9 meets nothing, and the raised count alone is one criterion, so there is no time
  // zero.
  expect(timeZeroOf(event())).toBeUndefined();
});

test('a time zero that was chosen by hand outlives new vitals, until there is no infection', () => {
  const {operations, dispatch, enter, fill, event} = open(FED, {
    vitals: [...set(10, '102', '120', '26'), ...set(11, '102', '120', '26')],
  });
  fill();
  operations.setTimeZero(new Date(at(9)), {byHand: true});
  dispatch(chooseVitals(at(10)));
  expect(new Date(timeZeroOf(event())!)).toEqual(new Date(at(9)));
  // Without an infection the chosen time goes, and so does the mark that it was set by hand.
  // Otherwise a later time zero from the readings would be refused.
  enter(answerInfection, {NoneOfThesePresent: true});
  expect([timeZeroOf(event()), event().custom.TIME_ZERO_BY_HAND]).toEqual([undefined, false]);
});

describe('readings beside answers by hand', () => {
  const NOW = at(10);
  // Sets the clock to so many minutes after NOW, not further on from where it stands.
  const minutes = (count: number) => jest.setSystemTime(new Date(NOW).getTime() + count * 60_000);
  const CALM = {vitals: set(7, '98.6', '72', '14'), labs: [whiteCount('7.4', 7)]};
  const YES = {Temperature: true, HeartRate: true, RespirationRate: true};
  beforeEach(() => jest.useFakeTimers({now: new Date(NOW)}));
  afterEach(() => jest.useRealTimers());

  // The rows of the printed document by their keys, each with the answer, the reading shown beside
  // it and the time.
  const rows = ({event}: ReturnType<typeof open>) =>
    Object.fromEntries(
      buildPathwayDocument(event())
        .flatMap(({data}) => data)
        .map(({key, answer, vital, time}) => [key, [answer, vital, time]]),
    );

  test('old ones of a patient who is found later undo nothing, and stand in no document', () => {
    const app = open(FED);
    const {enter, outcomes, answerTo, event} = app;
    enter(handleSirsTestAnswer, {...YES, WBCcount: 2});
    enter(answerInfection, {SkinInfectionPresent: [1]});
    enter(handleEvaluateSevSepAnser, {HypotensionSevere: true, LactateSevere: 1, CreatinineSevere: true});
    const before = [outcomes(), event().custom.buttonStates];
    expect(before[0]).toEqual([1, 4, 7, null]);

    // This record is from 7 o'clock, three hours before the answers, so opening the pages must
    // change no outcome.
    app.operations.setFullPatient({
      vitals: [...CALM.vitals, {vitals_type_id: 5, reading: '122/76', read_at: at(7)}],
      labs: [...CALM.labs, lactate('1.1', 7), result(4, '0.8', 7)],
    });
    app.dispatch(fillSeverity());
    app.fill();
    expect([outcomes(), event().custom.buttonStates]).toEqual(before);
    expect(['HeartRate', 'HypotensionSevere', 'LactateSevere'].map(answerTo)).toEqual([true, true, 1]);
    // The readings are still kept, so that the pages can show them beside the answers.
    expect(Object.values(event().custom.vitals!).map((one) => one?.reading ?? one?.Value)).toEqual(
      expect.arrayContaining(['98.6', '72', '14', '122/76', '1.1', '0.8']),
    );
    // A reading that contradicts the answer is left out, and the row has the time of the press.
    // The white cells agree with it, so their count stands there with its own time.
    expect(rows(app)).toMatchObject({
      HeartRate: ['Yes', null, NOW],
      HypotensionSevere: ['Yes', null, NOW],
      LactateSevere: ['2-3.9', null, NOW],
      CreatinineSevere: ['Yes', null, NOW],
      WBCcount: ['No', '7.4 Count', at(7)], // says the same
    });
  });

  test('take their place when somebody chooses them', () => {
    const {dispatch, named, enter, answerTo} = open(FED, CALM);
    enter(handleSirsTestAnswer, {...YES, WBCcount: 0});
    enter(handleEvaluateSevSepAnser, {LactateSevere: 2});
    // An explicit choice outranks the times: readings of 7 replace answers of 10, which no fill
    // does.
    dispatch(chooseVitals(at(7)));
    dispatch(chooseRecord(named('WBCcount'), whiteCount('7.4', 7), handleSirsTestAnswer));
    dispatch(chooseRecord(named('LactateSevere'), whiteCount('1.1', 7), handleEvaluateSevSepAnser));
    expect([...Object.keys(YES), 'WBCcount', 'LactateSevere'].map(answerTo)).toEqual([
      ...[false, false, false],
      ...[2, 0],
    ]);
  });

  test('newer ones that are worse count: fever and a fast pulse after four times "no"', () => {
    const {operations, enter, fill, outcomes, event} = open(FED);
    enter(handleSirsTestAnswer, {Temperature: false, HeartRate: false, RespirationRate: false, WBCcount: 2});
    expect(outcomes()[0]).toBe(2);
    // Charted an hour after the four answers, so these readings may replace them, and time zero is
    // their hour.
    operations.setFullPatient({vitals: set(11, '102', '120', '14')});
    fill();
    expect([outcomes()[0], new Date(timeZeroOf(event())!)]).toEqual([1, new Date(at(11))]);
  });

  test('time zero is when SIRS was found, whatever is pressed again, and comes back after a wrong tap', () => {
    const {enter, fill, event} = open(FED, CALM);
    // Minutes from NOW to time zero, or undefined without one.
    const zero = () => {
      const time = timeZeroOf(event());
      return time && (new Date(time).getTime() - new Date(NOW).getTime()) / 60_000;
    };
    const press = (minute: number, name: string, value: boolean) => {
      minutes(minute);
      enter(handleSirsTestAnswer, {[name]: value});
      return zero();
    };
    fill();
    expect(press(0, 'Temperature', true)).toBeUndefined();
    // The second criterion is met in minute 1, and this stays time zero while two remain, even
    // when the pulse that completed them is taken back in minute 32.
    expect(press(1, 'HeartRate', true)).toBe(1);
    expect(press(2, 'RespirationRate', true)).toBe(1);
    expect(press(30, 'Temperature', true)).toBe(1);
    expect(press(31, 'HeartRate', true)).toBe(1);
    expect(press(32, 'HeartRate', false)).toBe(1);
    expect(press(33, 'RespirationRate', false)).toBeUndefined();
    // Back after one minute, so the earlier time zero returns. After twenty minutes it counts as a
    // new finding and begins at 60.
    expect(press(34, 'RespirationRate', true)).toBe(1);
    expect(press(40, 'RespirationRate', false)).toBeUndefined();
    expect(press(60, 'RespirationRate', true)).toBe(60); // no wrong tap any more
  });
});

test('the arrival clock follows its question', () => {
  const {enter, getState} = open(PLAIN);
  const clock = () => getState().sepsisTimer.TimeArrival;
  // A yes without a time leaves the clock at 0; it starts with the time and goes back to 0 with a
  // no.
  enter(handleSirsTestAnswer, {ArrivalTimer: true});
  expect(clock()).toBe(0);
  enter(handleSirsTestAnswer, {ArrivalTimer: at(10)});
  expect(clock()).toBe(new Date(at(10)).getTime());
  enter(handleSirsTestAnswer, {ArrivalTimer: false});
  expect(clock()).toBe(0);
});

test('signs of an infection, and that there are none, rule each other out', () => {
  const {enter, outcomes, event, named, answerTo} = open(PLAIN);
  enter(handleSirsTestAnswer, HAS_SIRS);
  // The last press wins: it clears both signs that came before it. The infection is left as null,
  // not removed.
  enter(answerInfection, {SkinInfectionPresent: [1], DrawSTATLactate: true, NoneOfThesePresent: true});
  expect(outcomes()[1]).toBe(5);
  expect([event().answers[named('SkinInfectionPresent').id], answerTo('DrawSTATLactate')]).toEqual([
    null,
    undefined,
  ]);
  // Taking back "none" brings no sign back, so the step is open again and not decided the other
  // way. An empty choice of signs does the same.
  enter(answerInfection, {NoneOfThesePresent: false});
  expect([outcomes()[1], event().custom.stepMessages?.[1]]).toEqual([null, 'EVALUATION IN PROGRESS']);
  enter(answerInfection, {SkinInfectionPresent: [1]});
  expect(outcomes()[1]).toBe(4);
  enter(answerInfection, {SkinInfectionPresent: []});
  expect([outcomes()[1], event().custom.stepMessages?.[1]]).toEqual([null, 'EVALUATION IN PROGRESS']);
});

test('signs that were entered first count once SIRS is decided', () => {
  const {dispatch, enter, outcomes} = open(PLAIN);
  enter(answerInfection, {SkinInfectionPresent: [1]});
  enter(handleSirsTestAnswer, HAS_SIRS);
  expect(outcomes()[1]).toBeNull();
  // The infection was entered while step one was undecided, and the later SIRS answers do not look
  // at it again. This operation does.
  dispatch(catchUpOnInfection());
  expect(outcomes()[1]).toBe(4);
});

describe('a wrong tap, taken back,', () => {
  function inShock(typeId = PLAIN) {
    // The vitals are only in the record and are not filled, so all answers below are given by
    // hand.
    const app = open(typeId, {vitals: set(11, '102', '120', '16')});
    app.enter(handleSirsTestAnswer, HAS_SIRS);
    app.enter(answerInfection, {SkinInfectionPresent: [1]});
    app.operations.setTimeZero(new Date(at(9)), {byHand: true});
    app.enter(answerAll, {DrawSTATLactate: true});
    app.enter(handleEvaluateSevSepAnser, {HypotensionSevere: true, LactateSevere: 0});
    app.enter(handleSixHourAnswer, {HypotensionDespiteTreatment: true});
    expect(app.outcomes()).toEqual([1, 4, 7, 8]);
    return app;
  }

  // Each row has the wrong tap, the right one, and the outcomes in between. A step that loses its
  // ground takes all later ones with it, and these must come back as well.
  test.each([
    ['no SIRS', handleSirsTestAnswer, {HeartRate: false}, {HeartRate: true}, [2, null, null, null]],
    [
      'no infection',
      answerInfection,
      {NoneOfThesePresent: true},
      {SkinInfectionPresent: [1]},
      [1, 5, null, null],
    ],
    [
      'no low pressure',
      handleEvaluateSevSepAnser,
      {HypotensionSevere: false},
      {HypotensionSevere: true},
      [1, 4, 12, null],
    ],
  ])('that meant %s leaves the shock and its clock as they were', (_, take, wrong, right, meant) => {
    for (const typeId of [PLAIN, FED]) {
      const {enter, outcomes, event, answerTo} = inShock(typeId);
      enter(take, wrong);
      expect(outcomes()).toEqual(meant);
      enter(take, right);
      expect(outcomes()).toEqual([1, 4, 7, 8]);
      expect(new Date(timeZeroOf(event())!)).toEqual(new Date(at(9)));
      // A time zero by hand comes back with its mark, and the order for a lactate that was cleared
      // on the way is there again.
      expect([answerTo('DrawSTATLactate'), event().custom.TIME_ZERO_BY_HAND]).toEqual([true, true]);
    }
  });

  test('may be taken back before the right row is tapped', () => {
    for (const typeId of [PLAIN, FED]) {
      const {enter, outcomes} = inShock(typeId);
      // A lactate of grade 2 turns step three itself into a shock, so 8 is expected there and not
      // 7.
      enter(handleEvaluateSevSepAnser, {LactateSevere: 2});
      enter(answerInfection, {NoneOfThesePresent: true});
      enter(answerInfection, {NoneOfThesePresent: false});
      enter(answerInfection, {SkinInfectionPresent: [1]});
      expect(outcomes().slice(0, 3)).toEqual([1, 4, 8]);
    }
  });

  test('is no wrong tap after an hour: an infection that comes later has a time zero of its own', () => {
    const {enter, outcomes, event} = inShock();
    enter(answerInfection, {NoneOfThesePresent: true});
    // Moves only Date.now by 3,600,000 milliseconds, and is undone before the checks. After that
    // hour neither the old time zero nor its mark may return.
    const now = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 3_600_000);
    enter(answerInfection, {SkinInfectionPresent: [1]});
    now.mockRestore();
    expect([outcomes()[1], timeZeroOf(event())]).toEqual([4, undefined]);
  });
});

test('a pressure that turns out to be low calls for a bolus, also where no lactate is to be had', () => {
  const {enter, dispatch, event, outcomes} = open(PLAIN);
  const isTreated = () => Boolean(event().answers.threeHourBundleCompleteOutcome);
  enter(handleSirsTestAnswer, HAS_SIRS);
  enter(answerInfection, {SkinInfectionPresent: [1]});
  enter(answerOrders, {NoneLab: true});
  enter(handleEvaluateSevSepAnser, {HypotensionSevere: false, MentalSevere: true});
  // Without a low pressure, cultures, antibiotics and fluids complete the treatment, as no lactate
  // can be had.
  enter(handleThreeHourAnswer, {BloodCulturesTreatment: true, AdministerAntibioticsTreatment: true});
  enter(handleThreeHourAnswer, {IVFluidsInitiated: true});
  expect([outcomes()[2], isTreated()]).toEqual([7, true]);
  enter(answerOrders, {NoneLab: false});
  enter(handleEvaluateSevSepAnser, {HypotensionSevere: true});
  enter(answerOrders, {NoneLab: true});
  // The pressure is low now, and the same three answers are no longer enough, so the treatment
  // must be open again.
  dispatch(catchUpOnSeverity());
  expect([outcomes()[2], isTreated()]).toEqual([7, false]);
});

// The press on "none" clears an ordered X-ray only in the event by hand. In the one fed by the
// record the order stays, but the lactate counts as not ordered in both.
test.each([
  ['by hand', PLAIN, undefined],
  ['from the medical record', FED, true],
])('labs that are not to be had, %s', (_, typeId, xRay) => {
  const {enter, event, answerTo} = open(typeId);
  enter(answerOrders, {XRayLab: true, LactateLab: true, NoneLab: true});
  expect([answerTo('XRayLab'), event().custom.lactateOrdered, event().custom.labsUnavailable]).toEqual([
    xRay,
    false,
    true,
  ]);
  // Ordering a lactate contradicts "none", so that answer goes and both marks turn round.
  enter(answerOrders, {LactateLab: true});
  expect([answerTo('NoneLab'), event().custom.lactateOrdered, event().custom.labsUnavailable]).toEqual([
    undefined,
    true,
    false,
  ]);
});

test('an organ that fails takes back that none does', () => {
  const {enter, answerTo} = open(PLAIN);
  // The entries are pressed in this order, so the failing organ comes last and removes "none".
  // Pressed the other way round below, "none" removes the organ.
  enter(handleEvaluateSevSepAnser, {NonePresentSevere: true, MentalSevere: true});
  expect(['NonePresentSevere', 'MentalSevere'].map(answerTo)).toEqual([undefined, true]);
  enter(handleEvaluateSevSepAnser, {NonePresentSevere: true});
  expect(['NonePresentSevere', 'MentalSevere'].map(answerTo)).toEqual([true, undefined]);
});

test('the bolus follows the weight, and a late shock the treatment', () => {
  const {enter, event, answerTo, outcomes} = open(PLAIN);
  // 30 ml for each kilogram: 70 times 30 gives 2100. An empty weight removes the calculation
  // instead of giving a bolus of 0.
  enter(handleThreeHourAnswer, {PatientWeight: '70'});
  expect([answerTo('FluidCalculation'), event().custom.patientWeight]).toEqual([
    '2100 mls NS or LR bolus',
    '70',
  ]);
  enter(handleThreeHourAnswer, {PatientWeight: ''});
  expect(answerTo('FluidCalculation')).toBeUndefined();
  enter(handleSixHourAnswer, {HypotensionDespiteTreatment: true});
  expect([event().custom.persistentHypotension, outcomes()[3]]).toEqual([true, 8]);
  // The pressure no longer speaks for a shock, and a repeated lactate of grade 1 does not either,
  // so step four is undecided again.
  enter(handleSixHourAnswer, {HypotensionDespiteTreatment: false, RemeasureLactateShockTreatment: 1});
  expect(outcomes()[3]).toBeNull();
});
