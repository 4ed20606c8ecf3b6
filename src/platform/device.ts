import * as Application from 'expo-application';
import Constants from 'expo-constants';
import {getLocales} from 'expo-localization';
import {Platform} from 'react-native';
import {initialWindowMetrics} from 'react-native-safe-area-context';

/** The browser counts as an Android phone. */
export function platformKind(): 'ios' | 'android' {
  return Platform.OS === 'ios' ? 'ios' : 'android';
}

export function appVersion(): string {
  return Application.nativeApplicationVersion ?? Constants.expoConfig?.version ?? '';
}

export function bundleIdentifier(): string {
  return Application.applicationId ?? Constants.expoConfig?.slug ?? '';
}

/** Language tag of the device, for instance "en-US". */
export function deviceLocale(): string {
  return getLocales()[0]?.languageTag ?? 'en-US';
}

/** A plain status bar is at most 24 high; where the system keeps more free at the top, a notch is there. */
export function hasNotch(): boolean {
  return (initialWindowMetrics?.insets.top ?? 0) > 24;
}
