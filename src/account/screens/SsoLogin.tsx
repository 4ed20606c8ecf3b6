import {useState} from 'react';
import {Image, StyleSheet, View} from 'react-native';

import {applySignIn} from '@/account/user/login';
import {dispatch, getState, navigate} from '@/core/runtime';
import {Button} from '@/ui/Button';
import {Images} from '@/ui/images';
import {Text} from '@/ui/Text';
import {Colors, Space, Type} from '@/ui/theme';
import {useOnEntry} from '@/ui/useOnEntry';

import {savedEmail} from '../savedSignIns';
import {checkEntity, keepSignInWay, type SignOnPage} from '../singleSignOn';
import {RRTCodeButton} from './RRTCodeButton';
import {SignInFooter} from './SignInFooter';
import {SignInFrame} from './SignInFrame';
import {CANNOT_CONNECT, SignInStatus} from './SignInStatus';
import {SsoLoginWebView} from './SsoLoginWebView';
import {useSignIn} from './useSignIn';

interface SsoLoginProps {
  email?: string;
  /** Just typed: counts more than whoever is saved on the phone. */
  typedEmail?: string;
}

/** The way in for people whose hospital has a sign-in page of its own. */
export function SsoLogin({email: given = '', typedEmail = ''}: SsoLoginProps) {
  const [email] = useState(() => typedEmail || savedEmail(getState().app) || given);
  const [page, setPage] = useState<SignOnPage>();
  const [report, setReport] = useState('');
  const {status, setStatus, signIn, whileShown} = useSignIn({
    accept: (result, user, isShown) =>
      dispatch(applySignIn(result.data?.email || user.email, result, {rememberMe: true, isShown})),
  });

  const checkForSSO = async () => {
    setStatus('');
    setPage(undefined);
    if (!email) return navigate('NewLogin');
    const check = await whileShown(checkEntity(email));
    if (check.way === 'page') setPage(check.page);
    if (check.way === 'unknown') setStatus(CANNOT_CONNECT);
    if (check.way === 'password') {
      keepSignInWay(false);
      navigate('NewLogin', {email});
    }
  };
  useOnEntry(checkForSSO);

  return (
    <SignInFrame
      name="Login"
      status={<SignInStatus text={status || report} offline={CANNOT_CONNECT} />}
      footer={<RRTCodeButton style={styles.code} />}
      links={
        <SignInFooter
          email={email}
          onHelp={setReport}
          backTo="SsoLogin"
          links={[{text: 'Switch User', onPress: () => navigate('NewLogin', {withPassword: true})}]}
        />
      }
    >
      {status !== '' && (
        <View>
          <Button text="Try Again" onPress={checkForSSO} />
          <Button kind="link" text="Login another way" onPress={() => navigate('NewLogin', {email})} />
        </View>
      )}
      {page && <SsoLoginWebView page={page} email={email} signIn={signIn} />}
      {!page && status === '' && <Loading />}
    </SignInFrame>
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

const styles = StyleSheet.create({
  code: {minWidth: 240, alignSelf: 'center', marginVertical: Space.xs},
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
