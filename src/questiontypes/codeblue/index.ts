import type {CodeBlueForms} from '@/scenariomodel/answerForms';

import type {Views} from '../contract';
import {RadioMultiChoiceQuestion} from './RadioMultiChoiceQuestion';
import {WeightAndTypeQuestion} from './WeightAndTypeQuestion';

/** The views of a code. Take out `Partial` once all are there. */
export const codeBlueViews: Partial<Views<CodeBlueForms>> = {
  multiHiddenTime: null,
  multiTotalTimer: null,
  basicText: null,
  basicDate: null,
  hiddenSingleDose: null,
  radioMultiChoice: RadioMultiChoiceQuestion,
  weightAndType: WeightAndTypeQuestion,
};
