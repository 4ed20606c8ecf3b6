/** A browser's back button leaves the page; the app has no say in it. */
export function onBackButton(_listener: () => boolean): () => void {
  return () => undefined;
}
