import {useEffect} from 'react';
import {View} from 'react-native';

import {setConnected} from '@/core/app/setters';
import {dispatch, navigate} from '@/core/runtime';
import {serverAnswers} from '@/core/serverAnswers';
import {recordsOf} from '@/scenariomodel/events/records';
import {onConnectionChange} from '@/platform/network';
import {createStyles} from '@/platform/sizes';

import {connectionStrip, strips, type Strip} from './connectionStrip';
import {FadeIn} from './FadeIn';
import {Icon} from './icons/Icon';
import {Text} from './Text';
import {Colors} from './theme';
import {Touchable} from './Touchable';
import {useSelector} from './useSelector';

interface ConnectionBannerProps {
  /** Set by the sign-in screens and the screens of a running code. */
  hideTokenEpired?: boolean;
}

/** Directly under the header: tells when the phone is full or offline, the sign-in has expired or the server is slow. */
export function ConnectionBanner({hideTokenEpired = false}: ConnectionBannerProps) {
  const connected = useSelector((state) => state.app.connected);
  const tokenExpired = useSelector((state) => state.app.tokenExpired);
  const badConnection = useSelector((state) => state.app.badConnection);
  const isRefused = useSelector((state) =>
    recordsOf(state, state.user.UserId).some(
      (record) => record.unsent && (record.isRefused || state.app.tokenExpired),
    ),
  );
  const isNotKept = useSelector((state) => state.app.entriesNotKept);
  const signedIn = useSelector((state) => state.user.UserLoggedIn);

  useEffect(() => onConnectionChange(report), []);
  useEffect(() => (connected === true ? undefined : askUntilAnswered()), [connected]);

  const kind = connectionStrip({
    connected,
    tokenExpired,
    badConnection,
    isNotKept,
    isRefused,
    signedIn,
    hideTokenExpired: hideTokenEpired,
  });
  if (!kind) return null;
  const {icon, text, opensLogin}: Strip = strips[kind];
  const strip = (
    <FadeIn key={kind} style={styles.row}>
      <View style={styles.glyph}>
        <Icon name={icon} size={18} color={Colors.white} />
      </View>
      <Text style={styles.text}>{text}</Text>
    </FadeIn>
  );
  if (!opensLogin) {
    return (
      <View style={styles.strip} role="status" testID="ConnectionBanner">
        {strip}
      </View>
    );
  }
  return (
    <Touchable
      aria-label={text}
      testID="ConnectionBanner"
      onPress={() => navigate('TokenExpiredLogin')}
      reach="below"
      style={styles.strip}
    >
      {strip}
    </Touchable>
  );
}

/** The phone may not know whether it is connected. The state then holds null, which is neither online nor offline. */
const report = (connected: boolean | null): void => void dispatch(setConnected(connected as boolean));

const ASK_AGAIN_AFTER_MS = 3000;

/** Phones sometimes report "offline" wrongly. So the server is asked, one request at a time, until it answers. */
function askUntilAnswered(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let stopped = false;
  const ask = async () => {
    const answered = await serverAnswers();
    if (stopped) return;
    report(answered);
    if (!answered) timer = setTimeout(ask, ASK_AGAIN_AFTER_MS);
  };
  void ask();
  return () => {
    stopped = true;
    clearTimeout(timer);
  };
}

const styles = createStyles({
  strip: {
    alignItems: 'center',
    paddingVertical: 5,
    backgroundColor: '#D3772F',
    borderBottomWidth: 1,
    borderBottomColor: Colors.dividersLight,
  },
  row: {width: '100%', maxWidth: 500, flexDirection: 'row'},
  glyph: {width: 30, marginLeft: 5, alignItems: 'center'},
  text: {
    flex: 1,
    marginTop: 2,
    color: Colors.background,
    fontSize: 12,
    fontWeight: '600',
    textAlign: 'left',
  },
});
