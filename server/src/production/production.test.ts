/*
 * Runs the production side through its HTTP routes against a test server, with a fresh shop for
 * each case. The karkhana helper plans one order of 20 pairs and stocks 100 square feet of leather
 * at 100_00, and the expected figures build on that. Amounts are in paise and quantities in
 * thousandths, so 120_00 is 120 rupees and 50_000 is 50 units. Steps within a test depend on the
 * ones before them, so moving or changing one shifts the totals that follow. Many writes are sent
 * twice to show that a repeated id books once.
 */
import { randomUUID } from 'node:crypto';
import type { ArticleStock } from '@mirvo/domain/api/articles.ts';
import type { JobWorkView } from '@mirvo/domain/api/production/jobWork.ts';
import type { KarigarStatement, WorkEntry } from '@mirvo/domain/api/production/karigars.ts';
import type { MaterialView, SavedMaterialPurchase } from '@mirvo/domain/api/production/materials.ts';
import type { ProductionOrderView, Wip } from '@mirvo/domain/api/production/orders.ts';
import type { ReportResult } from '@mirvo/domain/api/reports.ts';
import { addDays, todayIst } from '@mirvo/domain/dates.ts';
import { defaultShopSettings } from '@mirvo/domain/newShopSettings.ts';
import { expect, test } from 'vitest';
import { moneyBalances } from '#core/dayBook.ts';
import { supplierBalance } from '#suppliers/account.ts';
import { codeOf, failureOf } from '#testing/apiClient.ts';
import { addKarigar, addMaterial, planOrder } from '#testing/arrangeProduction.ts';
import { testServer } from '#testing/testServer.ts';
import type { ShopOptions } from '#testing/testShop.ts';

const server = testServer();
const cash = (amount: number) => [{ mode: 'CASH', amount }];
const black = (size: string, qty: number) => ({ colour: 'Black', size, qty });
/**
 * Seconds and rejects are counted apart from good pairs, so 8, 1 and 1 account for ten pairs.
 */
const counted = (size: string, good: number, seconds = 0, rejected = 0) => ({
  colour: 'Black',
  size,
  good,
  seconds,
  rejected,
});
/**
 * A day on either side keeps today's bookings inside the period even when midnight passes during a
 * test.
 */
const period = () => ({ from: addDays(todayIst(), -1), to: addDays(todayIst(), 1) });

/**
 * Returns the shop with shortcuts bound to its order and leather. The shortcuts store, view and
 * drawer read afresh at every call, while leather and order keep the state from before the test's
 * own steps.
 */
async function karkhana(options?: ShopOptions) {
  const shop = await server.openShop(options);
  const { article, leather, order } = await planOrder(shop);
  // A plain supplier, needed for purchases and also used to show that such a party is refused as a
  // worker.
  const supplier = await shop.post<{ id: string }>('/suppliers', { name: 'Agra Leather' });
  // Every call gets a new id and a reason unless the body names its own, because the body is
  // spread last. Without a new id, two separate bookings would look like one sent again.
  const post = <T>(path: string, body: object = {}) =>
    shop.post<T>(`/production/${path}`, { id: randomUUID(), reason: 'Mistake', ...body });
  return {
    shop,
    article,
    leather,
    order,
    supplier,
    post,
    /** Sends the same request twice, as a client does after a lost answer. */
    async twice<T>(path: string, body: object) {
      // One id serves both calls and the second answer is returned, so the checks that follow see
      // what a retry is told.
      const id = randomUUID();
      await post(path, { id, ...body });
      return post<T>(path, { id, ...body });
    },
    // Takes whole or part square feet: sqFt(0.5) is 500 thousandths.
    sqFt: (qty: number) => [{ materialId: leather.id, qtyMilli: qty * 1000 }],
    store: async (id = leather.id) => (await shop.get<MaterialView>(`/production/materials/${id}`)).material,
    view: () => shop.get<ProductionOrderView>(`/production/orders/${order.id}`),
    // Reads the cash balance inside the server, without a request. It starts at 0, so money paid
    // out shows as a negative figure.
    drawer: () => server.inShop(shop, moneyBalances).CASH,
  };
}

