/**
 * Contraindications that are entered before the decision, after it, or after the order. The page, the list of steps
 * and the event's card must always say the same. The document lists every outcome that is recorded.
 */
import {createElement} from 'react';
import {Provider} from 'react-redux';

import {sepsisProtocol} from '../../server/protocols/sepsis';
import {strokeProtocol} from '../../server/protocols/stroke';

import {EventCard} from '@/eventlists/screens/EventCard';
import {
  answerFibrinolysis,
  answerFinding,
  answerReach,
  answerScore,
  answerSymptom as answerHeartSymptom,
  decideOnFibrinolysis,
} from '@/pathways/heartattack/answering';
import {
  answerInfection,
  answerInfectionResult,
  handleEvaluateSevSepAnser,
  handleSirsTestAnswer,
  handleThreeHourAnswer,
} from '@/pathways/sepsis/answering';
import {answerForCandidate, answerForDecision, answerSymptom, carryOut} from '@/pathways/stroke/answering';
import {afterEligibility, afterOptions} from '@/pathways/stroke/rules';
import {HeartAttackProtocol} from '@/protocols/heartAttack';
import {transform} from '@/scenariomodel/document';
import {startScenario} from '@/scenariomodel/scenario/state';
import {pageText, show} from '@/ui/testPage';

import type {RouteKey} from './routes';
import {screenOf} from './scenes';
import {createAppStore} from './testing';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

const NOW = new Date('2024-03-05T16:00:00Z');
const MINUTE = 60_000;
beforeEach(() => jest.useFakeTimers({now: NOW, doNotFake: ['queueMicrotask']}));
afterEach(() => jest.useRealTimers());

/** Opens an event of the phone's user, and reads what the phone says about it. */
function open(event: object) {
  let shown: RouteKey = 'EventsMain';
  const phone = createAppStore((route) => (shown = route));
  phone.operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  phone.operations.setUserLoggedIn(true);
  const opened = {...startScenario, patient_scenario_id: 'local', status: 'active', ownerId: 7, ...event};
  phone.dispatch({type: 'SET_SCENARIO', payload: opened});
  const scenario = () => phone.getState().scenario;

  const textOf = (component: unknown, inputs?: object) => {
    const element = createElement(component as () => null, inputs);
    show(<Provider store={phone.store as never}>{element}</Provider>);
    const text = pageText();
    show(null);
    return text;
  };
  return {
    ...phone,
    scenario,
    route: () => shown,
    read: (route: RouteKey = shown) => textOf(screenOf(route)),
    // lists of events come without steps
    card: () => textOf(EventCard, {entry: {scenario: {...scenario(), steps: undefined}, owner_id: 7}}),
    outcomes: () =>
      (transform(scenario()).find(({text}) => text === 'Outcomes')?.data ?? []).map(({text, warning}) =>
        [text, warning].filter(Boolean).join('\n'),
      ),
  };
}

