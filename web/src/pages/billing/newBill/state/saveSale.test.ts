import type { Tender } from '@mirvo/domain/api/payments.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { pricingSettingsOf } from '@mirvo/domain/salePricing.ts';
import { beforeEach, expect, it, vi } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import { priceCartLocally } from '#topics/cart/pricing.ts';
import { buildSaleRequest } from '#topics/cart/saleRequest.ts';
import { testCart, testItem } from '#topics/cart/testCart.ts';
import { saveOfflineInvoice, saveOnlineInvoice, sendWaitingBills } from '#topics/offline/invoices.ts';
import { offlineState } from '#topics/offline/offlineState.ts';
import { type Sale, saveBill } from './saveSale.ts';

vi.mock('#topics/offline/invoices.ts');

const cart = testCart([testItem({ cost: 30000 })], { couponCode: 'EID' });
const local = priceCartLocally(cart, pricingSettingsOf(null), []);
const shop = { name: 'Mehta Footwear', invoicePrefix: 'MF', settings: {} } as Shop;
const sale: Sale = {
  cart,
  shop,
  local,
  shown: { ...local, source: 'SERVER' },
  request: buildSaleRequest(cart, 0, null),
};
const cash: Tender[] = [{ mode: 'CASH', amount: 50000 }];

beforeEach(() => {
  vi.resetAllMocks();
  offlineState.getState().set({ online: true });
  vi.mocked(sendWaitingBills).mockResolvedValue(true);
  vi.mocked(saveOnlineInvoice).mockRejectedValue(new ApiError('TIMEOUT', 0));
  vi.mocked(saveOfflineInvoice).mockImplementation(async ({ cart: body, total, print }) => {
    const drawn = { number: 'MF/C1/26-27/0007', date: '2026-05-01' };
    const stored = { kind: 'INVOICE', id: body.id, serial: 7, amount: total, body, createdAt: 0 };
    const entry = { ...drawn, ...stored, print: print(drawn.number, drawn.date), error: null, errorDetails: null };
    return { ...drawn, entry: { ...entry, status: 'PENDING' } };
  });
});

it('finishes offline, under the same id, when the network fails in the middle of a save', async () => {
  const payments: Tender[] = [
    { mode: 'CASH', amount: 5000 },
    { mode: 'UPI', amount: 20000, txnRef: '77' },
    { mode: 'CASH', amount: 35000 },
  ];
  const done = await saveBill(sale, payments, null);

  expect(saveOnlineInvoice).toHaveBeenCalledWith(expect.objectContaining({ id: cart.id, expectTotal: 50000 }));
  expect(offlineState.getState().online).toBe(false);
  expect(done).toMatchObject({ id: cart.id, offline: true, total: 50000, change: 10000 });
  expect(done.entry?.body).toMatchObject({ couponCode: null, payments });
  expect(done.entry?.print?.doc).toMatchObject({ cashReceived: 40000, payments: [payments[1], { amount: 30000 }] });
  expect(done.entry?.print?.doc).not.toHaveProperty('profit');
});

it('queues behind an offline bill that still waits, whose number the server would give out again', async () => {
  vi.mocked(sendWaitingBills).mockResolvedValue(false);
  expect(await saveBill(sale, cash, null)).toMatchObject({ offline: true });
  expect(saveOnlineInvoice).not.toHaveBeenCalled();
});

it.each<[string, Partial<Sale>, Tender[]]>([
  ['OFFLINE_NO_DATA', { shop: null }, cash],
  ['OFFLINE_PAYMENT_MODE', {}, [{ mode: 'ADVANCE', amount: 50000 }]],
  ['OFFLINE_TOTAL_CHANGED', { shown: { ...sale.shown, totals: { ...local.totals, total: 45000 } } }, cash],
])('stores nothing offline on %s', async (code, changed, payments) => {
  await expect(saveBill({ ...sale, ...changed }, payments, null)).rejects.toMatchObject({ code });
  expect(saveOfflineInvoice).not.toHaveBeenCalled();
});
