import {toRoute} from '@/core/navigation';
import {navigate} from '@/core/runtime';
import {showDialog} from '@/platform/dialogs';
import type {RouteKey} from '@/shell/routes';

/** Leads to a new password, and from there back to the screen that asked. */
export function offerPasswordReset(backTo: RouteKey): void {
  showDialog('', 'Are you sure you want to reset your password?', [
    {
      text: 'RESET PASSWORD',
      onPress: () =>
        navigate('NewForgotPassword', {lastPage: toRoute(backTo), goToPage: toRoute('EnterNewPassword')}),
    },
    {text: 'CANCEL', style: 'cancel'},
  ]);
}
