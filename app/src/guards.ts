import type { PermissionRequest, Sender } from './host.ts';

const GRANTED_PERMISSIONS = ['media', 'clipboard-sanitized-write', 'notifications'];

export const isWebAddress = (url: string): boolean => /^https?:\/\//.test(url);

/**
 * Whether `url` is the client's page. Whatever passes gets the bridge, so a prefix is not enough: it must be
 * the packaged file itself, or lie on exactly the development origin.
 */
export function isOwnPage(url: string, pageUrl: string): boolean {
  const [asked, page] = [URL.parse(url), new URL(pageUrl)];
  if (asked?.protocol !== page.protocol || asked.host !== page.host) return false;
  return page.protocol !== 'file:' || samePath(asked.pathname, page.pathname);
}

/** The window that faces the customer, the only one that the page may open. */
export function isCustomerDisplay(url: string, pageUrl: string): boolean {
  return isOwnPage(url, pageUrl) && URL.parse(url)?.hash === '#/billing/display';
}

/** Node and the page engine escape different characters of one file name, and only the engine writes `d:` as `D:`. */
function samePath(one: string, other: string): boolean {
  const plain = (path: string) => decodeURIComponent(path).replace(/^\/[a-z]:/, (drive) => drive.toUpperCase());
  try {
    return plain(one) === plain(other);
  } catch {
    return false;
  }
}

export function isOwnSender(sender: Sender, windowId: number | undefined, pageUrl: string): boolean {
  return windowId !== undefined && sender.windowId === windowId && sender.isTopFrame && isOwnPage(sender.url, pageUrl);
}

/** The camera, the clipboard and notifications; never the microphone. */
export function isHarmless({ permission, mediaTypes }: PermissionRequest): boolean {
  return GRANTED_PERMISSIONS.includes(permission) && !mediaTypes.includes('audio');
}
