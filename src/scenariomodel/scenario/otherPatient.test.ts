/*
 * Checks what is left of an event when its patient turns out to be another one, and what joining
 * two copies gives when just one of them knows of the change. The first block fills an event with
 * recognisable values, gives it to a second patient through `withOtherPatient` and compares the
 * result with lists of names written out here. The second block sends such a corrected copy and
 * one that went on without it through `merge`. The protocols supply real steps and flags, so a
 * question added there is covered too.
 */
import {CodeBlueProtocolPediatric} from '@/protocols';
import {HeartAttackProtocol} from '@/protocols/heartAttack';
import {SepsisEmrProtocol} from '@/protocols/sepsisEmr';

import {ScenarioKeys} from '../keys';
import type {Scenario, ScenarioPatient} from '../types';
import {merge} from './merge';
import {withOtherPatient} from './otherPatient';
import {startScenario} from './state';

const [CODE, HEART_ATTACK, FED] = [3, 5, 6] as const;
/**
 * Only the sepsis under FED has its questions answered by the record, so it is rebuilt from its
 * protocol. The other two keep their steps, document and flags, apart from the weight in the
 * record.
 */
const protocols = {
  [CODE]: CodeBlueProtocolPediatric,
  [HEART_ATTACK]: HeartAttackProtocol,
  [FED]: SepsisEmrProtocol,
};
type CareType = keyof typeof protocols;

/**
 * The same text goes into each field, so a value left from the first patient is seen at once.
 * Whether it is another patient is decided by `emr_patient_id` alone.
 */
const identityOf = (id: string) => ({
  ...{initials: id, room: id, facility: id},
  patient: {emr_patient_id: id} as ScenarioPatient,
});

describe('of another patient', () => {
  /** An event of the first patient, with a value in every field that the app can write. */
  function everything(typeId: CareType, isRead: boolean): Required<Scenario> {
    const {steps, custom} = protocols[typeId];
    const questions = steps.flatMap((step) => step.questions.map(({id}) => String(id)));
    const [names, record] = [Object.values(ScenarioKeys), {answer: 'first', fromRecord: isRead}];
    // As the return type is `Required`, a new field of `Scenario` doesn't compile until it gets a
    // value here, and then the tests below have to account for it.
    return {
      ...{patient_scenario_id: 'first', serverId: 42, typeId, ownerId: 7, version: 9, status: 'first'},
      ...identityOf('first'),
      answers: Object.fromEntries([...questions, ...names].map((name) => [name, record])),
      custom: Object.fromEntries([...Object.keys(custom), ...names].map((name) => [name, 'first'])),
      steps,
      document: ['first'],
      endCodeDispostion: {transferredToValue: 'first'},
      transferHistory: [{target_user_id: 7, target_user_name: 'first', time: ''}],
      isDebriefFinalized: true,
      preChargeDefib: true,
      uploads: {first: 1},
    };
  }

  const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other);
  // Goes through the names of the result, not of the original: a field that was dropped is missing
  // from the list, just like one with a new value.
  const keptOf = (before: object, now: object) =>
    Object.entries(now)
      .filter(([name, value]) => isSame(value, before[name as never]))
      .map(([name]) => name);
  const isQuestion = (name: string) => /^\d+$/.test(name);
  const names = (text: string) => text.trim().split(/\s+/);

  // `document` and `uploads` are not named, so a sepsis must not carry them over.
  const FIELDS = names(`patient_scenario_id serverId typeId ownerId version status steps endCodeDispostion
    transferHistory isDebriefFinalized preChargeDefib`);
  const WRITTEN = names(`EVENT_NOTES CB_PHOTOS EVENT_COMMENTS EVENT_DOC_DELETED_ENTRIES EVENT_DOC_COMMENTS
    EVENT_LEAD_PROVIDER_SUMMARY`);
  const FLAGS = ['TIME_ZERO_BY_HAND'];
  /**
   * If you add a name, decide here whether a sepsis keeps it, although it may come from the other patient's readings.
   */
  const BEGINS_ANEW = names(`PATIENT_SINCE completionCounts maxCompletionCounts buttonStates stepMessages
    EVENT_RESUMPTIONS treatmentMessage stepOneOutcome stepTwoOutcome stepThreeOutcome stepThreeSecondaryOutcome stepFourOutcome
    stepFourSecondaryOutcome stepFiveOutcome threeHourBundleCompleteOutcome sixHourBundleCompleteOutcome
    wbcResultsPending labsUnavailable lacLevelUnavailable lactateOrdered hypotension veryHighLactate highLactate
    nonSevereSepsisCompleted persistentHypotension remeasureLactate bloodCulturesObtained patientWeight VITAL_SET_TIME
    READINGS_SEEN WBC_TIME PA_COTWO_TIME VITAL_WARNING_MESSAGE tpaOrdered plateletWarning inrWarning relativeWarning
    showAdditionalRelativeOptions showTimeContradictWarning ischemicFreeText haNoteOne haNoteTwo haNoteThree haNoteFour
    haNoteFive heart_score CB_MODE CHECK_PULSE STOP_COMPRESSIONS ONLY_COMPRESSIONS MED_ALERT_SHOWING SHOW_INTERVENTIONS
    SHOW_EPINEPHRINE SHOW_AMIODARONE EPINEPHRINE_LOCKED AMIODARONE_LOCKED SHOW_AVAILABLE_DEVICES DEVICE_SELECTED
    DISABLE_COMPRESSION_PAGE DISABLE_CHARGE_DEFIB CURRENT_JOULES_ANSWERED CURRENT_SHOCK_SEQUENCE DISPLAY_SHOCK_SEQUENCE
    CB_COMMENTS_OPEN ENDED_BY_ITSELF ROSC_INITIATED ROSC_SHOW_LOST_PULSE ROSC_COUNTDOWN_DISPLAY TOTAL_TIME_DISPLAY
    NUMBER_OF_FILTERED_ITEMS METRONOME_AUDIO VOICE_AUDIO MERTRONOME_TEMPO TEN_SEC_WARNING_AUDIO_RUNNING
    TEN_SEC_WARNING_AUDIO_RENDERED STOP_COMRESSIONS_AUDIO_RUNNING EPI_AUDIO_RUNNING AMIO_AUDIO_RUNNING
    GIVE_EPI_AUDIO_RENDERED GIVE_AMIO_AUDIO_RENDERED PREP_EPI_AUDIO_RENDERED PREP_AMIO_AUDIO_RENDERED
    PREP_AND_GIVE_EPI_AUDIO_RENDERED PREP_AND_GIVE_AMIO_AUDIO_RENDERED PALS_TAPE_COLOR PALS_EPI_IVIO
    PALS_WEIGHT_ESTIMATED PALS_WEIGHT_IN_RECORD PALS_WEIGHT_RANGE PALS_REANSWER_PALS_QUESTION NEONATE_SHOCK_COUNT`);

  test.each([false, true])('a sepsis has nothing but what is named here, answers read: %s', (isRead) => {
    // Each key must be in exactly one of the three lists. A new key fails here until somebody has
    // decided about it, and so does a name listed twice.
    expect([...WRITTEN, ...FLAGS, ...BEGINS_ANEW].sort()).toEqual(Object.values(ScenarioKeys).sort());
    const before = everything(FED, isRead);
    const now = withOtherPatient(before, identityOf('second'));
    expect(keptOf(before, now).sort()).toEqual([...FIELDS].sort());
    expect(keptOf(before.custom, now.custom)).toEqual(FLAGS);
    // What people wrote stays even when it is marked as read, because these names are kept without
    // a look at `fromRecord`. The order counts too: it is that of `ScenarioKeys`.
    expect(Object.keys(now.answers).filter((name) => !isQuestion(name))).toEqual(WRITTEN);
    const questions = Object.keys(before.answers).filter(isQuestion);
    expect(Object.keys(now.answers).filter(isQuestion)).toEqual(isRead ? [] : questions);
  });

  test.each([CODE, HEART_ATTACK])('%s: all that was entered stays, and nothing that was read', (typeId) => {
    const before = everything(typeId, false);
    const now = withOtherPatient(before, identityOf('second'));
    expect(Object.keys(now).filter((name) => !keptOf(before, now).includes(name))).toEqual([
      ...['initials', 'room', 'facility', 'patient', 'custom'],
    ]);
    // `toEqual` treats an undefined property as a missing one, so this says that the weight from
    // the record is gone.
    const read = {PALS_WEIGHT_IN_RECORD: undefined};
    expect(now.custom).toEqual({...before.custom, ...read, PATIENT_SINCE: expect.any(String)});
    // The weight answer has no history here, so there is no entry to keep as an estimate, and
    // nothing remains.
    expect(withOtherPatient(everything(typeId, true), identityOf('second')).answers).toEqual({});
  });
});

