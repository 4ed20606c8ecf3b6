/** The settings menu: its pages, and where their entries lead. */
import type {ReactNode} from 'react';
import {Image, type TextStyle} from 'react-native';

import {envVars} from '@/core/config';
import {navigate} from '@/core/runtime';
import {appVersion, platformKind} from '@/platform/device';
import {openAppSettings, openLink} from '@/platform/links';
import {createStyles} from '@/platform/sizes';
import {Icon, type IconName} from '@/ui/icons/Icon';
import {Images} from '@/ui/images';

/** The groups opened so far, outermost first. Screens hand it back, so that the user returns to the same page. */
export type PageStack = readonly SettingsMenuOption[];

/** An entry with an action, or a group that opens as a page of its own. */
export interface SettingsMenuOption {
  /**
   * More than a label: menuRows compares it with "Touch ID", "Face ID" and "Update Password" to
   * hide or lock rows, so a new wording has to be changed there as well.
   */
  name: string;
  /**
   * Gives way to the names of the visible entries when the option is a group that has some.
   */
  sublabel: string;
  enabled: boolean;
  icon: (style: TextStyle) => ReactNode;
  /**
   * Receives the open groups, which most entries pass on to their screen for the way back. Groups
   * have none.
   */
  onPress?: (inputs: {pageStack: PageStack}) => unknown;
  /**
   * The entries of a group; empty for an entry with an action.
   */
  options: PageStack;
}

const ICON_SIZE = 28;

type Draw = SettingsMenuOption['icon'];

const glyph = (name: IconName): Draw =>
  function drawGlyph(style) {
    return <Icon name={name} size={ICON_SIZE} style={style} />;
  };

/**
 * Ignores the style it is given. It may use styles, defined at the end of this module, only
 * because it runs when a row is drawn and not while the module loads.
 */
const face: Draw = () => <Image source={Images.faceId} style={styles.picture} />;

const group = (name: string, icon: IconName, options: PageStack): SettingsMenuOption => ({
  name,
  sublabel: '',
  enabled: true,
  icon: glyph(icon),
  options,
});

/**
 * A string is taken as the name of an icon and turned into a drawing function; a function is used
 * as it is.
 */
const entry = (
  name: string,
  sublabel: string,
  icon: IconName | Draw,
  onPress?: SettingsMenuOption['onPress'],
): SettingsMenuOption => ({
  name,
  sublabel,
  enabled: true,
  icon: typeof icon === 'string' ? glyph(icon) : icon,
  onPress,
  options: [],
});

const openStorePage = () =>
  openLink(platformKind() === 'ios' ? envVars.STORE_URL_IOS : envVars.STORE_URL_ANDROID);

const account = group('Account', 'id-card', [
  entry('Profile', 'Manage your user information', 'person', (inputs) => navigate('Profile', inputs)),
]);

/**
 * Lists both Touch ID and Face ID; menuRows leaves out what doesn't fit the phone. For Security
 * Questions, enabled: false must come after the spread, or the true from entry would win.
 */
const security = group('Login & Security', 'shield-checkmark', [
  entry('Update Password', 'Choose a unique password to protect your account', 'key', (inputs) =>
    navigate('UpdatePassword', inputs),
  ),
  entry('Update PIN', 'Update your PIN for quick account access', 'medical', (inputs) =>
    navigate('UpdatePin', inputs),
  ),
  entry('Touch ID', 'Enable login using your fingerprint', 'finger-print', (inputs) =>
    navigate('TouchId', inputs),
  ),
  entry('Face ID', 'Enable login using your Face ID', face, (inputs) => navigate('FaceId', inputs)),
  {
    ...entry('Security Questions', 'Choose questions to keep your account secure', 'help-circle'),
    enabled: false,
  },
]);

const help = group('Help Center', 'help-circle', [
  entry("FAQ's", 'Frequently Asked Questions', 'help-circle', (inputs) =>
    navigate('FrequentlyAskedQuestions', inputs),
  ),
  entry('Report a Problem', 'Send feedback to the developers', 'alert-circle', (inputs) =>
    navigate('ReportProblem', inputs),
  ),
  entry('Device Settings', 'Application device settings', 'phone-portrait', openAppSettings),
  entry('Rate Morvane Health', 'Write a review of the Morvane app', 'star', openStorePage),
  entry('Version', appVersion(), 'code-slash', () => undefined),
]);

const legal = group('Legal', 'documents', [
  entry('EULA', 'End User Licensing Agreement', 'document-text', (inputs) => navigate('ViewEula', inputs)),
  entry('Privacy Policy', 'Application privacy policy', 'document-text', (inputs) =>
    navigate('PrivacyPolicy', inputs),
  ),
]);

/**
 * Shaped like a group, so that menuRows can read options from it in the same way when no group is
 * open.
 */
export const SettingsMenuOptions: {options: PageStack} = {
  options: [
    account,
    security,
    entry('Notifications', 'Push Notifications, In-App Notifications', 'notifications', () =>
      navigate('NotificationSettings'),
    ),
    help,
    legal,
  ],
};

/** Who comes to the profile from elsewhere goes back to the page that lists it. */
export const accountPage: PageStack = [account];

const styles = createStyles({picture: {width: ICON_SIZE, height: ICON_SIZE}});
