import { type BillCart, isStoredCart, newCart } from '#cart/cart.ts';
import { tabStorage } from '#platform/storage.ts';

/** A half-made bill survives a reload and the idle lock, and ends with the window. */
const DRAFT_KEY = 'mirvo.bill.draft';

export function loadCartDraft(): BillCart {
  const stored = tabStorage.getJson(DRAFT_KEY);
  return isStoredCart(stored) ? { ...newCart(), ...stored } : newCart();
}

export const saveCartDraft = (cart: BillCart) => tabStorage.setJson(DRAFT_KEY, cart);
export const clearCartDraft = () => tabStorage.remove(DRAFT_KEY);
