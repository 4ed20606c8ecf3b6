/*
 * Checks, for the question types in the tables, how an input becomes a stored record and how that
 * record becomes rows for the server. The main table drives two tests: an input goes through
 * `getQuestionComponentAnswer`, and the result goes through the type's `backendTransform` by way
 * of `rowsOf`. Both results are reduced to plain JSON before they are compared, so fields without
 * a value don't count. The later tests skip the first half and pass hand-written records to the
 * transform, or look at single answers. The tests share fixed constants and a clock that is set
 * before the first test and released after the last.
 */
import type {QuestionTypeKey} from '@/scenariomodel/answerForms';
import type {AnswerUser, QuestionDefinition, Scenario} from '@/scenariomodel/types';

import {getQuestionComponentAnswer, questionTypeKeys, questionTypeOperations} from './index';

/**
 * The second at which the fake clock stands. The clock itself is set 700 ms later, so a record
 * that is expected to hold this text also proves that fractions of a second are dropped, not
 * rounded up to 16:00:01.
 */
const NOW = '2024-03-05T16:00:00Z';
/**
 * The same instant as `NOW` in the long form that `answerTime` fields carry. The rows for these
 * records still expect `NOW` as their time, because the row's time comes from the stored record's
 * `time` and not from `answerTime`.
 */
const IMF_NOW = 'Tue, 05 Mar 2024 16:00:00 GMT';
/**
 * Ten minutes before `NOW`. An entry that already has a time must keep it, and because this
 * differs from the default time, a transform that stamped old entries anew would fail the
 * comparison.
 */
const EARLIER = '2024-03-05T15:50:00Z';
/**
 * A picked time as local text with its own offset. The record keeps this text unchanged, and only
 * the row turns it into UTC. As the offset is part of the text, the result doesn't depend on the
 * time zone of the machine.
 */
const PICKED = 'Tue Dec 17 2024 15:35:00 GMT-0600';
/**
 * 15:35 at six hours behind UTC is 21:35 UTC on the same day. This is the `userdata` expected
 * wherever `PICKED` is the input.
 */
const PICKED_UTC = '2024-12-17T21:35:00Z';

/**
 * The person who gives the answers in the tests. Entries that come in without a user are mostly
 * expected to get this one, and rows default to its id 7.
 */
const user: AnswerUser = {id: 7, email: 'a@b.example', name: 'Ann Bell', title: 'RN'};
/**
 * Somebody who made earlier entries. Only the id differs, so an entry that was wrongly restamped
 * with the current user shows up as `user_id` 7 where 8 is expected.
 */
const other: AnswerUser = {...user, id: 8};

/**
 * `answers` is empty, so no entry is found to stand for a transform that looks there. `pulseRow`
 * then uses the record itself, and `rhythmRows` takes the last entry of the first cycle. The lab
 * value sits under 9, the default question id, and its `LabDate` is the `EARLIER` that the
 * `emrLab` row expects. The cast is needed because only these few fields of a scenario are filled
 * in.
 */
const scenario = {
  answers: {},
  custom: {vitals: {9: {Value: '1.5', LabDate: EARLIER, administered_on: null}}},
} as unknown as Scenario;

/**
 * The ids start at 50 so that a position can't be mistaken for an id: position 1 has to be sent as
 * 51. The scores don't follow the order either, so position 1 gives a score of 2 and position 2 a
 * score of 1. Only position 1 has `showWarning`, which is why `dropdownSingleSelectWithWarn`
 * expects `warning` for input 1 and not for input 0.
 */
const options = [
  {id: 50, text: 'A', score: 0},
  {id: 51, text: 'B', score: 2, showWarning: true},
  {id: 52, text: 'C', score: 1},
];

/**
 * One input with both of its expected results. A null `record` means that the input clears the
 * answer or stores nothing, and its rows are then empty. Empty rows beside a real record mean that
 * the answer is stored but not sent, as for `calculatedNumber`.
 */
interface Case {
  /**
   * Fields that replace the defaults of the question built for the table. `options` is loosened to
   * unknown values because some types list bare numbers such as 120 and 150, and others use
   * objects with only the fields that the case needs.
   */
  question?: Partial<Omit<QuestionDefinition, 'options'>> & {options?: readonly unknown[]};
  /**
   * The shape depends on the type: a boolean, a position, a text, a list of entries or a whole
   * object. Null, an empty text, an empty list or a position of -1 stand for a cleared answer in
   * several types, but `booleanCB` stores null as an answer and `booleanWithModal` stores an empty
   * list.
   */
  input: unknown;
  /** Without `id` and `type`. */
  record: object | null;
  /** In short form. The default is user 7, question 9 and the answer's time. */
  rows: object[];
}

/**
 * `answerIds` runs parallel to `options`, so a choice is looked up by group and then by position.
 * The stored `{0: 2, 1: 1}` means option 2 of group 0 and option 1 of group 1, which gives the ids
 * 57 and 65. Adding an option without its id at the same position would shift the codes.
 */
const siteGroups = [
  {text: 'Site', options: ['AC', 'Hand', 'Other'], answerIds: [55, 56, 57]},
  {text: 'Side', options: ['Left', 'Right'], answerIds: [64, 65]},
];
/**
 * The outer level for `ivaccess`, where the keys of `subAnswers` are positions in this list and
 * each holds a list of accesses. In the expected rows `userdata` numbers the accesses across the
 * kinds: the two under key 0 are '0' and '1', and the one under key 1 continues with '2'.
 */
