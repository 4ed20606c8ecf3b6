import {getRandomValues} from 'expo-crypto';

/** Bytes from the cryptographic source of the phone or the browser. */
export function randomBytes(count: number): Uint8Array {
  return getRandomValues(new Uint8Array(count));
}

/** Version 4: all random. */
export function randomUuid(): string {
  const bytes = randomBytes(16);
  bytes[6] = (bytes[6]! & 0x0f) | 0x40;
  bytes[8] = (bytes[8]! & 0x3f) | 0x80;
  return uuidText(hex(bytes));
}

/** Start of the UUID calendar (15 October 1582) before 1970, in steps of 100 ns. */
const CALENDAR_OFFSET = 122_192_928_000_000_000n;
let lastStep = 0n;
let clockAndNode = '';

/** Version 1: the present time, followed by a random mark of this run of the app. */
export function timeUuid(): string {
  const step = BigInt(Date.now()) * 10_000n + CALENDAR_OFFSET;
  // Several in one millisecond, or a clock that was set back: count on instead of repeating one.
  lastStep = step > lastStep ? step : lastStep + 1n;
  clockAndNode ||= newClockAndNode();
  const time = lastStep.toString(16).padStart(15, '0');
  return uuidText(`${time.slice(7)}${time.slice(3, 7)}1${time.slice(0, 3)}${clockAndNode}`);
}

function newClockAndNode(): string {
  const bytes = randomBytes(8);
  bytes[0] = (bytes[0]! & 0x3f) | 0x80;
  bytes[2] = bytes[2]! | 0x01; // marks the node as made up, not as a network card's address
  return hex(bytes);
}

function hex(bytes: Uint8Array): string {
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
}

function uuidText(digits: string): string {
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})(.{12})$/, '$1-$2-$3-$4-$5');
}
