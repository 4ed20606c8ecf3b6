/** The server's clock. Tests can stop it, and set it to the time of their phones. */
let standsAt: number | undefined;

export function stopClock(at: number | undefined): void {
  standsAt = at;
}

export const now = (): number => standsAt ?? Date.now();

/** The format of all times from the server. */
export const isoTime = (time: number): string => new Date(time).toISOString().replace(/\.\d+Z$/, 'Z');

export const timeNow = (): string => isoTime(now());
