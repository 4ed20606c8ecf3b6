import {setUnsavedWarning} from '@/core/app/setters';
import {dispatch, getState} from '@/core/runtime';
import {showDialog} from '@/platform/dialogs';
import {recordsOf} from '@/scenariomodel/events/records';
import {isPending} from '@/scenariomodel/scenario/record';

/** What the server lacks of somebody's events waits on the phone. Whoever takes their place is told so. */
function mayLeave(user: string, goOn: string, canCancel = true): Promise<boolean> {
  const state = getState();
  const isUnsent = recordsOf(state, state.user.UserId).some(isPending); // a locked phone goes on sending
  if (!isUnsent) return Promise.resolve(true);
  return new Promise((answer) => {
    const cancel = {text: 'Cancel', style: 'cancel', onPress: () => answer(false)} as const;
    showDialog(
      'Unsaved Data Warning',
      `Some event data of ${user} has not been saved yet. It waits on this phone until ${user} logs in here again.`,
      [{text: goOn, onPress: () => answer(true)}, ...(canCancel ? [cancel] : [])],
    );
  });
}

/**
 * Before another user's sign-in. One who has gone on isn't asked again. Who comes from the hospital's page is known only
 * when they are in, and is just told.
 */
export async function mayChangeUser(email: string, isIn = false): Promise<boolean> {
  const {previousUser, unsavedWarning} = getState().app;
  if (email === previousUser || !unsavedWarning) return true;
  const may = await mayLeave(previousUser, isIn ? 'OK' : 'Login', !isIn);
  if (may) dispatch(setUnsavedWarning(false));
  return may;
}

export const maySwitchUser = (): Promise<boolean> => mayLeave(getState().user.CurrentUser, 'Switch User');
