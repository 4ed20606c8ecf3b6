/*
 * Runs the Interventions entries and groups against a fresh store under a fixed clock. A press
 * either stores an answer at once or collects it, and a save or commit then moves what was
 * collected into the scenario, where the checks read it back. Opening a scenario decides which
 * patient a collection belongs to, so the helpers look up the current scenario each time they are
 * called. The last tests let two users act on a running code at set seconds and compare the rows
 * that the event document makes of it.
 */
import {getInitialCB} from '@/protocols';
import {
  airwayAdded,
  airwayChoice,
  counterStep,
  countShock,
  onTeamArrivalButtonPress,
  siteAdded,
  siteChoice,
} from '@/questiontypes/operations';
import {phaseRows, phasesOf, sortedRows} from '@/scenariomodel/document/phases';
import {answersThatStand} from '@/scenariomodel/document/standing';
import {startScenario} from '@/scenariomodel/scenario/state';
import type {QuestionDefinition, ScenarioAnswers} from '@/scenariomodel/types';
import {questionOf} from '@/scenariomodel/utils';
import {createAppStore} from '@/shell/testing';

import {
  addPupil,
  canAddPupil,
  canSaveComaScale,
  canSaveGagReflex,
  canSavePupils,
  commitHeartRhythms,
  leavePupil,
  press,
  saveComaScale,
  saveGroup,
} from './entries';
import {codeNow, interventionsOf, offeredGroups, questionsOf, shownGroup, wayBack} from './groups';

/**
 * Both the fake clock and the expected times use this text. Times that the code stamps itself are
 * compared with it as text, so it has to stay without milliseconds.
 */
const START = '2024-03-05T10:00:00Z';

let phone: ReturnType<typeof createAppStore>;

/**
 * Replaces the scenario in the store. The same id stands for the same patient opened again,
 * another id for the next patient. The owner is the user who is signed in.
 */
function open(patient_scenario_id: string, isChild = false): void {
  const {steps, custom} = getInitialCB(undefined, isChild);
  phone.dispatch({
    type: 'SET_SCENARIO',
    payload: {...startScenario, patient_scenario_id, typeId: 3, ownerId: 7, steps, custom},
  });
}

// The clock is set first, so that nothing in the setup reads the real time.
beforeEach(() => {
  jest.useFakeTimers({now: Date.parse(START)});
  phone = createAppStore();
  phone.dispatch({type: 'SET_USER_ID', payload: 7});
  open('code-1');
});
afterEach(() => jest.useRealTimers());

const step = () => interventionsOf(phone.getState().scenario);
const record = (id: number) => phone.getState().scenario.answers[id];
/**
 * Searches the interventions step only. An id from another step gives undefined despite the
 * exclamation mark, which is why the shocks below are looked up with questionOf.
 */
const question = (id: number): QuestionDefinition => step().questions.find((one) => one.id === id)!;

describe('the groups', () => {
  // The first sub-answer holds only the time, and each kind follows as an entry of its own. So
  // airways(0, 3) has two airways, while airways() is answered but names none.
  const airways = (...kinds: number[]): ScenarioAnswers => ({
    401: {answer: true, subAnswers: [{time: START}, ...kinds.map((value) => ({0: {value}}))]},
  });
  const offered = (mode: number, answers: ScenarioAnswers = {}) =>
    offeredGroups(step(), codeNow({answers, custom: {CB_MODE: mode}})).map(({opens}) => opens);

  test('fit the state of the patient', () => {
    // The comparison covers the order too. In mode 2 the group stays "Airways" although two
    // airways are in place.
    expect(offered(2, airways(0, 3))).toEqual([
      'Meds',
      'Vascular Access',
      'Airways',
      'Fluids/Blood Products',
      'Labs/Radiology',
      'Hs and Ts',
      'Procedures',
      'Vitals',
      'Team Arrivals',
    ]);
    expect(offered(3)).toContain('Targeted Temperature Management');
    expect(offered(3)).not.toContain('Hs and Ts');
    expect(offered(3, airways())).toContain('Airways');
    // In mode 3 the first airway changes the group: without one it opens "Airways", with kind 0
    // "Airways/Vent Settings". On a list, toContain compares whole entries, so the two titles
    // can't be mistaken for each other.
    expect(offered(3, airways(0))).toContain('Airways/Vent Settings');
  });

  const namesIn = (group: string) =>
    questionsOf(shownGroup(group, step())!, step().questions).map(({name}) => name);

  test('are sorted as they are looked for', () => {
    const meds = namesIn('Primary Resuscitation Meds');
    // The slice runs from the name before tPA to the end, so these three must also be the last. A
    // plain sort would put the lower-case tPA behind Vasopressin.
    expect(meds.slice(meds.indexOf('tPA') - 1)).toEqual(['SotalolMeds', 'tPA', 'VasopressinOtherMeds']);
    const procedures = [
      'CardioversionProcedures',
      'TranscutaneousPacingProcedures',
      'BronchoscopyProcedures',
    ];
    expect(namesIn('Procedures').slice(0, 3)).toEqual(procedures);
    expect(namesIn('Airways')).toEqual(['AdvancedAirways']);

    open('code-2', true);
    const child = namesIn('Primary Resuscitation Meds');
    const route = child.findIndex((name) => name.includes('EpinephrineIVIO'));
    // In a child's code, the ETT entry has to come directly after the first IV/IO one.
    expect(child[route + 1]).toMatch(/ETT/);
  });

  test.each([
    ['RSI Meds', 'Return to Medications', 'Meds'],
    ['HeartRhythmVitals', 'Return to Vitals', 'Vitals'],
    ['BestMotorResponse', 'Return to Neurological Function', 'NeurologicalFunctionVitals'],
    ['LeftPupil', 'Return to Pupillary Response', 'PupillaryResponse'],
    ['Vent Settings', 'Return to Interventions', undefined],
  ])('%s: %s', (group, text, to) => {
    // A row without a target adds no `to` to the expectation, so only its text is compared.
    expect(wayBack(group)).toMatchObject({text, ...(to && {to})});
  });
});

