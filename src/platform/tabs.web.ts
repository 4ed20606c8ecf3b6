import {STORAGE_PREFIX} from './storagePrefix';

export function onStoredInOtherTab(listener: (key: string, text: string | null) => void): void {
  window.addEventListener('storage', ({key, newValue}) => {
    if (key?.startsWith(STORAGE_PREFIX)) listener(key.slice(STORAGE_PREFIX.length), newValue);
  });
}

export const startAnew = (): void => window.location.reload();

let hasSignedIn = false;
export const remembersSignIn = (): boolean => hasSignedIn;
export function noteSignIn(): void {
  hasSignedIn = true;
}

/** The browser takes it back from a tab that is closed. Only pages of a safe address have such locks. */
const LOCK = 'morvane leads a code';
const locks = () => globalThis.navigator?.locks as LockManager | undefined;

let letGo: (() => void) | undefined;

export function setLeadsCode(leads: boolean): void {
  if (leads === (letGo !== undefined)) return;
  letGo?.();
  letGo = undefined;
  if (!leads) return;
  const isOver = new Promise<void>((resolve) => {
    letGo = resolve;
  });
  void locks()?.request(LOCK, {mode: 'shared'}, () => isOver);
}

/** Asked while this tab leads none. */
export async function isCodeLedElsewhere(): Promise<boolean> {
  const {held = []} = (await locks()?.query()) ?? {};
  return held.some(({name}) => name === LOCK);
}

export function whenNoTabLeads(run: () => void): void {
  const request = locks()?.request(LOCK, run);
  if (!request) run();
}
