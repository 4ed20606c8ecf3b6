import {Linking} from 'react-native';

/** Opens a page, a mail or a page of the app store outside the app. A refusal is silent. */
export function openLink(address: string): void {
  attempt(() => Linking.openURL(address));
}

/** Gives way to the phone's dialler with the number filled in. */
export function callNumber(number: string): void {
  const address = telephoneUri(number);
  if (address) openLink(address);
}

/** This app's page in the phone's settings; a browser has none. */
export function openAppSettings(): void {
  attempt(() => Linking.openSettings());
}

const FILLING = '[\\s().\\-\\u2010-\\u2015]*';
const PHONE_NUMBER = new RegExp(`^${FILLING}(\\+?)((?:${FILLING}\\d)*)`);

/**
 * The number as a telephone link, or nothing when it holds none. Numbers come from the server: only digits go
 * into the link, and reading stops at anything that could make it a device code.
 */
export function telephoneUri(number: string): string | null {
  const [, plus = '', digits = ''] = PHONE_NUMBER.exec(number) ?? [];
  return digits ? `tel:${plus}${digits.replace(/\D/g, '')}` : null;
}

function attempt(open: () => Promise<unknown>): void {
  // The call itself can fail too, where the browser has no such page.
  Promise.resolve()
    .then(open)
    .catch(() => undefined);
}
