import { type RefObject, useEffect } from 'react';
import type { BillCartItem } from '#cart/cart.ts';
import { isModalOpen } from '#footwear/keyboardWedge.ts';
import { takesText } from './useCounterKeys.ts';

/** Lets a dialog that has just closed hand the focus back first. */
const SETTLE_MS = 60;

/** Returns the focus to the scan field after each step. Not on touch screens, where it would raise the keyboard. */
export function useScanFocus(
  scanField: RefObject<HTMLInputElement | null>,
  dialogOpen: boolean,
  items: BillCartItem[],
  selected: number,
): void {
  useEffect(() => {
    if (dialogOpen || !matchMedia('(pointer: fine)').matches) return;
    const timer = setTimeout(() => {
      if (!takesText(document.activeElement) && !isModalOpen()) scanField.current?.focus({ preventScroll: true });
    }, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [scanField, dialogOpen, items, selected]);
}
