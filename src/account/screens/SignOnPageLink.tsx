/*
 * Looks up once more, at a press, how the typed address signs in, and hands a sign-in page to the
 * parent if there is one. The other two answers leave the screen as it is and put a text in the
 * parent's status.
 */
import {Button} from '@/ui/Button';

import {checkEntity, keepSignInWay, type SignOnPage} from '../singleSignOn';
import {CANNOT_CONNECT} from './SignInStatus';
import type {SignIn} from './useSignIn';

interface SignOnPageLinkProps {
  email: string;
  signingIn: Pick<SignIn, 'setStatus' | 'whileShown'>;
  onFound: (page: SignOnPage) => void;
}

/** Beside the password, for people whose hospital the phone took for one without a sign-in page. */
export function SignOnPageLink({email, signingIn: {setStatus, whileShown}, onFound}: SignOnPageLinkProps) {
  const findPage = async () => {
    setStatus('');
    const check = await whileShown(checkEntity(email));
    if (check.way === 'unknown') return setStatus(CANNOT_CONNECT);
    if (check.way === 'password') return setStatus('This email address signs in with a password.');
    // By now the unknown and password answers have returned, so check.page exists.
    keepSignInWay(true);
    onFound(check.page);
  };
  return <Button kind="link" text="Single sign-on" busyText="Loading..." onPress={findPage} />;
}
