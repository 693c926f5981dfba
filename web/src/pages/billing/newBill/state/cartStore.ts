import type { Variant } from '@mirvo/domain/api/articles.ts';
import { areAtOldMrp } from '@mirvo/domain/footwear.ts';
import { replaceEqualDeep } from '@tanstack/react-query';
import { createStore, useStore } from 'zustand';
import { randomUuid } from '#platform/uuid.ts';
import { addVariantToCart, type BillCart, changeLine, type LineChange, newCart, serve } from '#topics/cart/cart.ts';
import type { SaleDone } from '../../done/saleDone.ts';
import { keepSaleDone, loadCartDraft, saveCartDraft } from './draft.ts';
import { createTurns } from './turns.ts';

export interface CartState {
  cart: BillCart;
  selected: number;
  /** The bills after it, while it is on its way out: who types a mobile by then means the next customer. */
  next: BillCart[];
  /** The number of bills that have left. */
  left: number;
}

export type CartStore = ReturnType<typeof createCartStore>;

/** Counts the bills of this screen. What is typed belongs to the bill of this number, whatever is on screen later. */
const openBill = ({ next, left }: CartState) => left + next.length;

type Add = (variant: Variant, staffId: string | null) => void;

/** For a pair whose answer comes when its counter has been left and opened again, with a copy of the bill. */
let addOnScreen: Add | undefined;

/**
 * The bill being made and its selected line. It lives outside React so that a key, a scan and a late answer
 * of the server each change the newest cart, and so that memoised rows get actions that never change.
 */