const accessKinds = [
  {text: 'PIV', options: siteGroups},
  {text: 'IO', options: siteGroups},
];
/**
 * A group with a single option, whose entry holds `true` and a typed text where the others hold a
 * position. The row must still find 10015. Its `userdata` is the number of the access, '1' in the
 * case below, and the typed text stays in the record.
 */
const placed = {text: 'Placed By', options: ['Placed By'], answerIds: [10015]};

/** For every type: the stored record and the server's rows for an input. */
const cases: Record<QuestionTypeKey, Case[]> = {
  boolean: [
    {input: true, record: {answer: true}, rows: [{answer_id: [1]}]},
    {input: false, record: {answer: false}, rows: [{answer_id: [2]}]},
  ],
  booleanWithWarn: [
    {input: true, record: {answer: true, answerTime: IMF_NOW, warning: true}, rows: [{answer_id: [1]}]},
  ],
  boolSelectTime: [
    {input: true, record: {answer: true, answerTime: IMF_NOW, selectionText: ''}, rows: [{answer_id: [1]}]},
    {
      input: PICKED,
      record: {answer: true, selectionText: PICKED},
      rows: [{answer_id: [1], userdata: PICKED_UTC}],
    },
  ],
  boolSelectTimeWithOption: [
    {
      input: false,
      record: {answer: false, SelectionText: '', TimerAnswered: false, selectedIndex: -1},
      rows: [{answer_id: [2]}],
    },
    {
      input: PICKED,
      record: {answer: true, SelectionText: PICKED, TimerAnswered: true, selectedIndex: -1},
      rows: [{answer_id: [1], userdata: PICKED_UTC}],
    },
    {
      input: 1,
      record: {answer: false, SelectionText: '', TimerAnswered: false, selectedIndex: 1},
      rows: [{answer_id: [2], userdata: '51'}],
    },
  ],
  modalCheckBoxList: [
    {input: [2, 0], record: {selectedIndexes: [2, 0]}, rows: [{answer_id: [2, 52, 50]}]},
    {input: [], record: null, rows: []},
    {input: false, record: null, rows: []},
  ],
  dropDownCounter: [
    {input: 0, record: {selectedIndex: 0}, rows: [{answer_id: [50], userdata: '0'}]},
    {input: 1, record: {selectedIndex: 1}, rows: [{answer_id: [51], userdata: '2'}]},
    {input: null, record: null, rows: []},
  ],
  LabOrder: [
    {input: true, record: {name: ''}, rows: [{answer_id: [7]}]},
    {input: false, record: null, rows: []},
  ],
  dropdownSingleSelectWithWarn: [
    {input: 0, record: {answerTime: IMF_NOW, selectedIndex: 0}, rows: [{answer_id: [50]}]},
    {input: 1, record: {answerTime: IMF_NOW, selectedIndex: 1, warning: true}, rows: [{answer_id: [51]}]},
    {input: -1, record: null, rows: []},
    {input: null, record: null, rows: []},
  ],
  dropDownSelectModal: [{input: 1, record: null, rows: []}],
  navTile: [{input: true, record: null, rows: []}],
  criteriaModal: [
    {
      question: {options: [{id: 1, RequiredAnswer: true}, {id: 2, RequiredAnswer: true}, {id: 3}]},
      input: [1, 0],
      record: {answer: true, selectedIndexes: [1, 0]},
      rows: [{answer_id: [1, 2, 1]}],
    },
    {
      question: {options: [{id: 1, RequiredAnswer: true}, {id: 2, RequiredAnswer: true}, {id: 3}]},
      input: [1],
      record: {answer: false, selectedIndexes: [1]},
      rows: [{answer_id: [2, 2]}],
    },
    {input: [], record: null, rows: []},
  ],
  criteriaAdditionalModal: [
    {
      question: {options: [{id: 1, RequiredAnswer: true}], AdditionalOptions: [{id: 2}, {id: 3}]},
      input: [0, 2],
      record: {answer: false, selectedIndexes: [0, 2]},
      rows: [{answer_id: [2, 1, 3]}],
    },
  ],
  dropDownMultiSelect: [
    {
      input: [2, 0],
      record: {selectedIndexes: [2, 0], names: ['C', 'A']},
      rows: [{answer_id: [1], userdata: 'C,A'}],
    },
    {
      question: {options: [{text: ''}]},
      input: [0],
      record: {selectedIndexes: [0], names: ['']},
      rows: [],
    },
  ],
  MultiSelectDropDownModal: [
    {
      question: {options: [{score: 1}, {score: 2, id: 6}]},
      input: [0, 1],
      record: {answer: true, selectedIndexes: [0, 1]},
      rows: [{answer_id: [1, null, 6]}],
    },
  ],
  boolTimer: [
    {input: PICKED, record: {answer: PICKED}, rows: [{answer_id: [1], userdata: PICKED_UTC}]},
    {input: false, record: null, rows: []},
  ],
  triQuestion: [
    {input: 0, record: {answer: 0}, rows: [{answer_id: [1]}]},
    {input: 1, record: {answer: 1}, rows: [{answer_id: [3]}]},
    {input: 2, record: {answer: 2}, rows: [{answer_id: [2]}]},
  ],
  checkBox: [
    {input: true, record: {answer: true}, rows: [{answer_id: [1]}]},
    {input: false, record: null, rows: []},
  ],
  freeTextNumber: [
    {input: '70', record: {answer: '70'}, rows: [{answer_id: [1], userdata: '70'}]},
    {input: '', record: null, rows: []},
  ],
  freeTextString: [
    {input: 'Dr Hay', record: {answer: 'Dr Hay'}, rows: [{answer_id: [1], userdata: 'Dr Hay'}]},
  ],
  freeText: [
    {input: 'Migraine', record: {answer: 'Migraine'}, rows: [{answer_id: [1], userdata: 'Migraine'}]},
  ],
  FreeText: [{input: 'A note', record: {answer: 'A note'}, rows: [{answer_id: 1, userdata: 'A note'}]}],
  calculatedNumber: [
    {
      question: {altStyling: true},
      input: '2100 mls',
      record: {answer: '2100 mls', altStyling: true},
      rows: [],
    },
    {input: '', record: null, rows: []},
  ],
  booleanWithModal: [
    {
      input: true,
      record: {answer: true, SelectionText: '', TimerAnswered: false, selectedIndexes: []},
      rows: [{answer_id: [1]}],
    },
    {
      input: [2, 0],
      record: {answer: false, SelectionText: '', TimerAnswered: false, selectedIndexes: [2, 0]},
      rows: [{answer_id: [2, 52, 50]}],
    },
    {
      input: [],
      record: {answer: false, SelectionText: '', TimerAnswered: false, selectedIndexes: []},
      rows: [{answer_id: [2]}],
    },
    {input: false, record: null, rows: []},
  ],

  booleanEMR: [
    {input: false, record: {answer: false}, rows: [{answer_id: [2]}]},
    {input: '98.6', record: {answer: '98.6'}, rows: [{answer_id: [1]}]},
    {input: null, record: null, rows: []},
  ],
  booleanEMRCalc: [{input: true, record: {answer: true}, rows: [{answer_id: [1]}]}],
  triQuestionPending: [{input: 1, record: {answer: 1}, rows: [{answer_id: [3]}]}],
  triQuestionLac: [
    {question: {lab: [6]}, input: 0, record: {answer: 0}, rows: [{answer_id: [1], userdata: EARLIER}]},
    {question: {lab: [6]}, input: 2, record: {answer: 2}, rows: [{answer_id: [2], userdata: NOW}]},
  ],
  emrLab: [{input: true, record: {answer: true}, rows: [{answer_id: [1], userdata: EARLIER}]}],
  emrLabResult: [
    {input: true, record: {answer: true}, rows: [{answer_id: [1]}]},
    {input: false, record: null, rows: []},
  ],

  multiChoiceSingleCB: [
    {input: 0, record: {answer: 0}, rows: [{answer_id: [50]}]},
    {input: null, record: null, rows: []},
  ],
  multiChoiceMultiCB: [
    {
      input: [
        {value: 2, time: EARLIER, user: other},
        {value: 0, time: NOW},
      ],
      record: {
        answer: [
          {value: 2, time: EARLIER, user: other},
          {value: 0, time: NOW, user},
        ],
      },
      rows: [{answer_id: [52], time: EARLIER, user_id: 8}, {answer_id: [50]}],
    },
    {input: [], record: null, rows: []},
  ],
  booleanCB: [
    {input: false, record: {answer: false}, rows: [{answer_id: [2]}]},
    {input: null, record: {answer: null}, rows: [{answer_id: [2]}]},
  ],
  cbYesNoWithOption: [
    {input: 0, record: {answer: false, instability: false}, rows: [{answer_id: [2]}]},
    {input: 1, record: {answer: true, instability: false}, rows: [{answer_id: [1]}]},
    {input: 2, record: {answer: false, instability: true}, rows: [{answer_id: [2]}]},
  ],
  heartRhythm: [
    {
      // The first cycle sends only its newest rhythm, and sends it last.
      input: {
        history: [
          {value: 0, time: EARLIER, cycle: 1, user: other},
          {value: 1, time: EARLIER, cycle: 1, user: other},
          {value: 2, time: NOW, cycle: 2},
        ],
      },
      record: {
        history: [
          {value: 0, time: EARLIER, cycle: 1, user: other},
          {value: 1, time: EARLIER, cycle: 1, user: other},
          {value: 2, time: NOW, cycle: 2, user},
        ],
      },
      rows: [{answer_id: [52]}, {answer_id: [51], time: EARLIER, user_id: 8}],
    },
  ],
  radioHeartRhythm: [
    {
      input: {
        history: [
          {value: 0, time: EARLIER},
          {value: 1, time: EARLIER},
        ],
      },
      record: {
        history: [
          {value: 0, time: EARLIER, user},
          {value: 1, time: EARLIER, user},
        ],
      },
      rows: [
        {answer_id: [50], time: EARLIER},
        {answer_id: [51], time: EARLIER},
      ],
    },
  ],
  shockSequence: [
    {
      question: {
        options: [
          {text: 'Return to Compressions', id: 10412},
          {text: 'Clear and Deliver Shock', id: 10413},
        ],
      },
      input: {
        answer: 1,
        history: [
          {text: 'Return to Compressions', time: EARLIER},
          {value: 200, text: 'Charge to', time: EARLIER},
          {text: 'Clear and Deliver Shock', time: NOW},
        ],
      },
      record: {
        answer: 1,
        history: [
          {text: 'Return to Compressions', time: EARLIER, user},
          {value: 200, text: 'Charge to', time: EARLIER, user},
          {text: 'Clear and Deliver Shock', time: NOW, user},
        ],
      },
      rows: [
        {question_id: 10412, answer_id: [1], time: EARLIER},
        {answer_id: [1], time: EARLIER},
        {question_id: 10413, answer_id: [1]},
      ],
    },
    {input: {answer: 0, history: []}, record: {answer: 0, history: []}, rows: []},
  ],
  selectDevice: [
    {
      input: {
        answer: 0,
        deviceTime: NOW,
        analyze: null,
        history: [{answer: 0, deviceTime: NOW, analyze: null}],
      },
      record: {
        answer: 0,
        deviceTime: NOW,
        analyze: null,
        history: [{answer: 0, deviceTime: NOW, analyze: null, user}],
      },
      rows: [],
    },
  ],

  compressionTimer: [
    {
      input: [{value: 1, startTime: EARLIER, cprInProgress: true, user: other}],
      record: {
        running: true,
        dosageCount: 2,
        startTime: NOW,
        display: '2m:00s',
        history: [
          {value: 1, startTime: EARLIER, cprInProgress: true, user: other},
          {value: 2, startTime: NOW, cprInProgress: false, user},
        ],
      },
      rows: [
        {answer_id: [1], userdata: EARLIER, time: EARLIER, user_id: 8},
        {answer_id: [1], userdata: NOW},
      ],
    },
    {
      input: [true],
      record: {
        running: true,
        dosageCount: 1,
        startTime: NOW,
        display: '2m:00s',
        history: [{value: 1, startTime: NOW, cprInProgress: true, user}],
      },
      rows: [{answer_id: [1], userdata: NOW}],
    },
  ],
  medTimer: [
    {
      question: {id: 203, name: 'amiodarone'},
      input: [{value: 1, dosage: '300 mg', startTime: EARLIER, user: other}],
      record: {
        running: true,
        dosage: '150 mg',
        dosageCount: 2,
        startTime: NOW,
        display: '3m:00s',
        history: [
          {value: 1, dosage: '300 mg', startTime: EARLIER, user: other},
          {value: 2, dosage: '150 mg', startTime: NOW, user},
        ],
      },
      rows: [{userdata: '300 mg', time: EARLIER, user_id: 8}, {userdata: '150 mg'}],
    },
    {
      question: {id: 202, name: 'epinephrine'},
      input: [],
      record: {
        running: true,
        dosage: '1 mg',
        dosageCount: 1,
        startTime: NOW,
        display: '3m:00s',
        history: [{value: 1, dosage: '1 mg', startTime: NOW, user}],
      },
      rows: [{userdata: '1 mg'}],
    },
  ],
  totalTimer: [
    {
      input: true,
      record: {running: true, startTime: NOW, display: '0m:00s'},
      rows: [{answer_id: [1], userdata: NOW}],
    },
    {
      input: {running: false, startTime: EARLIER, end: NOW},
      record: {running: false, startTime: EARLIER, end: NOW},
      rows: [
        {answer_id: [1], userdata: EARLIER, time: EARLIER},
        {answer_id: [2], userdata: NOW},
      ],
    },
    {input: false, record: null, rows: []},
  ],
  multiTotalTimer: [
    {
      input: [
        {answer: 'start', time: EARLIER},
        {answer: 'end', time: NOW},
      ],
      record: {
        history: [
          {answer: 'start', time: EARLIER}, // of an older phone: two copies of it must stay the same
          {answer: 'end', time: NOW, user},
        ],
      },
      rows: [
        {answer_id: [1], userdata: EARLIER, time: EARLIER},
        {answer_id: [2], userdata: NOW},
      ],
    },
    {
      input: [
        {answer: 'start', time: EARLIER, user: other},
        {answer: 'end', time: NOW},
      ],
      record: {
        history: [
          {answer: 'start', time: EARLIER, user: other},
          {answer: 'end', time: NOW, user},
        ],
      },
      rows: [
        {answer_id: [1], userdata: EARLIER, time: EARLIER, user_id: 8},
        {answer_id: [2], userdata: NOW},
      ],
    },
  ],
  hiddenTime: [
    {input: EARLIER, record: {answer: EARLIER}, rows: [{answer_id: [1], time: EARLIER}]},
    {
      input: [{time: EARLIER, user: other}, NOW],
      record: {
        answer: [
          {time: EARLIER, user: other},
          {time: NOW, user},
        ],
      },
      rows: [{answer_id: [1], time: EARLIER, user_id: 8}, {answer_id: [1]}],
    },
    {input: '', record: null, rows: []},
  ],
  multiHiddenTime: [
    {
      input: [
        {answer: true, time: EARLIER, user: other},
        {answer: true, time: NOW},
      ],
      record: {
        history: [
          {answer: true, time: EARLIER, user: other},
          {answer: true, time: NOW, user},
        ],
      },
      rows: [
        {answer_id: [1], userdata: EARLIER, time: EARLIER, user_id: 8},
        {answer_id: [1], userdata: NOW},
      ],
    },
  ],

  radioBoolean: [
    {question: {id: 1001}, input: true, record: {answer: true}, rows: [{question_id: 1001, answer_id: [1]}]},
    {
      question: {id: 901},
      input: [
        {value: true, time: EARLIER, user: other},
        {value: false, time: EARLIER},
      ],
      record: {
        answer: false,
        history: [
          {value: true, time: EARLIER, user: other},
          {value: false, time: EARLIER, user},
        ],
      },
      rows: [{question_id: 901, answer_id: [2]}],
    },
    {question: {id: 901}, input: null, record: null, rows: []},
  ],
  radioMultiChoice: [
    {
      question: {text: 'Breathing?'},
      input: [{value: 2, text: 'Breathing?', time: EARLIER, user: other}],
      record: {answer: 2, history: [{value: 2, text: 'Breathing?', time: EARLIER, user: other}]},
      rows: [{answer_id: [2], time: EARLIER, user_id: 8}],
    },
  ],
  radioShockSequence: [
    {
      question: {options: [120, 150], text: 'Clear and Deliver Shock'},
      input: [{value: 150, text: 'Clear and Deliver Shock', time: EARLIER, user}],
      record: {answer: 150, history: [{value: 150, text: 'Clear and Deliver Shock', time: EARLIER, user}]},
      rows: [{answer_id: [1], time: EARLIER}],
    },
  ],
  preCodePALSShock: [
    {
      question: {options: [120, 150]},
      input: [{value: '15', time: EARLIER, user}],
      record: {answer: '15', history: [{value: '15', time: EARLIER, user}]},
      rows: [{answer_id: [1], time: EARLIER}],
    },
  ],
  dosageSelect: [
    {
      input: [
        {value: 1, dosage: '150 mg', answer_id: 110, time: EARLIER, user: other},
        {dosage: '1 g', time: NOW},
      ],
      record: {
        answer: [
          {value: 1, dosage: '150 mg', answer_id: 110, time: EARLIER, user: other},
          {dosage: '1 g', time: NOW, user},
        ],
      },
      rows: [
        {answer_id: [110], userdata: '150 mg', time: EARLIER, user_id: 8},
        {answer_id: [26], userdata: '1 g'},
      ],
    },
  ],
  hiddenSingleDose: [
    {
      question: {answer_id: 109},
      input: [{dosage: '1 mg', time: EARLIER}],
      record: {answer: [{dosage: '1 mg', time: EARLIER, user}]},
      rows: [{answer_id: [109], userdata: '1 mg', time: EARLIER}],
    },
  ],
  preCodeFreeTextDosage: [
    {
      input: [{value: '0.1 mg IO', dosage: '0.1', route: 'IO', time: EARLIER, user}],
      record: {
        answer: '0.1 mg IO',
        history: [{value: '0.1 mg IO', dosage: '0.1', route: 'IO', time: EARLIER, user}],
      },
      rows: [{answer_id: [1], time: EARLIER}],
    },
  ],

  interCheckbox: [
    {question: {answerId: 28}, input: true, record: {answer: true}, rows: [{answer_id: [28]}]},
    {
      input: [{value: 'x', time: NOW}],
      record: {answer: [{value: 'x', time: NOW, user}]},
      rows: [{answer_id: [null]}],
    },
    {input: false, record: null, rows: []},
  ],
  interCounter: [
    {
      input: {value: 1, history: [1, 1, -1].map((value) => ({value, time: NOW}))},
      record: {value: 1, history: [1, 1, -1].map((value) => ({value, time: NOW, user}))},
      rows: [
        {answer_id: [26], userdata: '1'},
        {answer_id: [26], userdata: '2'},
        {answer_id: [103], userdata: '1'},
      ],
    },
  ],
  interCheckAndCount: [
    {
      question: {
        buttonType: 'details',
        options: [
          {optionIndex: 0, type: 'interCheckbox', id: 28},
          {optionIndex: 2, type: 'interCounter', id: 26},
          {optionIndex: 3, type: 'cbFreeText'},
        ],
      },
      input: {
        answer: true,
        topTime: EARLIER,
        subAnswers: [
          {index: 0, time: NOW},
          {index: 2, value: 1, history: [{value: 1, time: EARLIER, user: other}]},
          {index: 3, value: '5', history: [{value: '5', time: NOW}]},
        ],
      },
      record: {
        answer: true,
        topTime: EARLIER,
        subAnswers: [
          {index: 0, time: NOW, user},
          {index: 2, value: 1, history: [{value: 1, time: EARLIER, user: other}], user},
          {index: 3, value: '5', history: [{value: '5', time: NOW, user}], user},
        ],
      },
      rows: [
        {answer_id: [1], time: EARLIER},
        {answer_id: [28]},
        {answer_id: [26], time: EARLIER, user_id: 8},
        {user_data: '5'},
      ],
    },
  ],
  cbFreeText: [
    {
      input: {
        answer: '10',
        history: [
          {value: '5', time: EARLIER, user: other},
          {value: '10', time: NOW},
        ],
      },
      record: {
        answer: '10',
        history: [
          {value: '5', time: EARLIER, user: other},
          {value: '10', time: NOW, user},
        ],
      },
      rows: [{userdata: '5', time: EARLIER, user_id: 8}, {userdata: '10'}],
    },
  ],
  multiFreeText: [
    {
      input: [{value: ' 70 mA 80 rate', time: NOW}],
      record: {answer: ' 70 mA 80 rate', history: [{value: ' 70 mA 80 rate', time: NOW, user}]},
      rows: [],
    },
  ],
  ivaccess: [
    {
      question: {options: [{text: 'PIV', options: [...siteGroups, placed]}, accessKinds[1]]},
      input: {
        answer: true,
        subAnswers: {
          0: [
            {time: EARLIER, 0: 2, 1: 1},
            {
              time: EARLIER,
              user: other,
              0: {value: 1, time: NOW},
              2: {value: true, textEntry: 'Kay', time: NOW},
            },
          ],
          1: [{time: NOW, 1: {value: 0, time: EARLIER, user: other}}],
        },
      },
      record: {
        answer: true,
        subAnswers: {
          0: [
            {time: EARLIER, user, 0: 2, 1: 1},
            {
              time: EARLIER,
              user: other,
              0: {value: 1, time: NOW, user},
              2: {value: true, textEntry: 'Kay', time: NOW, user},
            },
          ],
          1: [{time: NOW, user, 1: {value: 0, time: EARLIER, user: other}}],
        },
      },
      rows: [
        {answer_id: [1, 57, 65], userdata: '0', time: EARLIER},
        {answer_id: [56], userdata: '1'},
        {answer_id: [10015], userdata: '1'},
        {answer_id: [64], userdata: '2', time: EARLIER, user_id: 8},
      ],
    },
  ],
  airwayAccess: [
    {
      question: {options: siteGroups},
      input: {
        answer: true,
        subAnswers: [{time: EARLIER, 0: {value: 0, time: NOW}, 1: [{value: 1, time: NOW, freeText: '35'}]}],
      },
      record: {
        answer: true,
        subAnswers: [
          {
            time: EARLIER,
            user,
            0: {value: 0, time: NOW, user},
            1: [{value: 1, time: NOW, freeText: '35', user}],
          },
        ],
      },
      rows: [
        {answer_id: [55], userdata: '0'},
        {answer_id: [65], userdata: '{"site":"0","data":"35"}'},
      ],
    },
    {
      // Old events hold a single airway.
      question: {options: siteGroups},
      input: {answer: true, subAnswers: {time: EARLIER, 0: 2, 1: [{value: 0, time: NOW, freeText: '40'}]}},
      record: {answer: true, subAnswers: {time: EARLIER, 0: 2, 1: [{value: 0, time: NOW, freeText: '40'}]}},
      rows: [
        {answer_id: [57], time: EARLIER},
        {answer_id: [64], userdata: '40'},
      ],
    },
  ],
  cbBool: [{input: {id: 2, value: 'No'}, record: {answer: {id: 2, value: 'No'}, time: NOW, user}, rows: []}],
  cbDropdown: [{input: {id: 9}, record: {answer: {id: 9}, time: NOW, user}, rows: []}],
  cbExpandableButton: [
    {input: [{time: NOW}], record: {answer: [{time: NOW, user}], time: NOW, user}, rows: []},
    {
      input: {history: [{time: EARLIER, user: other}, {time: NOW}]},
      record: {
        answer: {
          history: [
            {time: EARLIER, user: other},
            {time: NOW, user},
          ],
        },
        time: NOW,
        user,
      },
      rows: [],
    },
  ],
  teamArrivals: [
    {
      input: {subAnswers: [{text: 'Paged', time: NOW}]},
      record: {answer: {subAnswers: [{text: 'Paged', time: NOW, user}]}, time: NOW, user},
      rows: [],
    },
  ],
  weightAndType: [
    {
      input: {answer: '12.5', estimatedWeight: true},
      record: {
        answer: '12.5',
        estimatedWeight: true,
        time: NOW,
        user,
        history: [{answer: '12.5', estimatedWeight: true, time: NOW, user}],
      },
      rows: [{answer_id: [1], userdata: '12.5', estimatedWeight: true}],
    },
    {
      // The patient form passes the stored record with the new weight.
      input: {answer: '13', estimatedWeight: false, time: EARLIER, history: [{answer: '12', time: EARLIER}]},
      record: {
        answer: '13',
        estimatedWeight: false,
        time: NOW,
        user,
        history: [
          {answer: '12', time: EARLIER},
          {answer: '13', estimatedWeight: false, time: NOW, user},
        ],
      },
      rows: [{answer_id: [1], userdata: '13', estimatedWeight: false}],
    },
  ],

  cbOutcome: [
    {
      input: {
        answer: 1,
        history: [
          {answer: 0, time: EARLIER, user: other},
          {answer: 1, time: NOW},
        ],
      },
      record: {
        answer: 1,
        history: [
          {answer: 0, time: EARLIER, user: other},
          {answer: 1, time: NOW, user},
        ],
      },
      rows: [
        {outcome_id: 13, time: EARLIER, user_id: 8, question_id: undefined},
        {outcome_id: 14, question_id: undefined},
      ],
    },
    {input: {answer: 0}, record: {answer: 0}, rows: [{outcome_id: 13, question_id: undefined}]},
    // A lost pulse clears the outcome, so nobody is reported as deceased.
    {input: {answer: null}, record: {answer: null}, rows: []},
  ],
  cbStaff: [
    {
      input: ['Kay', '', 'Lee'],
      record: {answer: ['Kay', '', 'Lee'], stamps: {0: {time: NOW, user}, 2: {time: NOW, user}}},
      rows: [
        {answer_id: [50], userdata: 'Kay'},
        {answer_id: [52], userdata: 'Lee'},
      ],
    },
  ],
  basicText: [
    {
      input: 'ICU',
      record: {answer: 'ICU', answer_id: 1, time: NOW, user},
      rows: [{answer_id: [1], userdata: 'ICU'}],
    },
    {input: '', record: null, rows: []},
  ],
  basicDate: [
    {
      input: '12/31/2020 00:30',
      record: {answer: '12/31/2020 00:30', answer_id: 1, time: NOW, user},
      rows: [{answer_id: [1], userdata: 'December 31st 2020, 12:30 AM '}],
    },
  ],
};