// The modes differ by the 300_00 of GST on the leather: 5% of 6000_00 joins the stock value in a
// COMPOSITION shop and stays out of it in a REGULAR one.
test.each([
  ['REGULAR', 16_080_00],
  ['COMPOSITION', 16_380_00],
] as const)(
  'a purchase in a %s shop raises the stock value to %i, and its cancellation undoes everything',
  async (gstMode, stockValue) => {
    const { shop, leather, supplier, post, twice, store, drawer } = await karkhana({ settings: { gstMode } });
    const sole = await addMaterial(shop, { name: 'Sole', unit: 'PAIR', openingQtyMilli: 0 });
    // The bill comes to 7900_00: leather 6000_00, its GST 300_00, soles 1500_00 and other charges
    // 100_00. The charges are shared by value, 80_00 to leather and 20_00 to soles, so leather
    // stands at 10_000_00 + 6000_00 + 80_00 in the REGULAR case.
    const bill = {
      supplierId: supplier.id,
      lines: [
        { materialId: leather.id, qtyMilli: 50_000, rate: 120_00, gstRateBp: 500 },
        { materialId: sole.id, qtyMilli: 30_000, rate: 50_00, gstRateBp: 0 },
      ],
      otherCharges: 100_00,
    };
    // One paisa above the total is enough to be refused.
    expect(await codeOf(post('purchases', { ...bill, payments: cash(7900_01) }))).toBe('PAYMENT_EXCEEDS_TOTAL');
    const saved = await twice<SavedMaterialPurchase>('purchases', { ...bill, payments: cash(2000_00) });
    expect(saved).toMatchObject({ purchase: { total: 7900_00 }, supplierBalance: 5900_00 });
    expect(await store()).toMatchObject({ qtyMilli: 150_000, stockValue });
    // 1500_00 and the 20_00 share of charges over 30 pairs is 50.666 rupees, rounded to 50_67.
    expect(await store(sole.id)).toMatchObject({ stockValue: 1520_00, avgCost: 50_67 });

    // This payment names no purchase, yet it counts towards the open bill: 2000_00 and 900_00 make
    // the 2900_00 paid.
    await shop.post(`/suppliers/${supplier.id}/payments`, { id: randomUUID(), payments: cash(900_00) });
    expect(await shop.get('/production/purchases')).toMatchObject([{ total: 7900_00, paid: 2900_00 }]);

    const cancel = () => post(`purchases/${saved.purchase.id}/cancel`);
    // With one sole gone, 29 are left of the 30 bought, so the purchase cannot be taken back. The
    // count of 30_000 puts that one back and lets the cancellation through.
    await twice(`materials/${sole.id}/adjust`, { diffMilli: -1000, reason: 'LOST' });
    expect(await failureOf(cancel())).toMatchObject({ code: 'MATERIAL_SHORT', details: { material: 'Sole' } });
    await post(`materials/${sole.id}/adjust`, { countedMilli: 30_000, reason: 'COUNT' });
    await cancel();
    expect(await codeOf(cancel())).toBe('ALREADY_CANCELLED');
    expect(await store()).toMatchObject({ qtyMilli: 100_000, stockValue: 10_000_00, avgCost: 100_00 });
    expect(await store(sole.id)).toMatchObject({ qtyMilli: 0, stockValue: 0 });
    // Cancelling returns the 2000_00 paid with the bill. The separate 900_00 stays paid, so cash
    // is down by it and the supplier now owes it to the shop.
    expect([drawer(), server.inShop(shop, (context) => supplierBalance(context, supplier.id))]).toEqual([
      -900_00, -900_00,
    ]);
  },
);

