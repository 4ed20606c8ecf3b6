/** What the events home does: loads the list on display, and opens events. */
import {addCurrentUserAndGetScenario, openScenario} from '@/core/push/operations';
import type {Operation} from '@/core/store';
import {showDialog} from '@/platform/dialogs';
import {EventViews} from '@/scenariomodel/constants';
import {loadActive, loadArchived} from '@/scenariomodel/events/loading';
import {setActiveOffset, setArchivedOffset} from '@/scenariomodel/events/setters';
import type {EventListEntry} from '@/scenariomodel/events/state';
import {loadScenario} from '@/scenariomodel/scenario/load';
import {getScenario} from '@/scenariomodel/scenario/refresh';

const {ARCHIVEDVIEW, ARCHIVED7VIEW, ARCHIVED30VIEW, ARCHIVEDALLVIEW, EVENTS_MAX_DOCS} = EventViews;

/** 0 is all of them. */
const DAYS: Record<number, number> = {[ARCHIVED7VIEW]: 7, [ARCHIVED30VIEW]: 30, [ARCHIVEDALLVIEW]: 0};

/** `setMax` goes back to the first page. */
export function loadShownEvents(setMax: boolean): Operation {
  return (dispatch, getState) => {
    // The view is read when the operation runs, not when it is made, so a view that was set just
    // before counts.
    const {eventsView, archivedView} = getState().events;
    // An archived view without an entry in DAYS falls back to 0, which loads all.
    if (eventsView === ARCHIVEDVIEW) dispatch(loadArchived(DAYS[archivedView] ?? 0, setMax));
    else dispatch(loadActive(setMax));
  };
}

/**
 * Moves the offset of the list on display by one page and requests nothing itself. Once the offset
 * has reached the length it stays: with 30 entries and an offset of 30 nothing is dispatched.
 */
export function showMoreEvents(): Operation {
  return (dispatch, getState) => {
    const {eventsView, active, activeOffset, archived, archivedOffset} = getState().events;
    if (eventsView === ARCHIVEDVIEW) {
      if (archivedOffset < archived.length) dispatch(setArchivedOffset(archivedOffset + EVENTS_MAX_DOCS));
    } else if (activeOffset < active.length) dispatch(setActiveOffset(activeOffset + EVENTS_MAX_DOCS));
  };
}

/** Who isn't in the event's team is asked first. */
export function openActiveEvent(entry: EventListEntry): Operation {
  return (dispatch, getState) => {
    const {scenario, owner_id, user_has_access} = entry;
    // It was made offline: so far only this phone has it.
    if (!scenario.serverId) return dispatch(loadScenario(scenario));
    // Access must be exactly true, so an entry that doesn't mention it counts as no member. The
    // owner gets in either way; Number lets an id that came as text match.
    if (user_has_access === true || Number(owner_id) === getState().user.UserId)
      return void dispatch(getScenario(scenario.serverId));
    // The operation ends with the dialog. Only Ok goes on to add the user and fetch the event;
    // Cancel has no handler, so nothing is dispatched.
    showDialog(
      'Event Access Override',
      'You currently do not have access to this event. You can add yourself to this event to view it.',
      [
        {text: 'Ok', onPress: () => dispatch(addCurrentUserAndGetScenario(entry))},
        {text: 'Cancel', style: 'cancel'},
      ],
    );
  };
}

export const openArchivedEvent = ({scenario}: EventListEntry): Operation => openScenario(scenario);