/** The rows as they are sent, without fields that have no value. */
const sent = (value: unknown) => JSON.parse(JSON.stringify(value ?? null));

/**
 * Brings the different results of the transforms into one form, so that the tests can compare
 * lists. An unknown type, a type without a `backendTransform` and a transform that returns nothing
 * all end as an empty list.
 */
function rowsOf(question: QuestionDefinition, record: unknown): object[] {
  // The scenario is passed every time, though many transforms have no use for it. Those for the
  // pulse and the heart rhythm read from it which entries stand, and without it they would judge
  // by the record alone.
  const rows = questionTypeOperations(question.type)?.backendTransform?.(question, record, scenario);
  // A transform may return one row or a list of rows. Wrapping the result and flattening it by one
  // level makes a list of either, and the `answer_id` lists inside the rows stay as they are.
  return rows ? [rows].flat() : [];
}

// Records are stamped with the current time, so the clock has to stand still for the texts to
// match. It starts 700 ms past the full second on purpose for the comparison with `NOW`. The
// tables may be built before this runs, because they use only the constants.
beforeAll(() => jest.useFakeTimers({now: new Date('2024-03-05T16:00:00.700Z')}));
// Gives the real clock back, so that nothing that runs later in the same environment sees the
// frozen time.
afterAll(() => jest.useRealTimers());