test('a bill is entered twice only on purpose, and tells what the material cost that lay there without a rate', async () => {
  const { shop, supplier, post, store } = await karkhana();
  // The opening stock has a quantity but no value, which lets the first priced purchase decide
  // what it is worth.
  const { id } = await addMaterial(shop, { name: 'Lining', openingQtyMilli: 140_000, openingRate: 0 });
  const bill = {
    supplierId: supplier.id,
    billNo: 'AL-7',
    lines: [{ materialId: id, qtyMilli: 50_000, rate: 120_00, gstRateBp: 0 }],
  };
  const { purchase } = await post<SavedMaterialPurchase>('purchases', bill);
  // All 190 units are valued at the new rate: 190 x 120_00 is 22_800_00. Cancelling the purchase
  // takes that value off the opening stock again.
  expect(await store(id)).toMatchObject({ stockValue: 22_800_00, avgCost: 120_00 });
  // The same bill number in other case and spacing, which must still be recognised as a duplicate.
  const again = { ...bill, billNo: 'al - 7' };
  expect(await failureOf(post('purchases', again))).toMatchObject({
    code: 'SUPPLIER_BILL_DUPLICATE',
    details: { number: purchase.number },
  });
  // A cancelled bill no longer blocks its number, so the same bill can be entered again below.
  await post(`purchases/${purchase.id}/cancel`);
  expect(await store(id)).toMatchObject({ qtyMilli: 140_000, stockValue: 0 });

  const { purchase: first } = await post<SavedMaterialPurchase>('purchases', bill);
  await post('purchases', { ...again, allowDuplicateBill: true });
  // Of 140 + 50 + 50 units, 50 go back. The second purchase alone still gives the opening stock
  // its rate.
  await post(`purchases/${first.id}/cancel`);
  expect(await store(id)).toMatchObject({ qtyMilli: 190_000, avgCost: 120_00 });

  // A rate typed ten times too high is noticed once much of the material is used.
  const buy = (rate: number) =>
    post<SavedMaterialPurchase>('purchases', {
      supplierId: supplier.id,
      lines: [{ materialId: id, qtyMilli: 200_000, rate, gstRateBp: 0 }],
    });
  const wrong = await buy(1200_00);
  // Only 240 of 390 units remain, fewer than would show the wrong rate untouched, but enough to
  // give back the 200 being cancelled.
  await post(`materials/${id}/adjust`, { diffMilli: -150_000, reason: 'OTHER' });
  await post(`purchases/${wrong.purchase.id}/cancel`);
  expect(await store(id)).toMatchObject({ qtyMilli: 40_000, avgCost: 120_00 });
  const { totals } = await shop.get<ReportResult>('/reports/net-profit');
  // The 150 units written off end up costing 120_00 each, although they left the store while the
  // wrong purchase was still raising the average.
  expect(totals?.netProfit).toBe(-150 * 120_00);
});

test('an order bears its material, wages and job charges, and finishes into stock at that cost', async () => {
  const { shop, article, leather, order, supplier, post, twice, sqFt, store, view } = await karkhana();
  // The worker's own cutting rate prices the work below, which names no rate: 10 pairs earn
  // 100_00.
  const ramu = await addKarigar(shop, { rates: [{ stage: 'CUTTING', ratePaise: 10_00 }] });
  await twice(`orders/${order.id}/issue`, { lines: sqFt(40) });
  // A dearer purchase between issue and return lifts the average to 150_00, which shows at what
  // rate returned leather comes back.
  await post('purchases', {
    supplierId: supplier.id,
    lines: [{ materialId: leather.id, qtyMilli: 60_000, rate: 200_00, gstRateBp: 0 }],
  });
  await twice(`orders/${order.id}/return`, { lines: sqFt(4) });
  // The 4 returned come back at the 100_00 they were issued for: 18_000_00 + 400_00. At the
  // current average it would have been 600_00.
  expect(await store()).toMatchObject({ qtyMilli: 124_000, stockValue: 18_400_00 });

  await twice('work', { karigarId: ramu.id, orderId: order.id, stage: 'CUTTING', sizes: [black('7', 10)] });
  await twice(`orders/${order.id}/progress`, { stage: 'LASTING', cells: [black('7', 4), black('8', 1)] });
  const { job } = await post<JobWorkView>('job-work', {
    workerId: ramu.id,
    orderId: order.id,
    process: 'STITCHING',
    ratePaise: 20_00,
    pairs: [black('7', 6)],
  });
  // The count covers 17 of the 20 pairs: 15 good, 1 second and 1 rejected.
  const finish = () => post(`orders/${order.id}/finish`, { lines: [counted('7', 8, 1, 1), counted('8', 7)] });
  expect(await codeOf(finish())).toBe('ORDER_JOBS_OPEN');
  // Five received and one rejected account for the six pairs sent, so the challan no longer holds
  // up the finish. The rejected pair earns nothing, leaving a charge of 5 x 20_00.
  await twice(`job-work/${job.id}/receive`, { pairs: [{ colour: 'Black', size: '7', received: 5, rejected: 1 }] });
  const { wip } = await view();
  // Nine pairs of size 8 have not begun. Of the ten in size 7, five are at cutting, one at
  // stitching and four at lasting, where the single size 8 makes five. Together they are still 20.
  expect([wip.notStarted, ...wip.stages.map((stage) => stage.at)]).toEqual([9, 5, 1, 5, 0, 0]);

  await finish();
  expect(await codeOf(finish())).toBe('ORDER_DONE');
  // Material is 36 x 100_00, labour 100_00 of wages and 100_00 of job charges, and overhead 5_00
  // for each of 17 pairs. The sum of 3885_00 over 15 good pairs is 259_00.
  expect(await view()).toMatchObject({
    cost: {
      estCostPerPair: 235_00,
      materialCost: 3600_00,
      labourCost: 200_00,
      overheadCost: 85_00,
      costPerPair: 259_00,
    },
    requirement: [{ standardMilli: 34_000, wasteMilli: 2000 }],
  });
  const stock = await shop.get<ArticleStock>(`/articles/${article.id}`);
  // Stock spreads the same 3885_00 over 16 pairs, because the second is kept too: 242_81 after
  // rounding. The total of 15 counts good pairs alone.
  expect([stock.total, stock.rows[0]?.cells[0]?.seconds, stock.article.cost]).toEqual([15, 1, 242_81]);
  // One reject in 17 pairs is 588 basis points. The margin is what remains of a wholesale price of
  // 500_00.
  expect(await shop.get('/production/reports/cost-per-pair', period())).toMatchObject({
    rows: [{ costPerPair: 259_00, rejectBp: 588, marginWsp: 241_00 }],
  });
  // The floor figure is what was issued before the return of 4, and consumption is what remained
  // after it.
  expect(await shop.get('/production/reports/consumption', period())).toMatchObject({
    rows: [{ floorMilli: 40_000, consumedMilli: 36_000, value: 3600_00 }],
  });

  // The next order is finished without its material.
  const next = await post<ProductionOrderView>('orders', { articleId: article.id, grid: order.grid });
  // These pairs have no material booked, so their low cost must not pull down the cost of the
  // article.
  await post(`orders/${next.order.id}/finish`, { lines: [counted('7', 10)] });
  expect((await shop.get<ArticleStock>(`/articles/${article.id}`)).article.cost).toBe(242_81);
});

