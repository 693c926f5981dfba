import type { Tender } from '@mirvo/domain/api/payments.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ApiError, isNetworkError } from '#platform/apiError.ts';
import { showToast } from '#platform/toast.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { type BillCart, isNamed } from '#topics/cart/cart.ts';
import { couponError } from '#topics/cart/pricing.ts';
import { usePosting } from '#ui/usePosting.ts';
import { doneText, type SaleDone } from '../../done/saleDone.ts';
import type { CartStore } from './cartStore.ts';
import type { Dialogs } from './counterDialog.ts';
import { forgetSaleDone, loadSaleDone } from './draft.ts';
import type { PricingStore } from './pricingStore.ts';
import { findEarlierSale, type Sale, saveBill, saveEstimate } from './saveSale.ts';
import { until } from './until.ts';

/** Nobody reads a figure faster. */
export const READING_MS = 300;
/** Nor what tells of a saved bill. */
const DONE_READING_MS = 1000;

interface Job {
  save: (sale: Sale) => Promise<SaleDone>;
  /** Of a bill, the total that the cashier has seen. */
  told?: number;
}

/** The end of a bill: saving it, and what the done dialog shows afterwards. */
export function useSale(store: CartStore, pricing: PricingStore, shop: Shop | null, dialogs: Dialogs) {
  const [done, setDone] = useState(loadSaleDone);
  const shownAt = useRef(0);
  useEffect(() => {
    if (!done) return;
    shownAt.current = Date.now();
    forgetSaleDone();
  }, [done]);

  function currentSale(): Sale {
    const cart = store.cart();
    const [shown, local, terms] = [pricing.bill(), pricing.localPriceOf(cart), pricing.terms()];
    return { cart, shop, request: pricing.requestOf(cart), shown, local, terms };
  }

  function showDone(saved: SaleDone) {
    setDone(saved);
    dialogs.show(null);
  }

  // The screen may have been left or reloaded while this cart was on its way to the server.
  const findOut = useEffectEvent(async (left: AbortSignal) => {
    const cart = store.cart();
    if (done) return;
    try {
      const earlier = await findEarlierSale(cart);
      // Left once more, the screen asks again when it is next opened. By now it may hold another cart.
      if (!earlier || left.aborted || store.cart().id !== cart.id) return;
      store.putAside(earlier);
      showDone(earlier);
    } catch (error) {
      if (!left.aborted) showToast(billingErrorText(error), 'error');
    }
  });
  useEffect(() => {
    const leaving = new AbortController();
    if (store.cart().items.length > 0) void store.turns.inTurn(() => findOut(leaving.signal));
    return () => leaving.abort();
  }, [store]);

  // A further pair has the same coupon refused once more, which the cashier knows by then.
  const refusal = useRef({ of: '', at: 0 });
  useEffect(
    () =>
      pricing.state.subscribe(({ bill: { coupon } }) => {
        const of = `${store.cart().id} ${coupon?.code}`;
        if (couponError(coupon) && refusal.current.of !== of) refusal.current = { of, at: Date.now() };
      }),
    [store, pricing],
  );

  /**
   * The last scans come and the server has its say before the money is booked. Another total than the customer was told
   * is for the cashier to see, and so is a scan that has closed the payment, or a coupon that has only just been refused.
   */
  async function confirmPrice(told: number) {
    const readUntil = Date.now() - READING_MS;
    await until(store.turns.unfinished, (jobs) => jobs === 0);
    const { bill, error } = await until(pricing.state, ({ pending }) => !pending);
    const refused = error ?? (refusal.current.at > readUntil ? couponError(bill.coupon) : null);
    if (refused) throw refused;
    const isPaying = dialogs.state.getState().open?.kind === 'pay';
    if (bill.totals.total !== told || !isPaying) throw new ApiError('TOTAL_MISMATCH', 0);
  }

  const toldOf = useRef('');
  /** Whoever was typed in may well be on file, and the bill would be nobody's. Told of that once, the cashier decides. */
  function confirmCustomer({ id, newCustomer }: BillCart) {
    const isUnknown = newCustomer?.unanswered && !isNamed(newCustomer);
    const of = `${id} ${newCustomer?.phone}`;
    if (!isUnknown || toldOf.current === of) return;
    toldOf.current = of;
    throw new ApiError('CUSTOMER_UNANSWERED', 0);
  }

  async function saveOrPriceAgain({ save, told }: Job) {
    if (told !== undefined) await confirmPrice(told);
    const sale = currentSale();
    confirmCustomer(sale.cart);
    try {
      const saved = await save(sale);
      // Here, since the cashier may have left the page meanwhile.
      store.markSold(sale.cart.id, saved);
      return saved;
    } catch (error) {
      if (!isNetworkError(error)) pricing.priceAgain();
      throw error;
    }
  }

  // An estimate has no payment dialog to show its failure in.
  const saveOrToast = (job: Job) =>
    saveOrPriceAgain(job).catch((error: unknown) => {
      if (job.told === undefined) showToast(billingErrorText(error), 'error');
      throw error;
    });

  const posting = usePosting(saveOrToast, {
    inline: true,
    reportRefusal: true,
    refresh: [['sales']],
    onSuccess(saved) {
      // After a lock, `findOut` may have told of this bill already, and the next customer's is on screen.
      if (saved.kind === 'ESTIMATE' || store.isSold()) showDone(saved);
    },
  });

  return {
    done,
    saving: posting.busy,
    error: posting.error,
    saveBill: (told: number, payments: Tender[], dueDate: string | null) =>
      void posting.run({ save: (sale) => saveBill(sale, payments, dueDate), told }),
    saveEstimate: () => void store.end(async () => store.hasLines() && posting.run({ save: saveEstimate })),
    /** For when the next bill begins by itself, with a pair that was scanned during the save. */
    tellUnread() {
      if (done && Date.now() - shownAt.current < DONE_READING_MS) showToast(doneText(done), 'info');
    },
    reset() {
      posting.reset();
      setDone(null);
    },
  };
}
