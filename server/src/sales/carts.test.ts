/*
 * Covers what happens at the counter around a bill: estimates, held carts, add-ons, shortages and
 * lost sales. An estimate is turned into a cart by its convert route, and the cart becomes a bill
 * only when it is sent as a sale that names the estimate. The tests change prices, stock or status
 * between those steps and check what the cart, the estimate and the next request then say.
 */
import type { Estimate } from '@mirvo/domain/api/invoices.ts';
import type { Location } from '@mirvo/domain/api/masters.ts';
import type { SaveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import { expect, test } from 'vitest';
import { failureOf } from '#testing/apiClient.ts';
import { addArticle, saleOf, sell, stockOf } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import { OWNER_PIN } from '#testing/testShop.ts';

const server = testServer();

test('an estimate moves nothing, is billed once at the prices of the day, and reopens when its bill is cancelled', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const { id } = await shop.post<Estimate>(
    '/sales/estimates',
    saleOf([{ ...shoe.pair(), discount: 50_00 }], { customer: { name: 'Ravi' } }),
  );
  // Converting only builds the cart and leaves the estimate open, so it can be called again after
  // each change.
  const convert = () =>
    shop.post<{ cart: Partial<SaveInvoiceRequest>; priceChanged: boolean }>(`/sales/estimates/${id}/convert`);
  expect(await stockOf(shop, shoe.pair())).toBe(5);
  expect(await convert()).toMatchObject({
    priceChanged: false,
    estimate: { customer: { name: 'Ravi' } },
  });

  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1100_00, keepOldSticker: false });
  const { cart, priceChanged } = await convert();
  // The cart still carries the quoted 1,000, but the bill is priced afresh: 1,100 less the
  // discount of 50 is 1,050. priceChanged is what tells the counter of the difference.
  expect(cart.lines).toMatchObject([{ discount: 50_00, unitPrice: 1000_00 }]);
  const { invoice } = await sell(shop, [], { ...cart, estimateId: id });
  expect([priceChanged, invoice.total]).toEqual([true, 1050_00]);
  expect(await shop.get('/sales/estimates', { q: 'ravi' })).toMatchObject({ rows: [{ id, status: 'CONVERTED' }] });
  expect(await shop.get(`/sales/estimates/${id}`)).toMatchObject({ invoiceNo: invoice.number });
  expect(await failureOf(sell(shop, [], { ...cart, estimateId: id }))).toMatchObject({
    code: 'ESTIMATE_NOT_OPEN',
    details: { status: 'CONVERTED' },
  });

  // Cancelling the bill reopens the estimate, which can then be cancelled itself. The last
  // conversion is refused for that new status, CANCELLED, and no longer for CONVERTED.
  await shop.post(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Mistake' });
  await shop.post(`/sales/estimates/${id}/cancel`, { reason: 'Not wanted' });
  expect((await failureOf(convert())).details).toEqual({ status: 'CANCELLED' });
});

test('an estimate loads with a size that has gone since, and with the old stickers that its pairs kept', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const { id } = await shop.post<Estimate>('/sales/estimates', saleOf([shoe.pair('7'), shoe.pair('8')]));
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1100_00, keepOldSticker: true });
  const convert = () => shop.post<{ cart: Partial<SaveInvoiceRequest> }>(`/sales/estimates/${id}/convert`);
  // Every pair in stock still bears the old sticker, so both lines keep the quoted price and
  // nothing has changed.
  expect(await convert()).toMatchObject({ priceChanged: false, cart: { lines: [{ oldMrp: true }, { oldMrp: true }] } });

  // A new pair has come, and any of them may be the one that is sold.
  const { id: locationId } = await shop.post<Location>('/catalog/locations', { name: 'Godown' });
  // Size 7 now has a pair without the old sticker. The old price no longer holds for whichever
  // pair is picked, so its line loses oldMrp, while size 8 keeps it.
  const cells = [{ variantId: shoe.pair('7').variantId, qty: 1 }];
  await shop.post('/stock/set', { reason: 'OPENING', locationId, cells });
  expect(await convert()).toMatchObject({ priceChanged: true, cart: { lines: [{ oldMrp: false }, { oldMrp: true }] } });

  await sell(shop, [{ ...shoe.pair('8'), qty: 5 }]);
  await shop.put(`/articles/variants/${shoe.pair('8').variantId}`, { active: false });
  const { cart } = await convert();
  // The conversion itself still succeeds with the inactive size. It is the preview that refuses,
  // and it names the article and size so that the counter knows which line to drop.
  expect(await failureOf(shop.post('/sales/preview', { ...cart, id: 'cart' }))).toMatchObject({
    details: { articleNo: shoe.articleNo, size: '8' },
  });
});

test('a held bill is listed for its holder and handed to one counter only', async () => {
  const shop = await server.openShop();
  const cashier = await shop.addStaff('CASHIER');
  const hold = { id: 'cart-1', cart: { items: [{ qty: 2 }] }, pairs: 2, total: 100 };
  await shop.post('/sales/holds', hold);
  // Sending the same hold again replaces it under its id, and the list below has it once.
  await shop.post('/sales/holds', hold);

  expect([await shop.get('/sales/holds', { mine: 1 }), await cashier.get('/sales/holds', { mine: 1 })]).toMatchObject([
    [{ id: 'cart-1' }],
    [],
  ]);
  // The same owner on a second device, so what follows depends on the counter and not on the
  // person.
  const other = await shop.signIn(shop.staff.id, OWNER_PIN, await shop.pairDevice());
  const resume = () => shop.post('/sales/holds/cart-1/resume');
  // The counter that took the cart may ask again and gets the same answer, as after a lost reply.
  // The other counter is refused from then on.
  expect([await resume(), await resume()]).toEqual([{ cart: hold.cart }, { cart: hold.cart }]);
  expect((await failureOf(other.post('/sales/holds/cart-1/resume'))).code).toBe('HOLD_GONE');
  expect(await other.get('/sales/holds')).toEqual([]);
  await shop.delete('/sales/holds/cart-1');
  expect((await failureOf(resume())).code).toBe('HOLD_GONE');
});

test('the counter is told of add-ons in stock and of shortages, and notes what it could not sell', async () => {
  const shop = await server.openShop();
  const accessory = (name: string, stock: number) =>
    addArticle(shop, { name, stock, kind: 'ACCESSORY', sizes: ['FREE'], mrp: 99_00 });
  const [socks, polish] = [await accessory('Socks', 3), await accessory('Polish', 0)];
  const shoe = await addArticle(shop, { addOnIds: [socks.id, polish.id] });
  const pair = shoe.pair();

  // Both accessories are linked to the shoe, but Polish has no stock and is left out.
  expect(await shop.get('/sales/addons', { variantIds: pair.variantId })).toMatchObject([
    { name: 'Socks', variants: [{ barcode: socks.pair().barcode }] },
  ]);
  // Two lines of three want six of the same pair. Each fits the five in stock, so the shortage
  // appears only when they are added up, and it is reported once.
  expect(
    await shop.post('/sales/preview', saleOf([{ ...pair, qty: 3 }, { ...pair, qty: 3 }, socks.pair()])),
  ).toMatchObject({ shortages: [{ size: '7', available: 5 }] });
  await shop.post('/lost-sales', { reason: 'NO_SIZE', articleId: shoe.id, size: '11' });
  expect(await shop.get('/lost-sales')).toMatchObject([{ articleNo: shoe.articleNo, status: 'OPEN' }]);
});