/**
 * Flattens the cases into one list with a complete question for each. The case's own question
 * fields are spread last, so they win over id 9, the empty name and the shared options. The
 * finished question then replaces the partial one from `each`. The loop follows `questionTypeKeys`
 * and not the keys of `cases`, so a key without cases fails while the table is built.
 */
const table = questionTypeKeys.flatMap((type) =>
  cases[type].map((each) => ({
    ...each,
    type,
    question: {id: 9, name: '', type, options, ...each.question} as QuestionDefinition,
  })),
);

// Follows one input through both steps, as in the app: first the record, then the rows made from
// that very record. An error in the first step can therefore show up in the rows too, so look at
// the first failed comparison first.
test.each(table)('$type stores and sends $input', ({type, question, input, record, rows}) => {
  // Passing `user` and `scenario` matters here: entries without a user are stamped with this user,
  // and the dose of a `medTimer` is worked out with the scenario's answers.
  const answer = getQuestionComponentAnswer(question, input, user, scenario);
  // A null `record` has to stay null, so id and type are added only to a real one. `sent` drops
  // keys whose value is undefined, such as a `warning` that doesn't apply, and turns an undefined
  // answer into null. This comparison therefore can't tell undefined from null, but an extra field
  // with a value makes it fail.
  expect(sent(answer)).toEqual(sent(record && {id: question.id, type, ...record}));

  // Adds the time and the user at the top of the record, from which the rows take their defaults.
  // Without them, rows of plain answers would lack `time` and `user_id`. A cleared answer stays
  // null and so reaches the transform as null.
  const stored = answer && {...answer, time: NOW, user};
  // Completes the short form. The row is spread last so that it can override a default:
  // `{answer_id: [51], time: EARLIER, user_id: 8}` keeps its own time and user and gains only
  // `question_id`. A row can also remove a default by setting it to undefined, as `cbOutcome` does
  // with `question_id`, because `sent` then drops the key.
  const expected = rows.map((row) => ({user_id: 7, question_id: question.id, time: NOW, ...row}));
  // The order of the rows counts, while the order of the fields within a row doesn't. For
  // `heartRhythm` this proves that the first cycle comes last: 52 from cycle 2, then 51 as the
  // newest of cycle 1, and 50 not at all. Inside a list an undefined id becomes null, so `[null]`
  // also matches an option without an id.
  expect(sent(rowsOf(question, stored))).toEqual(sent(expected));
});

