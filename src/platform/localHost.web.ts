/** The machine that the page came from: the local server runs there too. */
export function localHost(): string {
  return globalThis.location?.hostname || 'localhost';
}
