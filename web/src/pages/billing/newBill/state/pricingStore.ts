import type { SalePreview } from '@mirvo/domain/api/sales.ts';
import { now, todayIst } from '@mirvo/domain/dates.ts';
import type { OfferTerms } from '@mirvo/domain/offerTerms.ts';
import type { PricingSettings } from '@mirvo/domain/salePricing.ts';
import { replaceEqualDeep } from '@tanstack/react-query';
import { createStore, useStore } from 'zustand';
import { isNetworkError } from '#platform/apiError.ts';
import { whenIdle } from '#platform/idle.ts';
import { sessionStore } from '#platform/session.ts';
import { type BillCart, cartSignature, changeLine, unitPriceOf } from '#topics/cart/cart.ts';
import { type BillPreview, fromServerPreview, priceCartLocally } from '#topics/cart/pricing.ts';
import { buildSaleRequest } from '#topics/cart/saleRequest.ts';
import { loadSaleVariant } from '#topics/cart/saleVariant.ts';
import { lookForServer } from '#topics/offline/watcher.ts';
import { previewSale } from '../api.ts';
import type { CartStore } from './cartStore.ts';

/** A burst of scans costs one request. */
const QUIET_MS = 300;
/** After that, the device's own price is good enough to take money for. */
const PATIENCE_MS = 2000;

export interface PricingTerms {
  settings: PricingSettings;
  offers: OfferTerms[];
  online: boolean;
}

/** What a price was worked out from, and when. */
export interface PricedBy extends PricingTerms {
  at: number;
}

export interface Price {
  /** The cart on screen, priced. Whatever a change leaves as it was keeps its identity, and so is not drawn again. */
  bill: BillPreview;
  /** The server has yet to answer for this cart; the device's own price shows meanwhile. */
  pending: boolean;
  /** The server refused to price this cart. */
  error: unknown;
}

export type PricingStore = ReturnType<typeof createPricingStore>;

