import {Logger, logFailure} from '@/core/logger';

import {UserApi} from './users';

/** Has the link mailed once more that confirms the user's account. Says whether that worked. */
export async function resendVerifyLink(): Promise<boolean> {
  try {
    await UserApi.sendVerificationEmail().promise;
  } catch (failure) {
    logFailure('Could not send verification email', failure);
    return false;
  }
  Logger.logInfo('Send verification email to user');
  return true;
}
