import {Linking} from 'react-native';

/** Opens a page, a mail or a page of the app store outside the app. A refusal is silent. */
export function openLink(address: string): void {
  attempt(() => Linking.openURL(address));
}

/** Gives way to the phone's dialler with the number filled in. */
export function callNumber(number: string): void {
  openLink(dialAddress(number));
}

/** This app's page in the phone's settings; a browser has none. */
export function openAppSettings(): void {
  attempt(() => Linking.openSettings());
}

/** "+1 (555) 010-1234 ext" becomes "tel:+15550101234": a dialler takes digits and one leading plus. */
export function dialAddress(number: string): string {
  const plus = number.trim().startsWith('+') ? '+' : '';
  return `tel:${plus}${number.replace(/\D/g, '')}`;
}

function attempt(open: () => Promise<unknown>): void {
  // The call itself can fail too, where the browser has no such page.
  Promise.resolve()
    .then(open)
    .catch(() => undefined);
}
