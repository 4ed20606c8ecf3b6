/** Tabs of a browser share what they store. On a phone the app is alone: nothing happens elsewhere. */

/** `text` as the other tab has stored it, or null if it has removed the key. */
export function onStoredInOtherTab(_listener: (key: string, text: string | null) => void): void {}

export function startAnew(): void {}

/** Whether the hospital's own sign-in page may still know who has signed in there. It does until the app starts anew. */
export const remembersSignIn = (): boolean => false;
export function noteSignIn(): void {}

/** Marks this tab as one that leads a code, until it is called with false. */
export function setLeadsCode(_leads: boolean): void {}

export const isCodeLedElsewhere = async (): Promise<boolean> => false;

/** Runs once no tab leads a code any more. */
export const whenNoTabLeads = (run: () => void): void => run();
