import {useState} from 'react';
import {StyleSheet, View} from 'react-native';

import {pageToLoad} from '@/core/webPages';
import {WebPage} from '@/platform/webView';
import {Button} from '@/ui/Button';
import {Metrics} from '@/ui/theme';

import {createCodeWatch, type SignOnPage} from '../singleSignOn';
import type {Credentials} from './useSignIn';

interface SsoLoginWebViewProps {
  page: SignOnPage;
  email: string;
  signIn: (credentials: Credentials) => unknown;
  /** After a code that didn't sign in: the page has nothing more to press, and has to begin anew. */
  onTryAgain?: false | (() => void);
}

/** For the life of the app: a code is good for one sign-in, whichever screen saw it. */
const newCode = createCodeWatch();

/** The hospital's own sign-in page. It gives a code, which signs in here. */
export function SsoLoginWebView({page, email, signIn, onTryAgain}: SsoLoginWebViewProps) {
  const [tries, setTries] = useState(1);
  const handleWebViewEvent = (visited: string) => {
    const pageCode = newCode(visited, page.address);
    if (pageCode) signIn({email, pageCode, entityId: page.entityId});
  };
  const beginAnew = () => {
    setTries(tries + 1);
    if (onTryAgain) onTryAgain();
  };
  return (
    <>
      {onTryAgain && <Button text="Try Again" onPress={beginAnew} />}
      <View style={styles.page}>
        <WebPage key={tries} address={pageToLoad(page.address, true)} onNavigate={handleWebViewEvent} />
      </View>
    </>
  );
}

// what the logo and the buttons leave: on a scrolling screen nothing else gives it a height
const styles = StyleSheet.create({page: {height: Math.max(400, Metrics.windowHeight - 320)}});
