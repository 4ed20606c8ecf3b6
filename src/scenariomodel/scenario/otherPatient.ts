/**
 * Decides what stays in an event when its patient turns out to be somebody else: only what is named here. This matters
 * only for patients from the medical record. Adding or correcting a name doesn't make another patient.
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
import {patientAt, type Identity} from './patient';
import {startScenario} from './state';

/** The patient's number in the medical record. It is empty if the patient wasn't found there. */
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

/** Answers that belong to no question, but were written by somebody. All others are outcomes. */
const WRITTEN: readonly string[] = [
  ...[ScenarioKeys.EVENT_NOTES, ScenarioKeys.EVENT_COMMENTS, ScenarioKeys.EVENT_LEAD_PROVIDER_SUMMARY],
  ...[ScenarioKeys.CB_PHOTOS, ScenarioKeys.EVENT_DOC_COMMENTS, ScenarioKeys.EVENT_DOC_DELETED_ENTRIES],
];

/** Flags that were set by hand. All others follow from the answers. */
const FLAGS: readonly string[] = [ScenarioKeys.TIME_ZERO_BY_HAND];

const only = <Whole extends object>(whole: Whole, isKept: (name: string, value: any) => unknown) =>
  Object.fromEntries(Object.entries(whole).filter(([name, value]) => isKept(name, value))) as Partial<Whole>;

/** Whether somebody has pressed or typed the answer, even if it replaced a reading. */
const isEntered = (answer: any) => answer && !answer.fromRecord;

/** Whether readings of the record answer the event's questions, and so decide on its outcomes. */
const isFed = ({typeId}: Pick<Scenario, 'typeId'>) => typeId === CareScenarioIds.SEPSISEMRID;

/** What stays of an event when it turns out to belong to another patient. */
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
 * A child is dosed by the weight that was typed last. A running code needs a weight: if there is only the one from the
 * record, it is kept as an estimate.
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

  /** Strike-outs and comments name an entry by its place, so they move with it. */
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
    .map((name) => [name, moved(answers[name] ?? {})]);
  return {
    answers: {...entered, ...Object.fromEntries(marks), [WEIGHT]: weight},
    custom: {
      ...custom,
      ...palsWeightFlags(last.answer, Boolean(last.estimatedWeight)),
    },
  };
}

/** Gives the event to another patient. The caller must still work out what follows from the remaining answers. */
export function withOtherPatient(event: Scenario, identity: Identity): Scenario {
  const kept = staying(event);
  return {...kept, ...identity, custom: {...kept.custom, [ScenarioKeys.PATIENT_SINCE]: utcText()}};
}

const since = ({custom}: Partial<Scenario>) => custom?.PATIENT_SINCE ?? '';

/** Finds the copy with the right patient: the one that was corrected or named last. */
function correctedOf(before: Partial<Scenario>, here: Scenario, there: Scenario): Scenario {
  const [then, own, other] = [before, here, there].map(recordIdOf);
  if (since(here) !== since(there)) return since(here) > since(there) ? here : there;
  return own === then && other !== then ? there : here;
}

/** The server hears of a new patient before the next upload. Until then it has the readings of the one before. */
const isOfAnother = (copy: Partial<Scenario>, corrected: Scenario): boolean =>
  isOtherPatient(copy, corrected) || (copy.custom !== undefined && since(copy) < since(corrected));

/** Prepares copies of an event for joining, so that none brings back readings of another patient. */
export function withOnePatient<Before extends Partial<Scenario>>(
  before: Before,
  here: Scenario,
  there: Scenario,
): [Before, Scenario, Scenario] {
  const corrected = correctedOf(before, here, there);
  const ofPatient = <Copy extends Partial<Scenario>>(copy: Copy): Copy => {
    if (!isOfAnother(copy, corrected)) return copy;
    const kept = staying(copy as unknown as Scenario);
    const custom = isFed(corrected) ? corrected.custom : kept.custom;
    return {...kept, ...patientAt(corrected, copy as unknown as Scenario), custom} as unknown as Copy;
  };
  return [ofPatient(before), ofPatient(here), ofPatient(there)];
}
