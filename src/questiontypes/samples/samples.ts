import type {QuestionTypeKey} from '@/scenariomodel/answerForms';
import type {QuestionDefinition} from '@/scenariomodel/types';

import type {InputsOf, ReportOf} from '../contract';

interface Sample<Type extends QuestionTypeKey> {
  /** A typical question and the longest that comes. Left out where the protocols of a code have such questions. */
  questions?: readonly [typical: Partial<QuestionDefinition>, longest: Partial<QuestionDefinition>];
  /** What the view reports when it is answered. */
  answered: ReportOf<Type>;
  /** What its screen gives it besides: the same to all three samples, or to each its own. */
  inputs?:
    InputsOf<Type> | readonly [empty: InputsOf<Type>, answered: InputsOf<Type>, longest: InputsOf<Type>];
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

  multiChoiceSingleCB: {answered: 1},
  multiChoiceMultiCB: {
    questions: [
      {text: 'Airway', options: [{text: 'Open'}, {text: 'Obstructed'}, {text: 'Secured', disabled: true}]},
      {text: longQuestion.text, options: [{text: longQuestion.text}, {}]},
    ],
    answered: [{value: 1}],
  },
  booleanCB: {answered: true},
  cbYesNoWithOption: {answered: 2, inputs: {isPALS: true}},
  heartRhythm: {answered: {history: [{value: 1, cycle: 1}]}, inputs: {cycle: 1}},
  shockSequence: {
    answered: {answer: 10, history: []},
    inputs: [
      {isPALS: false, weight: 0, charged: false},
      {isPALS: false, weight: 0, charged: false, shockCounterDisplay: true},
      {isPALS: true, weight: 25, charged: true},
    ],
  },

  radioBoolean: {questions: [{id: 1001}, {id: 901, text: 'Pulse?'}], answered: true},
  radioMultiChoice: {answered: {value: 1}},
  weightAndType: {answered: {answer: '12.5', estimatedWeight: true}, inputs: {estimated: true}},
  radioHeartRhythm: {answered: {value: 1}},
  radioShockSequence: {answered: {value: 150}},
  dosageSelect: {answered: {value: 1}},
};
