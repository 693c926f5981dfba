/*
 * Runs sales orders and challans through the HTTP API from saving to cancelling, and checks stock,
 * advance, dues and reports on the way. Each test opens a shop of its own through arrange and then
 * works step by step on one set of books, so every expected figure depends on the calls before it.
 * The figures rest on a rate of 600 a pair, 630 with tax, and 20 pairs in stock of a size.
 */
import { randomUUID } from 'node:crypto';
import type { SavedBill } from '@mirvo/domain/api/wholesale/bills.ts';
import type { ChallanView, OrderView } from '@mirvo/domain/api/wholesale/documents.ts';
import { rolePreset } from '@mirvo/domain/rolePresets.ts';
import { expect, test } from 'vitest';
import { netSales } from '#stock/netSales.ts';
import { codeOf } from '#testing/apiClient.ts';
import { stockOf } from '#testing/arrange.ts';
import { addParty, addSetArticle, overviewOf } from '#testing/arrangeWholesale.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();
/**
 * Every call makes a new id and so a new request. To send the same request twice, a test has to
 * keep the object and post it again.
 */
const pick = (lineNo: number, qty: number) => ({ id: randomUUID(), lines: [{ lineNo, qty }] });

async function arrange() {
  const shop = await server.openShop();
  const article = await addSetArticle(shop, { rack: 'B2' });
  const party = await addParty(shop);
  const { modules } = rolePreset('CASHIER');
  // A cashier with the usual rights except udhaar, to show which bills need credit.
  const noCredit = await shop.addStaff('CASHIER', { permissions: { modules: { ...modules, udhaar: [] } } });
  const entry = { id: randomUUID(), customerId: party.id, lines: [article.grid({ 7: 10, 8: 5 })] };
  const cancelBill = ({ invoice }: SavedBill) =>
    shop.post(`/wholesale/invoices/${invoice.id}/cancel`, { reason: 'Redo' });
  return { shop, article, party, noCredit, entry, cancelBill };
}

test('an order is dispatched in parts at its own rates, its advance first', async () => {
  const { shop, article, party, noCredit, entry, cancelBill } = await arrange();
  const lines = [...entry.lines, article.grid({ 9: 25 })];
  await shop.post('/wholesale/orders', { ...entry, lines, advance: [{ mode: 'CASH', amount: 2_000_00 }] });
  // Raised after the order was saved. The amounts below still come to 630 a pair, which shows that
  // the order keeps its rates.
  await shop.put(`/articles/${article.id}`, { wsp: 900_00 });
  const path = `/wholesale/orders/${entry.id}`;
  const view = () => shop.get<OrderView>(path);
  // 10 + 5 + 25 pairs are pending. Size 9 has 20 in stock for the 25 ordered, so 5 are short and
  // 35 can go.
  expect((await view()).totals).toMatchObject({ pending: 40, shortfall: 5, canDispatch: 35 });

  expect(await codeOf(shop.post(`${path}/dispatch`, pick(1, 11)))).toBe('DISPATCH_QTY_INVALID');
  expect(await codeOf(shop.post(`${path}/dispatch`, pick(9, 1)))).toBe('DISPATCH_QTY_INVALID');
  // Two pairs cost 1,260, which the advance of 2,000 covers, so no credit is needed. The next two
  // would find only 740 left and need udhaar.
  await noCredit.post(`${path}/dispatch`, pick(1, 2));
  expect(await codeOf(noCredit.post(`${path}/dispatch`, pick(1, 2)))).toBe('FORBIDDEN');
  // Eight pairs cost 5,040. The remaining 740 of the advance goes first and 4,300 becomes udhaar.
  const second = await shop.post<SavedBill>(`${path}/dispatch`, pick(1, 8));
  expect(await view()).toMatchObject({ order: { status: 'PARTLY_DISPATCHED' }, advance: { used: 2_000_00 } });
  expect((await overviewOf(shop, party)).balances).toMatchObject({ ADVANCE: 0, UDHAAR: 4_300_00 });
  expect(await shop.get(`${path}/pick-list`)).toMatchObject({ pairs: 30, racks: [{ rack: 'B2' }] });
  expect(await shop.get('/wholesale/reports/pending-orders')).toMatchObject({ totals: { pending: 30, shortfall: 5 } });

  // Cancelling gives the 740 back to the advance and the 8 pairs back to the order, so only the
  // first bill's 2 pairs and 1,260 count.
  await cancelBill(second);
  expect(await view()).toMatchObject({ totals: { dispatched: 2 }, advance: { used: 1_260_00 } });
  const refund = { id: randomUUID(), customerId: party.id, payments: [{ mode: 'CASH', amount: 40_00 }] };
  await shop.post('/customers/refunds', refund);
  // Money refunded to the party counts as used, 1,260 + 40, so the order cannot spend it again.
  expect((await view()).advance).toEqual({ taken: 2_000_00, used: 1_300_00 });
  await shop.post(`${path}/cancel`, { reason: 'Season over' });
  expect((await view()).totals.pending).toBe(0);
  expect(await codeOf(shop.post(`${path}/dispatch`, { id: randomUUID() }))).toBe('ORDER_NOT_OPEN');
  // 2,000 taken less 1,300 used stays with the party as advance after the order is cancelled.
  expect((await overviewOf(shop, party)).balances).toMatchObject({ ADVANCE: 700_00, UDHAAR: 0 });
});

