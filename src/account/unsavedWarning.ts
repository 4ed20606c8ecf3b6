import {setUnsavedWarning} from '@/core/app/setters';
import {dispatch, getState} from '@/core/runtime';
import {showDialog} from '@/platform/dialogs';

/** Asks before another user's sign-in throws away what the last one has not sent yet. */
export function mayChangeUser(email: string): Promise<boolean> {
  const {previousUser, unsavedWarning} = getState().app;
  if (email === previousUser || !unsavedWarning) return Promise.resolve(true);
  return new Promise((answer) =>
    showDialog(
      'Unsaved Data Warning',
      `The previous user ${previousUser} has unsaved event data. Are you sure you want to login and lose their unsaved event data?`,
      [
        {
          text: 'Login',
          onPress: () => {
            dispatch(setUnsavedWarning(false));
            answer(true);
          },
        },
        {text: 'Cancel', style: 'cancel', onPress: () => answer(false)},
      ],
    ),
  );
}
