import {AppState} from 'react-native';

export type AppStateName = 'active' | 'inactive' | 'background';

/** In the browser a hidden page is in the background. */
export function onAppStateChange(listener: (state: AppStateName) => void): () => void {
  const subscription = AppState.addEventListener('change', (state) => {
    if (state === 'active' || state === 'inactive' || state === 'background') listener(state);
  });
  return () => subscription.remove();
}

/** Whether somebody can see the app: a push message may start it unseen. */
export const isInForeground = (): boolean => AppState.currentState === 'active';
