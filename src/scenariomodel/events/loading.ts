/** Loads the lists of events from the server. */
import {isRecord} from '@/core/fromOutside';
import {logFailure} from '@/core/logger';
import {isOwnedBy} from '@/core/owner';
import {RequestQueue, type Queued, type RequestResult} from '@/core/queue';
import {LocalNoticeScheduler} from '@/core/reminders';
import {ScenarioApi, type ScenarioQueryAnswer} from '@/core/requests/scenarios';
import {dispatch} from '@/core/runtime';
import {askServer} from '@/scenariomodel/scenario/owner';
import type {Operation, StoreState} from '@/core/store';
import {formatTime, utcText} from '@/core/time';
import {CareScenarioIds, EventViews, ListStatus} from '@/scenariomodel/constants';
import {generatePatientEventList} from '@/scenariomodel/emr/patientEvents';
import {setOpenEmrPatientScenario} from '@/scenariomodel/emr/setters';
import {setScenarioNotifications} from '@/scenariomodel/scenario/answering';
import {receivedEvent} from '@/scenariomodel/scenario/received';
import {isDouble} from '@/scenariomodel/scenario/upload';

import {getScenarioWithNotices} from './alerts';
import {setEventActive, setEventArchived} from './lists';
import {activeSorter, archivedSorter, emrViewSorter} from './order';
import {
  setActiveOffset,
  setActiveStatus,
  setArchivedOffset,
  setArchivedStatus,
  setEmrPatientLatestScenario,
  setLastActiveSync,
  setLastArchiveSync,
} from './setters';
import {withRecords} from './records';
import type {EventListEntry} from './state';

const {STATUS_LOADING, STATUS_FAILED, STATUS_SUCCESS, STATUS_NORECORDS, STATUS_OFFLINE} = ListStatus;
const EMR_PATIENT_DAYS = 30;
const FIRST_DAY = '2010-01-01';

const daysAgo = (days: number): string => {
  const day = new Date();
  day.setDate(day.getDate() - days);
  return formatTime(day, 'YYYY-MM-DD');
};

type EmrPatientId = string | number | undefined;
const emrPatientId = ({emr}: StoreState): EmrPatientId => emr.emrPatient?.patient_id;

/** Without events, the server sends no list. Any other answer says nothing about the events. */
const isAnswer = (data: unknown): data is ScenarioQueryAnswer =>
  isRecord(data) && Array.isArray(data.new_scenarios ?? []);

function readEntries({new_scenarios}: ScenarioQueryAnswer): EventListEntry[] {
  const entries = (new_scenarios ?? [])
    .map(receivedEvent)
    .filter((event) => event !== null) as EventListEntry[];
  const isSecond = ({status, scenario}: EventListEntry) => status === 'active' && isDouble(scenario);
  for (const {scenario} of entries.filter(isSecond))
    ScenarioApi.setStatus(scenario.patient_scenario_id, 'deleted');
  return entries.filter((entry) => !isSecond(entry));
}

/** Tells the user about unsent work in events that now belong to somebody else. */
function askAboutLost(entries: readonly EventListEntry[], userId: number): void {
  const isLost = ({pending, owner_id, scenario}: EventListEntry) =>
    pending && scenario.serverId > 0 && isOwnedBy(scenario, userId) && Number(owner_id) !== userId;
  for (const {scenario} of entries.filter(isLost)) void dispatch(askServer(scenario.serverId));
}

const setStatusOf = {active: setActiveStatus, archived: setArchivedStatus};
const loads = {active: 0, archived: 0};

/**
 * Shows that a list is loading, and soon reports if the server can't be reached. The query itself goes on waiting. The
 * returned function reports that the load has failed, unless a newer load has replaced it or waits for the network.
 */
function beginLoad(list: keyof typeof loads): Operation<() => void> {
  return (dispatch, getState) => {
    const load = ++loads[list];
    const isLatest = () => load === loads[list];
    const hasCome = () =>
      [STATUS_SUCCESS, STATUS_NORECORDS].some((come) => come === getState().events[`${list}Status`]);
    const show = (status: number) => void dispatch(setStatusOf[list](status));
    show(STATUS_LOADING);
    void RequestQueue.ping().then(({problem}) => {
      const lost = ['TIMEOUT_ERROR', 'CONNECTION_ERROR', 'NETWORK_ERROR', 'CANCEL_ERROR'];
      if (problem && lost.includes(problem) && isLatest() && !hasCome()) show(STATUS_OFFLINE);
    });
    return () => {
      if (isLatest() && getState().app.connected) show(STATUS_FAILED);
    };
  };
}