test('an order is finished once its material is back, and its cost follows what is corrected later', async () => {
  const { shop, article, order, post, sqFt, store, view } = await karkhana();
  const { id: ramu } = await addKarigar(shop);
  const work = { karigarId: ramu, orderId: order.id, stage: 'CUTTING', ratePaise: 10_00 };
  await post('work', { ...work, pairs: 10 });
  // Books 900_00 of wages too many on purpose. It is cancelled after the finish to see whether the
  // cost follows.
  const mistake = await post<WorkEntry>('work', { ...work, pairs: 90 });
  const { job } = await post<JobWorkView>('job-work', { workerId: ramu, orderId: order.id, materials: sqFt(50) });

  const finish = (date?: string) => post(`orders/${order.id}/finish`, { lines: [counted('7', 10)], date });
  expect(await codeOf(finish())).toBe('ORDER_MATERIAL_OUTSIDE');
  // The receipt is dated before the order existed, which is refused like the finish with the same
  // date below.
  const back = { materialsReturned: sqFt(40), date: '2019-04-01' };
  expect(await codeOf(post(`job-work/${job.id}/receive`, back))).toBe('WORK_DATE_INVALID');
  await post(`job-work/${job.id}/receive`, { materialsReturned: sqFt(40) });
  // Closing settles the 10 square feet that did not come back, so they count as used and the order
  // can be finished.
  await post(`job-work/${job.id}/close`);
  expect(await codeOf(finish('2019-04-01'))).toBe('WORK_DATE_INVALID');
  await finish();
  // 90 square feet are left in the store. Ten pairs bear 1000_00 of leather, 1000_00 of wages and
  // 50_00 of overhead, which is 205_00 each.
  expect([(await store()).stockValue, (await view()).cost?.costPerPair]).toEqual([9000_00, 205_00]);

  await post(`work/${mistake.id}/cancel`);
  // Without the 900_00 the sum is 1150_00, so a pair costs 115_00. The cost on the article has to
  // move along with the order's.
  expect((await view()).cost).toMatchObject({ labourCost: 100_00, costPerPair: 115_00 });
  expect((await shop.get<ArticleStock>(`/articles/${article.id}`)).article.cost).toBe(115_00);
});

