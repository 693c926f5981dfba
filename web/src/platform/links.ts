import { getDesktopBridge } from './bridge.ts';

// Links come from the server too, and a "javascript:" address would run in this page.
export const isWebAddress = (address: string): boolean => /^https?:/i.test(address);

/** Opens a web address outside the client. Answers false when the browser refused the new window. */
export function openExternalUrl(address: string): boolean {
  if (!isWebAddress(address)) return false;
  const bridge = getDesktopBridge();
  if (bridge) {
    bridge.openExternal(address).catch(() => undefined);
    return true;
  }
  // With the "noopener" feature the answer is always null, and a blocked pop-up could not be told from an open one.
  const opened = window.open(address, '_blank');
  if (opened) opened.opener = null;
  return opened !== null;
}

/** As `openExternalUrl`, but a blocked pop-up takes this window to the address instead. */
export function openLinkOrNavigate(address: string): void {
  if (!openExternalUrl(address) && isWebAddress(address)) location.assign(address);
}
