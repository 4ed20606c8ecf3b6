import {act} from 'react';
import {Provider} from 'react-redux';

import {RequestQueue} from '@/core/queue';
import {closeDialog, openDialogs} from '@/platform/dialogs';
import {ListStatus} from '@/scenariomodel/constants';
import type {EventListEntry} from '@/scenariomodel/events/state';
import {startScenario} from '@/scenariomodel/scenario/state';
import {createAppStore} from '@/shell/testing';
import {buttons, pageText, show} from '@/ui/testPage';

import {EventsMain} from './EventsMain';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);
jest.useFakeTimers({now: new Date('2026-03-05T16:00:00Z')});

const NOW = Date.now();

// The network is as the test says.
beforeEach(() => void jest.spyOn(RequestQueue, 'ping').mockReturnValue(new Promise(() => undefined)));

function openHome(prepare: (phone: ReturnType<typeof createAppStore>) => void = () => undefined) {
  const phone = createAppStore();
  phone.operations.setUserInfo(7, 'Ann', 'Lee', 'North', 'RN');
  prepare(phone);
  show(
    <Provider store={phone.store as never}>
      <EventsMain />
    </Provider>,
  );
  return phone;
}

test.each([
  [ListStatus.STATUS_LOADING, 0, /Loading/, undefined],
  [ListStatus.STATUS_NORECORDS, 0, /No Active Events/, 'Start an Event'],
  [ListStatus.STATUS_NORECORDS, 1, /No Archived Events.*longer time/, undefined],
  [ListStatus.STATUS_FAILED, 0, /Error loading events/, 'Try Again'],
  [ListStatus.STATUS_OFFLINE, 1, /Could Not Load Events While Offline/, undefined],
])('an empty list of status %i in view %i says why, and what to do', (status, view, text, way) => {
  const {operations} = openHome(({operations}) => operations.setEventsView(view));
  act(() => void (view ? operations.setArchivedStatus(status) : operations.setActiveStatus(status)));
  expect(pageText()).toMatch(text);
  if (way) expect(buttons()).toContain(way);
});

test('who has not confirmed the address hears of it once', () => {
  const {getState} = openHome(({operations}) => {
    operations.setUnverifiedEntityUser(true);
    operations.setNotifyUnverifiedEntityUser(true);
  });
  expect(openDialogs()).toMatchObject([{title: 'Account Not Verified'}]);
  expect(getState().user.NotifyUnverifiedEntityUser).toBe(false);
  openDialogs().forEach((dialog) => closeDialog(dialog));
});

test('a second changes the texts of the clocks and nothing else', async () => {
  const entry = (typeId: number, seconds: number): EventListEntry => {
    const start = new Date(NOW - seconds * 1000).toISOString();
    const answers = typeId === 5 ? {51050: {selectionText: start}} : {2164: {answer: start}};
    const scenario = {...startScenario, typeId, answers, patient_scenario_id: `local ${typeId}`} as never;
    return {status: 'active', owner_id: 7, created_on: start, scenario};
  };
  openHome(({operations}) => operations.setEventActive([entry(5, 59), entry(1, 7200)]));
  const clocks = () =>
    [...document.querySelectorAll('[data-testid=CardClock]')].map((one) => one.textContent);
  act(() => void jest.advanceTimersByTime(500)); // the list has appeared
  expect(clocks()).toEqual(['0m:59s', '2h:00m']);

  const changes: MutationRecord[] = [];
  const watching = new MutationObserver((records) => changes.push(...records));
  watching.observe(document.body, {subtree: true, childList: true, attributes: true, characterData: true});
  act(() => void jest.advanceTimersByTime(1000));
  changes.push(...watching.takeRecords());
  watching.disconnect();
  expect(clocks()).toEqual(['1m:00s', '2h:00m']);
  expect(changes.map(({target}) => target.textContent)).toEqual(['1m:00s']);
});

test('the card of an event that a colleague has taken names nobody whose it was before', () => {
  const names = {owner_first_name: 'Ann', owner_last_name: 'Lee', owner_credentials: 'RN'};
  const scenario = {...startScenario, typeId: 1, patient_scenario_id: 'a', serverId: 1, ownerId: 7};
  const entry = {...names, status: 'active', owner_id: 7, created_on: new Date(NOW).toISOString(), scenario};
  const {operations} = openHome(({operations}) => operations.setEventActive([entry]));
  expect(pageText()).not.toContain('Owner');
  act(() => void operations.updateEventScenario({...scenario, ownerId: 8}, false));
  expect(pageText()).toContain('Owner: a colleague');
  const taken = {target_user_id: 8, target_user_name: 'Bob Ray MD', time: ''};
  act(() => void operations.updateEventScenario({...scenario, ownerId: 8, transferHistory: [taken]}, false));
  expect(pageText()).toContain('Owner: Bob Ray MD');
});

test('a card takes no press for a moment after a new list has moved it', () => {
  const entry = (patient_scenario_id: string): EventListEntry => ({
    ...{status: 'active', owner_id: 7, created_on: new Date(NOW).toISOString()},
    scenario: {...startScenario, typeId: 2, patient_scenario_id},
  });
  const {operations} = openHome(({operations}) => operations.setEventActive([entry('first')]));
  const pass = (time: number) => act(() => void jest.advanceTimersByTime(time));
  const takesPresses = () => {
    let element = document.querySelector('[data-testid=EventCard]');
    while (element && getComputedStyle(element).pointerEvents !== 'none') element = element.parentElement;
    return element === null;
  };
  pass(500);
  expect(takesPresses()).toBe(true);
  act(() => operations.setEventActive([entry('second'), entry('first')]));
  expect(takesPresses()).toBe(false);
  pass(500);
  expect(takesPresses()).toBe(true);
});

test.each([
  ['the events under way', 0],
  ['the history', 1],
])('%s: loaded each minute while they are on display', (_, view) => {
  const asked = jest.spyOn(RequestQueue, 'add');
  const loads = () => asked.mock.calls.filter(([{endPoint}]) => endPoint.endsWith('scenario/query')).length;
  const {operations} = openHome(({operations}) => operations.setEventsView(view));
  act(() => void operations.setArchivedStatus(ListStatus.STATUS_SUCCESS));
  asked.mockClear();
  act(() => void jest.advanceTimersByTime(180_000));
  expect(loads()).toBe(3);
});
