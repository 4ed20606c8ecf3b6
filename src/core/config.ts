/**
 * Settings of a deployment, given to the build as environment variables; `.env` names them all. The bundler
 * puts in their values where it finds these names written out, so they can't be looked up from a list.
 */
import {localServer} from '@/platform/localServer';

const server = localServer(process.env.EXPO_PUBLIC_SERVER_PORT ?? '8090');

/** A hospital's short code and e-mail domain, "QLN quillon.example". Without either, nobody belongs to it. */
function hospital(text: string | undefined) {
  const [id = '', domain = ''] = (text ?? '').trim().split(/\s+/);
  return Object.freeze({id, domain});
}

export const envVars = Object.freeze({
  API: process.env.EXPO_PUBLIC_API ?? `http://${server}/v1`,
  SOCKET: process.env.EXPO_PUBLIC_SOCKET ?? `ws://${server}/morsock`,
  DISABLE_LOGGING: process.env.EXPO_PUBLIC_DISABLE_LOGGING
    ? process.env.EXPO_PUBLIC_DISABLE_LOGGING === 'true'
    : !__DEV__,
  /** Of the token and the PIN. Values written under one passphrase can't be read under another. */
  STORAGE_PASSPHRASE: process.env.EXPO_PUBLIC_STORAGE_PASSPHRASE ?? '',
  /** Of the copy of the app's state. */
  STORE_PASSPHRASE: process.env.EXPO_PUBLIC_STORE_PASSPHRASE ?? '',
  /** Sent with a request for help from somebody who can't sign in, and with nothing else. */
  FEEDBACK_TOKEN: process.env.EXPO_PUBLIC_FEEDBACK_TOKEN ?? '',
  SUPPORT_EMAIL: process.env.EXPO_PUBLIC_SUPPORT_EMAIL ?? '',
  PRIVACY_CONTACT: process.env.EXPO_PUBLIC_PRIVACY_CONTACT ?? '',
  COMPANY_NAME: process.env.EXPO_PUBLIC_COMPANY_NAME ?? '',
  /** A path is one of the local server. */
  HELP_URL: (process.env.EXPO_PUBLIC_HELP_URL ?? '').replace(/^\//, `http://${server}/`),
  STORE_URL_IOS: process.env.EXPO_PUBLIC_STORE_URL_IOS ?? '',
  STORE_URL_ANDROID: process.env.EXPO_PUBLIC_STORE_URL_ANDROID ?? '',
  LARKSPUR_DOMAIN: process.env.EXPO_PUBLIC_LARKSPUR_DOMAIN ?? '',
  /** Hospitals with a protocol of their own, in the order in which they are tried. */
  HOSPITALS: Object.freeze({
    QUILLON: hospital(process.env.EXPO_PUBLIC_QUILLON),
    FENMARCH: hospital(process.env.EXPO_PUBLIC_FENMARCH),
    ORRIN: hospital(process.env.EXPO_PUBLIC_ORRIN),
    TALBECK: hospital(process.env.EXPO_PUBLIC_TALBECK),
    MIREFIELD: hospital(process.env.EXPO_PUBLIC_MIREFIELD),
    WICKMERE: hospital(process.env.EXPO_PUBLIC_WICKMERE),
  }),
});

/** Whether an e-mail address belongs to the one customer whose staff see the number of each event. */
export const isLarkspurUser = (email: string | null | undefined): boolean =>
  Boolean(envVars.LARKSPUR_DOMAIN && email?.includes(envVars.LARKSPUR_DOMAIN));

export const AppConfig = {
  /** The app's texts don't follow the system's font size. */
  allowTextFontScaling: false,
  sepsisMetadataVersion: 5,
  strokeMetadataVersion: 5,
  heartAttackMetadataVersion: 3,
  palsMetadataVersion: 1,
  /** Follows the e-mail of each sign-in. The one value here that changes. */
  larkspurUser: false,
  TimerStripStorage: {
    secondsElapsed: '@TimerStrip.SecondsElapsed',
    lastTimeUpdated: '@TimerStrip.LastTimeUpdated',
    resetTimer: '@TimerStrip.ResetTimer',
    pullSeconds: '@TimerStrip.pullSeconds',
  },
};
