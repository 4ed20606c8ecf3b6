/*
 * Checks when a sign-in must first ask about unsent events, and what the answer does. Each case
 * puts a made-up state into the runtime and calls mayChangeUser; where a dialog is due, it presses
 * one of the buttons.
 */
import {setUnsavedWarning} from '@/core/app/setters';
import {setRuntime} from '@/core/runtime';
import {closeDialog, openDialogs, type Question} from '@/platform/dialogs';
import {nameOf, NOBODY} from '@/scenariomodel/scenario/record';

import {mayChangeUser} from './unsavedWarning';

const dispatch = jest.fn();

const ANN = 7;

function phone(unsavedWarning: boolean, unsent = unsavedWarning, owner = ANN): void {
  const state = {
    app: {previousUser: 'ann@north.example', unsavedWarning},
    user: {UserId: ANN},
    events: {records: {[nameOf(owner, 'event')]: {unsent}}},
  };
  setRuntime({store: {getState: () => state, dispatch}} as never);
}

// Each row passes for another reason: the equal address, the flag that is off, no pending record,
// or a pending one under another owner.
test.each([
  ['the same user', 'ann@north.example', true, true],
  ['another user when all is sent', 'bob@north.example', false, false],
  ['another user when all was sent since the lock', 'bob@north.example', true, false],
  ['another user for a code that is nobody’s', 'bob@north.example', true, true, NOBODY],
])('%s is not asked', async (_, email, unsaved, unsent, owner = ANN) => {
  phone(unsaved, unsent, owner);
  expect(await mayChangeUser(email)).toBe(true);
});

test.each([
  ['Login', true],
  ['Cancel', false],
])('another user is asked while unsent events wait, and answers %s', async (text, answer) => {
  phone(true);
  // The mock is shared, and earlier cases dispatch too.
  dispatch.mockClear();
  // Differs from the previous user's address only in its capital A and still counts as another
  // user: the comparison is exact.
  const asked = mayChangeUser('Ann@north.example');
  const question = openDialogs()[0] as Question;
  expect(question).toMatchObject({dismissable: false, message: expect.stringContaining('ann@north.example')});
  closeDialog(question, question.buttons.find((button) => button.text === text)!.onPress);
  expect(await asked).toBe(answer);
  expect(dispatch.mock.calls).toEqual(answer ? [[setUnsavedWarning(false)]] : []);
});
