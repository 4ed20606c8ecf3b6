/** The server's clock. Tests stop it, and set it to the time of the phones that they play. */
let standsAt: number | undefined;

export function stopClock(at: number | undefined): void {
  standsAt = at;
}

export const now = (): number => standsAt ?? Date.now();

/** As the server writes every time. */
export const isoTime = (time: number): string => new Date(time).toISOString().replace(/\.\d+Z$/, 'Z');

export const timeNow = (): string => isoTime(now());
