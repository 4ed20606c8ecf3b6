import {registerRootComponent} from 'expo';
import {AppRegistry} from 'react-native';

import {startBackgroundMessages} from '@/platform/push';

import {AppRoot} from '@/shell/AppRoot';

export function register(): void {
  startBackgroundMessages();
  registerRootComponent(AppRoot); // registers it as "main", the name that the build tools start
  AppRegistry.registerComponent('Kestrel', () => AppRoot);
}
