/**
 * The protocols of sepsis and stroke come from the hospital. Without the criteria for its drug, a stroke is refused. Of
 * anything else that the screens expect and a protocol lacks, the log tells.
 */
import {checkedProtocol, isRecord, recordsOf} from '@/core/fromOutside';
import {Logger} from '@/core/logger';
import {SepsisEmrProtocol} from '@/protocols/sepsisEmr';
import {questionTypeOperations} from '@/questiontypes/operations';

import {CareScenarioIds} from './constants';
import {Questions, StepButtonState} from './keys';
import type {ProtocolDefinition, QuestionDefinition, ScenarioCustom} from './types';

type Steps = readonly (readonly QuestionDefinition[])[];

/** What a protocol should have, in the words of the log. */
type Needs = Readonly<Record<string, (steps: Steps) => boolean>>;

interface PathwayForm {
  steps: number;
  /** Without these the protocol can't be used: nobody could get the drug, or also those who mustn't have it. */
  needs?: Needs;
  expects: Needs;
  /** The flags that an event begins with. */
  custom: ScenarioCustom;
}

/** Stroke and sepsis spell it differently. */
const isOnPage = ({PageIndex, pageIndex}: QuestionDefinition, page: number): boolean =>
  [PageIndex ?? pageIndex].flat().includes(page);

const hasOptions = ({options}: QuestionDefinition): boolean => recordsOf(options).length > 0;

const canBeAnswered = ({type}: QuestionDefinition): boolean => Boolean(questionTypeOperations(type)?.answer);

const isNote = ({type}: QuestionDefinition): boolean => type === 'FreeText';

type Fits = (question: QuestionDefinition) => boolean;

const has =
  (step: number, ...fits: Fits[]) =>
  (steps: Steps): boolean =>
    steps[step]!.some((question) => fits.every((holds) => holds(question)));

const named =
  (name: string): Fits =>
  (question) =>
    question.name === name;
const ofType =
  (...types: string[]): Fits =>
  ({type}) =>
    types.includes(type);
const onPage =
  (page: number): Fits =>
  (question) =>
    isOnPage(question, page);

/** The points of all its choices add up to how severe a stroke is. */
const isScale = (step: number) => (steps: Steps) => {
  const items = steps[step]!.filter(ofType('dropDownCounter'));
  return (
    items.length > 0 &&
    items.every((item) => hasOptions(item) && item.options!.every(({score}) => Number.isFinite(score)))
  );
};

/** They count only where the page is a number: lists are for the pages of results. */
const criteria = (name: string, ...types: string[]) =>
  has(3, named(name), ofType(...types), ({PageIndex}) => PageIndex === 1, hasOptions);

const {OPEN, LOCKED} = StepButtonState;

const stroke: PathwayForm = {
  steps: 5,
  needs: {
    'the time window': has(3, named('StrokeLastedLessThan'), onPage(1)),
    'the criteria for inclusion': criteria('InclusionCriteria', 'criteriaModal', 'criteriaAdditionalModal'),
    'the criteria for exclusion': criteria('ExclusionCriteria', 'criteriaModal', 'criteriaAdditionalModal'),
  },
  expects: {
    'the time of last known normal': has(
      0,
      ({id}) => id === Questions.STROKE_LAST_NORMAL,
      ofType('boolSelectTimeWithOption'),
    ),
    'the points of the first NIH scale': isScale(1),
    'an order': has(2, canBeAnswered, (question) => !isNote(question)),
    'the platelet count': has(3, named('PlateletCount'), onPage(0), hasOptions),
    'the INR': has(3, named('INR'), onPage(0), hasOptions),
    'the later time window, right after the first': (steps) => {
      const first = steps[3]!.findIndex(named('StrokeLastedLessThan'));
      return steps[3]![first + 1]?.name === 'StrokeLastedBetween';
    },
    'the relative criteria for exclusion': criteria('RealtiveExclusionCriteria', 'criteriaAdditionalModal'),
    'the order of the drug': (steps) =>
      [2, 3].every((page) => has(3, named('IVTPAOrdered'), ofType('LabOrder'), onPage(page))(steps)),
    'an answer to each question that treatment waits for': (steps) =>
      steps[3]!.every(
        (question) =>
          isNote(question) || canBeAnswered(question) || !(isOnPage(question, 0) || isOnPage(question, 1)),
      ),
    'the points of the second NIH scale': isScale(4),
  },
  custom: {
    completionCounts: [0, 0, 0, 0, 0],
    buttonStates: [OPEN, OPEN, OPEN, LOCKED, LOCKED],
    treatmentMessage: '',
    tpaOrdered: false,
    plateletWarning: false,
    inrWarning: false,
    relativeWarning: false,
    showAdditionalRelativeOptions: false,
    showTimeContradictWarning: false,
    ischemicFreeText: false,
  },
};

