import { type BillCart, isStoredCart, newCart } from '#cart/cart.ts';
import { DRAFT_KEY } from '#cart/draftKey.ts';
import { whenIdle } from '#platform/idle.ts';
import { tabStorage } from '#platform/storage.ts';

/** A long bill is slow to store, so that waits until its new line is on screen, or until the page is left. */
let unstored: BillCart | null = null;

function store(): void {
  if (unstored) tabStorage.setJson(DRAFT_KEY, unstored);
  unstored = null;
}

const storeSoon = whenIdle(store);
addEventListener('pagehide', store);

export function loadCartDraft(): BillCart {
  store();
  const stored = tabStorage.getJson(DRAFT_KEY);
  return isStoredCart(stored) ? { ...newCart(), ...stored } : newCart();
}

export function saveCartDraft(cart: BillCart): void {
  unstored = cart;
  storeSoon();
}

export function clearCartDraft(): void {
  unstored = null;
  tabStorage.remove(DRAFT_KEY);
}
