/**
 * The contract of all question views. To add one:
 *
 * 1. `export const BooleanQuestion: QuestionView<'boolean'> = ({question, answer, onButtonPress}) => …` in the
 *    folder of its area, and a row in the table beside it. The type gives the form of `answer` and of the value.
 * 2. What it needs besides comes from its screen, by a name in `ViewInputs`. A view knows neither the store nor the
 *    event, and holds no rule: `questiontypes/operations` has a rule for each press, called with `present()`. Null
 *    means that nothing changes, so nothing is reported.
 * 3. What is shown follows `answer`, which comes back changed after a press. Only what is typed, opened or not yet
 *    reported is state of the view. A question that follows another one on the same place starts anew. What is typed
 *    goes through `useTypedEntry` or `useUnfinished`, so that it waits when an alert or the lock comes.
 * 4. Everything pressed has `testID={testIdOf(question, position)}` and a name; shared controls stand in `controls`.
 * 5. A row in `samples/samples.ts`, looked at with `SAMPLES=1 npx expo start --web`, and a test for what it decides.
 *
 * Screens show it with `Question`, which also passes over types that the app doesn't know.
 */
import type {ComponentType} from 'react';

import type {PALSDoseResult} from '@/protocols';
import type {
  AnswerForms,
  ChosenValue,
  EarlierEntry,
  EarlierType,
  InputOf,
  QuestionTypeKey,
  Stored,
} from '@/scenariomodel/answerForms';
import type {DrugTimerState} from '@/scenariomodel/code/drugTimer';
import type {QuestionDefinition} from '@/scenariomodel/types';

import type {BesidesShock, EmrLab, EmrVital} from './operations';
import type {EmrReading} from './operations/emr';

/**
 * Inputs for questions 900 to 909. The view starts with the edited entry and reports the new one. `withEntry` stores
 * it.
 */
type EarlierInputs = {[Type in EarlierType]: {edited?: EarlierEntry<Type>}};

interface ButtonTexts {
  yesText?: string;
  noText?: string;
}

/** The available readings, and the chosen one. If another one is chosen, the screen calculates the answer again. */
interface Readings<Reading> {
  vital?: Partial<Reading>;
  vitals: readonly Reading[];
  onDropdown(reading: Reading): void;
}

/** What a view gets besides the question, its answer and `onButtonPress`. */
interface ViewInputs extends EarlierInputs {
  boolean: ButtonTexts;
  booleanWithWarn: ButtonTexts;
  booleanWithModal: ButtonTexts;
  triQuestion: ButtonTexts & {pendingText?: string; questionContent?: string};
  checkBox: {disable?: boolean};
  boolSelectTimeWithOption: {showWarning: boolean};
  /** The default is the question's text. */
  dropDownSelectModal: {title?: string};
  criteriaAdditionalModal: {showAdditional: boolean};
  freeText: {placeholder?: string};
  /** Whether to ask for another name. */
  freeTextString: {doShowSelf?: boolean};

  booleanEMR: {vital?: Partial<EmrVital>};
  booleanEMRCalc: Readings<EmrVital>;
  triQuestionPending: Readings<EmrLab>;
  /** `lactateDescription` makes the description. */
  triQuestionLac: Readings<EmrLab> & {description: string};
  emrLab: {vital?: EmrReading};
  emrLabResult: {vital?: Partial<EmrLab>};

