import {showDialog} from '@/platform/dialogs';

/** The patient's readings can't be fetched. */
export const warnOfConnection = (title = 'Bad Internet Connection'): void =>
  showDialog(title, 'Unable to pull patient information without wifi connection. Retry when back online');
