import {showDialog} from '@/platform/dialogs';

export const NO_PATIENT_INFORMATION = 'Error occurred while getting the Patient Information';

/** What is on display is as old as before. */
export const tellNoPatient = (): void => showDialog('', NO_PATIENT_INFORMATION);

/** The patient's readings can't be fetched. */
export const warnOfConnection = (title = 'Bad Internet Connection'): void =>
  showDialog(title, 'Unable to pull patient information without wifi connection. Retry when back online');
