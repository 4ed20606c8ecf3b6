/**
 * Ends a code whose phone was left alone for too long. Somebody may have gone on with the code elsewhere, and only the
 * server knows. Until it answers, the end stays on this phone and can be undone.
 */
import {setDisableActiveTab} from '@/core/app/setters';
import {leadsCode} from '@/core/codeHere';
import {present} from '@/core/present';
import {UserSelectors} from '@/core/selectors';
import type {Operation, StoreState} from '@/core/store';
import {updateEventScenario} from '@/scenariomodel/events/lists';
import {enteredEvent, holdBack, letGo, recordOf} from '@/scenariomodel/events/records';
import {syncLists} from '@/scenariomodel/events/sync';
import {beforeEnd, endedAlone} from '@/scenariomodel/code/ending';
import {isResumedSince, lastEntry} from '@/scenariomodel/code/leading';
import {isOwnedBy} from '@/core/owner';
import {askedOnce} from '@/scenariomodel/scenario/underWay';
import {latestTime} from '@/scenariomodel/scenario/joining';
import {setScenario} from '@/scenariomodel/scenario/load';
import {withProtocol} from '@/scenariomodel/scenario/protocol';
import type {ServerEvent} from '@/scenariomodel/scenario/received';
import {awaitEvent} from '@/scenariomodel/scenario/refresh';
import type {UnattendedEnd} from '@/scenariomodel/scenario/record';
import {settle} from '@/scenariomodel/scenario/settle';
import {updateServer} from '@/scenariomodel/scenario/upload';
import type {Scenario} from '@/scenariomodel/types';

import {startCBTimers} from '../timers/operations';
import {saveCollected, stopCodeBlue} from './operations';

/** Tells whether the code is over. It gives false if the code goes on elsewhere, or if nobody knows yet. */
export function stopCodeBlueWhenTimeout(leaveSocket = false): Operation<Promise<boolean>> {
  return (dispatch, getState) => {
    const {scenario: left, app} = getState();
    const {patient_scenario_id: localId} = left;
    const {backgroundTimestamp = Date.now(), eventWhenLeft = left} = app;
    const ahead = present().getTime() - Date.now();
    const leftAt = Math.max(backgroundTimestamp + ahead, lastEntry(eventWhenLeft));
    const end: UnattendedEnd = {is: 'left alone', leftAt};
    dispatch(holdBack(left, end));
    saveCollected(); // this was entered before the code was left, so it stays even if the code goes on

    const user = UserSelectors.getUserAnswerObject(getState());
    const endedAt = leadsCode(getState()) ? leftAt : undefined; // its screens may have been left before
    dispatch(setScenario(endedAlone(getState().scenario, user, lastEntry(left), endedAt)));
    dispatch(stopCodeBlue(leaveSocket));
    dispatch(updateServer()); // only updates the event's record, which keeps the end across a restart
    return dispatch(confirmEnd(localId, end));
  };
}

/**
 * Asks the server whether the end counts. This also runs after a restart, if the app ended before the server had
 * answered.
 */
export const confirmEnd =
  (localId: string, end: UnattendedEnd): Operation<Promise<boolean>> =>
  async (dispatch) =>
    (await askedOnce(`end ${localId}`, () => dispatch(askForEnd(localId, end)))) ?? false;

function askForEnd(localId: string, end: UnattendedEnd): Operation<Promise<boolean>> {
  return async (dispatch, getState) => {
    const serverId = enteredEvent(getState(), localId)?.serverId ?? 0;
    const received = serverId ? ((await awaitEvent(serverId)) ?? null) : null;
    if (!recordOf(getState(), localId)?.phase) return false; // the user has resumed it meanwhile
    dispatch(letGo(localId));
    const ended = enteredEvent(getState(), localId);
    if (!ended || (serverId && !received)) return false; // the server has no such event for this user

    const left = beforeEnd(ended);
    const goesOn = received !== null && hasGoneOn(received.scenario, left, end.leftAt);
    dispatch(goOnWith(goesOn ? left : ended, received));
    if (goesOn && isOpen(getState(), localId)) {
      dispatch(setDisableActiveTab(true)); // this phone watches
      dispatch(startCBTimers(true));
    }
    return !goesOn;
  };
}

/** Joins this phone's copy with the server's, and uploads what the server lacks. */
function goOnWith(here: Scenario, received: ServerEvent | null): Operation {
  return (dispatch, getState) => {
    const isShown = isOpen(getState(), here.patient_scenario_id);
    dispatch(updateEventScenario(here));
    if (isShown) dispatch(setScenario(here));
    const event = received ? dispatch(settle(received)) : here;
    if (isShown) dispatch(setScenario(withProtocol(event, getState())));
    if (isOwnedBy(event, here.ownerId)) dispatch(isShown ? updateServer() : syncLists(true));
  };
}

const isOpen = ({scenario}: StoreState, localId: string): boolean => scenario.patient_scenario_id === localId;

/** Whether somebody has taken the code over, or its owner has gone on with it on another phone. */
const hasGoneOn = (there: Scenario, left: Scenario, leftAt: number): boolean =>
  !isOwnedBy(there, left.ownerId) ||
  isResumedSince(there.answers, left.answers, left.ownerId) ||
  latestTime(there.answers) > leftAt;
