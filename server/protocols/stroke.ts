/*
 * Builds one large constant that describes a stroke protocol as data: five steps, each with a list
 * of questions, plus a `custom` block of starting values. Small helpers make the questions that
 * repeat a pattern (scale items, orders, lab results and criteria lists), and the rest are written
 * out in place. The helpers run once, when the module is loaded, and keep no state. Question ids
 * follow the step, from 51xx for the first to 55xx for the last, and have to stay unique across
 * the whole protocol because some helpers count upwards from a first id.
 */
import type {ProtocolDefinition, QuestionDefinition} from '@/scenariomodel/types';

/** A stroke protocol with every question that the screens need. It is for trying the app, not for care. */

/** An item of the NIH scale. Its choices score 0, 1, 2 and so on. */
function scaleItem(id: number, name: string, text: string, choices: string[]): QuestionDefinition {
  // Ids count from 1 while scores count from 0, so the position in `choices` decides both. With
  // four choices the last gets id 4 and score 3. Reordering the texts or inserting one changes the
  // scores of those after it.
  const options = choices.map((choice, score) => ({id: score + 1, text: choice, score}));
  // The type is fixed here, so whatever goes through this helper is shown by the same kind of
  // control and carries a score with each option.
  return {id, name, type: 'dropDownCounter', text, options};
}

/**
 * Gives the same five items for the time before and after treatment. The prefix keeps the names
 * apart (`PreGaze`, `PostGaze`) and `firstId` keeps the ids apart: 5201 yields 5201 to 5205, and
 * 5501 yields 5501 to 5505.
 */
function scale(firstId: number, prefix: string): QuestionDefinition[] {
  // The steps that use this list set `maxCompletionCount` to 5, which is its length. An item added
  // here takes one more id after `firstId` and needs that count raised in both steps.
  return [
    scaleItem(firstId, `${prefix}Consciousness`, 'Level of consciousness', [
      'Alert',
      'Not alert, arousable',
      'Not alert, needs repeated stimulation',
      'Unresponsive',
    ]),
    scaleItem(firstId + 1, `${prefix}Gaze`, 'Best gaze', [
      'Normal',
      'Partial gaze palsy',
      'Forced deviation',
    ]),
    scaleItem(firstId + 2, `${prefix}Face`, 'Facial palsy', ['Normal', 'Minor', 'Partial', 'Complete']),
    scaleItem(firstId + 3, `${prefix}Arm`, 'Motor arm', [
      'No drift',
      'Drift',
      'Some effort against gravity',
      'No effort against gravity',
      'No movement',
    ]),
    scaleItem(firstId + 4, `${prefix}Language`, 'Best language', ['Normal', 'Mild', 'Severe', 'Mute']),
  ];
}

/**
 * Without a fourth argument `warningText` is present but undefined. The result is a plain object,
 * so the treatment step can spread it and add a `PageIndex`, which the lab step leaves out.
 */
const order = (id: number, name: string, text: string, warningText?: string): QuestionDefinition => ({
  id,
  name,
  type: 'LabOrder',
  text,
  warningText,
});

/**
 * Puts a lab question on page 0 with three fixed answers. Only the second, `bad`, carries a
 * warning, so swapping the last two arguments would warn about the good result. A pending result
 * gives no warning.
 */
const labResult = (
  id: number,
  name: string,
  text: string,
  fine: string,
  bad: string,
): QuestionDefinition => ({
  id,
  name,
  type: 'dropdownSingleSelectWithWarn',
  text,
  PageIndex: 0,
  options: [
    {id: 1, text: fine},
    {id: 2, text: bad, showWarning: true, warningText: 'Patient is not an IV TPA Candidate'},
    {id: 3, text: 'Lab results pending'},
  ],
});

/**
 * The last option, "none", expects the opposite of the listed items. With `required` true, as for
 * inclusion, the items expect true and "none" expects false; for exclusions it is the other way
 * round. Items are numbered from 1, so two items get ids 1 and 2, and "none" stays at 99. A list
 * must remain shorter than 99, and below 50 where an additional option uses id 50.
 */
const criteria = (items: string[], required: boolean, none: string) => [
  ...items.map((text, index) => ({id: index + 1, text, RequiredAnswer: required})),
  {id: 99, text: none, RequiredAnswer: !required},
];

/**
 * Two questions, 5415 and 5422, refer to this same array, so a change made to it in place would
 * appear in both.
 */
const contacts = [{text: 'Other', description: '', callable: false}];

/**
 * `completionCounts` and `buttonStates` have five entries, as many as there are steps, so a new
 * step calls for a look at both. A step's `maxCompletionCount` can be lower than its number of
 * questions: the first has seven questions and a count of 5. The treatment step has no such count
 * and divides its questions by `PageIndex` instead, which is one page or a list of pages.
 * Importers share this one object, so they should copy it before changing anything.
 */