test('pairs do not bear the leather that a job worker lost and paid for', async () => {
  const { shop, order, post, sqFt, view } = await karkhana();
  const { id: workerId } = await addKarigar(shop);
  const { job } = await post<JobWorkView>('job-work', { workerId, orderId: order.id, materials: sqFt(50) });
  // The worker pays the full value of the 40 lost, so the pairs bear just the 10 that were used:
  // 5000_00 less 4000_00 over ten pairs. The recovery exceeds labour, which therefore shows 0.
  await post(`job-work/${job.id}/close`, { materialShort: sqFt(40), deductPaise: 4000_00 });
  await post(`orders/${order.id}/finish`, { lines: [counted('7', 10)], overheadPaise: 0 });
  expect((await view()).cost).toMatchObject({ materialCost: 1000_00, labourCost: 0, costPerPair: 100_00 });
});

test('net profit tells what the karkhana gained or lost, and its overhead once', async () => {
  const { shop, article, leather, order, post, sqFt } = await karkhana();
  const { id: karigarId } = await addKarigar(shop);
  const work = { karigarId, stage: 'CUTTING', pairs: 10, ratePaise: 10_00 };
  // Both helpers correct stock outside any order, one for leather by a difference and the other
  // for finished pairs by a new count.
  const correct = (diffMilli: number) => post(`materials/${leather.id}/adjust`, { diffMilli, reason: 'COUNT' });
  const pair = article.pair('7');
  const count = (qty: number) =>
    shop.post('/stock/set', { reason: 'LOST', cells: [{ variantId: pair.variantId, qty }] });

  // Makes a batch that costs 1150_00: leather 1000_00, wages 100_00 and overhead 50_00. A given
  // order id is used as it is, otherwise a new order is planned.
  async function make(good: number, rejected: number, orderId?: string) {
    const made = { articleId: article.id, grid: order.grid };
    const id = orderId ?? (await post<ProductionOrderView>('orders', made)).order.id;
    await post(`orders/${id}/issue`, { lines: sqFt(10) });
    await post('work', { ...work, orderId: id });
    await post(`orders/${id}/finish`, { lines: [counted('7', good, 0, rejected)], overheadPaise: 50_00 });
  }
  // Five square feet worth 500_00 are lost and 200_00 is recovered, a net loss of 300_00.
  async function loseLeather(orderId?: string) {
    const { job } = await post<JobWorkView>('job-work', { workerId: karigarId, orderId, materials: sqFt(5) });
    await post(`job-work/${job.id}/close`, { deductPaise: 200_00 });
  }
  // Each row holds a label, an action and the change in net profit it should bring. The rows run
  // in order on one shop, and the later finds depend on how much the earlier rows lost.
  const steps: [string, () => Promise<unknown>, number][] = [
    [
      'rent',
      () => shop.post('/accounts/expenses', { id: 'rent', category: 'Rent', amount: 50_00, mode: 'CASH' }),
      -50_00,
    ],
    ['ten pairs, which bear that rent', () => make(10, 0, order.id), 50_00],
    ['only rejects', () => make(0, 10), -1100_00],
    ['a job worker lost leather, and paid some of it', () => loseLeather(), -300_00],
    ['leather spoilt', () => correct(-3000), -300_00],
    ['some of it found again', () => correct(1000), 100_00],
    ['more found than was lost', () => correct(9000), 200_00],
    ['two pairs stolen', () => count(8), -230_00],
    ['one found again', () => count(9), 115_00],
    ['more pairs than the shop knew of', () => count(30), 115_00],
  ];
  // The report gives a running total, so each step is judged by its difference from the one
  // before.
  let before = 0;
  for (const [what, take, change] of steps) {
    await take();
    const { netProfit } = (await shop.get<ReportResult>('/reports/net-profit')).totals ?? {};
    // The label is passed as the message, so a failure names the step.
    expect(Number(netProfit) - before, what).toBe(change);
    before = Number(netProfit);
  }

  // A few dear pairs share what they cost with all others.
  await make(2, 0);
  // The two pairs cost 1150_00 together. With 30 pairs at 115_00 that makes 4600_00 over 32, or
  // 143_75 each.
  expect((await shop.get<ArticleStock>(`/articles/${article.id}`)).article.cost).toBe(143_75);
});

