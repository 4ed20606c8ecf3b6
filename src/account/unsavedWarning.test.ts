import {setUnsavedWarning} from '@/core/app/setters';
import {setRuntime} from '@/core/runtime';
import {closeDialog, openDialogs, type Question} from '@/platform/dialogs';

import {mayChangeUser} from './unsavedWarning';

const dispatch = jest.fn();

function phone(unsavedWarning: boolean, pending = unsavedWarning): void {
  const state = {
    app: {previousUser: 'ann@north.example', unsavedWarning},
    events: {active: [{pending}], archived: []},
  };
  setRuntime({store: {getState: () => state, dispatch}} as never);
}

test.each([
  ['the same user', 'ann@north.example', true, true],
  ['another user when all is sent', 'bob@north.example', false, false],
  ['another user when all was sent since the lock', 'bob@north.example', true, false],
])('%s is not asked', async (_, email, unsaved, pending) => {
  phone(unsaved, pending);
  expect(await mayChangeUser(email)).toBe(true);
});

test.each([
  ['Login', true],
  ['Cancel', false],
])('another user is asked before unsent events are lost, and answers %s', async (text, answer) => {
  phone(true);
  dispatch.mockClear();
  const asked = mayChangeUser('Ann@north.example');
  const question = openDialogs()[0] as Question;
  expect(question).toMatchObject({dismissable: false, message: expect.stringContaining('ann@north.example')});
  closeDialog(question, question.buttons.find((button) => button.text === text)!.onPress);
  expect(await asked).toBe(answer);
  expect(dispatch.mock.calls).toEqual(answer ? [[setUnsavedWarning(false)]] : []);
});
