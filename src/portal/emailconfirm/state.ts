import {field, sliceFields} from '@/core/store';
import {ReportStatus} from '@/scenariomodel/constants';

/** For the hospital's portal: the confirmation of an account's e-mail address. */
export const {reducer} = sliceFields({
  status: field(ReportStatus.STNONE as number, 'SET_CONFIRM_STATUS'),
  message: field('Confirming email...', 'SET_CONFIRM_MESSAGE'),
  complete: field(false, 'SET_CONFIRM_COMPLETE'),
});
