import {sepsisProtocol} from '../../server/protocols/sepsis';
import {strokeProtocol} from '../../server/protocols/stroke';

import {Logger} from '@/core/logger';
import {hear} from '@/scenariomodel/events/lists';
import {getEventsOutcome} from '@/scenariomodel/outcomes';
import {answer} from '@/scenariomodel/scenario/answering';
import {setScenario} from '@/scenariomodel/scenario/load';
import {settle} from '@/scenariomodel/scenario/settle';
import {createAppStore} from '@/shell/testing';

import {handleEvaluateSevSepAnser} from './sepsis/answering';

const NOW = new Date('2024-03-05T16:00:00Z');
const [SEPSIS, STROKE, HEART_ATTACK] = [1, 2, 5];
const SIRS = {Temperature: true, HeartRate: true, RespirationRate: false, WBCcount: 2};

beforeEach(() => jest.useFakeTimers({now: NOW}));
afterEach(() => jest.useRealTimers());

/** Stores answers one after the other, as if no phone had known them all. */
function concluded(typeId: number, answers: Record<string, unknown>) {
  const {operations, dispatch, getState} = createAppStore();
  operations.setSepsisMetadata(sepsisProtocol);
  operations.setStrokeMetadata(strokeProtocol);
  operations.create({typeId, ownerId: 7});
  const questions = getState().scenario.steps.flatMap((step) => step.questions);
  for (const [name, value] of Object.entries(answers)) {
    jest.advanceTimersByTime(1000);
    dispatch(
      answer(
        questions.find((question) => question.name === name)!,
        value,
      ),
    );
  }
  const event = operations.concluded(getState().scenario);
  const isAnswered = (name: string) => Boolean(event.answers[questions.find((one) => one.name === name)!.id]);
  return {text: getEventsOutcome(event), kept: Object.keys(answers).filter(isAnswered)};
}

test.each([
  [
    SEPSIS,
    'PATIENT HAS SEPSIS',
    {...SIRS, NoneOfThesePresent: true, GIInfectionPresent: [0]},
    'NoneOfThesePresent',
  ],
  [
    SEPSIS,
    'PATIENT HAS NON-INFECTIOUS SIRS',
    {...SIRS, GIInfectionPresent: [0], NoneOfThesePresent: true},
    'GIInfectionPresent',
  ],
  [
    SEPSIS,
    'PATIENT HAS SEPTIC SHOCK',
    {...SIRS, GIInfectionPresent: [0], HypotensionSevere: false, LactateSevere: 2},
  ],
  [STROKE, 'PATIENT IS NOT AN IV TPA CANDIDATE', {LastKnownNormal: false, CBC: true}],
  [STROKE, 'IV TPA ORDERED', {LastKnownNormal: false, IVTPAOrdered: true}],
  [HEART_ATTACK, 'STEMI-PCI ONLY', {'PCI Capable': true, ECGSTElevation: true}],
  [
    HEART_ATTACK,
    'STEMI-FIBRONLYTIC THERAPY INITIATED',
    {FibrInitiated: true, 'PCI Capable': true, ECGSTElevation: true},
  ],
  [
    HEART_ATTACK,
    'NO SYMPTOMS',
    {TypicalSymptoms: [0], CardiacChestPain: false, OtherSymptoms: [7]},
    'TypicalSymptoms',
  ],
])(
  'the answers of two phones to an event of type %i come to "%s"',
  (typeId, text, answers, ruledOut = '') => {
    expect(concluded(typeId, answers)).toEqual({
      text,
      kept: Object.keys(answers).filter((name) => name !== ruledOut),
    });
  },
);

test('a pressure that two phones have answered differently is treated as the later answer says', () => {
  const {operations, dispatch, getState} = createAppStore();
  const event = () => getState().scenario;
  operations.setUserInfo(7, 'Ann', 'Lee', '', 'RN');
  operations.setSepsisMetadata(sepsisProtocol);
  operations.create({typeId: SEPSIS, ownerId: 7});
  const before = event();
  const question = before.steps[2]!.questions.find(({name}) => name === 'HypotensionSevere')!;
  const [there, here] = [true, false].map((value) => {
    jest.advanceTimersByTime(1000);
    dispatch(hear(before.patient_scenario_id, {is: 'shown', event: before}));
    dispatch(setScenario(before));
    dispatch(handleEvaluateSevSepAnser([{question, value}]));
    return event();
  });
  const joined = dispatch(settle({scenario: there} as never));
  expect(joined.answers[question.id]).toEqual(here!.answers[question.id]);
  expect(joined.custom.hypotension).toBe(false);
});

test.each([SEPSIS, STROKE, HEART_ATTACK])(
  'an event of type %i opens even if its protocol can not be read',
  (typeId) => {
    const logged = jest.spyOn(Logger, 'logError').mockReturnValue(undefined);
    const {operations, getState} = createAppStore();
    operations.create({typeId, ownerId: 7});
    const event = {...getState().scenario, steps: [{text: ''}] as never};
    expect(operations.concluded(event)).toBe(event);
    expect(logged).toHaveBeenCalledTimes(1);
    logged.mockRestore();
  },
);