// Uses the same table again, so a new case is covered here without further work. A stored answer
// can outlive the options it points to, and one such answer must not keep the others from being
// sent.
test.each(table)('$type: neither a lost option nor a lost answer stops an upload', ({question, input}) => {
  // The answer is made while the options are still there, so it holds real positions. They lose
  // their meaning only in the next step.
  const answer = getQuestionComponentAnswer(question, input, user, scenario);
  // A copy with both lists taken away, since `criteriaAdditionalModal` also reads positions from
  // `AdditionalOptions`. The question itself must stay whole, as it is needed again below.
  const without = {...question, options: undefined, AdditionalOptions: undefined};
  // Asks only that nothing is thrown, not which rows come out, because that differs between the
  // types. The call has to sit inside a function for `expect` to catch the error.
  expect(() => rowsOf(without, answer)).not.toThrow();
  // Here the question is complete and the answer is null. The result must be an empty list and not
  // a row with default values, which the server would take for an answer.
  expect(rowsOf(question, null)).toEqual([]);
});

// Position 8 lies outside the three shared options. A list keeps what is left, so `[8, 0]` is sent
// as 2 followed by 50, while a single choice sends no row at all. A counter without any
// `selectedIndex` is a different case: `scoredRow` answers it with code 1 and a score of '0'. The
// rhythm entries have no cycle, so they keep their order and only the unknown one drops out.
test.each<[QuestionTypeKey, object, object[]]>([
  ['modalCheckBoxList', {selectedIndexes: [8, 0]}, [{answer_id: [2, 50]}]],
  ['dropDownCounter', {selectedIndex: 8}, []],
  ['dropDownCounter', {}, [{answer_id: [1], userdata: '0'}]],
  ['dropdownSingleSelectWithWarn', {selectedIndex: 8}, []],
  ['multiChoiceSingleCB', {answer: 8}, []],
  ['heartRhythm', {history: [{value: 8}, {value: 0}]}, [{answer_id: [50]}]],
])('%s sends %j without the options that are gone', (type, record, rows) => {
  // Uses the shared options, so position 0 still resolves to id 50 beside the position that can't
  // be found.
  const question = {id: 9, name: '', type, options};
  // These records hold neither a time nor a user, so `question_id` is the only default to add.
  // Fields that come out undefined are dropped by `sent`.
  expect(sent(rowsOf(question, record))).toEqual(rows.map((row) => ({question_id: 9, ...row})));
});