test('pairs at a stage that the shop no longer uses stay there on the board', async () => {
  const { shop, order, post } = await karkhana();
  // Eight pairs reach cutting and six of them go on to stitching, leaving two behind.
  await post(`orders/${order.id}/progress`, { stage: 'CUTTING', cells: [black('7', 8)] });
  await post(`orders/${order.id}/progress`, { stage: 'STITCHING', cells: [black('7', 6)] });
  // Removes the stage from the shop's settings while six pairs stand at it. The order keeps the
  // stages it was created with.
  const productionStages = defaultShopSettings().productionStages?.filter(({ code }) => code !== 'STITCHING');
  await shop.put('/shops/current/settings', { productionStages });
  const { notStarted, stages } = await shop.get<Wip>('/production/wip');
  // The dropped stage keeps its place between cutting and the stage that now follows cutting in
  // the settings, and its six pairs do not fall back to cutting.
  expect([notStarted, stages.slice(0, 3).map(({ code, at }) => [code, at])]).toEqual([
    12,
    [
      ['CUTTING', 2],
      ['STITCHING', 6],
      [productionStages?.[1]?.code, 0],
    ],
  ]);
});

test('what cannot be is refused, and books nothing', async () => {
  const { shop, article, leather, order, supplier, post, sqFt, store, view } = await karkhana();
  const { id: ramu } = await addKarigar(shop);
  const at = `orders/${order.id}`;
  const work = { karigarId: ramu, orderId: order.id, stage: 'CUTTING' };
  // Each row is the expected code, the path and the body. The rows share one shop and nothing may
  // be booked, so every row must hold against the untouched order and stock.
  const cases: [string, string, object][] = [
    ['MATERIAL_NAME_TAKEN', 'materials', { name: 'BLACK leather', kind: 'UPPER', unit: 'KG' }],
    ['MATERIAL_HAS_MOVES', `materials/${leather.id}/opening`, { qtyMilli: 1, rate: 0 }],
    ['MATERIAL_QTY_INVALID', `materials/${leather.id}/adjust`, { countedMilli: 100_000, reason: 'COUNT' }],
    ['MATERIAL_SHORT', `${at}/issue`, { lines: [...sqFt(60), ...sqFt(41)] }],
    ['RETURN_EXCEEDS_ISSUE', `${at}/return`, { lines: sqFt(1) }],
    ['DATE_IN_FUTURE', `${at}/issue`, { lines: sqFt(1), date: '2999-01-01' }],
    ['ORDER_EMPTY', 'orders', { articleId: article.id, grid: [{ colour: 'Black', sizes: { 7: 0 } }] }],
    ['SIZE_INVALID', 'orders', { articleId: article.id, grid: [{ colour: 'Black', sizes: { 3: 1 } }] }],
    ['STAGE_EXCEEDS', `${at}/progress`, { stage: 'CUTTING', cells: [black('7', -1)] }],
    ['CELL_REPEATED', `${at}/finish`, { lines: [counted('7', 6), counted('7', 6)] }],
    ['FINISH_EXCEEDS', `${at}/finish`, { lines: [counted('7', 9, 2)] }],
    ['STAGE_EXCEEDS', 'work', { ...work, sizes: [black('7', 11)] }],
    ['CELL_NOT_IN_ORDER', 'work', { ...work, sizes: [black('9', 1)] }],
    ['STAGE_INVALID', 'work', { ...work, stage: 'SINGING', pairs: 1 }],
    ['NOT_A_KARIGAR', 'work', { ...work, karigarId: supplier.id, pairs: 1 }],
    ['JOB_EMPTY', 'job-work', { workerId: ramu }],
    ['ARTICLE_REQUIRED', 'job-work', { workerId: ramu, pairs: [black('7', 1)] }],
    [
      'JOB_EXCEEDS_ORDER',
      'job-work',
      { workerId: ramu, orderId: order.id, materials: sqFt(1), pairs: [black('7', 11)] },
    ],
  ];
  // The path is compared together with the code, so a failure shows which row broke.
  for (const [code, path, body] of cases) expect([path, await codeOf(post(path, body))]).toEqual([path, code]);
  expect(await codeOf(shop.put(`/production/materials/${leather.id}`, { ...leather, unit: 'KG' }))).toBe(
    'MATERIAL_UNIT_LOCKED',
  );
  // The whole material is compared, not just its quantity. The order must still be PLANNED
  // although several refused requests pass through the step that starts it.
  expect(await store()).toEqual(leather);
  expect(await view()).toMatchObject({ order: { status: 'PLANNED' }, work: [], jobs: [] });

  // With the production line switched off, even starting a valid order is refused.
  await shop.put('/shops/current/settings', {
    lines: { retail: true, wholesale: false, production: false, repair: false },
  });
  expect(await codeOf(post(`${at}/start`))).toBe('LINE_OFF');
});

