import type {Screens} from './scenes';

/**
 * Every screen of the app by its route key, with its title. The user slice stores the title as the current scenario,
 * and other code compares it with "Code Blue", "Sepsis" and "Stroke". So these texts are more than labels.
 */
export const RouteTitles = {
  // the event, its patient and team
  PatientInfo: 'Patient',
  PathwayEntry: '',
  EventsMain: '',
  TeamUser: 'Team User',
  DocumentView: 'Document View',
  Invite: 'Invite',
  LoadingView: 'LoadingView',
  ImportantMessageView: 'ImportantMessageView',
  ManageNotes: 'ManageNotes',
  ManageNotesLegacy: 'ManageNotesLegacy',
  ManagePhotos: 'ManagePhotos',
  CBPhoto: 'CBPhoto',
  PreCodeDocumentation: 'PreCodeDocumentation',
  EmailDocumentScreen: 'EmailDocument',
  LeadProviderSummary: 'LeadProviderSummary',

  // sepsis
  HasSirs: 'Sepsis',
  SirsResult: 'Sepsis',
  SirsTest: 'Sepsis',
  InfectionResult: 'Sepsis',
  EvaluateSevereSepsis: 'Sepsis',
  SevereResult: 'Sepsis',
  SepsisSteps: 'Sepsis',
  ThreeHourBundle: 'Sepsis',
  SixHourBundle: 'Sepsis',
  SixHourSepticShock: 'Sepsis',

  // sepsis, fed from the medical record
  HasSirsEMR: 'SepsisEMR',
  SirsResultEMR: 'SepsisEMR',
  SirsTestEMR: 'SepsisEMR',
  InfectionResultEMR: 'SepsisEMR',
  EvaluateSevereSepsisEMR: 'SepsisEMR',
  SevereResultEMR: 'SepsisEMR',
  SepsisStepsEMR: 'SepsisEMR',
  ThreeHourBundleEMR: 'SepsisEMR',
  SixHourBundleEMR: 'SepsisEMR',
  SixHourSepticShockEMR: 'SepsisEMR',

  // code blue
  DiagnosticScreenCB: 'Code Blue',
  MainCompressionCB: 'Code Blue',
  RespArrestCB: 'Code Blue',
  EndCodeCB: 'Code Blue',
  AedCB: 'Code Blue',
  RhythmAndShockCB: 'Code Blue',
  NewLoginQuickLaunchCB: 'Code Blue',
  Interventions: 'Interventions',
  CBAudioControls: 'Code Blue',
  RoscCB: 'Code Blue',
  CodeBlueStaffPage: 'Code Blue',
  CBPathway: 'Code Blue',
  EndCodeDisposition: 'Code Blue',

  // stroke
  StrokeSteps: 'Stroke',
  StrokeStepOne: 'Stroke',
  StrokeStepTwo: 'Stroke',
  StrokeStepThree: 'Stroke',
  StrokeStepFour: 'Stroke',
  StrokeStepFive: 'Stroke',
  IVTPA: 'Stroke',
  IVTPAcandidate: 'Stroke',
  IVTPAconsider: 'Stroke',
  NonIVTPA: 'Stroke',

  // heart attack
  HeartAttackSteps: 'HeartAttack',
  HeartAttackStepOne: 'HeartAttack',
  HeartAttackStepTwo: 'HeartAttack',
  HeartAttackStepThree: 'HeartAttack',
  HeartAttackStepFour: 'HeartAttack',
  HeartAttackStepFive: 'HeartAttack',
  HeartAttackFibrCriteria: 'HeartAttack',
  HeartAttackFibrChecklist: 'HeartAttack',
  HeartAttackPCI: 'HeartAttackPCI',
  HeartAttackNonStemi: 'HeartAttackNonStemi',
  HeartAttackPCIOnly: 'HeartAttackPCIOnly',
  HeartAttackLowProb: 'HeartAttackLowProb',
  HeartAttackRunScore: 'HeartAttackRunScore',
  HeartAttackScoreResult: 'HeartAttackScoreResult',
  HeartAttackStepTwoLabs: 'HeartAttackStepTwoLabs',

  // signing in
  NewLogin: 'Login',
  SsoLogin: 'SsoLogin',
  NewForgotPassword: 'NewForgotPassword',
  EnterNewPassword: 'EnterNewPassword',
  NewPinLogin: 'NewPinLogin',
  EnterNewPin: 'EnterNewPin',
  ManageUsers: 'ManageUsers',
  NewWelcome: 'NewWelcome',
  StartRegistration: 'StartRegistration',
  CompleteRegistration: 'CompleteRegistration',
  SetPassword: 'SetPassword',
  SetAuthentication: 'SetAuthentication',
  Eula: 'Eula',
  TokenExpiredLogin: 'TokenExpired',

  // settings
  Settings: 'Settings',
  NotificationSettings: 'Settings',
  Profile: 'Settings',
  CBPatientType: 'Settings',
  EmailSettings: 'Settings',
  UpdatePassword: 'Settings',
  TouchId: 'Settings',
  FaceId: 'Settings',
  UpdatePin: 'Settings',
  ViewEula: 'Settings',
  PrivacyPolicy: 'Settings',
  ReportProblem: 'Settings',
  FrequentlyAskedQuestions: 'Settings',
} as const satisfies Record<string, string>;

export type RouteKey = keyof typeof RouteTitles;

/** The inputs of each screen are its props. */
type Props<Route extends RouteKey> =
  Parameters<Screens[Route]> extends [infer Own, ...unknown[]] ? Own : unknown;

/** Screens that need no inputs. */
export type OpenRoute = {
  [Route in RouteKey]: Record<never, never> extends Props<Route> ? Route : never;
}[RouteKey];

/** Where a screen leads back or on to. Screens pass it on, and `navigate` follows it. */
export type NavigationTarget = OpenRoute | (() => unknown);

/** Inputs that every move may have. The navigator itself reads them. */
export interface SceneInputs {
  /** Where the back button leads. */
  lastPage?: NavigationTarget;
  /** The screen of the running event to return to. */
  lastActivePage?: NavigationTarget;
}

/** The inputs that `navigate` takes for a target: exactly those that the screen needs. */
export type Inputs<Target> = Target extends OpenRoute
  ? [inputs?: Props<Target> & SceneInputs]
  : Target extends RouteKey
    ? [inputs: Props<Target> & SceneInputs]
    : [];
