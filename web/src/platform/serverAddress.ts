import { deviceStorage } from './storage.ts';

const SERVER_KEY = 'mirvo.server';
const SERVER_ON_THIS_COMPUTER = 'http://127.0.0.1:4320';

function defaultServer(): string {
  const ofBuild: string | undefined = import.meta.env.MIRVO_DEFAULT_SERVER;
  return ofBuild || (location.protocol === 'file:' ? SERVER_ON_THIS_COMPUTER : location.origin);
}

export const storedServerAddress = (): string => deviceStorage.get(SERVER_KEY) ?? '';

/** An empty address returns to the default server. */
export function storeServerAddress(address: string): void {
  if (address) deviceStorage.set(SERVER_KEY, address);
  else deviceStorage.remove(SERVER_KEY);
}

/** Read anew for every request, so that a changed address takes effect at once. */
export const serverOrigin = (): string => (storedServerAddress() || defaultServer()).replace(/\/$/, '');

export const apiBaseUrl = (): string => `${serverOrigin()}/api`;

/** A typed address as scheme://host[:port]; "" means the default server and null that it is no address. */
export function normaliseServerAddress(typed: string): string | null {
  const text = typed
    .trim()
    .replace(/\/+$/, '')
    .replace(/\/api$/i, '');
  if (!text) return '';
  try {
    const url = new URL(/^https?:\/\//i.test(text) ? text : `http://${text}`);
    // Chromium escapes a blank in the host name where other engines refuse it.
    return url.hostname && !url.hostname.includes('%') ? `${url.protocol}//${url.host}` : null;
  } catch {
    return null;
  }
}