describe('the clot-dissolving drug of a stroke', () => {
  const questions = strokeProtocol.steps.flatMap((step) => step.questions);
  const question = (id: number) => questions.find((each) => each.id === id)!;
  const LAST_NORMAL = 5104;
  const ORDER = 5420;

  function patient() {
    const phone = open({...strokeProtocol, typeId: 2});
    phone.operations.setStrokeMetadata(strokeProtocol);
    const enter = (id: number, value: unknown) =>
      phone.dispatch((id === LAST_NORMAL ? answerSymptom : answerForDecision)(question(id), value));
    /** Presses "Continue" from the treatment options on, as long as there is one. */
    const decide = () => {
      phone.dispatch(carryOut(afterOptions));
      if (phone.route() === 'IVTPA') phone.dispatch(carryOut(afterEligibility));
    };
    const order = (isOrdered: boolean) => phone.dispatch(answerForCandidate(question(ORDER), isOrdered));
    phone.dispatch(answerSymptom(question(LAST_NORMAL), true));
    enter(LAST_NORMAL, new Date(NOW.getTime() - 60 * MINUTE).toISOString());
    for (const [id, value] of [
      [5401, 0],
      [5402, 2],
      [5410, true],
      [5411, false],
      [5412, [0, 1]],
      [5413, [2]],
      [5414, [2]],
    ] as const)
      enter(id, value);
    return {...phone, enter, decide, order};
  }

  const found: [string, number, unknown, string][] = [
    ['a high INR', 5402, 1, 'INR: Above 1.7'],
    ['few platelets', 5401, 1, 'Platelet count: Below 100,000'],
    ['a bleeding', 5413, [0], 'Exclusion Criteria: Intracranial hemorrhage'],
    ['no deficit', 5412, [1], "Inclusion Criteria: Doesn't Meet"],
    ['a longer time', 5410, false, 'Less than 4.5 hours since last known normal? No'],
    ['an unknown onset', LAST_NORMAL, 0, 'Last known normal? Onset Unknown'],
  ];

  const expectNoCandidate = ({read, card, outcomes}: ReturnType<typeof patient>) => {
    expect(read()).toMatch(/Patient does not appear to be an IV TPA candidate.*Aspirin/);
    expect(read('StrokeSteps')).toContain('NOT AN IV TPA CANDIDATE');
    expect(card()).toContain('PATIENT IS NOT AN IV TPA CANDIDATE');
    expect(outcomes()[0]).toBe('PATIENT IS NOT AN IV TPA CANDIDATE');
  };

  test.each(found)('%s before the decision', (_, id, value) => {
    const stroke = patient();
    if (id === LAST_NORMAL) stroke.enter(id, false);
    stroke.enter(id, value);
    stroke.decide();
    expectNoCandidate(stroke);
  });

  test.each(found)('%s after the decision', (_, id, value, text) => {
    const stroke = patient();
    stroke.decide();
    expect(stroke.read()).toContain('Highly consider giving IV TPA');
    if (id === LAST_NORMAL) stroke.enter(id, false);
    stroke.enter(id, value);
    // the page is still open on another device
    expect(stroke.read()).toContain(`Patient is not an IV TPA CandidateSpeaks against IV TPA:\n${text}`);
    expect(stroke.read()).not.toContain('consider');
    for (const text of [stroke.read('StrokeSteps'), stroke.card()])
      expect(text).not.toMatch(/CONSIDER|IS AN/);
    stroke.decide();
    expectNoCandidate(stroke);
  });

  test.each(found)('%s after the order, which stays and is named with it', (_, id, value, text) => {
    const stroke = patient();
    stroke.decide();
    stroke.order(true);
    const {stepFourOutcome} = stroke.scenario().answers;
    if (id === LAST_NORMAL) stroke.enter(id, false);
    stroke.enter(id, value);
    stroke.decide();

    expect(stroke.scenario().answers.stepFourOutcome).toBe(stepFourOutcome);
    expect(stroke.route()).toBe('IVTPAconsider');
    const ordered = `Speaks against IV TPA:\n${text}`;
    expect(stroke.read()).toContain(`IV TPA ordered${ordered}`);
    for (const page of ['StrokeStepFour', 'IVTPA'] as const) expect(stroke.read(page)).toContain(ordered);
    expect(stroke.read('StrokeSteps')).toContain(`CONSIDER IV TPA\n${ordered}`);
    expect(stroke.card()).toContain('CONSIDER IV TPA');
    expect(stroke.card()).toContain(ordered);
    expect(stroke.outcomes().slice(-2)).toEqual(['CONSIDER IV TPA', `IV TPA ORDERED\n${ordered}`]);
    const openSince = stroke.read('NonIVTPA'); // the user's other phone has stayed there
    expect(openSince).toContain(`IV TPA ordered${ordered}`);
    expect(openSince).not.toContain('Aspirin');

    stroke.order(false);
    expect(stroke.read()).toContain('Patient is not an IV TPA Candidate');
    expect(stroke.card()).toContain('PATIENT IS NOT AN IV TPA CANDIDATE');
  });

  test('the time that passes after the order speaks against nothing; that before it does', () => {
    const stroke = patient();
    const texts = () =>
      [
        stroke.read(),
        stroke.read('StrokeSteps'),
        stroke.read('StrokeStepOne'),
        stroke.card(),
        stroke.outcomes().at(-1),
      ].join();
    stroke.decide();
    stroke.order(true);
    jest.setSystemTime(NOW.getTime() + 300 * MINUTE);
    stroke.operations.tick();
    expect(stroke.scenario().answers.stepOneOutcome).toMatchObject({id: 9});
    expect(texts()).not.toMatch(/against|not an IV TPA candidate/i);
    stroke.enter(LAST_NORMAL, new Date(NOW.getTime() - 275 * MINUTE).toISOString());
    expect(texts()).toContain('Speaks against IV TPA:\nLast known normal? 4h:35m before the order');
  });

  test.each([
    [179, ''],
    [190, '\nSpeaks against IV TPA:\nBetween 3 and 4.5 hours? No, but ordered after 3h:10m'],
  ])('no further criteria were asked, and the drug is ordered after %i minutes', (minutes, against) => {
    const stroke = patient();
    stroke.decide();
    jest.setSystemTime(NOW.getTime() + (minutes - 60) * MINUTE);
    stroke.order(true);
    jest.setSystemTime(NOW.getTime() + 300 * MINUTE);
    expect(stroke.outcomes().at(-1)).toBe(`IV TPA ORDERED${against}`);
    expect(stroke.read('StrokeSteps')).toContain(`CONSIDER IV TPA${against}`);
    expect(stroke.read().includes('Speaks against')).toBe(against !== '');
    stroke.enter(5411, true);
    expect(stroke.outcomes().at(-1)).toBe('IV TPA ORDERED');
  });
});

