/** Where the local server is found. An exported app comes from that very server, whatever its port. */
export function localServer(port: string): string {
  const {location} = globalThis;
  if (!location?.hostname) return `localhost:${port}`;
  return __DEV__ ? `${location.hostname}:${port}` : location.host;
}
