import {BackHandler} from 'react-native';

/** Android's back button. The newest listener is asked first; true means that it has dealt with the press. */
export function onBackButton(listener: () => boolean): () => void {
  const subscription = BackHandler.addEventListener('hardwareBackPress', listener);
  return () => subscription.remove();
}
