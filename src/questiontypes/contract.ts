/**
 * The contract of all question views. To add one:
 *
 * 1. `export const BooleanQuestion: QuestionView<'boolean'> = ({question, answer, onButtonPress}) => …` in the
 *    folder of its area, and a row in the table beside it. The type gives the form of `answer` and of the value.
 * 2. What it needs besides comes from its screen, by a name in `ViewInputs`. A view knows neither the store nor the
 *    event, and holds no rule: `questiontypes/operations` has a rule for each press, called with `new Date()`. Null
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

import type {BesidesShock, EmrLab, EmrMedOrder, EmrVital} from './operations';

/** Questions 900 to 909. The view begins with the edited entry and gives the new one; `withEntry` saves it. */
type EarlierInputs = {[Type in EarlierType]: {edited?: EarlierEntry<Type>}};

interface ButtonTexts {
  yesText?: string;
  noText?: string;
}

/** The readings to choose from, and the one that is chosen. Another choice makes the screen derive the answer anew. */
interface Readings<Reading> {
  vital?: Reading;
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
  /** The question's text, unless given. */
  dropDownSelectModal: {title?: string};
  criteriaAdditionalModal: {showAdditional: boolean};
  freeText: {placeholder?: string};
  /** Whether a further name is asked for. */
  freeTextString: {doShowSelf?: boolean};

  booleanEMR: {vital?: EmrVital};
  booleanEMRCalc: Readings<EmrVital>;
  triQuestionPending: Readings<EmrLab>;
  /** The description comes from `lactateDescription`. */
  triQuestionLac: Readings<EmrLab> & {description: string};
  emrLab: {vital?: EmrLab | EmrMedOrder};
  emrLabResult: {vital?: EmrLab};

  cbYesNoWithOption: {isPALS: boolean};
  heartRhythm: {cycle: number};
  /** As a counter beside an AED, or as the cycle of charge, energy and shock. */
  /** `charged` says whether the energy is to be entered, `isReady` that only the shock is left. */
  shockSequence: {
    shockCounterDisplay?: boolean;
    isPALS: boolean;
    weight: number;
    charged: boolean;
    isReady?: boolean;
    /** The number of the compression cycle. */
    cycle?: number;
  };
  /** Where more stands under it than a phone has room for. */
  compressionTimer: {isSmall?: boolean};
  /** `onRoute` hears whether a child gets epinephrine into a vein or bone, or into the airway. */
  medTimer: {
    state: DrugTimerState;
    disabled: boolean;
    isPALS: boolean;
    dose?: PALSDoseResult | null;
    isIvIo?: boolean;
    onRoute?(isIvIo: boolean): void;
  };
  /** Only the box for a charge in advance is left once a device has analysed; it is offered as the cycle ends. */
  selectDevice: {
    disabled: boolean;
    analysed: boolean;
    cycle: 'resting' | 'running' | 'ending';
    preCharged: boolean;
    /** The charge stands beside the analysis: there is no room for both in a column. */
    isLow?: boolean;
    onPreCharge(isCharged: boolean): void;
  };
  /** Whether the tile, or anything in the group that the button opens, is chosen. */
  navTile: {currentValue?: boolean};
  cbExpandableButton: {currentValue?: boolean};
  /** All times without a pulse together. */
  cbOutcome: {pulselessTime: string};
  /** After the names were reported, or none: by a button, or by the key that follows the last name. */
  cbStaff: {onLeave(isByKeyboard: boolean): void};
  weightAndType: {inFocus?: boolean; estimated?: boolean};
  /** `dose` is what `recommendedDose` gives for the question. Both pupils have the same ones, each in its `group`. */
  cbFreeText: {dose?: PALSDoseResult | null; group?: string};
  airwayAccess: {weight: number};
}

/** What a press sets besides the answer. The view hands it on, and its screen sets it after storing the answer. */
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

/** All of these together: `Question` hands on whichever its screen gives. */
export type AnyInputs = {[Name in NamesOf<OneOfInputs>]?: Each<OneOfInputs, Name>};

/** Any of them, as `Question` hands them on. */
export type AnyBesides = Besides[keyof Besides];

/** What a view reports where that is not yet the whole input: its screen makes it that. */
interface Reports {
  /** The number of the cycle or dose to start. */
  compressionTimer: number;
  medTimer: number;
  /** The position of the outcome. */
  cbOutcome: number;
  dropDownSelectModal: number;
  interCheckbox: boolean;
  /** The note on a pupil is kept with the pupil. */
  cbFreeText: InputOf<'cbFreeText'> | ChosenValue;
  /** A press, which opens or chooses something. */
  navTile: void;
  cbExpandableButton: void;
}

/** The value that a view gives to `onButtonPress`. */
export type ReportOf<Type extends QuestionTypeKey> = Type extends keyof Reports
  ? Reports[Type]
  : Type extends 'radioBoolean'
    ? boolean | EarlierEntry<Type>
    : Type extends EarlierType
      ? EarlierEntry<Type>
      : InputOf<Type>;

export interface QuestionProps<Type extends QuestionTypeKey> {
  question: QuestionDefinition;
  /** The record stored for the question; null or nothing while unanswered. */
  answer?: Stored<Type>;
  onButtonPress(value: ReportOf<Type>, besides?: Type extends keyof Besides ? Besides[Type] : never): void;
}

export type InputsOf<Type> = Type extends keyof ViewInputs ? ViewInputs[Type] : unknown;

export type QuestionView<Type extends QuestionTypeKey> = ComponentType<QuestionProps<Type> & InputsOf<Type>>;

/** The views of an area. Null stands for a type that shows nothing: its answers come from elsewhere. */
export type Views<Forms extends Partial<AnswerForms>> = {
  [Type in keyof Forms & QuestionTypeKey]: QuestionView<Type> | null;
};

/** "question-100", and for a button in it "question-100-2", by the position of its option. */
export const testIdOf = ({id}: Pick<QuestionDefinition, 'id'>, position?: number | string): string =>
  position === undefined ? `question-${id}` : `question-${id}-${position}`;
