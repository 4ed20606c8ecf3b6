/** The operations on the lists of events, for the merged table. */
export {getScenarioWithNotices} from './alerts';
export {
  addEvent,
  nameEvents,
  removeEvent,
  removeUserAccessFromEvent,
  setEventActive,
  setEventArchived,
  syncScenario,
  updateEventLists,
  updateEventListOwner,
  updateEventListStatus,
  updateEventScenario,
} from './lists';
export {loadActive, loadArchived, loadEmrPatientLatestScenario} from './loading';
export {activeSorter} from './order';
export {getScenarioOutcome} from './outcome';
export * from './setters';
export {syncLists, updateListsAtSignIn} from './sync';
export {post, withdraw} from '../outbox';
