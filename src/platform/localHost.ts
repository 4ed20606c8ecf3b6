import Constants from 'expo-constants';

/** The machine that the app was loaded from: in development, the local server runs there too. */
export function localHost(): string {
  return Constants.expoConfig?.hostUri?.split(':')[0] || 'localhost';
}
