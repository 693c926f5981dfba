import type { SalePreview } from '@mirvo/domain/api/sales.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import type { OfferTerms } from '@mirvo/domain/offerTerms.ts';
import { pricingSettingsOf, priceSale } from '@mirvo/domain/salePricing.ts';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import { testVariant } from '#topics/cart/testCart.ts';
import { previewSale } from '../api.ts';
import { createCartStore } from './cartStore.ts';
import { createPricingStore } from './pricingStore.ts';

vi.mock('../api.ts');

const terms = { settings: pricingSettingsOf(null), offers: [], online: true };

beforeEach(() => {
  sessionStorage.clear();
  vi.resetAllMocks();
  vi.useFakeTimers();
});
afterEach(() => void vi.useRealTimers());

function openCounter() {
  const store = createCartStore();
  const pricing = createPricingStore(store, terms);
  pricing.follow();
  return {
    store,
    pricing,
    scan: (variantId: string) => store.add(testVariant({ variantId }), 'me'),
    payable: () => !pricing.state.getState().pending && !pricing.state.getState().error,

    /** Lets the quiet time pass. Answers the function by which the server replies for the cart as it is now. */
    async ask() {
      const reply = Promise.withResolvers<SalePreview>();
      vi.mocked(previewSale).mockReturnValueOnce(reply.promise);
      const answer = serverPrice(store);
      await vi.advanceTimersByTimeAsync(300);
      return async (failure?: ApiError) => {
        if (failure) reply.reject(failure);
        else reply.resolve(answer);
        await vi.advanceTimersByTimeAsync(0);
      };
    },
  };
}

function serverPrice(store: ReturnType<typeof createCartStore>): SalePreview {
  const date = todayIst();
  const lines = store
    .cart()
    .items.map(({ v, qty }) => ({ variant: v, qty, unitPrice: v.mrp, manualDiscount: 0, seconds: false }));
  const priced = priceSale({ ...terms, lines, billDiscount: 0, customer: null, date, time: '12:00' });
  const named = priced.lines.map((line) => ({ ...line, variantId: '', articleId: '' }));
  return { ...priced, lines: named, date, coupon: null, approvals: [], shortages: [], customer: null, loyaltyEarn: 0 };
}

it('prices a burst at once, asks the server once, and draws no line again that the answer leaves as it was', async () => {
  const { pricing, scan, ask, payable } = openCounter();
  scan('v1');
  const [first] = pricing.bill().lines;
  scan('v2');
  expect(pricing.bill()).toMatchObject({ source: 'LOCAL', totals: { total: 100000 } });

  const reply = await ask();
  expect(payable()).toBe(false);
  await reply();
  expect(previewSale).toHaveBeenCalledOnce();
  expect(payable()).toBe(true);
  expect(pricing.bill().source).toBe('SERVER');
  expect(pricing.bill().lines[0]).toBe(first);

  await vi.runAllTimersAsync();
  expect(pricing.summary.getState()).toEqual(pricing.state.getState());
});

it.each([undefined, new ApiError('VALIDATION', 400)])('drops a late reply for a changed cart (%s)', async (failure) => {
  const { store, pricing, scan, ask } = openCounter();
  scan('v1');
  const reply = await ask();
  store.step(0, 1);
  await reply(failure);
  expect(pricing.state.getState()).toMatchObject({
    bill: { source: 'LOCAL', totals: { total: 100000 } },
    pending: true,
    error: null,
  });
});

it.each([
  [new ApiError('TIMEOUT', 0), true],
  [new ApiError('VALIDATION', 400), false],
])('after %s the bill can be paid: %s; offline it always can', async (failure, canPay) => {
  const { pricing, scan, ask, payable } = openCounter();
  scan('v1');
  const reply = await ask();
  await reply(failure);
  expect(payable()).toBe(canPay);

  pricing.setTerms({ ...terms, online: false });
  expect(payable()).toBe(true);
});

it('takes money for its own price when the server keeps the queue waiting, but not for one without the coupon', async () => {
  const { store, scan, ask, payable, pricing } = openCounter();
  scan('v1');
  const reply = await ask();
  await vi.advanceTimersByTimeAsync(2000);
  expect(payable()).toBe(true);
  await reply();
  expect(pricing.bill().source).toBe('SERVER');

  store.update({ couponCode: 'EID' });
  await ask();
  await vi.advanceTimersByTimeAsync(2000);
  expect(payable()).toBe(false);
});

it("keeps a customer's balances while the next pair is priced, and shows them for nobody else", async () => {
  const { store, pricing, scan } = openCounter();
  const asha = { id: 'asha', name: 'Asha' };
  store.serve({ customer: asha, newCustomer: null });
  scan('v1');
  const balances = { UDHAAR: 0, ADVANCE: 500_00, CREDIT_NOTE: 0 };
  const customer = { id: asha.id, balances, loyalty: { enabled: false, balance: 0, maxRedeemable: 0 } };
  vi.mocked(previewSale).mockResolvedValueOnce({ ...serverPrice(store), customer });
  await vi.advanceTimersByTimeAsync(300);
  scan('v2');
  expect(pricing.bill()).toMatchObject({ source: 'LOCAL', customer });
  store.serve({ customer: { ...asha, id: 'ravi' }, newCustomer: null });
  expect(pricing.bill().customer).toBeNull();
});

it('goes on needing the owner for a loss when the line is cut, until the discount is smaller', async () => {
  const { store, pricing, scan } = openCounter();
  scan('v1');
  const discount = (discValue: number) => store.change(0, { discMode: 'AMT', discValue });
  discount(30000);
  const approvals = [{ kind: 'BELOW_COST' as const }];
  const answer = { ...serverPrice(store), manualDiscount: 30000 };
  vi.mocked(previewSale).mockResolvedValue({ ...answer, approvals: [...approvals, { kind: 'DISCOUNT' }] });
  await vi.advanceTimersByTimeAsync(300);
  pricing.setTerms({ ...terms, online: false });
  expect(pricing.bill()).toMatchObject({ source: 'LOCAL', approvals });
  discount(10000);
  expect(pricing.bill().approvals).toEqual([]);
});

it('keeps the price of a happy hour until the cart changes or a save is refused', () => {
  const happyHour: OfferTerms = {
    id: 'o1',
    name: 'Happy hour',
    kind: 'PERCENT_OFF',
    scope: { type: 'ALL' },
    valueBp: 1000,
    fromTime: '17:00',
    toTime: '17:59',
  };
  vi.setSystemTime('2026-12-26T17:59:00+05:30');
  const { store, pricing, scan } = openCounter();
  pricing.setTerms({ ...terms, offers: [happyHour], online: false });
  scan('v1');
  vi.setSystemTime('2026-12-26T18:00:00+05:30');
  expect([pricing.bill(), pricing.localPriceOf(store.cart())]).toMatchObject([
    { totals: { total: 45000 } },
    { totals: { total: 45000 } },
  ]);
  pricing.priceAgain();
  expect(pricing.bill().totals.total).toBe(50000);
});

it('asks the server again after a refused save, and cannot be paid until it has answered', async () => {
  const { pricing, scan, ask, payable } = openCounter();
  scan('v1');
  await (
    await ask()
  )();
  pricing.priceAgain();
  expect(payable()).toBe(false);
  await (
    await ask()
  )();
  expect([payable(), vi.mocked(previewSale).mock.calls.length]).toEqual([true, 2]);
});
