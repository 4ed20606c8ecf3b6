import {navigate} from '@/core/runtime';
import {showDialog} from '@/platform/dialogs';
import type {OpenRoute} from '@/shell/routes';

/** Leads to a new password, and from there back to the screen that asked. */
export function offerPasswordReset(backTo: OpenRoute): void {
  showDialog('', 'Are you sure you want to reset your password?', [
    {
      text: 'RESET PASSWORD',
      onPress: () => navigate('NewForgotPassword', {lastPage: backTo}),
    },
    {text: 'CANCEL', style: 'cancel'},
  ]);
}
