/**
 * An event whose patient turns out to be another one begins from nothing: what stays of the first one is named here. Only
 * patients of the medical record leave something behind. A name that is added or corrected changes nobody.
 */
import {utcText} from '@/core/time';
import {palsWeightFlags} from '@/protocols';
import {SepsisEmrProtocol} from '@/protocols/sepsisEmr';
import {listOf} from '@/questiontypes/operations/options';

import type {WeightEntry} from '../answerForms';
import {CareScenarioIds} from '../constants';
import {PALS_WEIGHT_QUESTION_NUMBER, ScenarioKeys} from '../keys';
import type {Scenario, ScenarioAnswers, ScenarioCustom} from '../types';
import {answerOf} from '../utils';
import {startScenario} from './state';

/** Who the patient is. */
type Identity = Pick<Scenario, 'initials' | 'room' | 'facility' | 'patient'>;

/** The number under which the medical record knows the patient; empty where nobody was found in it. */
const recordIdOf = ({patient}: Partial<Identity>): string => String(patient?.emr_patient_id ?? '');

export const isOtherPatient = (before: Partial<Identity>, now: Partial<Identity>): boolean =>
  recordIdOf(before) !== '' && recordIdOf(before) !== recordIdOf(now);

const FIELDS: readonly string[] = [
  'patient_scenario_id',
  'serverId',
  'createdAs',
  'typeId',
  'ownerId',
  'version',
  'status',
  'transferHistory',
  'isDebriefFinalized',
  'endCodeDispostion',
  'preChargeDefib',
] satisfies (keyof Scenario | 'createdAs')[];

/** Of the answers that belong to no question: the others are outcomes. */
const WRITTEN: readonly string[] = [
  ...[ScenarioKeys.EVENT_NOTES, ScenarioKeys.EVENT_COMMENTS, ScenarioKeys.EVENT_LEAD_PROVIDER_SUMMARY],
  ...[ScenarioKeys.CB_PHOTOS, ScenarioKeys.EVENT_DOC_COMMENTS, ScenarioKeys.EVENT_DOC_DELETED_ENTRIES],
];

/** The others follow from the answers. */
const FLAGS: readonly string[] = [ScenarioKeys.TIME_ZERO_BY_HAND];

const only = <Whole extends object>(whole: Whole, isKept: (name: string, value: any) => unknown) =>
  Object.fromEntries(Object.entries(whole).filter(([name, value]) => isKept(name, value))) as Partial<Whole>;

/** Pressed or typed, also over a reading. */
const isEntered = (answer: any) => answer && !answer.fromRecord;

/** Readings answer this event, and decide on its outcomes. */
const isFed = ({typeId}: Pick<Scenario, 'typeId'>) => typeId === CareScenarioIds.SEPSISEMRID;

/** What stays of another patient's event, whoever the patient is now. */
function staying(event: Scenario): Scenario {
  const kept = {...startScenario, ...only(event, (name) => FIELDS.includes(name))};
  const {steps, document, answers} = event;
  const custom = only(event.custom, (name) => name !== ScenarioKeys.PALS_WEIGHT_IN_RECORD);
  if (!isFed(event)) return {...kept, steps, document, ...withoutRecordedWeight(answers, custom)};
  return {
    ...kept,
    steps: SepsisEmrProtocol.steps,
    answers: only(
      answers,
      (key, answer) => WRITTEN.includes(key) || (/^\d+$/.test(key) && isEntered(answer)),
    ),
    custom: {...SepsisEmrProtocol.custom, ...only(custom, (name) => FLAGS.includes(name))},
  };
}

const WEIGHT = PALS_WEIGHT_QUESTION_NUMBER;

/**
 * A child is dosed by the weight that was typed last. A running code can't do without any: where there is only that of the
 * record, it stands as an estimate.
 */
function withoutRecordedWeight(
  answers: ScenarioAnswers,
  custom: ScenarioCustom,
): Pick<Scenario, 'answers' | 'custom'> {
  const stored = answerOf(answers, WEIGHT);
  const entries = listOf<WeightEntry>(stored?.history);
  const typed = entries.filter(isEntered);
  const entered = only(answers, (_, answer) => isEntered(answer));
  if (typed.length === entries.length) return {answers: entered, custom};
  const kept = typed.length ? typed : entries.slice(-1);
  const last = {...kept.at(-1)!, ...(typed.length ? {} : {estimatedWeight: true})};
  const weight = {id: WEIGHT, type: stored?.type, ...last, history: [...kept.slice(0, -1), last]};

  /** Strike-outs and comments name an entry by its place. */
  const moved = (marks: object) =>
    Object.fromEntries(
      Object.entries(marks).flatMap(([row, mark]) => {
        const [id, place, phase] = row.split('-');
        if (id !== String(WEIGHT)) return [[row, mark]];
        const now = kept.indexOf(entries[Number(place)]!);
        return now < 0 ? [] : [[[id, now, phase].join('-'), mark]];
      }),
    );
  const marks = [ScenarioKeys.EVENT_DOC_COMMENTS, ScenarioKeys.EVENT_DOC_DELETED_ENTRIES]
    .filter((name) => answers[name])
    .map((name) => [name, moved(answers[name])]);
  return {
    answers: {...entered, ...Object.fromEntries(marks), [WEIGHT]: weight},
    custom: {
      ...custom,
      ...Object.fromEntries(palsWeightFlags(last.answer, Boolean(last.estimatedWeight))),
    },
  };
}

/** What follows from the answers that are left is still to be found. */
export function withOtherPatient(event: Scenario, identity: Identity): Scenario {
  const kept = staying(event);
  return {...kept, ...identity, custom: {...kept.custom, [ScenarioKeys.PATIENT_SINCE]: utcText()}};
}

/** Which of two copies has the right patient: the one that was corrected, or named, last. */
function correctedOf(before: Partial<Scenario>, here: Scenario, there: Scenario): Scenario {
  const [then, own, other] = [before, here, there].map(recordIdOf);
  const [ownSince, otherSince] = [here, there].map(({custom}) => custom[ScenarioKeys.PATIENT_SINCE] ?? '');
  if (own !== other && ownSince !== otherSince) return ownSince > otherSince ? here : there;
  return own === then && other !== then ? there : here;
}

/** Copies of an event, before they are joined: none brings back what was read of another patient. */
export function withOnePatient<Before extends Partial<Scenario>>(
  before: Before,
  here: Scenario,
  there: Scenario,
): [Before, Scenario, Scenario] {
  const corrected = correctedOf(before, here, there);
  const {initials, room, facility, patient} = corrected;
  const ofPatient = <Copy extends Partial<Scenario>>(copy: Copy): Copy => {
    if (!isOtherPatient(copy, corrected)) return copy;
    const kept = staying(copy as unknown as Scenario);
    const custom = isFed(corrected) ? corrected.custom : kept.custom;
    return {...kept, initials, room, facility, patient, custom} as unknown as Copy;
  };
  return [ofPatient(before), ofPatient(here), ofPatient(there)];
}
