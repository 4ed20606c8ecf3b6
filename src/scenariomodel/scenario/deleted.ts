/**
 * An event that was deleted elsewhere while this phone still held something for it. Nothing of a code is given up: it
 * goes on, and the server gets it as a new event. Any other event is over, and its user hears what was not saved.
 */
import {tellOfEvent} from '@/core/eventNews';
import {showsNoEvent} from '@/core/navigation';
import {isOwnedBy} from '@/core/owner';
import {RequestQueue} from '@/core/queue';
import {operations} from '@/core/runtime';
import type {Operation} from '@/core/store';
import {changeEntries, giveUpEvent} from '@/scenariomodel/events/lists';
import type {EventListEntry} from '@/scenariomodel/events/state';

import {CareScenarioIds} from '../constants';
import type {Scenario} from '../types';
import {pendingEntry} from './pending';
import {baseOf, withOld} from './serverCopy';
import {setServerId} from './setters';
import {patientWords, unsavedText} from './settle';
import {endTakeover} from './takeover';

const TITLE = 'Event Removed';

/** What somebody has entered, without the end that an unattended phone has noted by itself. */
function unsavedIn(entry: EventListEntry): string {
  const {scenario, unattended} = entry;
  const before = baseOf(entry);
  const event = unattended ? (withOld(scenario, unattended.undo) as Scenario) : scenario;
  return unsavedText(before, event, before);
}

/** The server has said that it has no such event. */
export function eventIsGone(localId: string): Operation {
  return (dispatch, getState) => {
    if (RequestQueue.isCreating(localId)) return; // it goes on as a new one already
    endTakeover(localId); // there is nothing to take
    const entry = pendingEntry(getState(), localId);
    const {scenario: open, user} = getState();
    const isCode = entry?.scenario.typeId === CareScenarioIds.CODEBLUEID;
    const unsaved = entry && isOwnedBy(entry.scenario, user.UserId) ? unsavedIn(entry) : '';
    if (entry && isCode && unsaved) return dispatch(createAnew(entry));

    dispatch(giveUpEvent(localId));
    if (!entry || isCode) return;
    if (open.patient_scenario_id === localId && !showsNoEvent()) {
      const message = `This event was deleted on another phone.${unsaved}`;
      operations().leaveDeleted(open.serverId, {title: TITLE, message});
    } else if (unsaved) tellOfEvent(TITLE, `${eventOf(entry)} was deleted on another phone.${unsaved}`);
  };
}

const eventOf = ({scenario}: EventListEntry) => `The event of a ${patientWords(scenario)}`;

function createAnew(entry: EventListEntry): Operation {
  return (dispatch, getState) => {
    const {patient_scenario_id: localId} = entry.scenario;
    RequestQueue.forgetServerKey(localId);
    const isOpen = getState().scenario.patient_scenario_id === localId;
    if (isOpen) dispatch(setServerId(0));
    dispatch(
      changeEntries(
        ({scenario}) => scenario.patient_scenario_id === localId,
        (known) => ({
          ...known,
          patient_scenario_id: undefined,
          takeover: undefined,
          before: undefined,
          lastSeen: undefined,
          scenario: {...known.scenario, serverId: 0},
        }),
      ),
    );
    const event = isOpen && !showsNoEvent() ? 'This event' : eventOf(entry);
    tellOfEvent(
      TITLE,
      `${event} was deleted on another phone. It goes on here as a new event, with all entries.`,
    );
    operations().syncLists(true);
  };
}