test('an order and a challan are saved at the total that was seen; a later order is billed within a lower MRP', async () => {
  const { shop, article, entry } = await arrange();
  const challan = { ...entry, id: randomUUID(), kind: 'APPROVAL' };
  for (const [path, document] of [
    ['orders', entry],
    ['challans', challan],
  ] as const) {
    // 9,000 is the total without tax and is refused; 9,450 is 15 pairs at 630. The second save
    // uses the same id, so the refused one must not have taken it.
    const save = (expectTotal: number) => shop.post(`/wholesale/${path}`, { ...document, expectTotal });
    expect(await codeOf(save(9_000_00))).toBe('TOTAL_MISMATCH');
    await save(9_450_00);
  }
  await shop.put(`/articles/${article.id}`, { mrp: 525_00 });
  const total = async (path: string) => (await shop.post<SavedBill>(`/wholesale/${path}`, pick(1, 1))).invoice.total;
  // The new MRP includes tax and caps the order's rate, so the pair comes to 525 and not 630.
  expect(await total(`orders/${entry.id}/dispatch`)).toBe(525_00);
  // These pairs left with the sticker of their day.
  expect(await total(`challans/${challan.id}/convert`)).toBe(630_00);
});

test("a challan's pairs leave the stock once, whether they are billed, taken back or cancelled", async () => {
  const { shop, article, noCredit, entry, cancelBill } = await arrange();
  await shop.post('/wholesale/challans', { ...entry, kind: 'APPROVAL' });
  const path = `/wholesale/challans/${entry.id}`;
  // Status, pairs still open on the challan, and stock of size 7, which starts at 20.
  const state = async () => {
    const { challan, totals } = await shop.get<ChallanView>(path);
    return [challan.status, totals.open, await stockOf(shop, article.pair('7'))];
  };
  const sold = () => [...server.inShop(shop, (books) => netSales(books, 'variantId', {})).values()];
  expect(await state()).toEqual(['OPEN', 15, 10]);
  // Goods out on approval have left the stock but are not yet a sale.
  expect(sold()).toEqual([]);

  expect(await codeOf(noCredit.post(`${path}/convert`, pick(1, 4)))).toBe('FORBIDDEN');
  const bill = await shop.post<SavedBill>(`${path}/convert`, pick(1, 4));
  const takeBack = pick(1, 3);
  await shop.post(`${path}/return`, takeBack);
  // The same id again: the 3 pairs come back once, so 15 - 4 - 3 leaves 8 open and the stock is
  // 13, not 16.
  await shop.post(`${path}/return`, takeBack);
  expect(await state()).toEqual(['PARTLY_CLOSED', 8, 13]);
  expect(await shop.get('/wholesale/reports/on-approval')).toMatchObject({ totals: { pairs: 8, value: 4_800_00 } });
  expect(await codeOf(shop.post(`${path}/return`, pick(1, 4)))).toBe('CHALLAN_QTY_INVALID');
  expect(await codeOf(shop.post(`${path}/cancel`, { reason: 'Mistake' }))).toBe('CHALLAN_HAS_BILLS');

  // Without lines, everything still open is taken back: 3 pairs of size 7 and 5 of size 8.
  await shop.post(`${path}/return`, { id: randomUUID() });
  expect(await state()).toEqual(['CLOSED', 0, 16]);
  expect(sold()).toEqual([4]);
  await cancelBill(bill);
  // The 4 billed pairs are open on the challan again. They are still with the party, so the stock
  // stays at 16 until the challan is cancelled.
  expect(await state()).toEqual(['PARTLY_CLOSED', 4, 16]);
  await shop.post(`${path}/cancel`, { reason: 'Mistake' });
  expect(await state()).toEqual(['CANCELLED', 0, 20]);
});
