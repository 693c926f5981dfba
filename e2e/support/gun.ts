import { setTimeout } from 'node:timers/promises';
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

const NAMED_KEYS: Record<string, number> = { Tab: 9, Enter: 13, Escape: 27, ArrowUp: 38, ArrowDown: 40 };
const MODIFIERS: Record<string, number> = { Alt: 1, Control: 2, Shift: 8 };

/** `key` is a sign or a name, also one such as `Control+Enter`. */
function describeKey(name: string) {
  const [key = '', modifier = ''] = name.length > 1 ? name.split('+').toReversed() : [name];
  const isSign = key.length === 1;
  // The codes of other signs are those of the arrows and of Delete.
  const signCode = /[\w ]/.test(key) ? key.toUpperCase().charCodeAt(0) : 0;
  const functionKey = /^F(\d+)$/.exec(key)?.[1];
  return {
    key,
    code: key,
    modifiers: MODIFIERS[modifier] ?? 0,
    windowsVirtualKeyCode: isSign ? signCode : functionKey ? 111 + Number(functionKey) : (NAMED_KEYS[key] ?? 0),
    typed: isSign ? key : key === 'Enter' ? '\r' : '',
  };
}

/**
 * Strikes a key wherever the cursor is, `gap` seconds after the last one. It carries a time of its own: a busy machine
 * would stretch a gun's gaps until they looked like a person's, and hand on a person's keys as close together as a gun's.
 */
async function strikeKey(keyboard: Keyboard, name: string, gap: number): Promise<void> {
  keyboard.lastAt += gap;
  const { typed, ...key } = describeKey(name);
  const struck = { ...key, timestamp: keyboard.lastAt };
  // Nobody waits for the page between two keys, and the browser keeps the order.
  await Promise.all([
    keyboard.session.send('Input.dispatchKeyEvent', { ...struck, type: typed ? 'keyDown' : 'rawKeyDown', text: typed }),
    keyboard.session.send('Input.dispatchKeyEvent', { ...struck, type: 'keyUp' }),
  ]);
}

async function takeKeyboard(page: Page): Promise<Keyboard> {
  const opened =
    keyboards.get(page) ??
    page
      .context()
      .newCDPSession(page)
      .then((session) => ({ session, lastAt: 0 }));
  keyboards.set(page, opened);
  const keyboard = await opened;
  keyboard.lastAt = Math.max(keyboard.lastAt, Date.now() / 1000);
  return keyboard;
}

async function strikeKeys(page: Page, text: string, gap: number, end: End | undefined): Promise<void> {
  const keyboard = await takeKeyboard(page);
  await Promise.all([...Array.from(text), ...(end ? [end] : [])].map((key) => strikeKey(keyboard, key, gap)));
}

/** Types at its own pace, whatever the page is doing: each key comes `nextGap()` seconds after the one before. */
export async function typeOn(page: Page, keys: readonly string[], nextGap: () => number): Promise<void> {
  const keyboard = await takeKeyboard(page);
  const struck: Promise<void>[] = [];
  for (const key of keys) {
    const gap = nextGap();
    await setTimeout(Math.max(1, (keyboard.lastAt + gap) * 1000 - Date.now()));
    struck.push(strikeKey(keyboard, key, gap));
  }
  await Promise.all(struck);
}

/** Types `code` as a barcode gun does. */
export const fireGun = (page: Page, code: string, end: End = 'Enter') => strikeKeys(page, code, GUN_GAP_S, end);

/** Types as a person does, however busy the machine is. */
export const typeByHand = (page: Page, text: string, end?: End) => strikeKeys(page, text, HAND_GAP_S, end);