test('each assessment of the coma scale keeps its responses and their sum', () => {
  const respond = (group: string, id: number) => press(group, question(id), undefined);
  expect(canSaveComaScale()).toBe(false);
  expect(respond('EyeOpeningResponse', 41123)).toBe('GlasgowComaScale');
  respond('BestVerbalResponse', 41127);
  // This replaces the response 41123 of the same group. The first total is therefore 4 + 4 + 5 =
  // 13, and the eye response still comes first in the history.
  respond('EyeOpeningResponse', 41122); // changed their mind
  respond('BestMotorResponse', 41132);
  phone.dispatch(saveComaScale());
  // The first save has used up the responses, so this one must add nothing. The history below
  // would show a further total, because toMatchObject compares the length of lists.
  phone.dispatch(saveComaScale());
  expect(canSaveComaScale()).toBe(false);
  // A single response is enough for an assessment. Its total is 1, as nothing carries over from
  // the 13 before.
  respond('EyeOpeningResponse', 41125);
  phone.dispatch(saveComaScale());

  const response = (id: number, behaviour: string, score: number, scoreTitle: string) => ({
    id,
    answer: {behaviour, score, scoreTitle},
    time: START,
  });
  // The sum is an entry in the same history, under the id of the scale itself, and closes each
  // assessment.
  const total = (score: number) => ({
    id: 41116,
    answer: {isScore: true, score, text: 'Total GCS Score'},
    time: START,
  });
  expect(record(41116)).toMatchObject({type: 'cbExpandableButton', time: START, user: {id: 7}});
  expect(record(41116).answer.history).toMatchObject([
    response(41119, 'Eye Opening Response', 4, 'Spontaneously'),
    response(41120, 'Best Verbal Response', 4, 'Confused'),
    response(41121, 'Best Motor Response', 5, 'Moves to localized pain'),
    total(13),
    response(41119, 'Eye Opening Response', 1, 'No response'),
    total(1),
  ]);
});

test('a pupil counts once it was added, and leaving it again takes nothing away', () => {
  const detail = (id: number, value: string) =>
    press('RightPupil', question(id), {id: 4, value, time: START});
  expect(press('PupillaryResponse', question(41138), undefined)).toBe('RightPupil');
  expect(canAddPupil('RightPupil')).toBe(false);
  detail(41144, '4 mm');
  detail(41147, '');
  // Details alone make the pupil ready to be added. The group can be saved only once that has
  // happened.
  expect([canAddPupil('RightPupil'), canSavePupils()]).toEqual([true, false]);
  addPupil('RightPupil');

  // The second visit changes the size to 5 mm but ends without adding, so the 4 mm of the first
  // visit must be what is saved.
  press('PupillaryResponse', question(41138), undefined);
  detail(41144, '5 mm');
  leavePupil('RightPupil');
  // The left pupil is opened and left without any detail. It is still recorded, with empty
  // sub-answers.
  press('PupillaryResponse', question(41139), undefined);
  leavePupil('LeftPupil');
  expect(canSavePupils()).toBe(true);
  saveGroup('PupillaryResponse');
  const size = {answer: {id: 4, value: '4 mm', displayQuestion: 'Pupil Size'}, time: START};
  expect(record(41138).answer).toMatchObject([{subAnswers: {41144: size}, time: START}]);
  // toMatchObject would let further keys pass, so the keys are compared on their own.
  expect(Object.keys(record(41138).answer[0].subAnswers)).toEqual(['41144']);
  expect(record(41139).answer).toMatchObject([{subAnswers: {}, time: START}]);
  expect(canSavePupils()).toBe(false);

  press('PupillaryResponse', question(41137), {id: 1, value: 'Yes', time: START});
  press('PupillaryResponse', question(41138), undefined);
  leavePupil('RightPupil');
  expect(canSavePupils()).toBe(true);
});