export function createCartStore() {
  const state = createStore<CartState>(() => ({ cart: loadCartDraft(), selected: 0, next: [], left: 0 }));
  const turns = createTurns();
  const cart = () => state.getState().cart;
  const selected = () => state.getState().selected;
  let soldId: string | null = null;
  const isSold = () => cart().id === soldId;
  const hasLines = () => !isSold() && cart().items.length > 0;

  function put(next: BillCart, select = selected()) {
    if (next !== cart() && next.id !== soldId) saveCartDraft(next);
    state.setState({ cart: next, selected: Math.max(0, Math.min(select, next.items.length - 1)) });
  }

  /** Another line stays selected, wherever it then stands. */
  function remove(index: number, select = selected() - Number(index < selected())) {
    const items = cart().items.filter((_, at) => at !== index);
    const { customer, newCustomer, estimate } = cart();
    const estimateId = items.some((item) => item.ofEstimate) ? cart().estimateId : null;
    // What was agreed on the pairs goes with the last of them, and so does the id: a save that got no answer may have been
    // booked under it. The customer may only want another size.
    if (items.length === 0) put({ ...newCart(), customer, newCustomer, estimate });
    else put({ ...cart(), items, estimateId }, select);
  }

  function billNumbered(bill: number): BillCart | undefined {
    const { next, left } = state.getState();
    return [cart(), ...next][bill - left];
  }

  function update(fields: Partial<BillCart>, bill = openBill(state.getState())) {
    const { next, left } = state.getState();
    if (bill === left) put({ ...cart(), ...fields });
    else state.setState({ next: next.map((each, at) => (at === bill - left - 1 ? { ...each, ...fields } : each)) });
  }

  function serveBill(who: Pick<BillCart, 'customer' | 'newCustomer'>, bill = openBill(state.getState())) {
    const served = billNumbered(bill);
    if (served) update(serve(served, who), bill);
  }

  /** The bill has left. An empty one takes its place, for which something may have been typed already. */
  function moveOn() {
    const [following = newCart(), ...next] = state.getState().next;
    state.setState(({ left }) => ({ next, left: left + 1 }));
    put(following, 0);
  }

  const add: Add = (variant, staffId) => {
    if (isSold()) moveOn();
    const added = addVariantToCart(cart(), variant, staffId);
    put(added.cart, added.index);
  };

  return {
    state,
    turns,
    cart,
    selected,
    hasLines,
    /** Whether it has pairs, or may have some in a moment. */
    isBegun: () => hasLines() || turns.unfinished.getState() > 0,
    remove,
    update,
    moveOn,
    billNumbered,
    openBill: () => openBill(state.getState()),
    select: (index: number) => put(cart(), index),
    change: (index: number, change: LineChange) => put(changeLine(cart(), index, change)),

    /** For a press that names its line. By the time of its turn, that may stand elsewhere or be gone. */
    onLine(key: string, act: (index: number) => void) {
      turns.soon(() => {
        const index = cart().items.findIndex((item) => item.key === key);
        if (index >= 0) act(index);
      });
    },

    /**
     * Ends the bill, once the scans and lookups that were asked for before it are done. `leave` answers whether the bill
     * has left. If it could not, what was asked for meanwhile is not put on it: that was meant for the next customer.
     */
    async end(leave: () => Promise<boolean>): Promise<void> {
      const lookedUp = turns.lookedUp();
      const stay = () => state.setState(({ next }) => ({ next: next.slice(1) }));
      state.setState(({ next }) => ({ next: [...next, newCart()] }));
      await turns.inTurn(async () => {
        await lookedUp;
        if (await leave()) return;
        stay();
        if (hasLines()) turns.strandTheRest();
      }, stay);
    },

    /** Takes a bill from elsewhere into an empty one. Whom that is for may have been typed already. */
    load(stored: Partial<BillCart>) {
      const { id, customer, newCustomer, couponCode } = cart();
      const loaded = { ...newCart(), ...stored, ...(couponCode && { couponCode }), id };
      put((customer ?? newCustomer) ? serve(loaded, { customer, newCustomer }) : loaded, 0);
    },

    /** An estimate whose answer was lost may stand under the old id, which no bill can take then. */
    setEstimate: (estimate: boolean) => update({ estimate, id: randomUuid() }),

    comeOnScreen() {
      addOnScreen = add;
    },
    add: (...pair: Parameters<Add>) => (addOnScreen ?? add)(...pair),

    /** For pairs whose price has changed since they were scanned. They came before a rise, so the old stickers are theirs. */
    renew(latest: readonly Variant[]) {
      if (isSold()) return;
      const { items } = cart();
      const renewed = items.map((item) => {
        const v = latest.find(({ variantId }) => variantId === item.v.variantId) ?? item.v;
        const keepsSticker = v.mrp > item.v.mrp && areAtOldMrp(item.qty, v, item.qty);
        return { ...item, v, oldMrp: item.oldMrp || keepsSticker };
      });
      const changed = replaceEqualDeep(items, renewed);
      if (changed !== items) put({ ...cart(), items: changed });
    },

    step(index: number, by: 1 | -1) {
      const item = cart().items[index];
      if (item) put(changeLine(cart(), index, { qty: Math.max(1, item.qty + by) }));
    },

    serve: serveBill,
    removeCustomer: () => serveBill({ customer: null, newCustomer: null }),

    /** A sold cart stays on screen behind the done dialog, but a reload or the idle lock must not bring it back. */
    markSold(id: string, done: SaleDone) {
      soldId = id;
      keepSaleDone(id, done);
    },
    isSold,

    /** For a cart that turns out to be sold already. What is scanned meanwhile belongs to the next bill. */
    putAside(done: SaleDone) {
      moveOn();
      keepSaleDone(cart().id, done);
    },

    /** Leaves the done dialog. The next bill may have begun behind it. */
    startNext() {
      if (!hasLines()) moveOn();
    },
  };
}

/** Draws the component again only when this part of the cart changes. */
export const useCart = <Part>(store: CartStore, pick: (cart: BillCart) => Part): Part =>
  useStore(store.state, ({ cart }) => pick(cart));

/** The same, of the bill that is being typed into: the next one, as soon as this one has been told to leave. */
export const useOpenCart = <Part>(store: CartStore, pick: (cart: BillCart) => Part): Part =>
  useStore(store.state, ({ cart, next }) => pick(next.at(-1) ?? cart));

export const useOpenBill = (store: CartStore): number => useStore(store.state, openBill);