/** The answers stay when a code is changed from adult to pediatric, or back. */
test.each<[QuestionTypeKey, object, object[]]>([
  ['radioMultiChoice', {history: [{value: true}, {value: false}]}, [{answer_id: [1]}, {answer_id: [0]}]],
  ['radioBoolean', {answer: 1, history: [{value: 1}]}, [{answer_id: [1]}]],
  ['radioBoolean', {answer: 2, history: [{value: 2}]}, [{answer_id: [2]}]],
  ['preCodeFreeTextDosage', {answer: [{dosage: '1 mg', time: NOW}]}, [{answer_id: [1], time: NOW}]],
  [
    'hiddenSingleDose',
    {answer: '0.1 mg ', history: [{value: '0.1 mg ', dosage: '0.1', time: NOW}]},
    [{answer_id: [26], userdata: '0.1 mg ', time: NOW}],
  ],
])('%s reads the answer of the other side: %j', (type, record, rows) => {
  // There are no options on purpose: the values must be readable without a list.
  // `positionEntryRows` turns true into 1 and false into 0, and since the entries have no text,
  // `questionIdFor` falls back to 901. For `radioBoolean` only a value equal to 1 counts as yes,
  // so a stored 2 is sent as code 2.
  const question = {id: 901, name: '', type, options: undefined};
  // The times in the expected rows come from the entries, as the records have none at the top. The
  // trailing space in '0.1 mg ' has to survive, because the stored text is sent unchanged.
  expect(sent(rowsOf(question, record))).toEqual(rows.map((row) => ({question_id: 901, ...row})));
});

