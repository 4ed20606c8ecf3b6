/*
 * Supplies the content of the page of samples: for a question type, the questions to draw, the
 * value to answer them with and the inputs of its screen. The page looks a row up by type, sends
 * `answered` through the same storing as a press, and passes the inputs on as props. Rows from the
 * two other tables are spread into `samples`, so a key written after them would replace theirs.
 * Constants such as `onset` are shared between rows by reference and must stay unchanged.
 */
import type {AnswerForms, InputOf, QuestionTypeKey} from '@/scenariomodel/answerForms';
import type {QuestionDefinition} from '@/scenariomodel/types';

import type {InputsOf, ReportOf} from '../contract';
import {listSamples} from './lists';
import {medicalRecordSamples} from './medicalRecord';

/**
 * `Type` ties the row to its question type, so an answer or input of the wrong form doesn't
 * compile. One `answered` value serves both the typical and the longest question, so positions in
 * it must exist in both: [1, 2, 3] for `modalCheckBoxList` fits the four options of the first and
 * the six of the second. The three sets of inputs let one type show different states, as
 * `medTimer` does with ready, running and ready again. Without `questions`, the page searches the
 * protocols of a code for this type.
 */
interface Sample<Type extends QuestionTypeKey> {
  /** A typical question and the longest one. They aren't needed if the protocols of a code have such questions. */
  questions?: readonly [typical: Partial<QuestionDefinition>, longest: Partial<QuestionDefinition>];
  /** What the view reports, or the input that its screen makes from that. */
  answered: ReportOf<Type> | InputOf<Type>;
  /** Other inputs from the screen: the same for all three samples, or different ones. */
  inputs?:
    InputsOf<Type> | readonly [empty: InputsOf<Type>, answered: InputsOf<Type>, longest: InputsOf<Type>];
}

/**
 * Each key is optional, so a new question type compiles without a row here. Keys of `Forms` that
 * aren't question types are dropped. The tables in the other modules use it with a smaller set of
 * forms, so their rows are checked there, before they are spread into `samples`.
 */
export type Samples<Forms> = {[Type in keyof Forms & QuestionTypeKey]?: Sample<Type>};

/**
 * A text is enough, because the page fills in the id, the name and the type. `booleanWithWarn`
 * spreads this and adds its warning.
 */
const chestPain = {text: 'Is this cardiac chest pain?'};
/**
 * The long question of several types. Its text is also used as an option, in `booleanWithModal`
 * and `multiChoiceMultiCB`, to show how a long option fits. A change here therefore alters
 * questions and options alike.
 */
const longQuestion = {
  text: 'PCI capable facility or ability to transfer to one within 120 minutes of FMC?',
};

/**
 * Ids count from 1 but positions from 0: "Pneumonia" has the id 1 and the position 0. Answers to
 * lists hold positions, so [1, 2, 3] ticks "Empyema", "Endocarditis" and "Other", and leaves
 * "Pneumonia" out.
 */
const options = (...texts: string[]) => texts.map((text, place) => ({id: place + 1, text}));
/**
 * The score is the position of the text, so the order of the arguments matters. "Normal",
 * "Nonspecific Depolarization" and "Significant ST-Depolarization" get the scores 0, 1 and 2, with
 * the ids 1, 2 and 3. The answer 1 of `dropDownCounter` therefore picks the second option, with
 * the score 1.
 */
const scored = (...texts: string[]) => texts.map((text, score) => ({id: score + 1, text, score}));

/**
 * `TimerText` is the wording for a time that isn't set. The answer of this type is a text with a
 * date, not a number or a boolean.
 */
const arrival = {text: 'Arrival time?', TimerText: 'Arrival Time Not Set'};
/**
 * Used by two types. For `boolSelectTimeWithOption` the number 1 is a reason that follows a no,
 * here "Exact onset unknown but greater than 12 hours", so the sample shows the reason and not a
 * picked time. For `dropDownSelectModal` the page turns the same 1 into a `selectedIndex`.
 */
