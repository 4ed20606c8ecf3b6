/**
 * For tests in which phones and their server share a process: import this file first. Time stands while anything
 * happens, and then jumps to the next timer. So nobody waits, and a busy machine changes nothing.
 */
import {settle, stopTime} from './nodePhone';

let isOver = false;

async function passTime(): Promise<void> {
  // by itself, so that a timer that throws fails its test and doesn't end all time
  for (await settle(); !isOver; await settle()) queueMicrotask(() => jest.advanceTimersToNextTimer());
}

stopTime('2026-03-05T16:00:00Z');
void passTime();
afterAll(() => void (isOver = true));
