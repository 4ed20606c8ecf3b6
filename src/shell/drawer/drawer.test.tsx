import {act} from 'react';
import {Provider} from 'react-redux';

import * as events from '@/scenariomodel/scenario/refresh';
import {LayerHost} from '@/ui/LayerHost';
import {pageText, press, pressTestId, show} from '@/ui/testPage';

import {createAppStore} from '../testing';
import {NoticeDrawer} from './NoticeDrawer';

// Jest has no font files.
jest.mock('@expo/vector-icons/Ionicons', () => () => null);

const tap = (title: string) => press(`${title} About ${title}`);
const notice = (title: string, event?: number) => ({
  title,
  body: `About ${title}`,
  patient_scenario_id: event,
});

function openDrawer(...notices: ReturnType<typeof notice>[]) {
  const navigate = jest.fn();
  const {store, operations, getState} = createAppStore(navigate);
  const getScenario = jest.spyOn(events, 'getScenario').mockReturnValue(async () => undefined);
  operations.setUserLoggedIn(true);
  operations.setUserNotification(notices);
  operations.setShowNoticeTray(true);
  show(
    <Provider store={store as never}>
      <LayerHost>
        <NoticeDrawer />
      </LayerHost>
    </Provider>,
  );
  return {
    operations,
    getScenario,
    routes: () => navigate.mock.calls.map(([route]) => route),
    titles: () => getState().notice.notifications.map(({title}) => title),
    isOpen: () => getState().notice.showNoticeTray,
  };
}

test('the newest stands first; one can be deleted, or all', async () => {
  const {titles} = openDrawer(notice('first'), notice('second'), notice('third'));
  expect(pageText()).toMatch(/third.*second.*first/s);
  await pressTestId('moreNotice');
  await press('Delete third');
  expect(titles()).toEqual(['first', 'second']);
  await press('Clear All');
  expect(titles()).toEqual([]);
  expect(pageText()).toContain('No Notifications');
  expect(pageText()).not.toContain('Clear All');
});

test('a list that has grown for months draws what is in sight', () => {
  openDrawer(...Array.from({length: 1000}, (_, place) => notice(`No. ${place}`)));
  expect(pageText()).toContain('No. 999');
  expect(document.querySelectorAll('[data-testid=moreNotice]').length).toBeLessThan(50);
});

test('a tap opens the event, the account page, or just takes the notice off the list', async () => {
  const drawer = openDrawer(notice('Verify Account'), notice('New article'), notice('New Stroke Event', 42));
  await tap('New Stroke Event');
  expect(drawer.getScenario.mock.calls).toEqual([[42]]);
  expect(drawer.isOpen()).toBe(true); // until the event has loaded

  await tap('New article');
  expect(drawer.getScenario).toHaveBeenCalledTimes(1);
  expect(drawer.isOpen()).toBe(false);

  act(() => void drawer.operations.setShowNoticeTray(true));
  await tap('Verify Account');
  expect(drawer.routes()).toEqual(['Profile']);
  expect([drawer.isOpen(), drawer.titles()]).toEqual([false, []]);
});
