import { settings } from './settings';

/** The page talks to the municipal server only, and shows pictures of that and of the maps' one. */
export function keepToOwnServers() {
  const tiles = new URL(settings.tiles, location.href).origin;
  const own = `'self' data: blob: ${settings.origin}`;
  const policy = document.createElement('meta');
  policy.httpEquiv = 'Content-Security-Policy';
  policy.content = `connect-src ${own}; img-src ${own} ${tiles}`;
  document.head.append(policy);
}
