import {FacilityApi} from '@/core/requests/facility';
import {setter} from '@/core/store';
import {ReportStatus} from '@/scenariomodel/constants';

import {load} from '../load';

export const setConfirmStatus = setter('SET_CONFIRM_STATUS');
export const setConfirmMsg = setter('SET_CONFIRM_MESSAGE');
export const setConfirmComplete = setter('SET_CONFIRM_COMPLETE');

export const confirmEmail = (email: string, token: string) =>
  load(() => FacilityApi.confirmEmail(email, token), {
    loading: [setConfirmStatus(ReportStatus.STLOADING)],
    done: () => [
      setConfirmStatus(ReportStatus.STSUCCESS),
      setConfirmMsg('Your account has been confirmed'),
      setConfirmComplete(true),
    ],
    failed: ({data}) => [
      setConfirmStatus(ReportStatus.STFAIL),
      setConfirmMsg(data || 'Could not confirm account'),
    ],
  });
