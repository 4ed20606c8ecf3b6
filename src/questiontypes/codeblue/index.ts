/*
 * Ties the question types of a resuscitation to the components that draw them. A question's type
 * is the key, and its row gives either a view or null. A view takes the question, its stored
 * answer and its own extra inputs, and reports through `onButtonPress`, so this table holds no
 * state and makes no decision. The imports group the views by module: some modules hold one, while
 * `AssessmentQuestions`, `EarlierChoices` and `EarlierDoses` hold several that are related.
 */
import type {CodeBlueForms} from '@/scenariomodel/answerForms';

import type {Views} from '../contract';
import {AirwayAccessQuestion} from './AirwayAccessQuestion';
import {
  BooleanCBQuestion,
  CbYesNoWithOptionQuestion,
  MultiChoiceSingleCBQuestion,
} from './AssessmentQuestions';
import {CbBoolQuestion} from './CbBoolQuestion';
import {CbDropdownQuestion} from './CbDropdownQuestion';
import {CbExpandableButtonQuestion} from './CbExpandableButtonQuestion';
import {CbFreeTextQuestion} from './CbFreeTextQuestion';
import {CbOutcomeQuestion} from './CbOutcomeQuestion';
import {CbStaffQuestion} from './CbStaffQuestion';
import {CompressionTimerQuestion} from './CompressionTimerQuestion';
import {
  DosageSelectQuestion,
  RadioBooleanQuestion,
  RadioHeartRhythmQuestion,
  RadioMultiChoiceQuestion,
  RadioShockSequenceQuestion,
} from './EarlierChoices';
import {PreCodeFreeTextDosageQuestion, PreCodePALSShockQuestion} from './EarlierDoses';
import {HeartRhythmQuestion} from './HeartRhythmQuestion';
import {InterCheckboxQuestion} from './InterCheckboxQuestion';
import {InterCounterQuestion} from './InterCounterQuestion';
import {IvAccessQuestion} from './IvAccessQuestion';
import {MedTimerQuestion} from './MedTimerQuestion';
import {MultiChoiceMultiCBQuestion} from './MultiChoiceMultiCBQuestion';
import {MultiFreeTextQuestion} from './MultiFreeTextQuestion';
import {NavTileQuestion} from './NavTileQuestion';
import {SelectDeviceQuestion} from './SelectDeviceQuestion';
import {ShockSequenceQuestion} from './ShockSequenceQuestion';
import {TeamArrivalsQuestion} from './TeamArrivalsQuestion';
import {WeightAndTypeQuestion} from './WeightAndTypeQuestion';

/**
 * `Views` asks for a row for each type in `CodeBlueForms`, so a new form without a row here fails
 * the type check. It also checks that a component accepts the answer, the report and the inputs of
 * its own key. Null is a deliberate entry: `hiddenTime` is a known type that draws nothing, which
 * differs from a key that isn't in the table.
 */
export const codeBlueViews: Views<CodeBlueForms> = {
  multiChoiceSingleCB: MultiChoiceSingleCBQuestion,
  multiChoiceMultiCB: MultiChoiceMultiCBQuestion,
  booleanCB: BooleanCBQuestion,
  cbYesNoWithOption: CbYesNoWithOptionQuestion,
  heartRhythm: HeartRhythmQuestion,
  shockSequence: ShockSequenceQuestion,
  selectDevice: SelectDeviceQuestion,

  compressionTimer: CompressionTimerQuestion,
  medTimer: MedTimerQuestion,
  hiddenTime: null,
  multiHiddenTime: null,
  multiTotalTimer: null,
  totalTimer: null, // its time is shown in the bar at the top

  radioBoolean: RadioBooleanQuestion,
  radioMultiChoice: RadioMultiChoiceQuestion,
  radioHeartRhythm: RadioHeartRhythmQuestion,
  radioShockSequence: RadioShockSequenceQuestion,
  preCodePALSShock: PreCodePALSShockQuestion,
  dosageSelect: DosageSelectQuestion,
  hiddenSingleDose: null,
  preCodeFreeTextDosage: PreCodeFreeTextDosageQuestion,

  interCheckbox: InterCheckboxQuestion,
  interCounter: InterCounterQuestion,
  interCheckAndCount: null, // only old answers have this type
  cbFreeText: CbFreeTextQuestion,
  multiFreeText: MultiFreeTextQuestion,
  ivaccess: IvAccessQuestion,
  airwayAccess: AirwayAccessQuestion,
  cbBool: CbBoolQuestion,
  cbExpandableButton: CbExpandableButtonQuestion,
  teamArrivals: TeamArrivalsQuestion,

  cbOutcome: CbOutcomeQuestion,
  cbStaff: CbStaffQuestion,
  basicText: null,
  basicDate: null,

  navTile: NavTileQuestion,
  weightAndType: WeightAndTypeQuestion,
  cbDropdown: CbDropdownQuestion,
};
