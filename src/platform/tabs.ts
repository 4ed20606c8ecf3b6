/** Tabs of a browser share what they store. On a phone the app is alone: nothing happens elsewhere. */

/** `text` as the other tab has stored it, or null if it has removed the key. */
export function onStoredInOtherTab(_listener: (key: string, text: string | null) => void): void {}

export function startAnew(): void {}

/** Whether the hospital's own sign-in page may still know who has signed in there. It does until the app starts anew. */
export const remembersSignIn = (): boolean => false;
export function noteSignIn(): void {}

/** The name of this tab, empty where it is the only one. */
export const thisTab = (): string => '';

/** The names of all tabs that are open, this one too. */
export const openTabs = async (): Promise<string[]> => [];

/** Runs once the tab of this name is closed, or crashes. */
export function whenClosed(_tab: string, _run: () => void): void {}

/** Runs once no other tab runs one. */
export function takeTurns(_run: () => Promise<void>): void {}

/** Marks this tab as one that leads a code, until it is called with false. */
export function setLeadsCode(_leads: boolean): void {}

/** Runs once no tab leads a code any more. */
export const whenNoTabLeads = (run: () => void): void => run();
