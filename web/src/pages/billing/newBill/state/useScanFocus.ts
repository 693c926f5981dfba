import { type RefObject, useEffect } from 'react';
import { isModalOpen } from '#footwear/keyboardWedge.ts';
import { afterEachChange } from './afterEachChange.ts';
import type { CartState, CartStore } from './cartStore.ts';
import { takesText } from './useCounterKeys.ts';

/** Lets a dialog that has just closed hand the focus back first. */
const SETTLE_MS = 60;

const isStep = (now: CartState, before: CartState) =>
  now.cart.items !== before.cart.items || now.selected !== before.selected;

/** Returns the focus to the scan field after each step. Not on touch screens, where it would raise the keyboard. */
export function useScanFocus(scanField: RefObject<HTMLInputElement | null>, store: CartStore, dialogOpen: boolean) {
  useEffect(() => {
    if (dialogOpen) return;
    function focus() {
      if (takesText(document.activeElement) || isModalOpen() || !matchMedia('(pointer: fine)').matches) return;
      scanField.current?.focus({ preventScroll: true });
    }
    return afterEachChange(store.state, SETTLE_MS, focus, isStep);
  }, [scanField, store, dialogOpen]);
}
