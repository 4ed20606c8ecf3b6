/**
 * The features that a token names. Nobody checks its signature here: it only switches what the screens offer, and
 * rights are the server's business. Throws when the text is no token.
 */
export function featuresIn(token: string): string[] {
  const part = (token.split('.')[1] ?? '').replace(/-/g, '+').replace(/_/g, '/');
  const claims = JSON.parse(atob(part.padEnd(Math.ceil(part.length / 4) * 4, '='))) as {
    feature_access?: unknown;
  };
  const features = claims.feature_access;
  return Array.isArray(features) ? features.filter((name): name is string => typeof name === 'string') : [];
}
