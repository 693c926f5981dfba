import type { CDPSession, Page } from '@playwright/test';

const GUN_GAP_S = 0.004;
/** A quick clerk's. */
const HAND_GAP_S = 0.12;

type End = 'Enter' | 'Tab';
interface Keyboard {
  session: CDPSession;
  lastAt: number;
}
const keyboards = new WeakMap<Page, Promise<Keyboard>>();

/**
 * Types wherever the cursor is. The keys carry times of their own: a busy machine would stretch a gun's gaps until they
 * looked like a person's, and hand on a person's keys as close together as a gun's.
 */
async function strikeKeys(page: Page, text: string, gap: number, end: End | undefined): Promise<void> {
  const opened =
    keyboards.get(page) ??
    page
      .context()
      .newCDPSession(page)
      .then((session) => ({ session, lastAt: 0 }));
  keyboards.set(page, opened);
  const keyboard = await opened;
  keyboard.lastAt = Math.max(keyboard.lastAt, Date.now() / 1000);
  const strike = (key: string, windowsVirtualKeyCode: number, typed: string) => {
    keyboard.lastAt += gap;
    const struck = { key, code: key, windowsVirtualKeyCode, timestamp: keyboard.lastAt };
    return [
      keyboard.session.send('Input.dispatchKeyEvent', {
        ...struck,
        type: typed ? 'keyDown' : 'rawKeyDown',
        text: typed,
      }),
      keyboard.session.send('Input.dispatchKeyEvent', { ...struck, type: 'keyUp' }),
    ];
  };
  // Nobody waits for the page between two keys, and the browser keeps the order.
  await Promise.all([
    // The codes of other signs are those of the arrows and of Delete.
    ...Array.from(text).flatMap((sign) =>
      strike(sign, /[\w ]/.test(sign) ? sign.toUpperCase().charCodeAt(0) : 0, sign),
    ),
    ...(end === 'Enter' ? strike('Enter', 13, '\r') : end === 'Tab' ? strike('Tab', 9, '') : []),
  ]);
}

/** Types `code` as a barcode gun does. */
export const fireGun = (page: Page, code: string, end: End = 'Enter') => strikeKeys(page, code, GUN_GAP_S, end);

/** Types as a person does, however busy the machine is. */
export const typeByHand = (page: Page, text: string, end?: End) => strikeKeys(page, text, HAND_GAP_S, end);
