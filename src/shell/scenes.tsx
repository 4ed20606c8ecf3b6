/*
 * Maps a route key to the component that shows it, and derives from the same table the types that
 * tell what inputs a route takes. screenOf looks first among the rows of screens and falls back to
 * the four groups of sepsis pages, which are put together only when asked for. Screens carries the
 * component types over to routes.ts, where they become the props that a move has to give. The two
 * modules import just types from each other, which are erased, so neither loads the other at run
 * time.
 */
import type {ComponentType} from 'react';

import {FaceId, TouchId} from '@/account/screens/BiometricSettings';
import {CompleteRegistration} from '@/account/screens/CompleteRegistration';
import {EnterNewPassword} from '@/account/screens/EnterNewPassword';
import {EnterNewPin} from '@/account/screens/EnterNewPin';
import {ImportantMessageView} from '@/account/screens/ImportantMessageView';
import {ManageUsers} from '@/account/screens/ManageUsers';
import {NewForgotPassword} from '@/account/screens/NewForgotPassword';
import {NewLogin} from '@/account/screens/NewLogin';
import {NewLoginQuickLaunchCB} from '@/account/screens/NewLoginQuickLaunchCB';
import {NewPinLogin} from '@/account/screens/NewPinLogin';
import {NewWelcome} from '@/account/screens/NewWelcome';
import {SetAuthentication} from '@/account/screens/SetAuthentication';
import {SetPassword} from '@/account/screens/SetPassword';
import {SsoLogin} from '@/account/screens/SsoLogin';
import {StartRegistration} from '@/account/screens/StartRegistration';
import {TokenExpiredLogin} from '@/account/screens/TokenExpiredLogin';
import {UpdatePin} from '@/account/screens/UpdatePin';
import {AedCB} from '@/codeblue/screens/AedCB';
import {CBAudioControls} from '@/codeblue/screens/CBAudioControls';
import {CBPathway} from '@/codeblue/screens/CBPathway';
import {CodeBlueStaffPage} from '@/codeblue/screens/CodeBlueStaffPage';
import {DiagnosticScreenCB} from '@/codeblue/screens/DiagnosticScreenCB';
import {EndCodeCB} from '@/codeblue/screens/EndCodeCB';
import {EndCodeDisposition} from '@/codeblue/screens/EndCodeDisposition';
import {Interventions} from '@/codeblue/screens/Interventions';
import {MainCompressionCB} from '@/codeblue/screens/MainCompressionCB';
import {RespArrestCB} from '@/codeblue/screens/RespArrestCB';
import {RhythmAndShockCB} from '@/codeblue/screens/RhythmAndShockCB';
import {RoscCB} from '@/codeblue/screens/RoscCB';
import {EventsMain} from '@/eventlists/screens/EventsMain';
import {Invite} from '@/eventlists/screens/Invite';
import {LoadingView} from '@/eventlists/screens/LoadingView';
import {PathwayEntry} from '@/eventlists/screens/PathwayEntry';
import {PatientInfo} from '@/eventlists/screens/PatientInfo';
import {TeamUser} from '@/eventlists/screens/TeamUser';
import {HeartAttackSteps} from '@/pathways/heartattack/HeartAttackSteps';
import {
  HeartAttackFibrChecklist,
  HeartAttackFibrCriteria,
  HeartAttackLowProb,
  HeartAttackNonStemi,
  HeartAttackPCI,
  HeartAttackPCIOnly,
  HeartAttackRunScore,
  HeartAttackScoreResult,
  HeartAttackStepFive,
  HeartAttackStepFour,
  HeartAttackStepOne,
  HeartAttackStepThree,
  HeartAttackStepTwo,
  HeartAttackStepTwoLabs,
} from '@/pathways/heartattack/screens';
import {infectionPages} from '@/pathways/sepsis/infectionPages';
import {screeningPages} from '@/pathways/sepsis/screeningPages';
import {SepsisSteps} from '@/pathways/sepsis/SepsisSteps';
import {severityPages} from '@/pathways/sepsis/severityPages';
import {treatmentPages} from '@/pathways/sepsis/treatmentPages';
import {
  IVTPA,
  IVTPAcandidate,
  IVTPAconsider,
  NonIVTPA,
  StrokeStepFive,
  StrokeStepFour,
  StrokeStepOne,
  StrokeStepThree,
  StrokeStepTwo,
} from '@/pathways/stroke/screens';
import {StrokeSteps} from '@/pathways/stroke/StrokeSteps';
import {CBPatientType} from '@/settings/screens/CBPatientType';
import {EmailSettings} from '@/settings/screens/EmailSettings';
import {Eula} from '@/settings/screens/Eula';
import {FrequentlyAskedQuestions} from '@/settings/screens/FrequentlyAskedQuestions';
import {NotificationSettings} from '@/settings/screens/NotificationSettings';
import {PrivacyPolicy} from '@/settings/screens/PrivacyPolicy';
import {Profile} from '@/settings/screens/Profile';
import {ReportProblem} from '@/settings/screens/ReportProblem';
import {Settings} from '@/settings/screens/Settings';
import {UpdatePassword} from '@/settings/screens/UpdatePassword';
import {ViewEula} from '@/settings/screens/ViewEula';
import {CBPhoto} from '@/workspace/screens/CBPhoto';
import {DocumentView} from '@/workspace/screens/DocumentView';
import {EmailDocumentScreen} from '@/workspace/screens/EmailDocumentScreen';
import {ManageNotesLegacy} from '@/workspace/screens/ManageNotesLegacy';
import {ManagePhotos} from '@/workspace/screens/ManagePhotos';
import {PreCodeDocumentation} from '@/workspace/screens/PreCodeDocumentation';

