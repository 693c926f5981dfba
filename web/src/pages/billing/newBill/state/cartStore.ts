import type { Variant } from '@mirvo/domain/api/articles.ts';
import { createStore, useStore } from 'zustand';
import { randomUuid } from '#platform/uuid.ts';
import { addVariantToCart, type BillCart, changeLine, type LineChange, newCart } from '#topics/cart/cart.ts';
import type { SaleDone } from '../../done/saleDone.ts';
import { keepSaleDone, loadCartDraft, saveCartDraft } from './draft.ts';

export type CartState = { cart: BillCart; selected: number };
export type CartStore = ReturnType<typeof createCartStore>;

/**
 * The bill being made and its selected line. It lives outside React so that a key, a scan and a late answer
 * of the server each change the newest cart, and so that memoised rows get actions that never change.
 */
export function createCartStore() {
  const state = createStore<CartState>(() => ({ cart: loadCartDraft(), selected: 0 }));
  const cart = () => state.getState().cart;
  const selected = () => state.getState().selected;
  let soldId: string | null = null;
  const isSold = () => cart().id === soldId;

  function put(next: BillCart, select = selected()) {
    if (next !== cart() && next.id !== soldId) saveCartDraft(next);
    state.setState({ cart: next, selected: Math.max(0, Math.min(select, next.items.length - 1)) });
  }

  function remove(index: number, select = selected()) {
    const items = cart().items.filter((_, at) => at !== index);
    // A save that got no answer may have been booked under this id, which the next customer's bill must not inherit.
    put({ ...cart(), items, id: items.length > 0 ? cart().id : randomUuid() }, select);
  }

  return {
    state,
    cart,
    selected,
    remove,
    replace: put,
    select: (index: number) => put(cart(), index),
    update: (fields: Partial<BillCart>) => put({ ...cart(), ...fields }),
    change: (index: number, change: LineChange) => put(changeLine(cart(), index, change)),
    startNew: () => put(newCart(), 0),
    /** An estimate whose answer was lost may stand under the old id, which no bill can take then. */
    setEstimate: (estimate: boolean) => put({ ...cart(), estimate, id: randomUuid() }),

    add(variant: Variant, staffId: string | null) {
      const added = addVariantToCart(cart(), variant, staffId);
      put(added.cart, added.index);
    },

    step(index: number, by: 1 | -1) {
      const item = cart().items[index];
      if (item) put(changeLine(cart(), index, { qty: Math.max(1, item.qty + by) }));
    },

    removeCustomer() {
      const items = cart().items.map((item) => ({ ...item, familyMemberId: null }));
      put({ ...cart(), items, customer: null, newCustomer: null });
    },

    /** A sold cart stays on screen behind the done dialog, but a reload or the idle lock must not bring it back. */
    markSold(id: string, done: SaleDone) {
      soldId = id;
      keepSaleDone(id, done);
    },
    isSold,

    /** For a cart that turns out to be sold already. What is scanned meanwhile belongs to the next bill. */
    putAside(done: SaleDone) {
      put(newCart(), 0);
      keepSaleDone(cart().id, done);
    },

    /** Leaves the done dialog. The next bill may have begun behind it. */
    startNext() {
      if (isSold() || cart().items.length === 0) put(newCart(), 0);
    },
  };
}

/** Draws the component again only when this part of the cart changes. */
export const useCart = <Part>(store: CartStore, pick: (cart: BillCart) => Part): Part =>
  useStore(store.state, ({ cart }) => pick(cart));