test('rhythms and the gag reflex are lists of what was seen; sedation is answered at once', () => {
  press('HeartRhythmVitals', question(41109), true);
  press('HeartRhythmVitals', question(41112), true);
  // Taking the rhythm back before the commit removes it from the collection, so 41112 never gets
  // an answer.
  press('HeartRhythmVitals', question(41112), false);
  commitHeartRhythms();
  press('HeartRhythmVitals', question(41109), true);
  // The first commit starts the list and the second appends to it, which makes two entries for
  // 41109. They share one time, because the clock stands still.
  commitHeartRhythms();
  const seen = {value: true, time: START};
  expect(record(41109).answer).toMatchObject([seen, seen]);
  expect(record(41112)).toBeUndefined();

  const present = {id: 1, value: 'Present', time: START};
  press('GagReflex', question(41148), present);
  // The answer can be saved for the moment at which it was given, but not for one second later.
  expect([canSaveGagReflex(START), canSaveGagReflex('2024-03-05T10:00:01Z')]).toEqual([true, false]);
  saveGroup('GagReflex');
  expect(record(41148).answer).toMatchObject([present]);

  // No save follows: the press itself stores the answer, as a single value and not as a list.
  press('Sedation', question(41150), present);
  expect(record(41150).answer).toEqual(present);
});

test('what was collected for one patient never reaches the next', () => {
  press('HeartRhythmVitals', question(41109), true);
  press('EyeOpeningResponse', question(41122), undefined);
  // Opening the same patient again keeps the collection. Only the change to code-2 drops it, so
  // the commit and the save after that find nothing to store.
  open('code-1');
  expect(canSaveComaScale()).toBe(true);
  open('code-2');
  commitHeartRhythms();
  phone.dispatch(saveComaScale());
  expect([record(41109), record(41116)]).toEqual([undefined, undefined]);
});

// The first row counts 1, 2, then 1 after the strike, 2, and 3 once the first unit is restored. In
// the second, plus and minus give 0, and the strike must not push the count below that, or the
// last plus would end at 0.
test.each([
  ['a unit that is given while another one is struck out', '+ + strike0 + restore0', 3],
  ['a unit that is given after only its mistaken press was struck out', '+ - strike0 +', 1],
])('a counter counts %s', (_what, steps, count) => {
  phone.operations.beginArrest(true);
  const saline = question(40200);
  const shown = () => answersThatStand(phone.getState().scenario)[saline.id];
  for (const step of steps.split(' ')) {
    // Each step gets a second of its own, because an entry is struck out by its time.
    jest.advanceTimersByTime(1000);
    const row = {id: `${saline.id}-0`};
    if (step === 'strike0') phone.operations.handleDeleteEntry({...row, time: shown().history[0].time});
    else if (step === 'restore0') phone.operations.handleRestoreEntry(row);
    else press('Fluids', saline, counterStep(saline, shown(), step === '+' ? 1 : -1, new Date()));
  }
  expect(shown().value).toBe(count);
});