import type {RouteKey} from './routes';

/**
 * The screen of each route. It gets the inputs of the move as its props. If it is opened again while it shows, it stays
 * and gets new props. Notes and summaries are sections of the document. Each row is a function, so the app can start
 * with the code of its first screen alone.
 */
const screens = {
  // A row hands out its component only when called, so building this table reads none of the
  // imported screens. Keep the rows without a wider type annotation: Rows is inferred from them,
  // and a type such as Record<RouteKey, ComponentType<any>> would lose the props of the single
  // screens, which routes.ts needs.
  AedCB: () => AedCB,
  CBAudioControls: () => CBAudioControls,
  CBPathway: () => CBPathway,
  CBPatientType: () => CBPatientType,
  CBPhoto: () => CBPhoto,
  CodeBlueStaffPage: () => CodeBlueStaffPage,
  CompleteRegistration: () => CompleteRegistration,
  DiagnosticScreenCB: () => DiagnosticScreenCB,
  DocumentView: () => DocumentView,
  EmailDocumentScreen: () => EmailDocumentScreen,
  EmailSettings: () => EmailSettings,
  EndCodeCB: () => EndCodeCB,
  EndCodeDisposition: () => EndCodeDisposition,
  EnterNewPassword: () => EnterNewPassword,
  EnterNewPin: () => EnterNewPin,
  Eula: () => Eula,
  EventsMain: () => EventsMain,
  FaceId: () => FaceId,
  FrequentlyAskedQuestions: () => FrequentlyAskedQuestions,
  HeartAttackFibrChecklist: () => HeartAttackFibrChecklist,
  HeartAttackFibrCriteria: () => HeartAttackFibrCriteria,
  HeartAttackLowProb: () => HeartAttackLowProb,
  HeartAttackNonStemi: () => HeartAttackNonStemi,
  HeartAttackPCI: () => HeartAttackPCI,
  HeartAttackPCIOnly: () => HeartAttackPCIOnly,
  HeartAttackRunScore: () => HeartAttackRunScore,
  HeartAttackScoreResult: () => HeartAttackScoreResult,
  HeartAttackStepFive: () => HeartAttackStepFive,
  HeartAttackStepFour: () => HeartAttackStepFour,
  HeartAttackStepOne: () => HeartAttackStepOne,
  HeartAttackStepThree: () => HeartAttackStepThree,
  HeartAttackStepTwo: () => HeartAttackStepTwo,
  HeartAttackStepTwoLabs: () => HeartAttackStepTwoLabs,
  HeartAttackSteps: () => HeartAttackSteps,
  IVTPA: () => IVTPA,
  IVTPAcandidate: () => IVTPAcandidate,
  IVTPAconsider: () => IVTPAconsider,
  ImportantMessageView: () => ImportantMessageView,
  Interventions: () => Interventions,
  Invite: () => Invite,
  // The document serves three routes: this one, ManageNotes and DocumentView. They share the
  // component, so what sets them apart here is the key and its title in RouteTitles.
  LeadProviderSummary: () => DocumentView,
  LoadingView: () => LoadingView,
  MainCompressionCB: () => MainCompressionCB,
  ManageNotes: () => DocumentView,
  ManageNotesLegacy: () => ManageNotesLegacy,
  ManagePhotos: () => ManagePhotos,
  ManageUsers: () => ManageUsers,
  NewForgotPassword: () => NewForgotPassword,
  NewLogin: () => NewLogin,
  NewLoginQuickLaunchCB: () => NewLoginQuickLaunchCB,
  NewPinLogin: () => NewPinLogin,
  NewWelcome: () => NewWelcome,
  NonIVTPA: () => NonIVTPA,
  NotificationSettings: () => NotificationSettings,
  PathwayEntry: () => PathwayEntry,
  PatientInfo: () => PatientInfo,
  PreCodeDocumentation: () => PreCodeDocumentation,
  PrivacyPolicy: () => PrivacyPolicy,
  Profile: () => Profile,
  ReportProblem: () => ReportProblem,
  RespArrestCB: () => RespArrestCB,
  RhythmAndShockCB: () => RhythmAndShockCB,
  RoscCB: () => RoscCB,
  SepsisSteps: () => SepsisSteps,
  // Shares its component with SepsisSteps. RouteTitles gives this key SepsisEMR and the other one
  // Sepsis, so code that compares the title sees two different scenarios.
  SepsisStepsEMR: () => SepsisSteps,
  SetAuthentication: () => SetAuthentication,
  SetPassword: () => SetPassword,
  Settings: () => Settings,
  SsoLogin: () => SsoLogin,
  StartRegistration: () => StartRegistration,
  StrokeStepFive: () => StrokeStepFive,
  StrokeStepFour: () => StrokeStepFour,
  StrokeStepOne: () => StrokeStepOne,
  StrokeStepThree: () => StrokeStepThree,
  StrokeStepTwo: () => StrokeStepTwo,
  StrokeSteps: () => StrokeSteps,
  TeamUser: () => TeamUser,
  TokenExpiredLogin: () => TokenExpiredLogin,
  TouchId: () => TouchId,
  UpdatePin: () => UpdatePin,
  UpdatePassword: () => UpdatePassword,
  ViewEula: () => ViewEula,
};