test('an order is cancelled only after its challans, material and work are undone', async () => {
  const { shop, leather, order, post, sqFt, store, view } = await karkhana();
  const ramu = await addKarigar(shop);
  await post(`orders/${order.id}/issue`, { lines: sqFt(3) });
  const work = await post<{ id: string }>('work', {
    karigarId: ramu.id,
    orderId: order.id,
    stage: 'CUTTING',
    sizes: [black('7', 2)],
  });
  const { job } = await post<JobWorkView>('job-work', { workerId: ramu.id, orderId: order.id, materials: sqFt(5) });
  // Each row names the refusal that comes next and the request that removes its cause. The order
  // follows the checks of the cancellation: challans, floor material, then work.
  const undoing: [string, string, object?][] = [
    ['ORDER_HAS_JOBS', `job-work/${job.id}/cancel`],
    ['ORDER_HAS_MATERIAL', `orders/${order.id}/return`, { lines: sqFt(3) }],
    ['ORDER_HAS_WORK', `work/${work.id}/cancel`],
  ];
  for (const [code, path, body] of undoing) {
    expect(await codeOf(post(`orders/${order.id}/cancel`))).toBe(code);
    await post(path, body);
  }
  await post(`orders/${order.id}/cancel`);
  // The 3 returned and the 5 from the cancelled challan restore the leather exactly, value
  // included.
  expect(await store()).toEqual(leather);
  expect(await view()).toMatchObject({ order: { status: 'CANCELLED' }, wip: { notStarted: 20 } });
});

test('a closed challan leaves its order free for other pairs, and to be cancelled', async () => {
  const { shop, order, post, sqFt, view } = await karkhana();
  const job = { workerId: (await addKarigar(shop)).id, orderId: order.id, pairs: [black('7', 10)] };
  const { id } = (await post<JobWorkView>('job-work', { ...job, materials: sqFt(40) })).job;
  // All 40 square feet needed went out on the challan. Nothing is pending, and nothing counts as
  // used on the floor, from where it could be returned.
  expect((await view()).requirement).toMatchObject([{ consumedMilli: 0, pendingMilli: 0 }]);
  const rejected = { colour: 'Black', size: '7', received: 7, rejected: 1 };
  await post(`job-work/${id}/receive`, { pairs: [rejected] });
  await post(`job-work/${id}/close`);
  // The 7 good pairs still count against the order's 10, while the rejected one and the 2 that
  // never came back do not. That leaves room for 3, so 4 is refused.
  expect(await codeOf(post('job-work', { ...job, pairs: [black('7', 4)] }))).toBe('JOB_EXCEEDS_ORDER');
  const anew = await post<JobWorkView>('job-work', { ...job, pairs: [black('7', 3)] });
  expect(await codeOf(post(`orders/${order.id}/cancel`))).toBe('ORDER_HAS_JOBS');
  // This challan is closed with nothing received, and the order can still be cancelled, since a
  // closed challan counts as settled.
  await post(`job-work/${anew.job.id}/close`);
  await post(`orders/${order.id}/cancel`);
});

