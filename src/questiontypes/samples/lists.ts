/*
 * Holds the samples of four pathway types that are answered from a list of options. The questions
 * are put together from shared parts: `verdicts` is in both criteria, and `additional` is laid
 * over them for the second type, so a change to a part shows in several samples. The numbers in
 * `answered` are positions in `options`, counted from 0.
 */
import type {PathwayForms} from '@/scenariomodel/answerForms';

import type {Samples} from './samples';

const verdicts = {MeetText: 'Meets', NoMeetText: 'Exclusions Present'};
const none = {text: 'None of the above are present', RequiredAnswer: true};
const inclusion = {
  ...verdicts,
  text: 'Inclusion Criteria',
  ModalTitle: 'Consider thrombolyic therapy if these present:',
  options: [{text: 'Disabling deficit', RequiredAnswer: true}, {text: 'None of the above are present'}],
};
/**
 * The long title, the long options and the one option with a description make this the fullest
 * list of criteria. Here `RequiredAnswer` is on the "none" option; in `inclusion` it is on the
 * finding.
 */
const exclusion = {
  ...verdicts,
  text: 'Relative Exclusion Criteria',
  ModalTitle:
    'Relative contraindications. Benefit of PCI may be > thrombolytics, particularly if multiple factors are present. Reasonably assess combined factors',
  options: [
    {text: 'Ischemic stroke within 3 months', description: '(except acute ischemic stroke within 3 hrs.)'},
    {text: 'Symptoms onset greater than 6 hours prior to presentation (consult cardiology)'},
    {text: 'Severe hypertension on presentation (SBP >180mm Hg or DBP >110 mm Hg)'},
    none,
  ],
};
/**
 * None of these keys occurs in the criteria, so spreading them adds a second group and leaves the
 * first options alone.
 */
const additional = {
  AdditionalOptionsHeader: 'From 3 to 4.5 hours after the onset',
  AdditionalOptions: [{text: 'Age over 80'}, {text: 'History of both diabetes and prior ischemic stroke'}],
  OptionsHeader: 'All patients',
};
/**
 * The sample answers with the positions 0 and 1, so its score is 1 + 2 = 3. The last option has a
 * score of 0.
 */
const riskFactors = {
  text: 'Risk Factors',
  CompleteText: 'Evaluation Completed',
  options: [
    {text: 'Hypertension', score: 1},
    {text: 'History of Artherosclerosis', score: 2},
    {text: 'None of the above', score: 0, RequiredAnswer: true},
  ],
};
/**
 * The longer sample replaces only the text and `DoneText`. Both therefore offer the same two
 * options, one callable and one plain.
 */
const consult = {
  text: 'Neurologist consult',
  DoneText: 'Consulted',
  NotDoneText: 'Not consulted',
  ModalTitle: 'Who was called?',
  options: [{text: 'Stroke center', description: '(555) 010-0199', callable: true}, {text: 'Other'}],
};

export const listSamples: Samples<
  Pick<
    PathwayForms,
    'criteriaModal' | 'criteriaAdditionalModal' | 'dropDownMultiSelect' | 'MultiSelectDropDownModal'
  >
> = {
  criteriaModal: {questions: [inclusion, exclusion], answered: [0]},
  criteriaAdditionalModal: {
    questions: [
      {...inclusion, ...additional},
      {...exclusion, ...additional},
    ],
    answered: [0],
    inputs: {showAdditional: true},
  },
  dropDownMultiSelect: {
    questions: [
      consult,
      {
        ...consult,
        text: 'Was a neurologist of a comprehensive stroke center consulted about the patient?',
        DoneText: 'Consulted a neurologist of a comprehensive stroke center',
      },
    ],
    answered: [0],
  },
  MultiSelectDropDownModal: {
    questions: [riskFactors, {...riskFactors, text: 'Risk factors for a disease of the coronary arteries'}],
    answered: [0, 1],
  },
};