describe('the clot-dissolving drug of a heart attack', () => {
  const questions = HeartAttackProtocol.steps.flatMap((step) => step.questions);
  const [ONSET, ELEVATION, DEPRESSION, REACH, AGE] = [51040, 53110, 53120, 54110, 55130];
  const [INCLUSION, EXCLUSION, RELATIVE, GIVEN] = [54310, 54320, 54330, 54020];
  const takes = new Map([
    [ONSET, answerHeartSymptom],
    [ELEVATION, answerFinding],
    [DEPRESSION, answerFinding],
    [REACH, answerReach],
    [AGE, answerScore],
  ]);

  function patient() {
    const phone = open({...HeartAttackProtocol, typeId: 5});
    const enter = (id: number, value: unknown) => {
      const take = takes.get(id) ?? answerFibrinolysis;
      phone.dispatch(
        take(
          questions.find((question) => question.id === id)!,
          value,
        ),
      );
    };
    const decide = () => phone.dispatch(decideOnFibrinolysis());
    enter(ONSET, true);
    for (const [id, value] of [
      [ONSET, new Date(NOW.getTime() - 60 * MINUTE).toISOString()],
      [ELEVATION, true],
      [REACH, false],
      [INCLUSION, [0, 1, 2]],
      [EXCLUSION, [7]],
      [RELATIVE, [14]],
    ] as const)
      enter(id, value);
    return {...phone, enter, decide};
  }

  const found: [string, number, unknown, string][] = [
    ['a bleeding in the head', EXCLUSION, [0], 'Exclusion Criteria: Any prior intracranial hemorrhage (ICH)'],
    ['cardiogenic shock', INCLUSION, [0, 1], "Inclusion Criteria: Doesn't Meet"],
    [
      'an onset too long ago',
      ONSET,
      1,
      'Onset time of symptoms: Exact onset unknown but greater than 12 hours',
    ],
  ];

  const expectCatheterOnly = ({read, card, outcomes}: ReturnType<typeof patient>) => {
    expect(read()).not.toMatch(/Fibrinolytic Therapy Initiated|against/);
    expect(read()).toContain('Complete Checklist and provide PCI');
    expect(read('HeartAttackSteps')).not.toContain('FIBRONLYTIC');
    expect(card()).toContain('STEMI-PCI ONLY');
    expect(outcomes()).toEqual(['STEMI', 'PCI ONLY']);
  };

  test.each(found)('%s before the decision', (_, id, value) => {
    const attack = patient();
    if (id === ONSET) attack.enter(id, false);
    attack.enter(id, value);
    attack.decide();
    expectCatheterOnly(attack);
  });

  test.each(found)('%s after the decision', (_, id, value, text) => {
    const attack = patient();
    attack.decide();
    expect(attack.read()).toContain('Complete checklist and give Fibronlytic treatment.');
    expect(attack.outcomes()).toEqual(['STEMI', 'FIBRONLYTIC CANDIDATE']);
    jest.setSystemTime(NOW.getTime() + MINUTE);
    if (id === ONSET) attack.enter(id, false);
    attack.enter(id, value);
    // the page is still open on another device
    expect(attack.read()).toContain(`Speaks against the fibrinolytic:\n${text}`);
    expect(attack.read()).not.toContain('give Fibronlytic treatment');
    for (const text of [attack.read('HeartAttackSteps'), attack.card()])
      expect(text).not.toContain('FIBRONLYTIC');
    attack.decide();
    expectCatheterOnly(attack);
  });

  test.each(found)('%s after the drug was given, which stays and is named with it', (_, id, value, text) => {
    const attack = patient();
    attack.decide();
    attack.enter(GIVEN, true);
    const {stepFourOutcome} = attack.scenario().answers;
    if (id === ONSET) attack.enter(id, false);
    attack.enter(id, value);
    attack.decide();

    expect(attack.scenario().answers.stepFourOutcome).toBe(stepFourOutcome);
    expect(attack.route()).toBe('HeartAttackFibrChecklist');
    const against = `Speaks against the fibrinolytic:\n${text}`;
    for (const page of ['HeartAttackFibrChecklist', 'HeartAttackFibrCriteria'] as const)
      expect(attack.read(page)).toContain(against);
    expect(attack.read()).toContain(`Fibrinolytic Therapy Initiated${against}`);
    expect(attack.read()).not.toContain('give Fibronlytic treatment');
    expect(attack.read('HeartAttackPCIOnly')).toContain(`Fibrinolytic Therapy Initiated 10:00${against}`);
    expect(attack.read('HeartAttackSteps')).toContain(`FIBRONLYTIC THERAPY INITIATED\n${against}`);
    expect(attack.card()).toContain('STEMI-FIBRONLYTIC THERAPY INITIATED');
    expect(attack.card()).toContain(against);
    expect(attack.outcomes()).toEqual([
      'STEMI',
      'FIBRONLYTIC CANDIDATE',
      `FIBRONLYTIC THERAPY INITIATED\n${against}`,
    ]);

    attack.enter(GIVEN, false);
    attack.decide();
    expectCatheterOnly(attack);
  });

  test('an onset that was estimated as less than 12 hours ago is so for 12 hours at most', () => {
    const attack = patient();
    attack.enter(ONSET, false);
    attack.enter(ONSET, 0);
    attack.decide();
    const later = (minutes: number) => {
      jest.setSystemTime(NOW.getTime() + minutes * MINUTE);
      const listed = attack.card();
      attack.operations.heartAttackTick();
      return [listed, attack.read()].join();
    };
    const inTime = later(719);
    expect(inTime).toContain('STEMI-FIBRONLYTIC CANDIDATE');
    expect(inTime).toMatch(/<12h.*give Fibronlytic treatment/);
    const late = later(720);
    expect(late).toContain('STEMI-PCI ONLY');
    expect(late).toMatch(/>12h.*Chest pain has lasted more than 12 hours/);
    expect(late).not.toContain('give Fibronlytic treatment');
    expect(attack.outcomes()).toEqual(['STEMI', 'PCI ONLY', 'FIBRONLYTIC CANDIDATE']);
    attack.enter(GIVEN, true);
    expect(attack.read()).toContain('Onset time of symptoms: 12h:00m before the drug');
    attack.enter(GIVEN, false);
    attack.decide();
    expectCatheterOnly(attack);
  });

  test('another reading of the ECG is named too; the time that passes after the drug is not', () => {
    const attack = patient();
    attack.decide();
    attack.enter(GIVEN, true);
    jest.setSystemTime(NOW.getTime() + 800 * MINUTE);
    attack.operations.heartAttackTick();
    expect(attack.outcomes()).toEqual(['STEMI', 'FIBRONLYTIC CANDIDATE', 'FIBRONLYTIC THERAPY INITIATED']);
    expect(attack.read('HeartAttackSteps')).not.toMatch(/against|12 hours/);
    attack.enter(ELEVATION, false);
    expect(attack.card()).toContain('FIBRONLYTIC THERAPY INITIATED');
    expect(attack.outcomes().at(-1)).toMatch(/^FIBRONLYTIC.*\n.*\nECG show ST.* No$/);
  });

  test.each([
    ['STEMI', ELEVATION],
    ['NON-STEMI', DEPRESSION],
  ])('a low score stays in the document beside a %s that is found later', (found, finding) => {
    const attack = patient();
    for (const id of [ELEVATION, DEPRESSION]) attack.enter(id, false);
    attack.enter(AGE, 1);
    expect(attack.outcomes()).toEqual(['LOW RISK HEART SCORE']);
    attack.enter(finding, true);
    expect(attack.outcomes()).toEqual([found, 'LOW RISK HEART SCORE']);
  });
});

