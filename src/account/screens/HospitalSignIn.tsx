import {useState, type ReactNode} from 'react';
import {Image, View} from 'react-native';

import {codeOnDisplay} from '@/core/codeHere';
import {restart} from '@/core/restart';
import {getState} from '@/core/runtime';
import {pageToLoad} from '@/core/webPages';
import {createStyles} from '@/platform/sizes';
import {noteSignIn, remembersSignIn} from '@/platform/tabs';
import {WebPage} from '@/platform/webView';
import {Button} from '@/ui/Button';
import {Images} from '@/ui/images';
import {Text} from '@/ui/Text';
import {Colors, Metrics, Space, Type} from '@/ui/theme';
import {useOnEntry} from '@/ui/useOnEntry';

import {checkEntity, createCodeWatch, type SignOnPage} from '../singleSignOn';
import {CANNOT_CONNECT} from './SignInStatus';
import type {SignIn} from './useSignIn';

interface HospitalSignInProps {
  email: string;
  /** Where the server has named it already. */
  page?: SignOnPage;
  /** Of the screen, which shows its status. */
  signingIn: SignIn;
  /** The people of this address have a password by now. */
  onPassword: () => void;
  /** Other ways on, beside trying again. */
  children?: ReactNode;
}

/** The app would have to start anew, and the code's clocks would be gone meanwhile. */
const AFTER_CODE = 'Please login once the resuscitation is over.';

/** For the life of the app: a code is good for one sign-in, whichever screen saw it. */
const newCode = createCodeWatch();

/**
 * The hospital's own sign-in page. It gives a code, which signs in here. A code that was refused leads to the page again,
 * from its beginning: where it has given one, or shows a fault of its own, there is nothing more to press.
 */
export function HospitalSignIn({email, page: known, signingIn, onPassword, children}: HospitalSignInProps) {
  const {busy, status, unanswered, setStatus, signIn, whileShown} = signingIn;
  /** The page would let in whoever comes now as the one who has signed in there before. */
  const [isOthers] = useState(() => !signingIn.sameUser && remembersSignIn());
  const [page, setPage] = useState(isOthers ? undefined : known);

  const findPage = async () => {
    setStatus('');
    setPage(undefined);
    const check = await whileShown(checkEntity(email));
    if (check.way === 'password') onPassword();
    else if (check.way === 'unknown') setStatus(CANNOT_CONNECT);
    else if (!isOthers) setPage(check.page);
    else if (codeOnDisplay(getState()) === 'leading') setStatus(AFTER_CODE);
    else await restart();
  };
  useOnEntry(() => !page && findPage());

  if (status) {
    return (
      <View>
        {status !== AFTER_CODE && (
          <Button text="Try Again" onPress={() => (unanswered ? signIn(unanswered) : findPage())} />
        )}
        {children}
      </View>
    );
  }
  if (!page || busy) return <Loading />;
  const takeCode = (visited: string) => {
    const pageCode = newCode(visited, page.address);
    if (!pageCode) return;
    noteSignIn();
    void signIn({email, pageCode, entityId: page.entityId});
  };
  return (
    <View>
      <Button kind="link" text="Reload Page" onPress={findPage} style={styles.reload} />
      <View style={styles.page}>
        <WebPage
          address={pageToLoad(page.address, true)}
          onNavigate={takeCode}
          onUnreachable={() => setStatus(CANNOT_CONNECT)}
        />
      </View>
    </View>
  );
}

function Loading() {
  return (
    <View role="progressbar" aria-label="Loading..." style={styles.loading}>
      <Image source={Images.spinLoaderBlue} style={styles.wheel} />
      <Text style={styles.loadingText}>Loading...</Text>
    </View>
  );
}

const styles = createStyles({
  // what the logo and the buttons leave: on a scrolling screen nothing else gives it a height
  page: {height: Math.max(360, Metrics.windowHeight - 364)},
  reload: {alignSelf: 'flex-end'},
  loading: {
    minHeight: 120,
    flexDirection: 'row',
    gap: Space.l,
    alignItems: 'center',
    justifyContent: 'center',
  },
  wheel: {width: 50, height: 50},
  loadingText: {...Type.title, fontWeight: '300', color: Colors.blueBackground},
});
