import type {QuestionTypeKey} from '@/scenariomodel/answerForms';
import type {QuestionDefinition} from '@/scenariomodel/types';

import type {InputsOf, ReportOf} from '../contract';

interface Sample<Type extends QuestionTypeKey> {
  /** A typical question and the longest that comes. Left out where the protocols of a code have such questions. */
  questions?: readonly [typical: Partial<QuestionDefinition>, longest: Partial<QuestionDefinition>];
  /** What the view reports when it is answered. */
  answered: ReportOf<Type>;
  /** What its screen gives it besides. */
  inputs?: InputsOf<Type>;
}

const chestPain = {text: 'Is this cardiac chest pain?'};
const longQuestion = {
  text: 'Has the patient had a serious head trauma, a stroke or surgery of the head or the spine within the last three months?',
};

/** What the page of all views shows of each type. A view without a row is shown unanswered. */
export const samples: {[Type in QuestionTypeKey]?: Sample<Type>} = {
  boolean: {questions: [chestPain, longQuestion], answered: true},
  booleanWithWarn: {
    questions: [
      {...chestPain, warningText: 'Run an ECG within 10 minutes of arrival'},
      {
        ...longQuestion,
        warningText:
          'The patient may not be a candidate for thrombolysis: consult the neurologist before going on',
      },
    ],
    answered: true,
  },

  radioMultiChoice: {answered: {value: 1}},
  weightAndType: {answered: {answer: '12.5', estimatedWeight: true}, inputs: {estimated: true}},
};