export const strokeProtocol: ProtocolDefinition = {
  custom: {
    completionCounts: [0, 0, 0, 0, 0],
    buttonStates: [1, 1, 1, 0, 0],
    treatmentMessage: '',
    tpaOrdered: false,
    plateletWarning: false,
    inrWarning: false,
    relativeWarning: false,
    showAdditionalRelativeOptions: false,
    showTimeContradictWarning: false,
    ischemicFreeText: false,
  },
  steps: [
    {
      text: 'Is this a stroke?',
      maxCompletionCount: 5, // other symptoms are only asked if the first three are missing
      questions: [
        {id: 5101, name: 'FacialDroop', type: 'boolean', text: 'Facial droop?'},
        {id: 5102, name: 'ArmDrift', type: 'boolean', text: 'Arm drift?'},
        {id: 5103, name: 'AbnormalSpeech', type: 'boolean', text: 'Abnormal speech?'},
        {
          id: 5107,
          name: 'OtherSymptoms',
          type: 'dropDownMultiSelect',
          text: 'Other symptoms',
          ModalTitle: 'Select all that apply',
          DoneText: 'Present',
          NotDoneText: 'None selected',
          options: [{text: 'Sudden severe headache'}, {text: 'Loss of vision'}, {text: 'Dizziness'}],
        },
        {
          id: 5104,
          name: 'LastKnownNormal',
          type: 'boolSelectTimeWithOption',
          text: 'Last known normal?',
          TimerText: 'Time Not Set',
          SecondaryQuestionText: 'Last Known Normal',
          warningText: 'Patient is not an IV TPA Candidate',
          options: [
            {id: 1, text: 'Onset Unknown'},
            {id: 2, text: 'Woke up with symptoms'},
          ],
        },
        {
          id: 5105,
          name: 'ArrivalTime',
          type: 'boolSelectTime',
          text: 'Arrival time?',
          TimerText: 'Arrival Time Not Set',
        },
        {id: 5106, name: 'FreeTextStepOne', type: 'FreeText'},
      ],
    },
    {text: 'Pre-Treatment NIH', maxCompletionCount: 5, questions: scale(5201, 'Pre')},
    {
      text: 'Lab/Radiology Ordered',
      maxCompletionCount: 4,
      questions: [
        order(5301, 'HeadCT', 'STAT head CT without contrast', 'Run within 25 minutes of arrival'),
        order(5302, 'Glucose', 'Blood glucose'),
        order(5303, 'CBC', 'CBC with platelets'),
        order(5304, 'Coags', 'PT/INR and PTT'),
      ],
    },
    {
      text: 'Treatment Options',
      questions: [
        labResult(5401, 'PlateletCount', 'Platelet count', '100,000 or more', 'Below 100,000'),
        labResult(5402, 'INR', 'INR', '1.7 or less', 'Above 1.7'),
        {
          id: 5410,
          name: 'StrokeLastedLessThan',
          type: 'boolean',
          text: 'Less than 4.5 hours since last known normal?',
          warningText: 'This contradicts the last known normal time.',
          PageIndex: 1,
        },
        {
          id: 5411,
          name: 'StrokeLastedBetween',
          type: 'boolean',
          text: 'Between 3 and 4.5 hours?',
          PageIndex: 1,
        },
        {
          id: 5412,
          name: 'InclusionCriteria',
          type: 'criteriaModal',
          text: 'Inclusion Criteria',
          MeetText: 'Meets',
          NoMeetText: "Doesn't Meet",
          ModalTitle: 'Select all that are present:',
          options: criteria(
            ['Disabling neurological deficit', 'Age 18 or older'],
            true,
            'None of the above are present',
          ),
          PageIndex: 1,
        },
        {
          id: 5413,
          name: 'ExclusionCriteria',
          type: 'criteriaModal',
          text: 'Exclusion Criteria',
          MeetText: 'None Present',
          NoMeetText: 'Exclusions Present',
          ModalTitle: 'Select all that are present:',
          options: criteria(
            ['Intracranial hemorrhage', 'Active internal bleeding'],
            false,
            'None of the above are present',
          ),
          PageIndex: 1,
        },
        {
          id: 5414,
          name: 'RealtiveExclusionCriteria',
          type: 'criteriaAdditionalModal',
          text: 'Relative Exclusion Criteria',
          MeetText: 'None Present',
          NoMeetText: 'Exclusions Present',
          ModalTitle: 'Select all that are present:',
          OptionsHeader: 'All patients',
          options: criteria(['Major surgery within 14 days', 'Pregnancy'], false, 'None of the above'),
          AdditionalOptionsHeader: 'From 3 to 4.5 hours',
          AdditionalOptions: [{id: 50, text: 'Age over 80'}],
          PageIndex: 1,
        },
        {
          id: 5415,
          name: 'NeurologistConsult',
          type: 'dropDownMultiSelect',
          text: 'Neurologist consult',
          DoneText: 'Consulted',
          NotDoneText: 'Not consulted',
          ModalTitle: 'Who was called?',
          options: contacts,
          PageIndex: 1,
        },
        {
          id: 5416,
          name: 'AlternateDiagnosis',
          type: 'freeText',
          text: 'Alternate diagnosis',
          PageIndex: 1,
        },
        {...order(5420, 'IVTPAOrdered', 'IV TPA ordered'), PageIndex: [2, 3]},
        {...order(5421, 'Aspirin', 'Aspirin'), PageIndex: [4]},
        {
          id: 5422,
          name: 'TertiaryCareModal',
          type: 'dropDownMultiSelect',
          text: 'Transfer to tertiary care',
          DoneText: 'Called',
          NotDoneText: 'Not called',
          ModalTitle: 'Who was called?',
          options: contacts,
          PageIndex: [2, 3, 4],
        },
      ],
    },
    {text: 'Post-Treatment NIH', maxCompletionCount: 5, questions: scale(5501, 'Post')},
  ],
};
