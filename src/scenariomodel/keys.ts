/**
 * The names under which the open event keeps its flags (`custom`) and those entries of `answers` that belong to
 * no question. They are stored, uploaded and received as they stand, misspelt ones included.
 */
export const ScenarioKeys = {
  // Progress of a pathway's steps, lists with one entry per step (custom)
  COMPLETION_COUNT: 'completionCounts',
  MAX_COMPLETION_COUNT: 'maxCompletionCounts',
  BUTTON_STATE: 'buttonStates',
  STEP_MESSAGES: 'stepMessages',
  TREATMENT_MESSAGE: 'treatmentMessage',
  /** When another patient took the place of the first one (custom). */
  PATIENT_SINCE: 'PATIENT_SINCE',
  // Outcomes (answers)
  STEP_ONE_OUTCOME: 'stepOneOutcome',
  STEP_TWO_OUTCOME: 'stepTwoOutcome',
  STEP_THREE_OUTCOME: 'stepThreeOutcome',
  STEP_THREE_SECONDARY_OUTCOME: 'stepThreeSecondaryOutcome',
  STEP_FOUR_OUTCOME: 'stepFourOutcome',
  STEP_FOUR_SECONDARY_OUTCOME: 'stepFourSecondaryOutcome',
  STEP_FIVE_OUTCOME: 'stepFiveOutcome',
  THREE_HOUR_BUNDLE_COMPLETE_OUTCOME: 'threeHourBundleCompleteOutcome',
  SIX_HOUR_BUNDLE_COMPLETE_OUTCOME: 'sixHourBundleCompleteOutcome',

  // Entries that belong to no question (answers)
  EVENT_NOTES: 'EVENT_NOTES',
  CB_PHOTOS: 'CB_PHOTOS',
  EVENT_COMMENTS: 'EVENT_COMMENTS',
  EVENT_DOC_DELETED_ENTRIES: 'EVENT_DOC_DELETED_ENTRIES',
  EVENT_DOC_COMMENTS: 'EVENT_DOC_COMMENTS',
  EVENT_LEAD_PROVIDER_SUMMARY: 'EVENT_LEAD_PROVIDER_SUMMARY',
  /** When somebody has begun to lead a code that others have led, or has gone on with one that was left. */
  EVENT_RESUMPTIONS: 'EVENT_RESUMPTIONS',

  // Sepsis (custom)
  WBC_RESULTS_PENDING: 'wbcResultsPending',
  LABS_UNAVAILABLE: 'labsUnavailable',
  LAC_LEVEL_UNAVAILABLE: 'lacLevelUnavailable',
  LACTATE_ORDERED: 'lactateOrdered',
  HYPOTENSION: 'hypotension',
  VERY_HIGH_LACTATE: 'veryHighLactate',
  HIGH_LACTATE: 'highLactate',
  NONSEVERE_SEPSIS_COMPLETED: 'nonSevereSepsisCompleted',
  PERSISTENT_HYPOTENSTION: 'persistentHypotension',
  REMEASURE_LACTATE: 'remeasureLactate',
  BLOOD_CULTURES_OBTAINED: 'bloodCulturesObtained',
  PATIENT_WEIGHT: 'patientWeight',
  /** Time zero was chosen by somebody, not read from the medical record. */
  TIME_ZERO_BY_HAND: 'TIME_ZERO_BY_HAND',
  VITAL_SET_TIME: 'VITAL_SET_TIME',
  READINGS_SEEN: 'READINGS_SEEN',
  WBC_TIME: 'WBC_TIME',
  PA_COTWO_TIME: 'PA_COTWO_TIME',
  VITAL_WARNING_MESSAGE: 'VITAL_WARNING_MESSAGE',

  // Stroke (custom)
  TPA_ORDERED: 'tpaOrdered',
  PLATELET_WARNING: 'plateletWarning',
  INR_WARNING: 'inrWarning',
  RELATIVE_WARNING: 'relativeWarning',
  SHOW_ADDITIONAL_RELATIVE_OPTIONS: 'showAdditionalRelativeOptions',
  SHOW_TIME_CONTRADICT_WARNING: 'showTimeContradictWarning',
  ISCHEMIC_FREE_TEXT: 'ischemicFreeText',

  // Heart attack (custom)
  HA_NOTE_ONE: 'haNoteOne',
  HA_NOTE_TWO: 'haNoteTwo',
  HA_NOTE_THREE: 'haNoteThree',
  HA_NOTE_FOUR: 'haNoteFour',
  HA_NOTE_FIVE: 'haNoteFive',
  HEART_SCORE: 'heart_score',

  // Code blue (custom)
  CB_MODE: 'CB_MODE',
  CHECK_PULSE: 'CHECK_PULSE',
  STOP_COMPRESSIONS: 'STOP_COMPRESSIONS',
  ONLY_COMPRESSIONS: 'ONLY_COMPRESSIONS',
  MED_ALERT_SHOWING: 'MED_ALERT_SHOWING',
  SHOW_INTERVENTIONS: 'SHOW_INTERVENTIONS',
  SHOW_EPINEPHRINE: 'SHOW_EPINEPHRINE',
  SHOW_AMIODARONE: 'SHOW_AMIODARONE',
  EPINEPHRINE_LOCKED: 'EPINEPHRINE_LOCKED',
  AMIODARONE_LOCKED: 'AMIODARONE_LOCKED',
  SHOW_AVAILABLE_DEVICES: 'SHOW_AVAILABLE_DEVICES',
  DEVICE_SELECTED: 'DEVICE_SELECTED',
  DISABLE_COMPRESSION_PAGE: 'DISABLE_COMPRESSION_PAGE',
  DISABLE_CHARGE_DEFIB: 'DISABLE_CHARGE_DEFIB',
  CURRENT_JOULES_ANSWERED: 'CURRENT_JOULES_ANSWERED',
  CURRENT_SHOCK_SEQUENCE: 'CURRENT_SHOCK_SEQUENCE',
  DISPLAY_SHOCK_SEQUENCE: 'DISPLAY_SHOCK_SEQUENCE',
  CB_COMMENTS_OPEN: 'CB_COMMENTS_OPEN',
  ROSC_INITIATED: 'ROSC_INITIATED',
  /** Nobody has ended the code: its phone was left alone. It can go on from what it was before. */
  ENDED_BY_ITSELF: 'ENDED_BY_ITSELF',
  /** The countdown runs, and "Lost Pulse" is offered. */
  ROSC_SHOW_LOST_PULSE: 'ROSC_SHOW_LOST_PULSE',
  ROSC_COUNTDOWN_DISPLAY: 'ROSC_COUNTDOWN_DISPLAY',
  TOTAL_TIME_DISPLAY: 'TOTAL_TIME_DISPLAY',
  NUMBER_OF_FILTERED_ITEMS: 'NUMBER_OF_FILTERED_ITEMS',
  METRONOME_AUDIO: 'METRONOME_AUDIO',
  VOICE_AUDIO: 'VOICE_AUDIO',
  MERTRONOME_TEMPO: 'MERTRONOME_TEMPO',
  TEN_SEC_WARNING_AUDIO_RUNNING: 'TEN_SEC_WARNING_AUDIO_RUNNING',
  TEN_SEC_WARNING_AUDIO_RENDERED: 'TEN_SEC_WARNING_AUDIO_RENDERED',
  STOP_COMRESSIONS_AUDIO_RUNNING: 'STOP_COMRESSIONS_AUDIO_RUNNING',
  EPI_AUDIO_RUNNING: 'EPI_AUDIO_RUNNING',
  AMIO_AUDIO_RUNNING: 'AMIO_AUDIO_RUNNING',
  GIVE_EPI_AUDIO_RENDERED: 'GIVE_EPI_AUDIO_RENDERED',
  GIVE_AMIO_AUDIO_RENDERED: 'GIVE_AMIO_AUDIO_RENDERED',
  PREP_EPI_AUDIO_RENDERED: 'PREP_EPI_AUDIO_RENDERED',
  PREP_AMIO_AUDIO_RENDERED: 'PREP_AMIO_AUDIO_RENDERED',
  PREP_AND_GIVE_EPI_AUDIO_RENDERED: 'PREP_AND_GIVE_EPI_AUDIO_RENDERED',
  PREP_AND_GIVE_AMIO_AUDIO_RENDERED: 'PREP_AND_GIVE_AMIO_AUDIO_RENDERED',
  PALS_TAPE_COLOR: 'PALS_TAPE_COLOR',
  PALS_EPI_IVIO: 'PALS_EPI_IVIO',
  PALS_WEIGHT_ESTIMATED: 'PALS_WEIGHT_ESTIMATED',
  PALS_WEIGHT_RANGE: 'PALS_WEIGHT_RANGE',
  /** The weight in the medical record, and whether its owner has compared it with the one that was entered. */
  PALS_WEIGHT_IN_RECORD: 'PALS_WEIGHT_IN_RECORD',
  PALS_REANSWER_PALS_QUESTION: 'PALS_REANSWER_PALS_QUESTION',
  NEONATE_SHOCK_COUNT: 'NEONATE_SHOCK_COUNT',
} as const;

