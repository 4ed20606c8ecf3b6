import type {BoundOperations} from '@/shell/operations';

/**
 * The operations that are called without an import: `operations().startCBTimers(true)`. They stand on a floor above or
 * in another area, or importing them would go in a circle. Actions aren't listed: any file dispatches them.
 */
export type Calls = Pick<
  BoundOperations,
  // The open event, and the lists of events.
  | 'askServer'
  | 'commentUnfinished'
  | 'deleteScenario'
  | 'followEnd'
  | 'getScenario'
  | 'handleOwnerChange'
  | 'hearServer'
  | 'learnServerIds'
  | 'leaveDeleted'
  | 'loadScenario'
  | 'nameEvents'
  | 'post'
  | 'setScenarioNotifications'
  | 'syncLists'
  | 'syncScenario'
  | 'updateCustom'
  | 'updateScenarioAnswers'
  | 'updateServer'
  | 'withdraw'
  // A running code.
  | 'confirmEnd'
  | 'endCode'
  | 'enterWeight'
  | 'finalizeCode'
  | 'goOnFromOther'
  | 'handleDeleteEntry'
  | 'handleRestoreEntry'
  | 'respArrestLostPulse'
  | 'resumeCode'
  | 'roscLostPulse'
  | 'startCBTimers'
  // The outcomes and clocks of sepsis, stroke and heart attack.
  | 'askForTimeZero'
  | 'concluded'
  | 'heartAttackTick'
  | 'sepsisTick'
  | 'tick'
  // The user, and the connection to the server.
  | 'logout'
  | 'messageHandler'
  | 'setAPIToken'
  | 'setEmrConnection'
  | 'setFeatureAdminData'
  | 'setUserInfo'
  // The hospital's figures.
  | 'updateTargetEntity'
>;