const onset = {
  text: 'Onset time of symptoms',
  TimerText: 'Onset Time Not Set',
  SecondaryQuestionText: 'Chest Pain Started',
  options: options(
    'Exact onset unknown but less than 12 hours',
    'Exact onset unknown but greater than 12 hours',
    'Onset Unknown',
  ),
};
/**
 * Only the option at position 1 has a warning, and the sample answers with 1 so that it comes into
 * sight; with 0 or 2 it would stay hidden. The same object serves as typical and longest question,
 * so those two samples look alike.
 */
const platelets = {
  text: 'Platelet count',
  options: [
    {id: 1, text: 'Above 100,000'},
    {id: 2, text: 'Below 100,000', showWarning: true, warningText: 'Patient is not an IV TPA Candidate'},
    {id: 3, text: 'Lab results pending'},
  ],
};

/** What the page of samples shows for each type. Views without a row are shown unanswered. */
export const samples: Samples<AnswerForms> = {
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
  freeTextNumber: {
    questions: [{text: 'Patient Weight in Kg'}, {text: 'Patient Weight in Kg'}],
    answered: '70',
  },
  freeTextString: {
    questions: [
      {text: 'Provider Notified', firstOne: true},
      {text: 'Provider Notified', doShowSelf: true},
    ],
    answered: 'Dr. Alexandra Featherstonehaugh-Montgomery',
  },
  freeText: {answered: 'Hypoglycemia after a missed meal, weakness on the left side since this morning'},
  FreeText: {answered: 'The family was informed'},
  ...listSamples,
  ...medicalRecordSamples,

  boolSelectTime: {
    questions: [arrival, {...longQuestion, TimerText: 'Arrival Time Not Set'}],
    answered: 'Wed Sep 30 2026 22:35:00 GMT+0000',
  },
  boolSelectTimeWithOption: {
    questions: [onset, {...onset, warningText: 'Patient is not an IV TPA Candidate'}],
    answered: 1,
    inputs: {showWarning: true},
  },
  boolTimer: {
    questions: [
      {name: 'TimeZeroTimer', text: 'Time Zero'},
      {name: 'ArrivalTimer', text: 'Arrival time of the patient at the emergency department'},
    ],
    answered: 'Wed Sep 30 2026 22:35:00 GMT+0000 (Coordinated Universal Time)',
  },
  triQuestion: {
    questions: [
      {text: 'White blood cells < 4 or > 12?'},
      {
        text: 'Initial lactate level',
        yesText: '< 2',
        pendingText: '2-3.9',
        noText: '>= 4',
      },
    ],
    answered: 1,
  },
  checkBox: {
    questions: [{text: 'Chest X-Ray'}, {text: 'Fluid resuscitation 30 ml/kg NS or LR bolus initiated'}],
    answered: true,
  },
  LabOrder: {
    questions: [
      {text: 'STAT ECG', warningText: 'Run within 10 minutes of arrival'},
      {
        text: 'Consider: GPI in addition to ASA and P2Y12 inhibitor in high risk pts. (Eptifibatide, Tirofiban)',
        warningText: 'Caution if sbp less than 90, HR less than 50 or greater than 100',
        description: 'Clopidogrel (plavix 300mg po, if 75 or older give 75mg)',
      },
    ],
    answered: true,
  },
  modalCheckBoxList: {
    questions: [
      {text: 'Respiratory / CV', options: options('Pneumonia', 'Empyema', 'Endocarditis', 'Other')},
      {
        text: 'Does the patient have signs of instability?',
        options: [
          {id: 1, text: 'Refractory ischemic chest discomfort', description: 'At rest, for over 10 minutes'},
          ...options(
            'Pain/tightness in jaw, neck, shoulders, arm',
            'Unexplained sudden SOA, provoked by exertion',
            'Light-headedness/dizziness/fainting',
            'Ventricular tachycardia',
            'None of the above',
          ),
        ],
      },
    ],
    answered: [1, 2, 3],
  },
  dropDownCounter: {
    questions: [
      {text: 'ECG', options: scored('Normal', 'Nonspecific Depolarization', 'Significant ST-Depolarization')},
      {
        text: 'Initial Troponin Level',
        description: 'The first value that the laboratory reported',
        options: scored('1-3x Normal Limit', 'Less than or equal to Normal Limit', 'Greater than 3x'),
      },
    ],
    answered: 1,
  },
  dropdownSingleSelectWithWarn: {questions: [platelets, platelets], answered: 1},
  dropDownSelectModal: {questions: [onset, onset], answered: 1},
  booleanWithModal: {
    questions: [
      {text: 'IV Fluids Completed', options: [{text: 'Acute CHF'}, {text: 'Liver Failure'}, {text: 'Other'}]},
      {
        text: longQuestion.text,
        options: [{text: 'Renal Failure'}, {text: 'Shortness of breath'}, {text: longQuestion.text}],
      },
    ],
    answered: [2, 0, 1],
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

  selectDevice: {
    answered: {answer: 1, history: []},
    inputs: {disabled: false, analysed: false, cycle: 'running', preCharged: false, onPreCharge: () => {}},
  },
  compressionTimer: {answered: []},
  medTimer: {
    answered: [],
    inputs: [
      {state: 'ready', disabled: false, isPALS: false},
      {state: 'running', disabled: false, isPALS: false},
      {
        state: 'ready',
        disabled: false,
        isPALS: true,
        isIvIo: true,
        dose: {concentration: '0.1mg/ml', calcResult: '0.125mg | 1.25ml', dosage: '0.01mg/kg', moreInfo: ''},
      },
    ],
  },

  cbOutcome: {answered: 0, inputs: {pulselessTime: '12m:05s'}},
  cbStaff: {
    answered: ['Ann Archer', '', 'Bartholomew Featherstonehaugh-Cholmondeley'],
    inputs: {onLeave: () => undefined},
  },

  radioBoolean: {questions: [{id: 1001}, {id: 901, text: 'Pulse?'}], answered: true},
  cbDropdown: {answered: {id: 2, value: '2 mm'}},
  navTile: {answered: undefined, inputs: [{}, {currentValue: true}, {currentValue: true}]},
  radioMultiChoice: {answered: {value: 1}},
  weightAndType: {answered: {answer: '12.5', estimatedWeight: true}, inputs: {estimated: true}},
  radioHeartRhythm: {answered: {value: 1}},
  radioShockSequence: {answered: {value: 150}},
  preCodePALSShock: {answered: {value: '150'}},
  dosageSelect: {answered: {value: 1}},
  preCodeFreeTextDosage: {answered: {dosage: '0.125', route: 'IV', value: '0.125 mg IV'}},

  interCheckbox: {answered: true},
  interCounter: {answered: {value: 12, history: [{value: 12}]}},
  multiFreeText: {
    answered: [{selectedValues: {'tPacing-01': '70', 'tPacing-02': '80'}, value: ' 70 mA 80 rate'}],
  },
  cbFreeText: {
    questions: [
      {text: 'Epi ETT', unit: 'mg', medcolor: 'green'},
      {text: 'Phenylephrine IV push (100mcg/dose)', unit: 'mcg'},
    ],
    answered: {answer: '0.125', history: [{value: '0.125'}]},
    inputs: [
      {},
      {
        dose: {
          calcResult: '0.1mg | 1ml',
          dosage: '0.01mg/kg',
          concentration: '0.1mg/ml',
          moreInfo: 'Follow with 5mls NS and then 5 BVM respirations',
        },
      },
      {},
    ],
  },
  ivaccess: {
    answered: {
      answer: true,
      subAnswers: {
        0: [
          {0: {value: 0}, 1: {value: 1}},
          {0: {value: 8, textEntry: 'Foot'}, 3: {value: 1}},
        ],
        1: [{0: {value: 1}}],
        2: [{}],
      },
    },
  },
  airwayAccess: {
    answered: {
      answer: true,
      subAnswers: [{0: {value: 3}, 3: {value: 1}, 5: {value: 0}}, {0: {value: 9}}, {0: {value: 3}}, {}],
    },
    inputs: [{weight: 0}, {weight: 0}, {weight: 30}],
  },
  cbExpandableButton: {answered: undefined, inputs: [{}, {currentValue: true}, {currentValue: true}]},
  cbBool: {answered: {id: 2}},
  teamArrivals: {
    answered: {id: 41153, name: 'TraumaSurgery', time: '', subAnswers: [{text: 'Paged', time: ''}]},
  },
};
