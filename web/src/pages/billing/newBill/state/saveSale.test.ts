/*
 * Checks how saveBill turns a cart, its two prices and the payments into a confirmation, with the
 * saving and fetching modules mocked and the pricing and print document code left real. One base
 * sale serves all the tests, and each refusal case overrides just the part that should make the
 * server necessary. The mocked saveInvoice either answers with an outbox entry built from what
 * saveBill handed it, or rejects to start the path for an earlier attempt.
 */
import type { InvoiceView } from '@mirvo/domain/api/invoices.ts';
import type { Tender } from '@mirvo/domain/api/payments.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { pricingSettingsOf } from '@mirvo/domain/salePricing.ts';
import { beforeEach, expect, it, vi } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import type { BillCartItem } from '#topics/cart/cart.ts';
import { priceCartLocally } from '#topics/cart/pricing.ts';
import { buildSaleRequest } from '#topics/cart/saleRequest.ts';
import { testCart, testItem } from '#topics/cart/testCart.ts';
import { fetchInvoice } from '#topics/offline/invoices.ts';
import type { OutboxEntry } from '#topics/offline/outboxEntry.ts';
import { type BillToSave, saveInvoice } from '#topics/offline/saveInvoice.ts';
import { type Sale, saveBill } from './saveSale.ts';

// Vitest hoists these calls above the imports, so saveSale.ts also gets the mocks. Without an
// implementation they return undefined, hence each test sets its own.
vi.mock('#topics/offline/invoices.ts');
vi.mock('#topics/offline/saveInvoice.ts');

/**
 * The cost of 30000 gives the pair a profit that the printed document must then be seen to leave
 * out.
 */
const cart = testCart([testItem({ cost: 30000 })], { couponCode: 'EID' });
const terms = { settings: pricingSettingsOf(null), offers: [], online: true, at: Date.now() };
const local = priceCartLocally(cart, terms.settings, terms.offers);
const shop = { name: 'Mehta Footwear', invoicePrefix: 'MF', settings: {} } as Shop;
/**
 * Shown and local agree in every figure, so a row that changes one of them differs from the
 * device's price in that respect alone.
 */
const sale: Sale = {
  cart,
  shop,
  local,
  terms,
  shown: { ...local, source: 'SERVER' },
  request: buildSaleRequest(cart, 0, null),
};
const cash: Tender[] = [{ mode: 'CASH', amount: 50000 }];

/**
 * Calls the print callback with the drawn number and date, since saveBill cannot build the
 * document before a number exists. Without a shop there is no callback, and print stays undefined.
 */
function entryOf({ request, total, print }: BillToSave, body: object): OutboxEntry {
  const drawn = { serial: 7, number: 'MF/C1/26-27/0007', date: '2026-05-01' };
  const state = { createdAt: 0, status: 'PENDING', error: null, errorDetails: null } as const;
  const printed = print?.(drawn.number, drawn.date);
  return { kind: 'INVOICE', id: request.id, ...drawn, amount: total, body, print: printed, ...state };
}

// Also clears recorded calls, so lastCall belongs to the current row.
beforeEach(() => void vi.resetAllMocks());

it('confirms a bill saved offline from its own record', async () => {
  const payments: Tender[] = [
    { mode: 'CASH', amount: 5000 },
    { mode: 'UPI', amount: 20000, txnRef: '77' },
    { mode: 'CASH', amount: 35000 },
  ];
  vi.mocked(saveInvoice).mockImplementation(async (bill) => ({
    entry: entryOf(bill, { proposedSerial: 7 }),
    earlier: false,
  }));
  const done = await saveBill(sale, payments, null);

  expect(saveInvoice).toHaveBeenCalledWith(
    expect.objectContaining({ request: expect.objectContaining({ id: cart.id, payments, expectTotal: 50000 }) }),
  );
  expect(done).toMatchObject({ id: cart.id, offline: true, unanswered: false, total: 50000, change: 10000 });
  // Cash of 5000 and 35000 makes 40000 received. With the UPI 20000 that is 60000 against 50000,
  // so 10000 goes back and the printed cash is 30000, in one line after the UPI payment.
  expect(done.entry?.print?.doc).toMatchObject({ cashReceived: 40000, payments: [payments[1], { amount: 30000 }] });
  expect(done.entry?.print?.doc).not.toHaveProperty('profit');
});

/**
 * Prices the changed cart once and uses the result as both local and shown, so that
 * OFFLINE_TOTAL_CHANGED cannot arise instead of the expected code.
 */
function priced(item: BillCartItem, billDiscount = 0): Partial<Sale> {
  const changed = testCart([item], { billDiscount });
  const price = priceCartLocally(changed, pricingSettingsOf(null), []);
  return { cart: changed, local: price, shown: price };
}

it.each<[string, Partial<Sale>, Tender[]]>([
  ['OFFLINE_NO_DATA', { shop: null }, cash],
  ['OFFLINE_PAYMENT_MODE', {}, [{ mode: 'ADVANCE', amount: 50000 }]],
  ['CASH_LIMIT_269ST', priced(testItem({ mrp: 2_00_000_00 })), [{ mode: 'CASH', amount: 2_00_000_00 }]],
  ['DISCOUNT_EXCEEDS_PRICE', priced(testItem(), 50001), cash],
  ['OLD_MRP_NOT_AVAILABLE', priced(testItem({}, { oldMrp: true })), cash],
  ['SECONDS_NOT_AVAILABLE', priced(testItem({ seconds: 1 }, { seconds: true, qty: 2 })), cash],
  ['OFFLINE_APPROVAL', { shown: { ...sale.shown, approvals: [{ kind: 'DISCOUNT' }] } }, cash],
  ['OFFLINE_TOTAL_CHANGED', { shown: { ...sale.shown, totals: { ...local.totals, total: 45000 } } }, cash],
])('does not call a bill saved that only the server can vouch for: %s', async (code, changed, payments) => {
  // The body here is the request itself, without the proposedSerial of the first test.
  vi.mocked(saveInvoice).mockImplementation(async (bill) => ({ entry: entryOf(bill, bill.request), earlier: false }));
  expect(await saveBill({ ...sale, ...changed }, payments, null)).toMatchObject({ unanswered: true, contents: {} });
  expect(vi.mocked(saveInvoice).mock.lastCall?.[0].needsServer).toMatchObject({ code });
});

it('shows the bill of an earlier attempt when the server knows the id with other contents', async () => {
  // The total differs from the cart's 50000, which proves that the confirmation comes from the
  // fetched invoice.
  const invoice = { id: cart.id, number: 'MF/C1/26-27/0003', total: 99900, pairs: 2, changeReturned: 100 };
  const payments = [{ mode: 'CASH', amount: 99900 }];
  vi.mocked(saveInvoice).mockRejectedValue(new ApiError('ID_CONFLICT', 409));
  vi.mocked(fetchInvoice).mockResolvedValue({ invoice, payments, lines: [] } as unknown as InvoiceView);
  expect(await saveBill(sale, cash, null)).toMatchObject({
    total: 99900,
    change: 100,
    contents: { pairs: 2, payments },
    earlier: true,
  });

  // saveInvoice still rejects with the conflict. When the lookup fails with a definite answer, the
  // caller gets that first error, not the NOT_FOUND.
  vi.mocked(fetchInvoice).mockRejectedValue(new ApiError('NOT_FOUND', 404));
  await expect(saveBill(sale, cash, null)).rejects.toMatchObject({ code: 'ID_CONFLICT' });
});
