/** The operations on the open event, for the merged table. */
export * from './answering';
export {alert, checkPatientAndNavigate, confirmObserverLeaveCB, observerLeaveCB} from './asking';
export {
  isEndCodeDispositionInfoPresent,
  isPatientInfoPresent,
  isPreDocComplete,
  isStaffInfoPresent,
  isUserOwner,
} from './checks';
export {
  archiveScenario,
  cbQuickLaunch,
  create,
  deleteScenario,
  reactivateScenario,
  updateScenarioPatient,
} from './lifecycle';
export {followScenario, loadScenario, setPalsCB, setScenario} from './load';
export {
  askServer,
  checkOwner,
  followEnd,
  handleOwnerChange,
  hearServer,
  keepFollowed,
  leaveDeleted,
  leaveEvent,
  leaveOwnEvent,
} from './owner';
export {followOwnPhone} from './otherPhone';
export {claimOpenEvent, repeatTakeover, requestTransferOwnership, takeOwnership} from './ownership';
export {sendRedoxEMRDoc} from './redox';
export {getScenario, openFromEvents, updateScenarioAnswers, updateScenarioFromNotification} from './refresh';
export * from './setters';
export {showFollowers, updateServer} from './upload';
export {commentUnfinished} from '../unfinished';
