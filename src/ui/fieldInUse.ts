/**
 * Whether somebody leaves a field, or the app takes it away while they type. Whatever comes over the screen, the lock,
 * a call and other apps interrupt. A press elsewhere leaves the field, and so does all else that takes the focus.
 */
import {useEffect, useLayoutEffect, useRef, type RefObject} from 'react';
import type {FocusEvent} from 'react-native';

import {allLayers, isOpen} from '@/platform/layers';
import {isLeftWithApp} from '@/platform/lostFocus';

let inUse: RefObject<() => void> | undefined;

/**
 * Before a press does its work, which may end the code: phones keep the keyboard open meanwhile, and tell no field that
 * it was left. Gives whether there was one.
 */
export function leaveField(): boolean {
  const field = inUse;
  inUse = undefined;
  field?.current();
  return field !== undefined;
}

/** What a field needs so that `onLeave` is called when the user leaves it, and only then. */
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
