/*
 * Runs four steps against a store whose navigator refuses LoadingView and records the other
 * routes. The failing first step must not keep the dialog, the notice tray or EventsMain from
 * following. Settings comes in only when the button's onPress runs the nested list.
 */
import {setShowNoticeTray} from '@/core/notices/operations';
import {closeDialog, openDialogs} from '@/platform/dialogs';

import {createAppStore} from '../testing';
import {goTo, run, runSteps, tell} from './steps';

test('steps are taken in order, past one that fails; those of a button wait for it', () => {
  const routes: string[] = [];
  const {getState} = createAppStore((route) => {
    if (route === 'LoadingView') throw new Error('no such screen');
    routes.push(route);
  });
  const question = tell('T', 'B', [{text: 'Go', then: [goTo('Settings')]}]);
  runSteps([goTo('LoadingView'), question, run(setShowNoticeTray, true), goTo('EventsMain')], 'Error');
  expect(getState().notice.showNoticeTray).toBe(true);
  expect(routes).toEqual(['EventsMain']);

  const [dialog] = openDialogs();
  if (dialog?.kind === 'question') closeDialog(dialog, dialog.buttons[0]!.onPress);
  expect(routes).toEqual(['EventsMain', 'Settings']);
});