describe('in the document', () => {
  const [ANN, BOB] = [7, 8];
  const [LINES, AIRWAYS, ABG, SHOCKS, TEAM] = [400, 401, 40300, 301, 41152];
  const shown = (id: number) => answersThatStand(phone.getState().scenario)[id];
  // Returns an act that runs later. It reads the standing answer again before each choice, so that
  // a choice builds on the one before it.
  const chooses =
    (id: number, rule: typeof airwayChoice | typeof siteChoice, ...choices: [number, number, string?][]) =>
    () =>
      choices.forEach(([group, option, reading]) => {
        const choice = {kind: 0, place: 0, weight: 0, group, option, reading};
        press('', question(id), rule(question(id), shown(id) as never, choice, new Date()));
      });
  const tube = (...choices: [number, number, string?][]) => chooses(AIRWAYS, airwayChoice, ...choices);
  const line = (...choices: [number, number, string?][]) => chooses(LINES, siteChoice, ...choices);
  const addTube = () =>
    press('', question(AIRWAYS), airwayAdded(question(AIRWAYS), null, undefined, new Date()));
  const addLine = () => press('', question(LINES), siteAdded(question(LINES), null, {kind: 0}, new Date()));
  const tick = () => press('', question(ABG), !shown(ABG));
  const page = () =>
    press(
      '',
      question(TEAM),
      onTeamArrivalButtonPress(question(TEAM), shown(TEAM) as never, 'Paged', new Date()),
    );
  const shock = (step: 1 | -1) => () => {
    const {scenario} = phone.getState();
    const asked = questionOf(scenario, SHOCKS)!;
    phone.operations.countAedShock(countShock(asked, shown(SHOCKS) as never, step, new Date())!);
  };

  // Each press has its second after the start, its user and its act. A sample unticked after 10
  // seconds leaves no row, but one unticked after 120 seconds stays as struck out. A colleague's
  // correction is struck out already after 30 or 35 seconds.
  test.each<
    [what: string, id: number, presses: [second: number, user: number, press: () => void][], rows: string[]]
  >([
    [
      'a tube that a colleague corrects half a minute later',
      AIRWAYS,
      [
        [19, ANN, addTube],
        [19, ANN, tube([0, 3], [2, 3], [3, 1], [4, 4, '10'])],
        [54, BOB, tube([2, 1], [4, 4, '33'])],
      ],
      [
        '19 by 7: Airway: Endotracheal Tube, Status: New, Check placement: ETCO2: 10',
        '19 by 7: Depth at teeth/gums(cm): 18, struck out at 54 by 8',
        '54 by 8: Depth at teeth/gums(cm): 16, Check placement: ETCO2: 33',
      ],
    ],
    [
      'the size of a line, and a reading much later',
      LINES,
      [
        [0, ANN, addLine],
        [1, ANN, line([0, 0], [2, 0])],
        [5, ANN, line([2, 1])],
        [300, ANN, line([2, 2])],
      ],
      ['0 by 7: Site : AC', '5 by 7: Size : 16g, struck out at 300 by 7', '300 by 7: Size : 18g'],
    ],
    [
      'a sample that is ticked off, and taken again',
      ABG,
      [
        [0, ANN, tick],
        [10, ANN, tick],
        [20, ANN, tick],
        [140, ANN, tick],
        [141, ANN, tick],
      ],
      ['20 by 7: Drawn, struck out at 140 by 7', '141 by 7: Drawn'],
    ],
    [
      'a team that was not paged after all',
      TEAM,
      [
        [0, ANN, page],
        [30, BOB, page],
      ],
      ['0 by 7: , struck out at 30 by 8'],
    ],
    [
      "an AED's shock that is taken back",
      SHOCKS,
      [
        [0, ANN, shock(1)],
        [120, ANN, shock(1)],
        [130, ANN, shock(-1)],
        [140, BOB, shock(-1)],
      ],
      ['0 by 7: Yes, struck out at 140 by 8'],
    ],
  ])('%s stays readable', (_what, id, presses, expected) => {
    phone.operations.chooseAdult();
    phone.operations.beginArrest(true);
    const start = Date.now();
    for (const [second, user, act] of presses) {
      // Moves the clock without firing the timers in between. The user is switched before the act,
      // so that entries and strikes carry the right id.
      jest.setSystemTime(start + second * 1000);
      phone.dispatch({type: 'SET_USER_ID', payload: user});
      act();
    }
    const secondOf = (time: unknown) => (Date.parse(String(time)) - start) / 1000;
    const {steps, answers} = phone.getState().scenario;
    // Gathers the rows of all phases, so a row that turned up in two phases would be listed twice
    // and fail the test.
    const rows = phasesOf(steps, answers).flatMap((_phase, place) =>
      sortedRows(phaseRows({steps, answers, now: new Date()}, place), steps),
    );
    const said = rows
      .filter((row) => String(row.id).split('-')[0] === String(id))
      .map(({time, user, answer, deleted}) => {
        // Joins the lines of an answer with commas. A row without an answer gives an empty text,
        // as for the team that was paged.
        const lines = String(answer ?? '')
          .trim()
          .split(/\s*\n\s*/)
          .join(', ');
        const end = deleted ? `, struck out at ${secondOf(deleted.time)} by ${deleted.user?.id}` : '';
        return `${secondOf(time)} by ${user?.id}: ${lines}${end}`;
      });
    expect(said).toEqual(expected);
  });
});
