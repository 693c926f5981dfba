import { tabStorage } from '#platform/storage.ts';
import { randomUuid } from '#platform/uuid.ts';
import { keepWindowLock } from '#platform/windowLock.ts';
import { type BillCart, isStoredCart, newCart } from '#topics/cart/cart.ts';
import { DRAFT_KEY } from '#topics/cart/draftKey.ts';
import type { SaleDone } from '../../done/saleDone.ts';

/** What the tab remembers of its bill: the cart, or what became of it until a screen has shown that. */
interface Draft extends BillCart {
  tab?: string;
  done?: SaleDone;
}

let tab = randomUuid();

function readDraft(): Draft | null {
  const stored = tabStorage.getJson(DRAFT_KEY);
  return isStoredCart(stored) ? { ...newCart(), ...stored } : null;
}

const storeDraft = (draft: Draft) => tabStorage.setJson(DRAFT_KEY, { ...draft, tab });

export function loadCartDraft(): BillCart {
  const { tab: _tab, done: _done, ...cart }: Draft = readDraft() ?? newCart();
  return cart;
}

export const saveCartDraft = (cart: BillCart) => storeDraft(cart);

/** In place of the sold cart, unless the tab has gone on to another meanwhile. */
export function keepSaleDone(soldId: string, done: SaleDone): void {
  const current = readDraft();
  if (!current || current.id === soldId) storeDraft({ ...newCart(), done });
}

export const loadSaleDone = (): SaleDone | null => readDraft()?.done ?? null;

export function forgetSaleDone(): void {
  if (loadSaleDone()) tabStorage.remove(DRAFT_KEY);
}

async function claimDraft(): Promise<void> {
  const owner = readDraft()?.tab;
  if (owner && (await keepWindowLock(`tab.${owner}`))) {
    tab = owner;
    return;
  }
  if (owner) tabStorage.remove(DRAFT_KEY);
  await keepWindowLock(`tab.${tab}`);
}

let claimed: Promise<void> | undefined;

/**
 * A duplicated tab starts with a copy of the other's storage. The bill is the other tab's, and so is its id, so this
 * one begins afresh. To be awaited before the counter first opens.
 */
export const ownDraft = () => (claimed ??= claimDraft());
