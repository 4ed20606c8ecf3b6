import {field, sliceFields} from '@/core/store';
import {ReportStatus} from '@/scenariomodel/constants';

/** For the hospital's portal: a new password, typed twice, and what became of it. */
export const {reducer} = sliceFields(
  {
    password: field('', 'SET_RESET_PASS'),
    confirmPassword: field('', 'SET_RESET_CONFIRM_PASS'),
    status: field(ReportStatus.STNONE as number, 'SET_RESET_STATUS'),
    message: field('' as string | undefined, 'SET_RESET_MSG'),
  },
  {},
  ['RESET_RESET_STATE'],
);
