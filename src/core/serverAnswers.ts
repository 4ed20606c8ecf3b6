import {envVars} from './config';

const headers = {'Cache-Control': 'no-cache, no-store, must-revalidate', Pragma: 'no-cache', Expires: '0'};

/**
 * Asks the server itself whether it can be reached: phones now and then report a network that isn't there, or miss
 * one that is. Any answer counts, an error too. Sent beside the queue and without the token.
 */
export async function serverAnswers(): Promise<boolean> {
  try {
    await fetch(`${envVars.API}/ping`, {headers});
    return true;
  } catch {
    return false;
  }
}
