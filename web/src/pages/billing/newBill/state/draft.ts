import { tabStorage } from '#platform/storage.ts';
import { type BillCart, isStoredCart, newCart } from '#topics/cart/cart.ts';
import { DRAFT_KEY } from '#topics/cart/draftKey.ts';
import type { SaleDone } from '../../done/saleDone.ts';

/** What the tab remembers of its bill: the cart, or what became of it until a screen has shown that. */
interface Draft extends BillCart {
  done?: SaleDone;
}

function readDraft(): Draft | null {
  const stored = tabStorage.getJson(DRAFT_KEY);
  return isStoredCart(stored) ? { ...newCart(), ...stored } : null;
}

const storeDraft = (draft: Draft) => tabStorage.setJson(DRAFT_KEY, draft);

export function loadCartDraft(): BillCart {
  const { done: _done, ...cart }: Draft = readDraft() ?? newCart();
  return cart;
}

export const saveCartDraft = (cart: BillCart) => storeDraft(cart);

/**
 * In place of the sold cart, unless the tab has gone on to another meanwhile. Whoever is shown it has left the screen
 * during the save, and may have chosen another payment since.
 */
export function keepSaleDone(soldId: string, done: SaleDone): void {
  const current = readDraft();
  if (!current || current.id === soldId) storeDraft({ ...newCart(), done: { ...done, earlier: true } });
}

export const loadSaleDone = (): SaleDone | null => readDraft()?.done ?? null;

export function forgetSaleDone(): void {
  if (loadSaleDone()) tabStorage.remove(DRAFT_KEY);
}