/** How far a step of a pathway is; one entry per step under `ScenarioKeys.BUTTON_STATE`. */
export const StepButtonState = {LOCKED: 0, OPEN: 1, IN_PROGRESS: 2, COMPLETE: 3} as const;

/** What happens in a code at the moment; stored under `ScenarioKeys.CB_MODE`. */
export const CodeBlueModes = {
  /** Code started. */
  MODE_START: 0,
  /** Respiratory arrest: the patient has a pulse. */
  MODE_RESP_ARREST: 1,
  /** Pulseless: compressions. */
  MODE_CB: 2,
  /** Return of spontaneous circulation. */
  MODE_ROSC: 3,
  /** Code ended. */
  MODE_FINALIZED: 4,
} as const;

/** The questions that code speaks of, by id. What is stored for each is typed in `answerForms.ts`. */
export const Questions = {
  // Sepsis, stroke and heart attack
  SEPSIS_ARRIVAL: 1112,
  SEPSIS_TIME_ZERO: 2164,
  STROKE_LAST_NORMAL: 5104,
  STROKE_ARRIVAL: 5105,
  CARDIAC_CHEST_PAIN: 51010,
  TYPICAL_SYMPTOMS: 51020,
  OTHER_SYMPTOMS: 51030,
  HEART_ATTACK_ONSET: 51040,
  HEART_ATTACK_ARRIVAL: 51050,
  NITRO: 52040,
  LABS_AVAILABLE: 52060,
  ST_ELEVATION: 53110,
  ST_DEPRESSION: 53120,
  TROPONIN_ELEVATED: 53130,
  INSTABILITY: 53140,
  PCI_WITHIN_REACH: 54110,
  FIBRINOLYSIS_INCLUSION: 54310,
  FIBRINOLYSIS_EXCLUSION: 54320,
  FIBRINOLYSIS_RELATIVE: 54330,
  FIBRINOLYSIS_STARTED: 54020,

  // Code blue
  APP_LAUNCHED: 99,
  BREATHING: 100,
  PULSE: 102,
  TIME_PULSELESS: 103,
  COMPRESSIONS: 200,
  DEVICE: 201,
  EPINEPHRINE: 202,
  AMIODARONE: 203,
  COMPRESSIONS_STOPPED: 204,
  RHYTHM: 300,
  SHOCKS: 301,
  VASCULAR_ACCESS: 400,
  AIRWAYS: 401,
  OUTCOME: 500,
  STAFF: 501,
  UNSTABLE_TIME: 600,
  RESCUE_BREATHING: 601,
  LOST_PULSE: 602,
  CARE_TIME: 700,
  CARE_COUNTDOWN: 701,
  CARE_BEGUN: 702,
  VASOPRESSIN: 40409,
  BLOOD_PRESSURE: 41102,
  PUPIL_NOTE: 41147,
  TRANSFERRED_TO: 1010,
  FAMILY_NOTIFIED_BY: 1012,
  TEAM_DONE: 1013,
  GAG_REFLEX: 41148,
  EPINEPHRINE_TYPED: 40435,
  EPINEPHRINE_IV_IO: 41703,
  EPINEPHRINE_ETT: 41704,
  AMIODARONE_TYPED: 41502,

  // What was done before the app was in use
  EARLIER_PULSE: 901,
  EARLIER_CPR_START: 902,
  EARLIER_CPR_STOP: 903,
  EARLIER_SHOCKS: 905,
  EARLIER_EPINEPHRINE: 906,
  EARLIER_AMIODARONE: 907,
  EARLIER_COMMENT: 908,
  EARLIER_WITNESS: 909,
} as const;

