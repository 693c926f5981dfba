import { tabStorage } from '#platform/storage.ts';
import { type BillCart, isStoredCart, newCart } from '#topics/cart/cart.ts';
import { DRAFT_KEY } from '#topics/cart/draftKey.ts';

export function loadCartDraft(): BillCart {
  const stored = tabStorage.getJson(DRAFT_KEY);
  return isStoredCart(stored) ? { ...newCart(), ...stored } : newCart();
}

export const saveCartDraft = (cart: BillCart) => tabStorage.setJson(DRAFT_KEY, cart);
export const clearCartDraft = () => tabStorage.remove(DRAFT_KEY);