const {vitals, VITAL_SET_TIME, VITAL_WARNING_MESSAGE, ...sepsisFlags} = SepsisEmrProtocol.custom;

/** Without them SIRS can't be decided. */
const CRITERIA_OF_SIRS = 4;

const sepsis: PathwayForm = {
  steps: 4,
  expects: {
    'the four criteria of SIRS': (steps) =>
      steps[0]!.filter(
        (question) =>
          isOnPage(question, 0) &&
          canBeAnswered(question) &&
          !['LarkspurInitialSepsisId', 'ArrivalTimer'].includes(question.name),
      ).length >= CRITERIA_OF_SIRS,
    'the signs of an infection': has(1, ofType('modalCheckBoxList'), onPage(0), hasOptions),
    'that there are no such signs': has(1, named('NoneOfThesePresent'), onPage(0), canBeAnswered),
    'time zero': has(1, ({id}) => id === Questions.SEPSIS_TIME_ZERO, named('TimeZeroTimer'), onPage(1)),
    'the order of a lactate': has(1, named('DrawSTATLactate'), onPage(1), canBeAnswered),
    'the blood pressure': has(2, named('HypotensionSevere'), onPage(0), canBeAnswered),
    'the lactate': has(2, named('LactateSevere'), onPage(0), canBeAnswered),
    'the treatment of the first three hours': has(3, ofType('checkBox'), onPage(0)),
    'whether the blood pressure stays low': has(3, ofType('boolean'), onPage(1)),
    'the reassessment of a shock': (steps) =>
      has(3, named('RepeatExamTreatment'), onPage(2), canBeAnswered)(steps) ||
      steps[3]!.filter((question) => isOnPage(question, 2) && canBeAnswered(question)).length >= 2,
  },
  custom: {...sepsisFlags, wbcResultsPending: false},
};

const FORMS = {
  [CareScenarioIds.SEPSISID]: {name: 'sepsis', ...sepsis},
  [CareScenarioIds.STROKEID]: {name: 'stroke', ...stroke},
};

export type HospitalPathway = keyof typeof FORMS;

/** A list for the steps has a value for each, and somewhere to begin. */
const isUsableFlag = (given: unknown, usual: unknown): boolean =>
  Array.isArray(usual)
    ? Array.isArray(given) && given.length >= usual.length && typeof given[0] === typeof usual[0]
    : given !== undefined && given !== null;

function withAllFlags(given: unknown, usual: ScenarioCustom): ScenarioCustom {
  const sent = isRecord(given) ? given : {};
  const unusable = Object.entries(usual).filter(([name, value]) => !isUsableFlag(sent[name], value));
  const custom: ScenarioCustom = {...sent, ...Object.fromEntries(unusable)};
  return custom.buttonStates?.[0] === LOCKED ? {...custom, buttonStates: usual.buttonStates} : custom;
}

/** The protocol with all flags, or nothing where it can't be used. The log says what it lacks. */
export function usableProtocol(
  pathway: HospitalPathway,
  given: Partial<ProtocolDefinition>,
): ProtocolDefinition | undefined {
  const {name, steps: count, needs = {}, expects, custom} = FORMS[pathway];
  const protocol = checkedProtocol(given);
  const sent = recordsOf<{questions: unknown}>(protocol.steps);
  const steps = Array.from({length: count}, (_, place) =>
    recordsOf<QuestionDefinition>(sent[place]?.questions),
  );
  const lacking = (forms: Needs) => Object.keys(forms).filter((what) => !forms[what]!(steps));
  const missing = lacking({...needs, ...expects});
  if (missing.length) Logger.logError(`The hospital's ${name} protocol lacks ${missing.join(', ')}`);
  if (!steps.flat().length || lacking(needs).length) return undefined;
  return {...protocol, steps: protocol.steps!, custom: withAllFlags(protocol.custom, custom)};
}
