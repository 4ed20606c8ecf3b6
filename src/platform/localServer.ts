import Constants from 'expo-constants';

/** Where the local server is found: on the machine that the app was loaded from. */
export function localServer(port: string): string {
  return `${Constants.expoConfig?.hostUri?.split(':')[0] || 'localhost'}:${port}`;
}
