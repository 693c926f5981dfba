import { type RefObject, useEffect } from 'react';
import { isModalOpen } from '#hands/keyTargets.ts';
import type { CartStore } from './cartStore.ts';
import { takesText } from './useCounterKeys.ts';

/** Lets a dialog that has just closed hand the focus back first. */
const SETTLE_MS = 60;

/** Not on touch screens, where it would raise the keyboard. */
export function goToScanField({ current }: RefObject<HTMLInputElement | null>): void {
  if (takesText(document.activeElement) || isModalOpen() || !matchMedia('(pointer: fine)').matches) return;
  current?.focus({ preventScroll: true });
}

/** Returns the focus to the scan field after each step: at once, for what is typed meanwhile, and once a dialog is gone. */
export function useScanFocus(scanField: RefObject<HTMLInputElement | null>, store: CartStore, dialogOpen: boolean) {
  useEffect(() => {
    if (dialogOpen) return;
    const focus = () => goToScanField(scanField);
    let timers: ReturnType<typeof setTimeout>[] = [];
    const stopTimers = () => timers.forEach(clearTimeout);
    const focusSoon = () => {
      stopTimers();
      timers = [0, SETTLE_MS].map((ms) => setTimeout(focus, ms));
    };
    focusSoon();
    const stop = store.state.subscribe(({ cart, selected }, before) => {
      const { items, customer } = before.cart;
      if (cart.items === items && cart.customer === customer && selected === before.selected) return;
      focusSoon();
    });
    return () => {
      stop();
      stopTimers();
    };
  }, [scanField, store, dialogOpen]);
}
