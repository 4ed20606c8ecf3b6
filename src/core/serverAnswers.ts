import {envVars} from './config';
import {ping} from './queue/ping';
import {send} from './queue/transport';

const TIMEOUT_MS = 60_000;

/**
 * Asks the server itself whether it can be reached: phones now and then report a network that isn't there, or miss
 * one that is. Any answer counts, an error too. Sent beside the queue.
 */
export async function serverAnswers(): Promise<boolean> {
  const {status} = await ping(send, `${envVars.API}/ping`, TIMEOUT_MS);
  return status !== undefined;
}
