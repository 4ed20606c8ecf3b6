import {useEffect, useState} from 'react';
import {Keyboard, Platform} from 'react-native';

/** Reports the height of the on-screen keyboard: 0 when it goes away. A browser never reports one. */
function onKeyboardChange(listener: (height: number) => void): () => void {
  const subscriptions = [
    Keyboard.addListener('keyboardDidShow', (event) => listener(event.endCoordinates.height)),
    Keyboard.addListener('keyboardDidHide', () => listener(0)),
  ];
  return () => subscriptions.forEach((subscription) => subscription.remove());
}

/** Height of the on-screen keyboard, 0 while it is hidden. */
function useKeyboardHeight(): number {
  const [height, setHeight] = useState(0);
  useEffect(() => onKeyboardChange(setHeight), []);
  return height;
}

export function hideKeyboard(): void {
  Keyboard.dismiss();
}

/** For what makes way for the on-screen keyboard on Android, and lies under it on iOS. */
export function useKeyboardCrowdsFooter(): boolean {
  return useKeyboardHeight() > 0 && Platform.OS === 'android';
}

/** Whether the on-screen keyboard lies over the page. */
export const useKeyboardShown = (): boolean => useKeyboardHeight() > 0;
