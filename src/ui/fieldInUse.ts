/**
 * Tells whether the user leaves a field, or the app interrupts the typing. Anything that covers the screen interrupts
 * it, and so do the lock, a call or another app. A press elsewhere leaves the field, and so does everything else that
 * takes the focus.
 */
import {useEffect, useLayoutEffect, useRef, type RefObject} from 'react';
import type {FocusEvent} from 'react-native';

import {allLayers, isOpen} from '@/platform/layers';
import {isLeftWithApp} from '@/platform/lostFocus';

let inUse: RefObject<() => void> | undefined;

/**
 * Leaves the active field before a press does its work, which may end the code. Phones keep the keyboard open during a
 * press, and don't tell the field that it was left. Tells whether there was an active field.
 */
export function leaveField(): boolean {
  const field = inUse;
  inUse = undefined;
  field?.current();
  return field !== undefined;
}

/** Gives a field the handlers that call `onLeave` when the user leaves it, and only then. */
export function useLeaving(onLeave: () => void) {
  const field = useRef(onLeave);
  useLayoutEffect(() => void (field.current = onLeave));
  const forget = () => void (inUse === field && (inUse = undefined));
  useEffect(() => forget, []);
  return {
    onFocus: () => void (inUse = field),
    onBlur({target}: FocusEvent) {
      if (allLayers().some(isOpen) || isLeftWithApp(target)) forget();
      else if (inUse === field) leaveField();
    },
  };
}
