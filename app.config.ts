import {existsSync, mkdirSync, writeFileSync} from 'node:fs';
import path from 'node:path';

import type {ExpoConfig} from 'expo/config';
import {
  AndroidConfig,
  withAndroidManifest,
  withAppDelegate,
  withDangerousMod,
  withGradleProperties,
  withInfoPlist,
} from 'expo/config-plugins';

import {version} from './package.json';

const CAMERA_TEXT = 'We need your permission to use your camera phone';
const SENSOR_TEXT = 'Sign in with your face instead of your password';
const DARK = '#1F4357';
/** What the app's own start page lies on. */
const SPLASH = '#215875';

/** The platform's own picture stands in until there is one. */
function picture(name: string): string | undefined {
  const file = `./src/assets/icons/${name}.png`;
  return existsSync(file) ? file : undefined;
}

const config: ExpoConfig = {
  name: 'Morvane Health',
  slug: 'morvane-health',
  version,
  icon: picture('icon'),
  userInterfaceStyle: 'light',
  backgroundColor: DARK,
  ios: {
    bundleIdentifier: 'health.morvane.app',
    supportsTablet: true,
    config: {usesNonExemptEncryption: false},
    // What the app stores is about patients and stays on the phone.
    infoPlist: {RCTAsyncStorageExcludeFromBackup: true},
  },
  android: {
    package: 'health.morvane.app',
    allowBackup: false,
    adaptiveIcon: {
      foregroundImage: picture('adaptive-icon'),
      monochromeImage: picture('adaptive-monochrome'),
      backgroundColor: DARK,
    },
    // A reminder that comes an hour late is of no use. Android 12 knows only the first; from 14 on a new app isn't
    // given that one unless its user finds it in the phone's settings, but has the second from the start.
    permissions: ['android.permission.SCHEDULE_EXACT_ALARM', 'android.permission.USE_EXACT_ALARM'],
    // Only builds for developers draw over other apps, and photos never leave the app's own folder.
    blockedPermissions: [
      'android.permission.SYSTEM_ALERT_WINDOW',
      'android.permission.READ_EXTERNAL_STORAGE',
      'android.permission.WRITE_EXTERNAL_STORAGE',
    ],
    // Push messages need the project file of the messaging service.
    googleServicesFile: process.env.GOOGLE_SERVICES_FILE,
  },
  web: {output: 'single', bundler: 'metro', favicon: picture('favicon')},
  plugins: [
    'expo-asset',
    'expo-font',
    'expo-localization',
    'expo-status-bar',
    'expo-system-ui',
    ['expo-splash-screen', {backgroundColor: SPLASH, image: picture('splash'), imageWidth: 220}],
    ['expo-camera', {cameraPermission: CAMERA_TEXT, microphonePermission: false, recordAudioAndroid: false}],
    ['expo-audio', {microphonePermission: false, recordAudioAndroid: false, enableBackgroundPlayback: false}],
    ['expo-local-authentication', {faceIDPermission: SENSOR_TEXT}],
    ['expo-secure-store', {faceIDPermission: SENSOR_TEXT, configureAndroidBackup: false}],
    [
      'expo-notifications',
      {
        icon: picture('notification-icon'),
        color: DARK,
        defaultChannel: 'morvane_health',
        enableBackgroundRemoteNotifications: true,
      },
    ],
  ],
};

// Android's key-value store holds 6 MB unless told otherwise: too little for a busy ward's events.
const withRoom = withGradleProperties(config, (gradle) => {
  gradle.modResults.push({type: 'property', key: 'AsyncStorage_db_size_in_MB', value: '100'});
  return gradle;
});

/** Android 12 and later copy an app's data to the owner's next phone even where backups are off. */
const NOTHING_LEAVES = `<?xml version="1.0" encoding="utf-8"?>
<data-extraction-rules>
${['cloud-backup', 'device-transfer']
  .map((way) => {
    const domains = ['root', 'file', 'database', 'sharedpref', 'external'];
    return `  <${way}>\n${domains.map((domain) => `    <exclude domain="${domain}" path="." />\n`).join('')}  </${way}>`;
  })
  .join('\n')}
</data-extraction-rules>
`;

const withRules = withDangerousMod(withRoom, [
  'android',
  (android) => {
    const folder = path.join(android.modRequest.platformProjectRoot, 'app/src/main/res/xml');
    mkdirSync(folder, {recursive: true});
    writeFileSync(path.join(folder, 'nothing_leaves.xml'), NOTHING_LEAVES);
    return android;
  },
]);

const staysHere = withAndroidManifest(withRules, (manifest) => {
  const application = AndroidConfig.Manifest.getMainApplicationOrThrow(manifest.modResults);
  application.$['android:dataExtractionRules'] = '@xml/nothing_leaves';
  return manifest;
});

/** The library for background messages also asks for a mode of its own, and the tools add links into the app: neither is used. */
const withOneMode = withInfoPlist(staysHere, (info) => {
  info.modResults.UIBackgroundModes = ['remote-notification'];
  delete info.modResults.CFBundleURLTypes;
  return info;
});

const LAUNCH = '    let delegate = ReactNativeDelegate()\n';
const IN_MEMORY = '    URLCache.shared = URLCache(memoryCapacity: 8_000_000, diskCapacity: 0)\n';

// An iPhone keeps a copy of what servers answer on its disk, lists of patients and photos too, also after a sign-out.
export default withAppDelegate(withOneMode, (file) => {
  const {contents} = file.modResults;
  if (!contents.includes(LAUNCH)) throw new Error('The launch of the iPhone app has another form now');
  if (!contents.includes(IN_MEMORY)) file.modResults.contents = contents.replace(LAUNCH, IN_MEMORY + LAUNCH);
  return file;
});
