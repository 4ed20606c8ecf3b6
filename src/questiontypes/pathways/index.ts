import type {PathwayForms} from '@/scenariomodel/answerForms';

import type {Views} from '../contract';
import {BooleanQuestion} from './BooleanQuestion';
import {BooleanWithWarnQuestion} from './BooleanWithWarnQuestion';

/** The views of sepsis, stroke and heart attack. Take out `Partial` once all are there. */
export const pathwayViews: Partial<Views<PathwayForms>> = {
  boolean: BooleanQuestion,
  booleanWithWarn: BooleanWithWarnQuestion,
  calculatedNumber: null,
};
