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
 * The screen of each route. It gets the inputs of the move as its props; opened again over itself it stays and gets
 * new ones. Notes and summaries are sections of the document.
 */
const screens = {
  AedCB,
  CBAudioControls,
  CBPathway,
  CBPatientType,
  CBPhoto,
  CodeBlueStaffPage,
  CompleteRegistration,
  DiagnosticScreenCB,
  DocumentView,
  EmailDocumentScreen,
  EmailSettings,
  EndCodeCB,
  EndCodeDisposition,
  EnterNewPassword,
  EnterNewPin,
  Eula,
  EventsMain,
  FaceId,
  FrequentlyAskedQuestions,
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
  HeartAttackSteps,
  IVTPA,
  IVTPAcandidate,
  IVTPAconsider,
  ImportantMessageView,
  Interventions,
  Invite,
  LeadProviderSummary: DocumentView,
  LoadingView,
  MainCompressionCB,
  ManageNotes: DocumentView,
  ManageNotesLegacy,
  ManagePhotos,
  ManageUsers,
  NewForgotPassword,
  NewLogin,
  NewLoginQuickLaunchCB,
  NewPinLogin,
  NewWelcome,
  NonIVTPA,
  NotificationSettings,
  PathwayEntry,
  PatientInfo,
  PreCodeDocumentation,
  PrivacyPolicy,
  Profile,
  ReportProblem,
  RespArrestCB,
  RhythmAndShockCB,
  RoscCB,
  SepsisSteps,
  SepsisStepsEMR: SepsisSteps,
  SetAuthentication,
  SetPassword,
  Settings,
  SsoLogin,
  StartRegistration,
  StrokeStepFive,
  StrokeStepFour,
  StrokeStepOne,
  StrokeStepThree,
  StrokeStepTwo,
  StrokeSteps,
  TeamUser,
  TokenExpiredLogin,
  TouchId,
  UpdatePin,
  UpdatePassword,
  ViewEula,
  ...screeningPages,
  ...infectionPages,
  ...severityPages,
  ...treatmentPages,
} satisfies Record<RouteKey, unknown>;

export type Screens = typeof screens;

export const scenes: Record<RouteKey, ComponentType<any>> = screens;