// The dose isn't part of the input. It is worked out from other answers in the scenario at the
// moment the timer starts, so those answers have to be in place before the call.
test('the dose of a child follows from the weight, and without one is not written down', () => {
  // The name is needed as well as the id, as in the `medTimer` cases of the table.
  const question = {id: 203, name: 'amiodarone', type: 'medTimer'};
  // Starts the timer with an empty history, so the result is the first dose. Answer 1001 is set in
  // both calls and only the weight under 1000 changes, which means that a difference in the result
  // comes from the weight alone.
  const doseWith = (weight: object) =>
    getQuestionComponentAnswer(question, [], user, {...scenario, answers: {1001: {answer: true}, ...weight}});
  // The expected numbers follow from the weight: 12.5 times 5 is 62.5 mg, and at 50 mg in each ml
  // that makes 1.25 ml. The weight is stored as text, so it has to be read as a number first.
  expect(doseWith({1000: {answer: '12.5'}})).toMatchObject({dosage: '62.5mg | 1.25ml', dosageCount: 1});
  // Without a weight the dose is still counted, but its text stays empty. A number that nobody
  // could have worked out must not appear in the record.
  expect(doseWith({})).toMatchObject({dosage: '', dosageCount: 1});
});

// A stored `dosage` may be a list of texts as well as a single text, and the transform has to
// accept both.
test('a dose that was recorded in several parts goes to the server as one text', () => {
  // The second part brings its own comma and space. The parts must therefore be joined with
  // nothing between them to give '10mg, 2ml'; a separator would add a second comma or a gap.
  const history = [{value: 1, dosage: ['10mg', ', 2ml'], startTime: NOW}];
  // This record goes to the transform directly and without a scenario, which is an optional
  // argument. Matching against a list with one element also requires that exactly one row comes
  // back.
  const record = {id: 203, type: 'medTimer', history};
  expect(
    questionTypeOperations('medTimer')!.backendTransform!(
      {id: 203, name: 'amiodarone', type: 'medTimer'},
      record,
    ),
  ).toMatchObject([{userdata: '10mg, 2ml'}]);
});