test("a worker's statement adds up over wages, job work, a loss and cancelled money", async () => {
  // A single stage at 8_00 gives the shop's own rate for work and job pairs that name none.
  const { shop, article, post, twice, sqFt, drawer } = await karkhana({
    settings: { productionStages: [{ code: 'CUTTING', name: 'Cutting', ratePaise: 8_00 }] },
  });
  const { id } = await addKarigar(shop);
  const work = { karigarId: id, stage: 'CUTTING', pairs: 10 };
  // Dated before the period, so its 10 x 8_00 shows up as the opening balance and not as earnings.
  await post('work', { ...work, date: addDays(todayIst(), -5) });
  await post('work', { ...work, ratePaise: 12_00 });
  // Booked and cancelled at once. It must not appear in the earnings or in the pairs by stage.
  await post(`work/${(await post<{ id: string }>('work', work)).id}/cancel`);

  const { job } = await post<JobWorkView>('job-work', {
    workerId: id,
    articleId: article.id,
    process: 'CUTTING',
    pairs: [black('7', 5)],
    materials: sqFt(10),
  });
  const receive = (received: number) =>
    post(`job-work/${job.id}/receive`, { pairs: [{ colour: 'Black', size: '7', received, rejected: 0 }] });
  // Sent twice but added once, so the challan holds 5 + 2 pairs. After 4 are received, 3 are left.
  await twice(`job-work/${job.id}/issue`, { pairs: [black('7', 2)] });
  await receive(4);
  expect(await failureOf(receive(4))).toMatchObject({ code: 'RECEIPT_EXCEEDS_BALANCE', details: { pairsLeft: 3 } });
  expect(await codeOf(post(`job-work/${job.id}/cancel`))).toBe('JOB_HAS_RECEIPTS');
  // 11 square feet cannot be missing when 10 were sent.
  expect(await codeOf(post(`job-work/${job.id}/close`, { materialShort: sqFt(11) }))).toBe('SHORTAGE_EXCEEDS_ISSUE');
  await post(`job-work/${job.id}/close`, { deductPaise: 15_00 });
  expect(await codeOf(receive(1))).toBe('JOB_CLOSED');

  const mistake = randomUUID();
  // The cancelled payment has to vanish from the totals and from the cash drawer, while the
  // advance after it counts once despite being sent twice.
  await post(`karigars/${id}/payments`, { id: mistake, kind: 'PAYMENT', payments: cash(999_00) });
  await post(`karigars/payments/${mistake}/cancel`);
  await twice(`karigars/${id}/payments`, { kind: 'ADVANCE', payments: cash(50_00) });

  const statement = await shop.get<KarigarStatement>(`/production/karigars/${id}/statement`, period());
  // Earned is 10 x 12_00 and 4 job pairs at 8_00. Closing is 80_00 + 152_00 - 50_00 - 15_00, and
  // the 14 pairs are 10 from daily work and 4 from the challan.
  expect(statement).toMatchObject({
    opening: 80_00,
    earned: 152_00,
    advances: 50_00,
    paid: 0,
    recovered: 15_00,
    closing: 167_00,
    byStage: [{ pairs: 14, amount: 152_00 }],
  });
  expect(statement.entries.filter((entry) => entry.paymentId && !entry.cancelled)).toMatchObject([{ type: 'ADVANCE' }]);
  expect(drawer()).toBe(-50_00);
});

test('staff who may not see cost are sent no money figure and may name none', async () => {
  const { shop, article, leather, order, post, sqFt } = await karkhana();
  const { id } = await addKarigar(shop, { rates: [{ stage: 'CUTTING', ratePaise: 10_00 }] });
  // Names no rate, so the one on the worker's card applies. The keeper sends the same work below
  // with a rate of its own.
  const work = { karigarId: id, orderId: order.id, stage: 'CUTTING', pairs: 1 };
  await post('work', work);
  const { job } = await post<JobWorkView>('job-work', {
    workerId: id,
    orderId: order.id,
    process: 'CUTTING',
    materials: sqFt(0.5),
  });
  await post(`job-work/${job.id}/receive`, { materialsReturned: sqFt(0.1), charges: 7_00 });
  await post(`job-work/${job.id}/close`);
  // Finishing fills in the actual cost too, so the answers have more money figures that could
  // leak.
  await post(`orders/${order.id}/finish`, { lines: [counted('7', 1)] });

  // May view and create in production but is given no right to see cost.
  const keeper = await shop.addStaff('STOCK_KEEPER', { permissions: { modules: { production: ['view', 'create'] } } });
  const paths = [
    'materials',
    `materials/${leather.id}`,
    'boms',
    `boms/${article.id}`,
    'orders',
    `orders/${order.id}`,
    'karigars',
    `karigars/${id}`,
    'work',
    'job-work/outside',
    `job-work/${job.id}`,
    'reports/register',
    'reports/consumption',
  ];
  for (const path of paths) {
    // Keys ending in Milli or wastageBp are passed over, and smaller numbers such as pair counts
    // do not match. An amount below 5_00 would slip through as well, so keep the money booked in
    // this test above that.
    const answer = JSON.stringify(await keeper.get(`/production/${path}`, period()));
    // Apart from quantities of material, every figure of 500 or more in this shop is money.
    expect([path, answer.match(/"\w+(?<!Milli|wastageBp)":-?([5-9]\d\d|\d{4,})/g)]).toEqual([path, null]);
  }
  // A rate of one paisa is refused because it names money at all. The order is left out as it is
  // already finished, and the new id keeps this from being taken for a repeat.
  expect(
    await codeOf(keeper.post('/production/work', { ...work, id: randomUUID(), orderId: undefined, ratePaise: 1 })),
  ).toBe('FORBIDDEN');
});
