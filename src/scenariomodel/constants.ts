/** Values that the whole app shares. What is sent or stored binds: feature names, ids, patterns of times. */
import {envVars} from '@/core/config';
import {CareTypeIds} from '@/core/storageKeys';

import type {ScenarioPatient} from './types';

/** The kinds of care, as every event and every request names them. */
export const CareScenarioIds = {
  SEPSISID: CareTypeIds.SEPSIS_CARE_TYPE_ID,
  STROKEID: CareTypeIds.STROKE_CARE_TYPE_ID,
  CODEBLUEID: CareTypeIds.CODE_BLUE_CARE_TYPE_ID,
  HEARTATTACKID: CareTypeIds.HEART_ATTACK_CARE_TYPE_ID,
  SEPSISEMRID: CareTypeIds.SEPSIS_EMR_CARE_TYPE_ID,
} as const;

/** The kinds of care by which the facility's reports ask. */
export const ReportTypeIds = {CSSEPSIS: 1, CSSTROKE: 2, CSCODEBLUE: 3} as const;

/** How far the loading of a list of events is. */
export const ListStatus = {
  STATUS_NONE: 0,
  STATUS_LOADING: 1,
  STATUS_FAILED: 2,
  STATUS_SUCCESS: 3,
  STATUS_EXPIRED: 4,
  STATUS_NORECORDS: 5,
  STATUS_OFFLINE: 6,
  STATUS_RETRY: 7,
} as const;

/** How far a report is. The newer reports count differently: `ReportLoadStatus`. */
export const ReportStatus = {
  STNONE: 0,
  STLOADING: 1,
  STFAIL: 2,
  STSUCCESS: 3,
} as const;

/** How far a newer report is. */
export const ReportLoadStatus = {
  NONE: 0,
  LOADING: 1,
  SUCCESS: 2,
  FAIL: 3,
} as const;

/** The span of a report. */
export const ReportRange = {
  DATERANGE: 0,
  TODAY24HR: 1,
  TODAY8HR: 2,
} as const;

/** Which list is shown, whose events it asks for, and how many. */
export const EventViews = {
  ACTIVEVIEW: 0,
  ARCHIVEDVIEW: 1,
  MYEVENTSVIEW: 0,
  PATIENTVIEW: 1,
  ALLEVENTSVIEW: 2,
  ARCHIVED7VIEW: 0,
  ARCHIVED30VIEW: 1,
  ARCHIVEDALLVIEW: 2,
  EVENTS_MAX_DOCS: 20,
} as const;

/** What a hospital's accounts may use: a feature is on when the user's list holds its text. */
export const FeatureNames = {
  FEATURE_REAL_TIME_DOC: 'RealTimeDocument',
  FEATURE_NON_EMR_INTEGRATED_CUSTOMER: 'NOPHI',
  FEATURE_HANDOFF: 'Handoff',
  FEATURE_PALS_AND_ADULT: 'CodeBluePALSAndAdult',
  CODE_BLUE_DOC_EDIT: 'CodeBlueDocEdit',
  FEATURE_CB_DOC_EDIT: 'CodeBlueDocEdit',
  PROVIDER_NOTIFIED: 'ProviderNotified',
  FEATURE_CB_PHOTOS: 'CodeBluePhotos',
  FEATURE_PICTURES: 'Pictures',
  FEATURE_EMR_SHOW_ALL_PATIENTS: 'EMRShowAllPatients',
  FEATURE_CB_AUDIO: 'CodeBlueAudio',
  FEATURE_EMAIL: 'Email',
  FEATURE_EMR: 'EMR',
  FEATURE_CB_ADULT_ONLY: 'CodeBlueAdultOnly',
  FEATURE_CB_PALS_ONLY: 'CodeBluePALSOnly',
} as const;

/** The role id of an administrator, as it stands in the signed-in user's list of roles. */
export const ROLEADMIN = 3;

/** The clinical titles to choose from. */
export const userRoles = [
  'MD',
  'RN',
  'PA',
  'APRN',
  'CNA',
  'Nursing Tech',
  'EMT',
  'Paramedic',
  'DO',
  'LPN',
] as const;

export const Platforms = {PLATFORM_IOS: 'ios', PLATFORM_ANDROID: 'android'} as const;

/** Patterns for `formatTime`. */
export const DATETIME_FORMATS = {
  MDY_HHMMSS_Z: 'M/D/Y HH:mm:ss z',
  MDY_HHMM_Z: 'M/D/Y HH:mm z',
  MM_DD_YYYY_HHMM: 'MM/DD/YYYY HH:mm',
} as const;

/** Fixed texts of the event's document and of its choices. */
export const DocumentTexts = {
  /** The section of what was done before the app was in use. */
  EARLIER_TEXT: 'Pre-Doc Interventions',
  ENDCODEDISPOSITION_TEXT: 'Post-Resuscitation Disposition',
  /** The name of a stored value; the section of the document has a key of its own. */
  ENDCODEDISPOSITION_KEY: 'endCodedisposition',
  OWNERSHIP_HISTORY_TEXT: 'Ownership History',
  OWNERSHIP_HISTORY_KEY: 'ownershipHistory',
  LEADPROVIDERSUMMARY_TEXT: 'Lead Provider Summary',
  LEADPROVIDERSUMMARY_KEY: 'leadProviderSummary',
  YES_TEXT: 'Yes',
  NO_TEXT: 'No',
  PATIENT_TYPE_TEXT: {ADULT: 'Adult', PED: 'Pediatric'},
  ESTIMATED_WEIGHT_ENTRY: 'Estimated Weight Entry',
  ACTUAL_WEIGHT_ENTRY: 'Actual Weight Entry',
  /** Stands in a sequence of shocks where others hold a number of joules. It raises the count as a shock does. */
  SHOCK_NOT_INDICATED_NEONATE_TEXT: 'Shock Not Indicated - Neonate',
  /** The entry of a shock that was delivered. */
  SHOCK_TEXT: 'Clear and Deliver Shock',
  TRANSFEROPTIONS: ['Higher Level Of Care', 'ED', 'Did Not Transfer'],
  /** Third among the transfer options when the patient has died. */
  MORGUE: 'Morgue',
} as const;

