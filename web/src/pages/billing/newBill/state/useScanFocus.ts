import { type RefObject, useEffect } from 'react';
import { isModalOpen } from '#ui/keyTargets.ts';
import type { CartStore } from './cartStore.ts';
import { takesText } from './useCounterKeys.ts';

/** Lets a dialog that has just closed hand the focus back first. */
const SETTLE_MS = 60;

/** Not on touch screens, where it would raise the keyboard. */
export function goToScanField({ current }: RefObject<HTMLInputElement | null>): void {
  if (takesText(document.activeElement) || isModalOpen() || !matchMedia('(pointer: fine)').matches) return;
  current?.focus({ preventScroll: true });
}

/** Returns the focus to the scan field after each step. */
export function useScanFocus(scanField: RefObject<HTMLInputElement | null>, store: CartStore, dialogOpen: boolean) {
  useEffect(() => {
    if (dialogOpen) return;
    const focus = () => goToScanField(scanField);
    let timer = setTimeout(focus, SETTLE_MS);
    const stop = store.state.subscribe(({ cart, selected }, before) => {
      const { items, customer } = before.cart;
      if (cart.items === items && cart.customer === customer && selected === before.selected) return;
      clearTimeout(timer);
      timer = setTimeout(focus, SETTLE_MS);
    });
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [scanField, store, dialogOpen]);
}