/**
 * Supplies the 18 sepsis routes without a row above: nine pages and their nine EMR counterparts.
 * It is a function for the same reason as the rows, since spreading reads all four page groups. A
 * call builds a new object but copies what the groups hold, so a route still gets the same
 * component each time; React would mount the screen anew if the component differed. If two groups
 * had the same key, the later spread would win.
 */
const sepsisScreens = () => ({...screeningPages, ...infectionPages, ...severityPages, ...treatmentPages});

type Rows = typeof screens;
/**
 * The return type of a row is the type of its component, and the sepsis groups are added to these.
 * routes.ts takes the Parameters of Screens[Route] for a RouteKey, so a title without a screen
 * does not compile there, nor does a class component, which has no call signature.
 */
export type Screens = {[Route in keyof Rows]: ReturnType<Rows[Route]>} & ReturnType<typeof sepsisScreens>;

/**
 * Gives the component for a route: DocumentView for ManageNotes, which has a row, and a page from
 * the sepsis groups for HasSirs, which has none. The result accepts any props, since the Inputs
 * type in routes.ts is where inputs are matched with their route. A key that is in neither place
 * would give undefined, and the RouteKey type is what prevents it.
 */
export function screenOf(route: RouteKey): ComponentType<any> {
  // The in check does not narrow the type of route itself, hence the casts on both branches.
  return route in screens
    ? screens[route as keyof Rows]()
    : sepsisScreens()[route as keyof ReturnType<typeof sepsisScreens>];
}