/** With this many seconds of a compression cycle left, the defibrillator may be charged in advance. */
export const MIN_TIMER_LIMIT = 30;

// Names of groups and questions in the code-blue protocols, and labels of the interventions.

export const INTERVENTIONS = {
  VITALS: 'Vitals',
  TEAM_ARRIVALS: 'Team Arrivals',
} as const;

export const VITALS = {
  HEARTRHYTHM_GROUP: 'HeartRhythmVitals',
  NEUROLOGICAL_GROUP: 'NeurologicalFunctionVitals',
} as const;

export const NEUROLOGICAL = {
  GLASGOW_COMA_SCALE: 'GlasgowComaScale',
  PUPILLARY_RESPONSE: 'PupillaryResponse',
  GAG_REFLEX: 'GagReflex',
  EYE_OPENING_RESPONSE: 'EyeOpeningResponse',
  BEST_VERBAL_RESPONSE: 'BestVerbalResponse',
  BEST_MOTOR_RESPONSE: 'BestMotorResponse',
  LEFT_PUPIL: 'LeftPupil',
  RIGHT_PUPIL: 'RightPupil',
  SEDATION: 'Sedation',
} as const;

export const MEDS = {
  ANALGESIA_NMB: 'Analgesia/NMB Meds',
  PRIMARY_RESUSCITATION: 'Primary Resuscitation Meds',
  TITRATABLE_INFUSIONS: 'Titratable Infusions',
  OTHER: 'Other Meds',
  SEDATIVES: 'Sedatives',
  RSI: 'RSI Meds',
  EPI_IV_IO: 'EpinephrineIVIO',
} as const;

export const TEXT = {
  GLASGOW_COMA_SCALE: 'Glasgow Coma Scale',
  GCS: 'GCS',
  TOTAL_GCS_SCORE: 'Total GCS Score',
  PLACED_BY: 'Placed By',
  SEARCH_PLACEHOLDER: 'Search medicine',
} as const;

/** The Glasgow Coma Scale as a table to look things up in: metric, response, score. */
export const GcsTables = {
  tableHead: ['Metric', 'Response', 'Score'],
  tableData1: [
    ['Eye Opening Response', 'Spontaneously', '4'],
    ['', 'To speech', '3'],
    ['', 'To pain', '2'],
    ['', 'No response', '1'],
  ],
  tableData2: [
    ['Best Verbal Response', 'Oriented to time, place, and person', '5'],
    ['', 'Confused', '4'],
    ['', 'Inappropriated words', '3'],
    ['', 'Incomprehensible sounds', '2'],
    ['', 'No response', '1'],
  ],
  tableData3: [
    ['Best Motor Response', 'Obeys commands', '6'],
    ['', 'Moves to localized pain', '5'],
    ['', 'Flexion withdrawal from pain', '4'],
    ['', 'Abnormal flexion (Decorticate)', '3'],
    ['', 'Abnormal extension (Decerebrate)', '2'],
    ['', 'No response', '1'],
  ],
  tableData4: [
    ['Total Score', 'Best response', '15'],
    ['', 'Comatose client', '8 or less'],
    ['', 'Totally unresponsive', '3'],
  ],
} as const;

/** Comments to choose from where the dosing table in use has none of its own. */
export const quickComments = ['End Tidal CO2', 'Backboard Placed'] as const;
export const quickCommentsPALS = quickComments;

/** The patient of an event that was created without patient details. */
export const noPatient = {
  dob: null,
  first_name: '',
  last_name: '',
  facility_entity_id: null,
  facility_name: null,
  trans_facility_entity_id: null,
  trans_facility_name: null,
  emr_patient_id: null,
  emr_stay_id: null,
  emr_admit_date: null,
  room: '',
} satisfies Partial<ScenarioPatient>;

/** A hospital with a code-blue protocol of its own: its short code and its e-mail domain. */
interface QuickLaunchEntity {
  id: string;
  domain: string;
}

/** In the order in which they are tried. An entry with an empty id or domain matches nobody. */
export const QUICK_LAUNCH_ENTITIES: Readonly<Record<string, QuickLaunchEntity>> = envVars.HOSPITALS;

/** All of the above under one name. */
export const AppConstants = {
  ...CareScenarioIds,
  ...ReportTypeIds,
  ...ListStatus,
  ...ReportStatus,
  ...ReportRange,
  ...EventViews,
  ...FeatureNames,
  ...Platforms,
  ...DocumentTexts,
  ...GcsTables,
  ROLEADMIN,
  userRoles,
  DATETIME_FORMATS,
  MIN_TIMER_LIMIT,
  INTERVENTIONS,
  VITALS,
  NEUROLOGICAL,
  MEDS,
  TEXT,
  quickComments,
  quickCommentsPALS,
  noPatient,
  QUICK_LAUNCH_ENTITIES,
} as const;
