import type {CodeBlueForms} from '@/scenariomodel/answerForms';

import type {Views} from '../contract';
import {
  BooleanCBQuestion,
  CbYesNoWithOptionQuestion,
  MultiChoiceSingleCBQuestion,
} from './AssessmentQuestions';
import {CbDropdownQuestion} from './CbDropdownQuestion';
import {
  DosageSelectQuestion,
  RadioBooleanQuestion,
  RadioHeartRhythmQuestion,
  RadioMultiChoiceQuestion,
  RadioShockSequenceQuestion,
} from './EarlierChoices';
import {HeartRhythmQuestion} from './HeartRhythmQuestion';
import {MultiChoiceMultiCBQuestion} from './MultiChoiceMultiCBQuestion';
import {ShockSequenceQuestion} from './ShockSequenceQuestion';
import {WeightAndTypeQuestion} from './WeightAndTypeQuestion';

/** The views of a code. Take out `Partial` once all are there. */
export const codeBlueViews: Partial<Views<CodeBlueForms>> = {
  multiChoiceSingleCB: MultiChoiceSingleCBQuestion,
  multiChoiceMultiCB: MultiChoiceMultiCBQuestion,
  booleanCB: BooleanCBQuestion,
  cbYesNoWithOption: CbYesNoWithOptionQuestion,
  heartRhythm: HeartRhythmQuestion,
  shockSequence: ShockSequenceQuestion,

  multiHiddenTime: null,
  multiTotalTimer: null,

  radioBoolean: RadioBooleanQuestion,
  radioMultiChoice: RadioMultiChoiceQuestion,
  radioHeartRhythm: RadioHeartRhythmQuestion,
  radioShockSequence: RadioShockSequenceQuestion,
  dosageSelect: DosageSelectQuestion,
  hiddenSingleDose: null,

  basicText: null,
  basicDate: null,

  weightAndType: WeightAndTypeQuestion,
  cbDropdown: CbDropdownQuestion,
};
