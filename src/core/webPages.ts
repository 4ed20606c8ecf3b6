/** Which pages of the web the app shows inside a screen. */
import {envVars} from './config';

export function urlOf(address: string): URL | undefined {
  try {
    return new URL(address);
  } catch {
    return undefined;
  }
}

/** A page travels encrypted; only beside a server on the developer's own machine it may do without. */
export function isSafePage(address: string): boolean {
  const url = urlOf(address);
  if (url?.protocol === 'https:') return true;
  return (
    envVars.API.startsWith('http:') &&
    url?.protocol === 'http:' &&
    ['localhost', '127.0.0.1', '10.0.2.2'].includes(url.hostname)
  );
}

/** The address to load, empty for one that must not be. `decoded`: percent signs are read first. */
export function pageToLoad(address: string, decoded = false): string {
  const plain = decoded ? percentDecoded(address) : address;
  return isSafePage(plain) ? plain : '';
}

function percentDecoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