describe('the bundles of a sepsis', () => {
  const questions = sepsisProtocol.steps.flatMap((step) => step.questions);
  const [TEMPERATURE, HEART_RATE, LUNGS, NO_SIGNS, TIME_ZERO] = [1101, 1102, 2102, 2162, 2164];
  const [PRESSURE, LACTATE, CULTURES, ANTIBIOTICS, FLUIDS] = [3102, 3103, 4103, 4104, 4101];
  const takes = [handleSirsTestAnswer, answerInfection, handleEvaluateSevSepAnser, handleThreeHourAnswer];

  function patient() {
    const phone = open({...sepsisProtocol, typeId: 1});
    const enter = (...given: [id: number, value: unknown][]) => {
      for (const [id, value] of given) {
        const take = id === TIME_ZERO ? answerInfectionResult : takes[Math.floor(id / 1000) - 1]!;
        phone.dispatch(take([{question: questions.find((question) => question.id === id)!, value}]));
      }
    };
    enter([TEMPERATURE, true], [HEART_RATE, true], [1103, false], [1104, 2], [LUNGS, [1]]);
    enter([TIME_ZERO, new Date(NOW.getTime() - 170 * MINUTE).toISOString()]);
    return {...phone, enter};
  }

  const severe = [
    [PRESSURE, false],
    [LACTATE, 1],
  ] as [number, unknown][];
  const bundle = [CULTURES, ANTIBIOTICS, FLUIDS].map((id): [number, unknown] => [id, true]);
  const moments: [string, [number, unknown][], string][] = [
    ['before the severity is known', [], 'PATIENT HAS SEPSIS'],
    ['after it', severe, 'PATIENT HAS SEVERE SEPSIS'],
    ['after cultures were taken', [...severe, bundle[0]!], 'PATIENT HAS SEVERE SEPSIS'],
    ['after the whole bundle', [...severe, ...bundle], 'PATIENT HAS SEVERE SEPSIS'],
  ];
  const found: [string, [number, unknown], string][] = [
    ['no SIRS', [HEART_RATE, false], 'PATIENT DOES NOT HAVE SIRS'],
    ['another cause', [NO_SIGNS, true], 'PATIENT HAS NON-INFECTIOUS SIRS'],
  ];

  test.each(
    moments.flatMap((moment) =>
      found.map((finding) => [finding[0], ...moment, finding[1], finding[2]] as const),
    ),
  )('%s %s', (_found, _moment, before, outcome, finding, text) => {
    const sepsis = patient();
    sepsis.enter(...before);
    expect(sepsis.card()).toContain(outcome);
    sepsis.enter(finding);
    sepsis.operations.sepsisTick();
    const shown = [sepsis.read('SepsisSteps'), sepsis.card(), sepsis.outcomes().join()];
    for (const each of shown) {
      expect(each).toContain(text);
      expect(each).not.toMatch(/HAS (SEVERE )?SEPSIS/);
    }
    expect(sepsis.getState().sepsisTimer.TimerWarning).toBe(false);
  });
});