/** Reads a list from the server, and adds this phone's unsent work. */
function takeIn(answer: ScenarioQueryAnswer, list: keyof typeof loads): Operation<EventListEntry[]> {
  return (dispatch, getState) => {
    const entries = withRecords(readEntries(answer), list === 'active', getState());
    // Somebody may have finished an event while this phone slept. Its reminders are still set here.
    entries.forEach(({scenario}) => dispatch(setScenarioNotifications(scenario)));
    askAboutLost(entries, getState().user.UserId);
    dispatch(setStatusOf[list](entries.length ? STATUS_SUCCESS : STATUS_NORECORDS));
    return entries;
  };
}

/**
 * A phone that sleeps doesn't hear that a colleague has ended or deleted an event, or has removed the user from it. The
 * open event hears of it by itself.
 */
function forgetOthersReminders(entries: readonly EventListEntry[]): Operation {
  return (_dispatch, getState) => {
    const events = [getState().scenario, ...entries.map(({scenario}) => scenario)];
    const known = new Set(events.map(({serverId}) => serverId));
    for (const id of Object.keys(LocalNoticeScheduler.getNoticeMap()).map(Number))
      if (id && !known.has(id)) LocalNoticeScheduler.removeCancelScenarioNotices(id);
  };
}

/** Loads the events under way. With `setMax` the list starts with its first page again. */
export function loadActive(setMax = true): Operation {
  return (dispatch, getState) => {
    const showFailure = dispatch(beginLoad('active'));

    const {app, events, user} = getState();
    // The home screen stores its toggle in the same field. Without a patient, the value only means "archived".
    const patientId = events.eventsView === EventViews.PATIENTVIEW ? emrPatientId(getState()) : undefined;
    const query = activeQuery(events.eventsView, patientId);
    if (!app.connected) dispatch(setEventActive(getScenarioWithNotices(events.active)));

    const show = ({data}: RequestResult<ScenarioQueryAnswer>) => {
      if (getState().events.isCreatingScenario) return;
      if (isAnswer(data)) {
        dispatch(setLastActiveSync(utcText(new Date())));
        const entries = dispatch(takeIn(data, 'active'));
        if (events.eventsView === EventViews.MYEVENTSVIEW) dispatch(forgetOthersReminders(entries));
        const sorter = patientId === undefined ? activeSorter : emrViewSorter;
        dispatch(setEventActive(getScenarioWithNotices(entries).sort(sorter)));
        if (setMax) dispatch(setActiveOffset(EventViews.EVENTS_MAX_DOCS));
      } else showFailure();
      if (user.EmrConnection) dispatch(generatePatientEventList(true));
    };
    query.promise.then(show, showFailure); // the list stays
  };
}

function activeQuery(view: number, patientId: EmrPatientId): Queued<ScenarioQueryAnswer> {
  if (patientId !== undefined)
    return ScenarioApi.getEmrPatientEntityScenarios(daysAgo(EMR_PATIENT_DAYS), patientId);
  return view === EventViews.ALLEVENTSVIEW
    ? ScenarioApi.getActiveEntityScenarios()
    : ScenarioApi.getUserActiveScenarios();
}

/** Loads the events that were finished in the last `days` days, or all of them for 0. */
export function loadArchived(days: number, setMax = true): Operation {
  return (dispatch, getState) => {
    const showFailure = dispatch(beginLoad('archived'));

    const from = days === 0 ? FIRST_DAY : daysAgo(days);
    const query =
      getState().events.eventsView === EventViews.ALLEVENTSVIEW
        ? ScenarioApi.getEntityCompletedScenarios(from)
        : ScenarioApi.getUserCompletedScenarios(from);

    const show = ({data}: RequestResult<ScenarioQueryAnswer>) => {
      if (!isAnswer(data)) return showFailure();
      dispatch(setLastArchiveSync(utcText(new Date())));
      dispatch(setEventArchived(dispatch(takeIn(data, 'archived')).sort(archivedSorter)));
      if (setMax) dispatch(setArchivedOffset(EventViews.EVENTS_MAX_DOCS));
    };
    query.promise.then(show, (failure) => {
      logFailure('Could not load Archived Scenarios', failure);
      showFailure();
    });
  };
}

/** Looks for the active event of the patient whom the record system has opened. */
export function loadEmrPatientLatestScenario(): Operation {
  return (dispatch, getState) => {
    const patientId = emrPatientId(getState());
    if (patientId === undefined) return;
    const show = ({data}: RequestResult<ScenarioQueryAnswer>) => {
      const entries = isAnswer(data) ? readEntries(data) : [];
      if (entries.length === 1) dispatch(setEmrPatientLatestScenario(entries[0]!));
      dispatch(setOpenEmrPatientScenario(true));
    };
    ScenarioApi.getEmrPatientEntityLastestScenario(patientId, CareScenarioIds.SEPSISEMRID).promise.then(
      show,
      (failure) => {
        logFailure('Could not get emr patient latest active scenario', failure);
        dispatch(setOpenEmrPatientScenario(true));
      },
    );
  };
}
