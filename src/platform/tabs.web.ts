import {randomUuid} from './random';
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

/** The browser takes them back from a tab that is closed. Only pages of a safe address have such locks. */
const locks = () => globalThis.navigator?.locks as LockManager | undefined;

let tab = '';

/** A tab holds the lock of its name as long as it is open. */
export function thisTab(): string {
  if (tab) return tab;
  tab = `@${randomUuid()}`;
  void locks()?.request(tab, () => new Promise(() => undefined));
  return tab;
}

export async function openTabs(): Promise<string[]> {
  thisTab();
  const {held = []} = (await locks()?.query()) ?? {};
  // whoever waits for the end of a tab shares its lock for a moment
  return held.flatMap(({name, mode}) => (name?.startsWith('@') && mode === 'exclusive' ? name : []));
}

const awaited = new Set<string>();

export function whenClosed(other: string, run: () => void): void {
  if (awaited.has(other)) return;
  awaited.add(other);
  void locks()?.request(other, {mode: 'shared'}, () => {
    awaited.delete(other);
    run();
  });
}

export const takeTurns = (run: () => Promise<void>): void =>
  void locks()?.request('morvane goes on after a closed tab', run);

const LOCK = 'morvane leads a code';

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

export function whenNoTabLeads(run: () => void): void {
  const request = locks()?.request(LOCK, run);
  if (!request) run();
}
