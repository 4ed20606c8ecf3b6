import {logFailure} from '@/core/logger';
import {FacilityApi} from '@/core/requests/facility';
import {setter, type Operation} from '@/core/store';
import {ReportStatus} from '@/scenariomodel/constants';

import {load} from '../load';

export const resetResetState = () => ({type: 'RESET_RESET_STATE'}) as const;
export const setResetPass = setter('SET_RESET_PASS');
export const setResetConfirmPass = setter('SET_RESET_CONFIRM_PASS');
export const setResetMsg = setter('SET_RESET_MSG');
export const setResetStatus = setter('SET_RESET_STATUS');

export function resetPassword(): Operation<Promise<void>> {
  return async (dispatch, getState) => {
    const {app, reset, user} = getState();
    const {password, confirmPassword} = reset;
    if (password !== confirmPassword) {
      dispatch(setResetStatus(ReportStatus.STFAIL));
      dispatch(setResetMsg('Passwords did not match'));
      return;
    }
    const request = {email: user.CurrentUser, password, token: app.token};
    const saving = load(() => FacilityApi.passwordToken(request), {
      loading: [setResetStatus(ReportStatus.STLOADING)],
      done: () => [setResetStatus(ReportStatus.STSUCCESS), setResetMsg('New password has been saved')],
      failed(failure) {
        logFailure('Could not reset password', failure);
        return [setResetStatus(ReportStatus.STFAIL), setResetMsg(failure.data)];
      },
    });
    await dispatch(saving);
  };
}