/** The questions of a code whose records run a clock for each cycle or dose. */
export const DRUGS = [Questions.EPINEPHRINE, Questions.AMIODARONE] as const;
export const CODE_TIMERS = [Questions.COMPRESSIONS, ...DRUGS] as const;
export type CodeTimer = (typeof CODE_TIMERS)[number];
export type Drug = (typeof DRUGS)[number];

/** The flags that say whether a code offers a drug, and whether it is locked there. */
export const DRUG_FLAGS = {
  [Questions.EPINEPHRINE]: {shown: ScenarioKeys.SHOW_EPINEPHRINE, locked: ScenarioKeys.EPINEPHRINE_LOCKED},
  [Questions.AMIODARONE]: {shown: ScenarioKeys.SHOW_AMIODARONE, locked: ScenarioKeys.AMIODARONE_LOCKED},
} as const;

/** Positions of the rhythms in their question. */
export const Rhythms = {HAS_PULSE: 0, VFIB: 1, VTACH: 2, PEA: 3, ASYSTOLE: 4, SLOW_PULSE: 5} as const;

/** How a code ended: what `Questions.OUTCOME` stores, the positions of its options. */
export const CodeEnds = {RESUSCITATED: 0, DECEASED: 1} as const;

// Fixed places in the code-blue protocol: steps by index, questions by id.
export const INITIAL_ASSESSMENT_STEP_NUMBER = 0;
export const PALS_STEP_NUMBER = 8;
export const ENDCODE_DISPOSITION_STEP_NUMBER = 9;
export const PALS_WEIGHT_QUESTION_NUMBER = 1000;
export const PALS_QUESTION_NUMBER = 1001;
export const ENDCODE_QUESTION_IDS = [1010, 1011, 1012, 1013] as const;

