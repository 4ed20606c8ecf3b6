/** Which pages of the web the app shows inside a screen. */
import {envVars} from './config';

export function urlOf(address: string): URL | undefined {
  try {
    return new URL(address);
  } catch {
    return undefined;
  }
}

/** Pages must be encrypted, unless the app's own server isn't either. */
export function isSafePage(address: string, server = envVars.API): boolean {
  const [url, own] = [urlOf(address), urlOf(server)];
  if (url?.protocol === 'https:') return true;
  return url?.protocol === 'http:' && own?.protocol === 'http:' && url.hostname === own.hostname;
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