describe('of two copies', () => {
  const [EARLY, LATE] = ['2024-03-05T10:00:00Z', '2024-03-05T11:00:00Z'];
  const first: Scenario = {
    ...{...startScenario, typeId: FED, steps: SepsisEmrProtocol.steps},
    ...identityOf('first'),
    answers: {
      1101: {answer: true, time: EARLY, fromRecord: true},
      1102: {answer: true, time: EARLY},
      stepThreeOutcome: {id: 8, time: EARLY},
    },
    custom: {hypotension: true, vitals: {1101: {reading: '103'}}},
  };
  // Loses 1101, which was read, and the outcome, keeps 1102, and gets a `PATIENT_SINCE`. The other
  // copy has none, which counts as earlier, so this one is taken as right.
  const corrected = withOtherPatient(first, identityOf('second'));
  /** The phone that has not heard of the correction, and goes on. */
  const unaware = {
    ...first,
    room: '12',
    answers: {
      ...first.answers,
      3102: {answer: true, time: LATE, fromRecord: true},
      4102: {answer: true, time: LATE},
      stepFourOutcome: {id: 8, time: LATE},
    },
    custom: {...first.custom, persistentHypotension: true},
  };

  test.each<[string, object]>([
    ['the copy before is known', first],
    ['nothing is known of before', {}],
  ])('the one with the right patient holds, and what was entered in the other: %s', (_, before) => {
    // Each phone joins with itself as `here`, and both must arrive at the same event.
    for (const joined of [merge(before, corrected, unaware), merge(before, unaware, corrected)]) {
      const {initials, patient} = identityOf('second');
      // The patient comes from the corrected copy, but the room from the other, whose last entry
      // at 11:00 is later than the one at 10:00.
      expect(joined).toMatchObject({initials, patient, room: '12'});
      // 1101 and 3102 were read from the first patient's record and go. 1102 and 4102 were
      // entered, so they stay, even the one that only the unaware phone has.
      expect(Object.keys(joined.answers)).toEqual(['1102', '4102']);
      expect(joined.custom).toMatchObject({hypotension: false, persistentHypotension: false, vitals: {}});
    }
  });

  test('a patient who is named on one phone takes nothing from the other', () => {
    const unnamed = {...first, ...identityOf('')};
    // An empty record number doesn't count as another patient, and neither copy has a
    // `PATIENT_SINCE`. So nothing is stripped, and even the readings 1101 and 3102 stay.
    const joined = merge(unnamed, unaware, {...unnamed, custom: {}});
    expect([joined.patient, joined.answers]).toEqual([unaware.patient, unaware.answers]);
  });
});
