/** What follows when the server has accepted a sign-in. */
import type {RequestResult} from '@/core/queue';
import type {LoginResponse} from '@/core/requests/users';
import type {Operation} from '@/core/store';

type SignInResult = RequestResult<LoginResponse>;

/** `navigate` false leaves the user where he is. `quickLaunchSync`: within a code that was started before sign-in. */
export function login(
  email: string,
  rememberMe: boolean,
  result: SignInResult,
  navigate = true,
  quickLaunchSync = false,
): Operation {
  return () => {
    void [email, rememberMe, result, navigate, quickLaunchSync];
  };
}

/**
 * What a sign-in screen does with a good answer. One that comes after the screen was left signs the user in all the
 * same, but moves nobody and stops no code.
 */
export function applySignIn(
  email: string,
  rememberMe: boolean,
  result: SignInResult,
  screenIsShown: boolean,
): Operation {
  return () => {
    void [email, rememberMe, result, screenIsShown];
  };
}

/** The same user again, after the server has ended the session: everything stays as it is. */
export function tokenExpiredLogin(email: string, _rememberMe: boolean, result: SignInResult): Operation {
  return () => {
    void [email, result];
  };
}