/** The device prices every change of the cart at once; the server's answer replaces that price while it fits. */
export function createPricingStore(store: CartStore, firstTerms: PricingTerms) {
  let terms = firstTerms;
  let answer: { key: string; cartId: string; preview: SalePreview } | null = null;
  let question: { key: string; timer: number } | null = null;
  /** Since a save was refused, the device's own price is known to be wrong. */
  let refused = false;

  /** What the server is asked about, or null when it is not asked. */
  const keyOf = (cart: BillCart) => (terms.online && cart.items.length > 0 ? cart.id + cartSignature(cart) : null);

  let priced = { cart: '', at: now() };
  /**
   * The device's price stands until the cart, its terms or the day change, even if a happy hour ends before the bill is
   * saved.
   */
  function localPriceOf(cart: BillCart): BillPreview {
    const key = todayIst() + cart.id + cartSignature(cart);
    if (key !== priced.cart) priced = { cart: key, at: now() };
    return priceCartLocally(cart, terms.settings, terms.offers, priced.at);
  }

  const requestOf = (cart: BillCart) =>
    buildSaleRequest(cart, terms.settings.secondsDiscountBp, sessionStore.getState().staff?.id ?? null);

  function priceOf(cart: BillCart, key: string | null): BillPreview {
    if (answer?.key === key && answer.preview.lines.length === cart.items.length)
      return fromServerPreview(answer.preview, cart, terms.settings);
    const local = localPriceOf(cart);
    const known = answer?.cartId === cart.id ? answer.preview : null;
    if (terms.online) {
      // Else the customer's balances would go with each scan and come back with its answer, and Pay would move both times.
      const isSameCustomer = known?.customer && known.customer.id === cart.customer?.id;
      return isSameCustomer ? { ...local, customer: known.customer, loyaltyEarn: known.loyaltyEarn } : local;
    }
    // What needed the owner a moment ago still does when the line is gone, unless the discount is smaller now. Only
    // whether it is over the cashier's limit can the device tell by itself, and further pairs may have brought it below.
    return known && local.manualDiscount >= known.manualDiscount
      ? { ...local, approvals: known.approvals.filter(({ kind }) => kind !== 'DISCOUNT') }
      : local;
  }

  const state = createStore<Price>(() => ({ bill: localPriceOf(store.cart()), pending: false, error: null }));

  const summary = createStore<Price>(() => state.getState());
  state.subscribe(whenIdle(() => summary.setState(state.getState())));

  function show(key: string | null, outcome?: Omit<Price, 'bill'>) {
    state.setState(({ bill }) => ({ ...outcome, bill: replaceEqualDeep(bill, priceOf(store.cart(), key)) }));
  }

  function dropQuestion() {
    clearTimeout(question?.timer);
    question = null;
  }

  /** A pair that was scanned before its price changed. What a percentage takes off it would follow from the old one. */
  async function renewPairs({ items }: BillCart, { lines }: SalePreview) {
    const { secondsDiscountBp } = terms.settings;
    const outdated = items.filter((item, index) => unitPriceOf(item, secondsDiscountBp) !== lines[index]?.mrp);
    const latest = outdated.map(({ v }) => loadSaleVariant(v.articleId, v.variantId).catch(() => v));
    store.renew(await Promise.all(latest));
  }

  async function ask(key: string) {
    const asked = question;
    let error: unknown = null;
    const late = setTimeout(() => {
      lookForServer();
      const deviceKnows = !refused && !store.cart().couponCode;
      if (question === asked && deviceKnows) show(key, { pending: false, error: null });
    }, PATIENCE_MS);
    try {
      const cart = store.cart();
      const preview = await previewSale(requestOf(cart));
      if (question === asked) await renewPairs(cart, preview);
      if (question === asked) {
        answer = { key, cartId: store.cart().id, preview };
        refused = false;
      }
    } catch (failure) {
      // Without a network the device's own price stands.
      if (!isNetworkError(failure)) error = failure;
    }
    clearTimeout(late);
    if (question === asked) show(key, { pending: false, error });
  }

  function forgetPrice() {
    dropQuestion();
    priced.cart = '';
  }

  function reprice() {
    const key = keyOf(store.cart());
    if (key === question?.key) return show(key);
    dropQuestion();
    if (key !== null) question = { key, timer: window.setTimeout(() => void ask(key), QUIET_MS) };
    show(key, { pending: key !== null, error: null });
  }

  return {
    state,
    /** The same, a frame behind, for what is only looked at: a scanned pair's own line is drawn first. */
    summary,
    bill: () => state.getState().bill,
    localPriceOf,
    requestOf,
    terms: (): PricedBy => ({ ...terms, at: priced.at }),

    setTerms(next: PricingTerms) {
      if (next.settings !== terms.settings || next.offers !== terms.offers) forgetPrice();
      terms = next;
      reprice();
    },

    /** For a bill that was refused: its price, a balance or the stock is not what the cashier was shown. */
    priceAgain() {
      answer = null;
      refused = true;
      forgetPrice();
      reprice();
    },

    /** The line, priced on the device with another manual discount. */
    lineWithDiscount(index: number, discValue: number) {
      const cart = changeLine(store.cart(), index, { discMode: 'AMT', discValue });
      return priceCartLocally(cart, terms.settings, terms.offers, priced.at).lines[index];
    },

    /** Keeps the price in step with the cart. Answers the function that stops it. */
    follow(): () => void {
      const stop = store.state.subscribe(({ cart }, before) => cart !== before.cart && reprice());
      return () => {
        stop();
        dropQuestion();
      };
    },
  };
}

/** Draws the component again only when this part of the bill's summary changes. */
export const useSummary = <Part>(pricing: PricingStore, pick: (bill: BillPreview) => Part): Part =>
  useStore(pricing.summary, ({ bill }) => pick(bill));
