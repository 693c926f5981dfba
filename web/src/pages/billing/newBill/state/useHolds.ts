import type { BillHold } from '@mirvo/domain/api/sales.ts';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef, useState } from 'react';
import { ApiError, isNetworkError } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { deviceStorage } from '#platform/storage.ts';
import { showToast } from '#platform/toast.ts';
import { withWindowLock } from '#platform/windowLock.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { cartContact, isStoredCart } from '#topics/cart/cart.ts';
import { deleteHold, holdsQuery, postHold, resumeHold } from '../api.ts';
import type { CartStore } from './cartStore.ts';
import type { PricingStore } from './pricingStore.ts';
import { renewPairs } from './usePricing.ts';

const NO_HOLDS: BillHold[] = [];

const TAKEN_KEY = 'mirvo.bill.resumed';
const KEPT_IDS = 50;

/**
 * Held bills whose cart has come to this device. Until the server has been told, it would offer them again, to the next
 * window or after a reload, when they may be sold already.
 */
function takenHolds(): unknown[] {
  const stored = deviceStorage.getJson(TAKEN_KEY);
  return Array.isArray(stored) ? stored : [];
}

const noteTakenHold = (id: string) => deviceStorage.setJson(TAKEN_KEY, [...takenHolds(), id].slice(-KEPT_IDS));

type Counter = { store: CartStore; pricing: PricingStore; online: boolean; startNewBill: () => void };

/** Bills parked on the server while the customer tries another size. */
export function useHolds({ store, pricing, online, startNewBill }: Counter) {
  const t = useT();
  const queryClient = useQueryClient();
  const { data: held = NO_HOLDS, dataUpdatedAt } = useQuery({ ...holdsQuery, enabled: online });
  const refresh = () => void queryClient.invalidateQueries({ queryKey: holdsQuery.queryKey });
  useInvalidateOnSocketEvents({ 'hold.changed': [holdsQuery.queryKey] });

  const [taken, setTaken] = useState(takenHolds);
  useEffect(() => {
    for (const { id } of held) if (takenHolds().includes(id)) deleteHold(id).catch(() => undefined);
  }, [held, dataUpdatedAt, taken]);

  const complain = (error: unknown) =>
    showToast(isNetworkError(error) ? t('billing.hold.offline') : billingErrorText(error), 'error');

  /** Answers whether the counter is free now. */
  async function holdCart(): Promise<boolean> {
    const cart = store.cart();
    const { customerId, customerName, phone } = cartContact(cart);
    const { pairs, total } = pricing.bill().totals;
    try {
      await postHold({ id: cart.id, cart, customerId, customerName, customerPhone: phone, pairs, total });
    } catch (error) {
      complain(error);
      return false;
    }
    startNewBill();
    refresh();
    return true;
  }

  async function hold() {
    const held = store.hasLines() && (await holdCart());
    if (held) showToast(t('billing.hold.held'));
    return held;
  }

  async function takeUp(id: string) {
    if (!store.hasLines()) startNewBill();
    else if (!(await holdCart())) return false;
    try {
      await withWindowLock('hold', () => fetchCart(id));
    } catch (error) {
      complain(error);
    }
    refresh();
    return true;
  }

  /** A server may keep the bill until it is told that the cart has come, so that a lost answer loses no cart. */
  async function fetchCart(id: string) {
    if (takenHolds().includes(id)) throw new ApiError('HOLD_GONE', 0);
    const { cart } = await resumeHold(id);
    if (!isStoredCart(cart)) return;
    store.load(cart);
    noteTakenHold(id);
    await renewPairs(store);
    setTaken(takenHolds());
  }

  // Pressed again before it has come, a bill would go back on hold as soon as it is there.
  const leaving = useRef(new Set<string>());
  async function once(id: string, job: () => Promise<unknown>) {
    if (leaving.current.has(id)) return;
    leaving.current.add(id);
    await job();
    leaving.current.delete(id);
  }

  async function discard(id: string) {
    try {
      await deleteHold(id);
      showToast(t('billing.hold.discarded'));
    } catch (error) {
      showToast(billingErrorText(error), 'error');
    }
    refresh();
  }

  return {
    bills: held.filter(({ id }) => !taken.includes(id)),
    holdCart,
    hold() {
      if (store.isBegun()) void store.end(hold);
    },
    resume: (id: string) => void once(id, () => store.end(() => takeUp(id))),
    discard: (id: string) => void once(id, () => discard(id)),
  };
}
