import { type RefObject, useEffect, useEffectEvent } from 'react';
import { flushSync } from 'react-dom';
import { isModalOpen, isTypingTarget } from '#hands/keyTargets.ts';
import type { CartStore } from './cartStore.ts';

export type FunctionKey = 'F2' | 'F4' | 'F6' | 'F8' | 'F9';

interface CounterKeys {
  store: CartStore;
  scanField: RefObject<HTMLInputElement | null>;
  dialogOpen: boolean;
  shortcuts: Record<FunctionKey, () => void>;
  /** Given while the done dialog shows: leaves it for an empty bill. */
  startNextBill: (() => void) | null;
}

/** What follows them is typed for the next customer. The others are for pairs, which the next bill has yet to get. */
const BILL_STARTERS = ['F2', 'F4'];

const LINE_KEYS: Record<string, (store: CartStore, line: number) => void> = {
  ArrowDown: (store, line) => store.select(line + 1),
  ArrowUp: (store, line) => store.select(line - 1),
  Delete: (store, line) => store.remove(line, line - 1),
  '-': (store, line) => store.step(line, -1),
  '+': (store, line) => store.step(line, 1),
  '=': (store, line) => store.step(line, 1),
};

/** The estimate switch is an input too, but a scan aimed at it would be lost. */
export const takesText = (target: EventTarget | null) =>
  isTypingTarget(target) && !(target instanceof HTMLInputElement && target.type === 'checkbox');

/** Space is left to press the focused button: no code begins with one. */
const isPrintable = (event: KeyboardEvent) => /^\S$/.test(event.key);

/**
 * The counter without a mouse. A barcode scanner is only a fast keyboard: its first character moves the focus
 * to the scan field before the browser types it, so that the whole code lands there.
 */
export function useCounterKeys({ store, scanField, dialogOpen, shortcuts, startNextBill }: CounterKeys): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // Ctrl with + or - zooms the page, and must not change the bill as well.
    if (event.ctrlKey || event.metaKey || event.altKey) return;
    const field = scanField.current;
    const blocked = dialogOpen || isModalOpen();

    const shortcut = Object.entries(shortcuts).find(([key]) => key === event.key)?.[1];
    if (shortcut) {
      event.preventDefault();
      const startsBill = startNextBill && BILL_STARTERS.includes(event.key) && !takesText(event.target);
      if (startsBill) flushSync(startNextBill);
      if (startsBill || !blocked) shortcut();
      return;
    }
    // A held bill's chip, say, takes Delete for itself.
    if (event.defaultPrevented || !field || (event.target !== field && takesText(event.target))) return;

    if (startNextBill && isPrintable(event)) {
      // Left in the done dialog, the next customer's scan would be lost and its Enter would print again.
      // The dialog holds the focus, so it has to be gone before this key is typed.
      flushSync(startNextBill);
      field.focus();
      return;
    }
    if (blocked) return;

    const lineKey = field.value === '' ? LINE_KEYS[event.key] : undefined;
    if (lineKey) {
      event.preventDefault();
      store.turns.afterScan(() => store.hasLines() && lineKey(store, store.selected()));
    } else if (isPrintable(event)) {
      field.focus();
    }
  });

  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);
}
