/** Makes an event the open one and shows its first screen. */
import {setDisableActiveTab, setEventSeenAt, setLoadingEventGuid} from '@/core/app/setters';
import {socketSubscribe, socketUnsubscribe} from '@/core/live/sharing';
import {isOwnedBy} from '@/core/owner';
import {socketTypes} from '@/core/live/state';
import {setShowNoticeTray} from '@/core/notices/operations';
import {navigate, operations} from '@/core/runtime';
import type {Operation, StoreState} from '@/core/store';
import {utcText} from '@/core/time';
import {randomUuid} from '@/platform/random';
import {getInitialCB, isPALSCB} from '@/protocols';
import {setFullPatient, setLoadingPatient} from '@/scenariomodel/emr/operations';
import {openRecord, recordOf, unsentRecord} from '@/scenariomodel/events/records';
import type {EventListEntry} from '@/scenariomodel/events/state';

import {CareScenarioIds} from '../constants';
import type {Scenario} from '../types';
import {showWithEmrPatient} from './emrPatient';
import {withProtocol} from './protocol';
import {setSteps} from './setters';
import {updateServer} from './upload';

/** Replaces the open event. A child's code gets the steps for children, and loses them when its owner corrects that. */
export function setScenario(event: Scenario): Operation {
  return (dispatch, getState) => {
    const {steps, answers} = getState().scenario;
    dispatch({type: 'SET_SCENARIO', payload: event});
    const isChild = isPALSCB(event.answers);
    const hasChildsSteps = event.steps === steps && isPALSCB(answers);
    if (isChild || hasChildsSteps) dispatch(setPalsCB(isChild));
  };
}

export const setPalsCB =
  (isPals: boolean): Operation =>
  (dispatch, getState) =>
    void dispatch(setSteps(getInitialCB(getState(), isPals).steps));

/** Shows the open event as its owner has it now. Its ids and the protocol belong to this phone, and stay. */
export function followScenario(event: Omit<Scenario, 'steps'>): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id, serverId, ownerId, typeId} = getState().scenario;
    const followed = {...event, patient_scenario_id, serverId, ownerId, typeId};
    dispatch({type: 'SET_SCENARIO', payload: withProtocol(followed, getState())});
  };
}

export function loadScenario(loaded: Scenario): Operation {
  return (dispatch, getState) => {
    navigate('LoadingView');
    // While a takeover waits for the server, the user owns the event on this phone, even if an older copy says
    // otherwise.
    const phase = recordOf(getState(), loaded.patient_scenario_id)?.phase;
    const ownerId = phase?.is === 'taken over' ? phase.event.ownerId : loaded.ownerId;
    const event = ownerId === loaded.ownerId ? loaded : {...loaded, ownerId};
    const {scenario: before} = getState();
    if (before.typeId === CareScenarioIds.CODEBLUEID) dispatch(socketUnsubscribe());

    const load = randomUuid();
    dispatch(setLoadingEventGuid(load));
    dispatch(setEventSeenAt(seenAt(loaded, getState())));
    dispatch(setFullPatient(null));
    dispatch({type: 'SET_SCENARIO', payload: withProtocol(event, getState())});
    dispatch(setLoadingPatient(false));
    dispatch(setDisableActiveTab(false));

    if (isUnsent(event, getState())) dispatch(updateServer());
    else dispatch(openRecord(event));

    const isCode = event.typeId === CareScenarioIds.CODEBLUEID;
    if (isCode) dispatch(showCode());
    else {
      const isCurrent = () => getState().app.loadingEventGuid === load;
      dispatch(showPathway(event, isCurrent));
    }
    dispatch(setShowNoticeTray(false));
  };
}

/**
 * How new a copy is. A copy from the phone's lists is as old as the lists, unless it arrived later by itself. Anything
 * else was loaded just now, or has entries that the server lacks, so it is the newest.
 */
export function seenAt(event: Scenario, state: StoreState): string {
  const {app, events, scenario} = state;
  if (event === scenario) return app.eventSeenAt;
  if (isUnsent(event, state)) return utcText(new Date());
  const entryIn = (list: EventListEntry[]) => list.find((entry) => entry.scenario === event);
  const [active, archived] = [entryIn(events.active), entryIn(events.archived)];
  if (active) return String(active.seenAt ?? (events.lastActiveSync || ''));
  if (archived) return String(archived.seenAt ?? (events.lastArchiveSync || ''));
  return utcText(new Date());
}

/** Whether this is the phone's own copy, with entries that the server has not accepted yet. */
const isUnsent = (event: Scenario, state: StoreState): boolean =>
  unsentRecord(state, event.patient_scenario_id)?.own.answers === event.answers &&
  isOwnedBy(event, state.user.UserId);

function showCode(): Operation {
  return (dispatch) => {
    operations().startCBTimers(true);
    dispatch(setDisableActiveTab(true));
    dispatch(socketSubscribe(socketTypes.OBSERVER));
    navigate('DocumentView', {lastPage: 'EventsMain'});
  };
}

/** Opens the steps for users who work on the event, and the document for everybody else. */
function showPathway(event: Scenario, isCurrent: () => boolean): Operation {
  return (dispatch, getState) => {
    const isOwn = isOwnedBy(event, getState().user.UserId);
    const show = () =>
      event.status === 'active' && isOwn ? FIRST_SCREENS[event.typeId]?.() : navigate('DocumentView');
    if (event.typeId === CareScenarioIds.SEPSISEMRID) dispatch(showWithEmrPatient(event, isCurrent, show));
    else show();
  };
}

const FIRST_SCREENS: Record<number, () => void> = {
  [CareScenarioIds.SEPSISID]: () => navigate('SepsisSteps'),
  [CareScenarioIds.STROKEID]: () => navigate('StrokeSteps'),
  [CareScenarioIds.HEARTATTACKID]: () => navigate('HeartAttackSteps'),
  [CareScenarioIds.SEPSISEMRID]: () => navigate('SepsisStepsEMR'),
};