// A `Date` turns into text once the record is saved as JSON. If the answer held the object until
// then, the same answer would have one type before a restart and another after it.
test('a time is kept as a text from the start, not as an object until the app starts again', () => {
  // The question has no options, and the calls below pass neither a user nor a scenario, so the
  // conversion can't depend on them.
  const question = {id: 99, name: '', type: 'hiddenTime'};
  // Built from `NOW`, but `toISOString` writes milliseconds, which gives
  // '2024-03-05T16:00:00.000Z'. That is why the expectations below use `now.toISOString()` and not
  // the constant.
  const now = new Date(NOW);
  // The answer is compared directly and not through `sent`, which would turn a `Date` into the
  // same text and so hide the very difference that this test is about.
  expect(getQuestionComponentAnswer(question, now)).toMatchObject({answer: now.toISOString()});
  // In a list, a bare time becomes an entry with a `time` field, so that it can also carry a user.
  // The conversion to text has to happen there too.
  expect(getQuestionComponentAnswer(question, [now])).toMatchObject({answer: [{time: now.toISOString()}]});
});

// Guards the set of keys and the lookup by name. A type can come from stored data as any text, so
// the lookup has to cope with one that it doesn't know.
test('there are 66 types, and a text that is no key gives nothing', () => {
  // Adding or removing a type makes this fail until the number is changed on purpose. A new key
  // also needs an entry in `cases`.
  expect(questionTypeKeys).toHaveLength(66);
  // An ordinary unknown name. `rowsOf` relies on this undefined result when it goes on with `?.`.
  expect(questionTypeOperations('countdownTimer')).toBeUndefined();
  // Every plain object inherits a `constructor`, so a bare lookup by name would find a function
  // here and take it for the operations of a type. The lookup must count only the keys that are
  // really listed.
  expect(questionTypeOperations('constructor')).toBeUndefined();
  // The result is undefined and not null. Null is what a known type returns for a cleared answer,
  // so the two must stay apart, and the table test can't check this because `sent` makes them
  // equal.
  expect(getQuestionComponentAnswer({id: 1, name: '', type: 'constructor'}, true)).toBeUndefined();
});