  cbYesNoWithOption: {isPALS: boolean};
  heartRhythm: {cycle: number};
  /**
   * Either a counter beside an AED, or the steps charge, energy and shock. `charged` starts them at the energy, and
   * `isReady` at the shock.
   */
  shockSequence: {
    shockCounterDisplay?: boolean;
    isPALS: boolean;
    weight: number;
    charged: boolean;
    isReady?: boolean;
    /** The number of the compression cycle. */
    cycle?: number;
  };
  /** For screens with more below the timer than a phone has room for. */
  compressionTimer: {isSmall?: boolean};
  /** `onRoute` is told whether a child gets epinephrine into a vein or bone, or into the airway. */
  medTimer: {
    state: DrugTimerState;
    /** The number of the dose that comes next. */
    next?: number;
    disabled: boolean;
    isPALS: boolean;
    dose?: PALSDoseResult | null;
    isIvIo?: boolean;
    onRoute?(isIvIo: boolean): void;
  };
  /** Shows only the box for a charge in advance. It is offered at the end of a cycle, once a device has analysed. */
  selectDevice: {
    disabled: boolean;
    analysed: boolean;
    cycle: 'resting' | 'running' | 'ending';
    preCharged: boolean;
    /** Puts the charge beside the analysis, if there is no room for a column. */
    isLow?: boolean;
    onPreCharge(isCharged: boolean): void;
  };
  /** Whether the tile is chosen, or anything in the group that the button opens. */
  navTile: {currentValue?: boolean};
  cbExpandableButton: {currentValue?: boolean};
  /** The total time without a pulse. */
  cbOutcome: {pulselessTime: string};
  /**
   * Runs after the names were reported, or skipped. `isByKeyboard` is true if the key after the last name was pressed.
   */
  cbStaff: {onLeave(isByKeyboard: boolean): void};
  weightAndType: {inFocus?: boolean; estimated?: boolean};
  /**
   * `dose` comes from `recommendedDose`, and `last` from `lastTyped`. Both pupils use the same questions, so `group` tells
   * them apart.
   */
  cbFreeText: {dose?: PALSDoseResult | null; last?: readonly string[]; group?: string};
  airwayAccess: {weight: number};
}

/** What a press sets in addition to the answer. The view reports it, and the screen stores it after the answer. */
interface Besides {
  selectDevice: {isAnalyzeNow: true};
  shockSequence: BesidesShock;
}

type Each<Union, Name extends PropertyKey> = Union extends unknown
  ? Name extends keyof Union
    ? Union[Name]
    : never
  : never;
type NamesOf<Union> = Union extends unknown ? keyof Union : never;
type OneOfInputs = ViewInputs[keyof ViewInputs];

/** All inputs together. `Question` passes on those that its screen gives. */
export type AnyInputs = {[Name in NamesOf<OneOfInputs>]?: Each<OneOfInputs, Name>};

/** Any of these, as `Question` passes them on. */
export type AnyBesides = Besides[keyof Besides];

/** What a view reports if that isn't the whole input yet. The screen completes it. */
interface Reports {
  /** The number of the cycle to start. */
  compressionTimer: number;
  medTimer: void;
  /** The position of the outcome. */
  cbOutcome: number;
  dropDownSelectModal: number;
  interCheckbox: boolean;
  /** A note on a pupil is stored with the pupil. */
  cbFreeText: InputOf<'cbFreeText'> | ChosenValue;
  /** Reports only the press, which opens or chooses something. */
  navTile: void;
  cbExpandableButton: void;
}

/** The value that a view passes to `onButtonPress`. */
export type ReportOf<Type extends QuestionTypeKey> = Type extends keyof Reports
  ? Reports[Type]
  : Type extends 'radioBoolean'
    ? boolean | EarlierEntry<Type>
    : Type extends EarlierType
      ? EarlierEntry<Type>
      : InputOf<Type>;

export interface QuestionProps<Type extends QuestionTypeKey> {
  question: QuestionDefinition;
  /** The stored answer. It is null or undefined while there is none. */
  answer?: Stored<Type>;
  onButtonPress(value: ReportOf<Type>, besides?: Type extends keyof Besides ? Besides[Type] : never): void;
}

export type InputsOf<Type> = Type extends keyof ViewInputs ? ViewInputs[Type] : unknown;

export type QuestionView<Type extends QuestionTypeKey> = ComponentType<QuestionProps<Type> & InputsOf<Type>>;

/** The views of an area. Null marks a type that shows nothing, because its answers come from elsewhere. */
export type Views<Forms extends Partial<AnswerForms>> = {
  [Type in keyof Forms & QuestionTypeKey]: QuestionView<Type> | null;
};

/** Makes "question-100", or "question-100-2" for the button of the option at position 2. */
export const testIdOf = ({id}: Pick<QuestionDefinition, 'id'>, position?: number | string): string =>
  position === undefined ? `question-${id}` : `question-${id}-${position}`;