/** The question types that the lists of interventions treat in a way of their own. */
export const FIELDTYPE = {
  EXPANDABLE_BUTTON: 'cbExpandableButton',
  NAVIGATION_TILE: 'navTile',
  DROPDOWN_SELECT_MODAL: 'dropDownSelectModal',
  DROPDOWN_DEFAULT: 'cbDropdown',
  BOOL_DEFAULT: 'cbBool',
  FREETEXT: 'cbFreeText',
  CHECKBOX: 'interCheckbox',
} as const;

/** Short names of the questions about the time before the code was documented, by question id. */
export const PREDOC_QUESTION_SHORT_LABELS: Readonly<Record<number, string>> = {
  900: 'Breathing',
  901: 'Pulse',
  902: 'CPR Start',
  903: 'CPR Stop',
  904: 'Rhythm',
  905: 'Shock',
  906: 'Epi',
  907: 'Amio',
  908: 'Comment Entry',
  909: 'Witnessed Arrest',
};

// Texts of the comment editors, and the ways in which they are opened.
export const NOTE_PLACEHOLDER = 'Add a note...';
export const SUMMARY_PLACEHOLDER = 'Add a summary...';
export const COMMENT_PLACEHOLDER_ADD = 'Add a comment...';
export const PATIENT_INFO_REQUIRED = 'Patient info is required.';
export const ADD_COMMENT = 'ADD_COMMENT';
export const EDIT_COMMENT = 'EDIT_COMMENT';
export const EDIT_QUICK_COMMENT = 'EDIT_QUICK_COMMENT';
