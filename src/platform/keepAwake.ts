import {activateKeepAwakeAsync, deactivateKeepAwake} from 'expo-keep-awake';

const REASON = 'event';

/** Keeps the screen on until `letScreenSleep`. A phone or browser that refuses goes on as it is. */
export function keepScreenAwake(): void {
  activateKeepAwakeAsync(REASON).catch(() => undefined);
}

export function letScreenSleep(): void {
  deactivateKeepAwake(REASON).catch(() => undefined);
}
