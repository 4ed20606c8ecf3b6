import type {PathwayForms} from '@/scenariomodel/answerForms';

import type {Views} from '../contract';
import {BooleanQuestion} from './BooleanQuestion';
import {BooleanWithModalQuestion} from './BooleanWithModalQuestion';
import {BooleanWithWarnQuestion} from './BooleanWithWarnQuestion';
import {BoolSelectTimeQuestion} from './BoolSelectTimeQuestion';
import {BoolSelectTimeWithOptionQuestion} from './BoolSelectTimeWithOptionQuestion';
import {BoolTimerQuestion} from './BoolTimerQuestion';
import {CheckBoxQuestion} from './CheckBoxQuestion';
import {DropDownCounterQuestion} from './DropDownCounterQuestion';
import {DropDownSelectModal} from './DropDownSelectModal';
import {DropdownSingleSelectWithWarnQuestion} from './DropdownSingleSelectWithWarnQuestion';
import {LabOrderQuestion} from './LabOrderQuestion';
import {ModalCheckBoxListQuestion} from './ModalCheckBoxListQuestion';
import {TriQuestion} from './TriQuestion';
import {CriteriaAdditionalModalQuestion, CriteriaModalQuestion} from './CriteriaModalQuestion';
import {DropDownMultiSelectQuestion} from './DropDownMultiSelectQuestion';
import {FreeTextNumberQuestion} from './FreeTextNumberQuestion';
import {FreeTextNoteQuestion, FreeTextQuestion} from './FreeTextQuestion';
import {FreeTextStringQuestion} from './FreeTextStringQuestion';
import {MultiSelectDropDownModalQuestion} from './MultiSelectDropDownModalQuestion';

/** The views of sepsis, stroke and heart attack. */
export const pathwayViews: Views<PathwayForms> = {
  boolean: BooleanQuestion,
  booleanWithWarn: BooleanWithWarnQuestion,
  boolSelectTime: BoolSelectTimeQuestion,
  boolSelectTimeWithOption: BoolSelectTimeWithOptionQuestion,
  boolTimer: BoolTimerQuestion,
  triQuestion: TriQuestion,
  checkBox: CheckBoxQuestion,
  LabOrder: LabOrderQuestion,
  modalCheckBoxList: ModalCheckBoxListQuestion,
  dropDownCounter: DropDownCounterQuestion,
  dropdownSingleSelectWithWarn: DropdownSingleSelectWithWarnQuestion,
  dropDownSelectModal: DropDownSelectModal,
  booleanWithModal: BooleanWithModalQuestion,
  dropDownMultiSelect: DropDownMultiSelectQuestion,
  MultiSelectDropDownModal: MultiSelectDropDownModalQuestion,
  criteriaModal: CriteriaModalQuestion,
  criteriaAdditionalModal: CriteriaAdditionalModalQuestion,
  freeTextNumber: FreeTextNumberQuestion,
  freeTextString: FreeTextStringQuestion,
  freeText: FreeTextQuestion,
  FreeText: FreeTextNoteQuestion,
  calculatedNumber: null,
};
