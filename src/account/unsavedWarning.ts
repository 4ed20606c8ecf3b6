import {setUnsavedWarning} from '@/core/app/setters';
import {hasUnsavedEvents} from '@/core/app/unsaved';
import {dispatch, getState} from '@/core/runtime';
import {showDialog} from '@/platform/dialogs';

/** Asks before another user's sign-in throws away what the last one has not sent yet. */
export function mayChangeUser(email: string): Promise<boolean> {
  const {app, events} = getState();
  const {previousUser, unsavedWarning} = app;
  const isUnsaved = unsavedWarning && hasUnsavedEvents(events); // a locked phone goes on sending
  if (email === previousUser || !isUnsaved) return Promise.resolve(true);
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
