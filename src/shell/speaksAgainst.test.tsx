/**
 * What speaks against a treatment, entered before the decision, after it and after the order: the page, the list of
 * steps, the card of the event and its document say the same.
 */
import {createElement} from 'react';
import {Provider} from 'react-redux';

import {strokeProtocol} from '../../server/protocols/stroke';

import {EventCard} from '@/eventlists/screens/EventCard';
import {answerForCandidate, answerForDecision, answerSymptom, carryOut} from '@/pathways/stroke/answering';
import {afterEligibility, afterOptions} from '@/pathways/stroke/rules';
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

/** A phone with an event of its user, and what can be read of the event on it. */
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
    card: () => textOf(EventCard, {entry: {scenario: scenario(), owner_id: 7}}),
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
    const enter = (id: number, value: unknown) =>
      phone.dispatch((id === LAST_NORMAL ? answerSymptom : answerForDecision)(question(id), value));
    /** Presses "Continue" from the treatment options on, as far as it leads. */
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
    expect(read()).toContain('Patient does not appear to be an IV TPA candidate');
    expect(read('StrokeSteps')).toContain('NOT AN IV TPA CANDIDATE');
    expect(card()).toContain('PATIENT IS NOT AN IV TPA CANDIDATE');
    expect(outcomes()).toEqual(['PATIENT IS NOT AN IV TPA CANDIDATE']);
  };

  test.each(found)('%s before the decision', (_, id, value) => {
    const stroke = patient();
    if (id === LAST_NORMAL) stroke.enter(id, false);
    stroke.enter(id, value);
    stroke.decide();
    expectNoCandidate(stroke);
  });

  test.each(found)('%s after the decision', (_, id, value) => {
    const stroke = patient();
    stroke.decide();
    expect(stroke.read()).toContain('Highly consider giving IV TPA');
    if (id === LAST_NORMAL) stroke.enter(id, false);
    stroke.enter(id, value);
    for (const text of [stroke.read('StrokeSteps'), stroke.card(), ...stroke.outcomes()])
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
    expect(stroke.read('StrokeSteps')).toContain(`IV TPA ORDERED\n${ordered}`);
    expect(stroke.card()).toContain('IV TPA ORDERED');
    expect(stroke.outcomes()).toEqual([`IV TPA ORDERED\n${ordered}`]);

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
        ...stroke.outcomes(),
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
});
