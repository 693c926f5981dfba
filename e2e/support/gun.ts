import type { CDPSession, Page } from '@playwright/test';

const KEY_GAP_S = 0.004;
const sessions = new WeakMap<Page, Promise<CDPSession>>();

/**
 * Types `code` as a barcode gun does, wherever the cursor is. The keys carry times of their own, since a busy machine
 * would stretch the gaps until they looked like a person's.
 */
export async function fireGun(page: Page, code: string, end: 'Enter' | 'Tab' = 'Enter'): Promise<void> {
  const opened = sessions.get(page) ?? page.context().newCDPSession(page);
  sessions.set(page, opened);
  const session = await opened;
  let timestamp = Date.now() / 1000;
  const strike = (key: string, windowsVirtualKeyCode: number, text: string) => {
    timestamp += KEY_GAP_S;
    const struck = { key, code: key, windowsVirtualKeyCode, timestamp };
    return [
      session.send('Input.dispatchKeyEvent', { ...struck, type: text ? 'keyDown' : 'rawKeyDown', text }),
      session.send('Input.dispatchKeyEvent', { ...struck, type: 'keyUp' }),
    ];
  };
  // A gun waits for no page, and the browser keeps the order.
  await Promise.all([
    ...Array.from(code).flatMap((sign) => strike(sign, sign.toUpperCase().charCodeAt(0), sign)),
    ...(end === 'Enter' ? strike('Enter', 13, '\r') : strike('Tab', 9, '')),
  ]);
}
