/*
 * Checks incentive pay through a test server: rules, targets, statements, the leaderboard and
 * payouts are driven over the shop's API, with a few steps that go straight to the books. The
 * clock is set to 15 June 2026 before each test, and a test that needs another day moves it and
 * signs in again. Several tests save rules, sell pairs for one salesman and compare the month's
 * statement with sums worked out by hand. Money is in paise, with an underscore before the last
 * two digits, so 20_00 is ₹20.
 */
import { randomUUID } from 'node:crypto';
import type {
  IncentiveBoard,
  IncentivePayout,
  IncentiveRule,
  IncentiveStatement,
  SaveIncentiveRuleRequest,
} from '@mirvo/domain/api/incentives.ts';
import { beforeEach, expect, it } from 'vitest';
import { setStock } from '#articles/setStock.ts';
import { moneyBalances } from '#core/dayBook.ts';
import { bookExchange, returnOf } from '#testing/afterSales.ts';
import { failureOf, type ApiClient } from '#testing/apiClient.ts';
import { addArticle, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import { OWNER_PIN } from '#testing/testShop.ts';

const server = testServer();
const month = '2026-06';
beforeEach(() => server.setClock('2026-06-15T06:00Z'));

/**
 * The helpers read `shop` at each call, so a test that signs in again can copy the new session
 * onto that same object and go on using them.
 */
async function shopWithSalesman() {
  const shop = await server.openShop();
  const ravi = await shop.addStaff('SALESMAN', { name: 'Ravi' });
  const staffId = ravi.staff.id;
  // ₹1,000 before 5 % GST.
  const shoe = await addArticle(shop, { mrp: 1050_00 });
  return {
    shop,
    ravi,
    staffId,
    shoe,
    addRule: (rule: SaveIncentiveRuleRequest) => shop.post<IncentiveRule>('/incentives/rules', rule),
    // The sale is credited to Ravi unless the test names somebody else.
    sellPairs: ({ variantId }: { variantId: string }, qty = 1, salesmanId = staffId) =>
      sell(shop, [{ variantId, qty, salesmanId }]),
    statement: (of = month) => shop.get<IncentiveStatement>('/incentives/statement', { staffId, month: of }),
  };
}

it('pays each pair its best base rule, every rule on top, and the flat percentage', async () => {
  const { shop, staffId, shoe, addRule, sellPairs, statement } = await shopWithSalesman();
  const old = await addArticle(shop, { mrp: 1050_00, stock: 0, status: 'CLEARANCE' });
  const polish = await addArticle(shop, { kind: 'ACCESSORY', sizes: ['FREE'], mrp: 105_00 });
  const cells = [{ variantId: old.pair('8').variantId, qty: 1 }];
  server.inShop(shop, (books) => setStock(books.at('2026-03-01'), { reason: 'OPENING', cells }));
  // The count rises from one to two on 1 June. On 15 June the first pair is 106 days old and
  // passes the 90 of the aged rule, while the found one is only 14 days old. The pair sold below
  // still earns that rule.
  const found = cells.map((cell) => ({ ...cell, qty: 2 }));
  server.inShop(shop, (books) => setStock(books.at('2026-06-01'), { reason: 'FOUND', cells: found }));
  await shop.put(`/staff/${staffId}`, { name: 'Ravi', incentiveBp: 100 });
  // This rule appears nowhere in the result: of the base rules only one pays for a pair, and ₹20
  // beats ₹2.50.
  await addRule({ name: 'Less', value: 2_50 });
  await addRule({ name: 'Every pair', value: 20_00 });
  // A percentage is in basis points: 150 is 1.5 %, which makes ₹15 on ₹1,000. With its priority of
  // 1 it is paid instead of the ₹20 of "Every pair", so the larger amount does not win here.
  await addRule({ name: 'Clearance', scope: 'CLEARANCE', kind: 'PERCENT', value: 150, priority: 1 });
  await addRule({ name: 'Old', scope: 'AGED', agedDays: 90, value: 50_00, stackable: true });
  await addRule({ name: 'Odd', scope: 'ODD_SIZE', value: 5_00, stackable: true });
  // This rule is switched off and the next ended yesterday. Either would show at once, as its ₹99
  // is more than any other rule pays.
  await addRule({ name: 'Off', value: 99_00, active: false });
  await addRule({ name: 'Over', value: 99_00, toDate: '2026-06-14' });
  for (const pair of [shoe.pair('8'), shoe.pair('9'), old.pair('8'), polish.pair()]) await sellPairs(pair);
  // By then size 9 was the biggest.
  await shop.put(`/articles/${shoe.id}`, { sizes: ['7', '8', '9', '10'] });

  const { lines, byRule, pairs, incentive } = await statement();
  // Size 8 earns 20 + 10, size 9 earns 20 + 10 + 5 for the odd size, and the old pair 15 + 50 +
  // 10. The polish earns only its 1 %, as "Every pair" does not pay for an accessory.
  expect(lines.map((line) => line.incentive)).toEqual([30_00, 35_00, 75_00, 1_00]);
  // The row without a name is the flat percentage: 10 + 10 + 10 + 1.
  expect(byRule.map(({ name, amount }) => [name, amount])).toEqual([
    ['Old', 50_00],
    ['Every pair', 40_00],
    ['', 31_00],
    ['Clearance', 15_00],
    ['Odd', 5_00],
  ]);
  // The polish counts in the money but not in the pairs.
  expect({ pairs, incentive }).toEqual({ pairs: 3, incentive: 141_00 });
});

it('pays the biggest bonus reached, after returns and cancelled bills', async () => {
  const { shop, staffId, shoe, addRule, sellPairs, statement } = await shopWithSalesman();
  await addRule({ name: 'Every pair', value: 20_00 });
  // One target is for everyone and the next for Ravi alone. They can stand side by side in one
  // month, but a second one for everyone is refused.
  const everyone = { month, slabs: [{ basis: 'PAIRS', reach: 2, bonus: 100_00 }] };
  await shop.post('/incentives/targets', everyone);
  await shop.post('/incentives/targets', {
    month,
    staffId,
    slabs: [{ basis: 'VALUE', reach: 3000_00, bonus: 300_00 }],
  });
  expect((await failureOf(shop.post('/incentives/targets', everyone))).code).toBe('TARGET_EXISTS');

  const bill = await sellPairs(shoe.pair('7'), 3);
  const { invoice } = await sellPairs(shoe.pair('8'));
  await shop.post(`/sales/invoices/${invoice.id}/cancel`, { reason: 'Mistake' });
  // Both targets are reached, yet only the bigger bonus is paid: 3 × 20 + 300 = 360. The cancelled
  // bill adds neither a pair nor a sale.
  expect(await statement()).toMatchObject({ pairs: 3, bills: 1, sales: 3000_00, bonus: 300_00, total: 360_00 });

  await bookExchange(shop, returnOf(bill));
  // With one pair back, sales fall to ₹2,000 and Ravi's own target is ₹1,000 short. The two pairs
  // left still reach the one for everyone: 2 × 20 + 100 = 140.
  expect(await statement()).toMatchObject({
    pairs: 2,
    returnedPairs: 1,
    bonus: 100_00,
    total: 140_00,
    targets: [{ slabs: [{ reached: true }] }, { slabs: [{ reached: false, toGo: 1000_00 }] }],
  });
});

it('takes a pair that comes back in a later month off that month, as its own may have been paid', async () => {
  const { shop, staffId, shoe, addRule, sellPairs } = await shopWithSalesman();
  await addRule({ name: 'Every pair', value: 20_00 });
  const bill = await sellPairs(shoe.pair('7'), 3);
  // This return falls in the month of the sale, so it lowers June itself.
  await bookExchange(shop, returnOf(bill));

  server.setClock('2026-07-02T06:00Z');
  const owner = await shop.signIn(shop.staff.id, OWNER_PIN);
  const { creditNote } = await bookExchange(owner, returnOf(bill));
  await sell(owner, [{ ...shoe.pair('8'), salesmanId: staffId }]);
  const months = (api: ApiClient = owner) =>
    Promise.all(
      ['2026-06', '2026-07'].map((of) => api.get<IncentiveStatement>('/incentives/statement', { staffId, month: of })),
    );
  // June keeps the two pairs that it ended with. In July one pair sold and one returned cancel
  // out, but the bill still counts, and the rule keeps a row with zeros.
  expect(await months()).toMatchObject([
    { pairs: 2, returnedPairs: 1, sales: 2000_00, total: 40_00 },
    { pairs: 0, returnedPairs: 1, bills: 1, sales: 0, total: 0, byRule: [{ pairs: 0, amount: 0 }] },
  ]);
  // Two more come back than are sold, so August makes up for them.
  const second = await bookExchange(owner, returnOf(bill));
  server.setClock('2026-08-02T06:00Z');
  const august = await shop.signIn(shop.staff.id, OWNER_PIN);
  await sell(august, [{ ...shoe.pair('8'), qty: 2, salesmanId: staffId }]);
  // July now stands at one pair sold and two returned, which is −₹20. August earns 2 × 20 = 40 and
  // owes 20 of it.
  expect(await august.get('/incentives/statement', { staffId, month: '2026-08' })).toMatchObject({
    total: 40_00,
    owed: 20_00,
    balance: 20_00,
  });
  for (const { id } of [creditNote, second.creditNote])
    await august.post(`/aftersales/credit-notes/${id}/cancel`, { reason: 'Mistake' });
  // Cancelling both July credit notes leaves July with the ₹20 of its one sale. June does not
  // move, as its own return still stands.
  expect(await months(august)).toMatchObject([{ total: 40_00 }, { total: 20_00 }]);
});

it('keeps the terms of past months, or those until the day that a new rate names', async () => {
  const { shop, staffId, shoe, addRule, sellPairs } = await shopWithSalesman();
  await shop.put(`/staff/${staffId}`, { name: 'Ravi', incentiveBp: 100 });
  await addRule({ name: 'Every pair', value: 20_00 });
  await sellPairs(shoe.pair('8'));

  server.setClock('2026-07-02T06:00Z');
  const owner = await shop.signIn(shop.staff.id, OWNER_PIN);
  const totalOf = async (of: string) =>
    (await owner.get<IncentiveStatement>('/incentives/statement', { staffId, month: of })).total;
  const [rule] = await owner.get<IncentiveRule[]>('/incentives/rules');
  await owner.put(`/staff/${staffId}`, { name: 'Ravi', incentiveBp: 300 });
  // Two saves on one day: the second replaces the first, so ₹40 counts in July and ₹30 is never
  // paid.
  for (const value of [30_00, 40_00]) await owner.post('/incentives/rules', { ...rule, value });
  await owner.post('/incentives/rules', { name: 'Sandals too', value: 5_00, stackable: true });
  await sell(owner, [{ ...shoe.pair('8'), salesmanId: staffId }]);
  // June stays at 20 + 1 % of 1,000 = 30. July pays 40 + 5 + 3 % of 1,000 = 75. The sandals rule
  // is new in July, so it does not reach back into June.
  expect([await totalOf('2026-06'), await totalOf('2026-07')]).toEqual([30_00, 75_00]);
  // A rate planned for August must change neither month before it, and saving the plan again
  // replaces its ₹50 with ₹60.
  for (const value of [50_00, 60_00]) await owner.post('/incentives/rules', { ...rule, value, fromDate: '2026-08-01' });
  expect([await totalOf('2026-06'), await totalOf('2026-07')]).toEqual([30_00, 75_00]);
  // Two rises may be planned at once, and either put off.
  for (const fromDate of ['2026-08-05', '2026-09-01'])
    await owner.post('/incentives/rules', { ...rule, value: 70_00, fromDate });
  server.setClock('2026-08-10T06:00Z');
  Object.assign(owner, await shop.signIn(shop.staff.id, OWNER_PIN));
  await sell(owner, [{ ...shoe.pair('8'), salesmanId: staffId }]);
  // The ₹70 was put off from 5 August to 1 September, so on 10 August the planned ₹60 counts: 60 +
  // 5 + 30 = 95.
  expect(await totalOf('2026-08')).toBe(95_00);
  await owner.post('/incentives/rules', { ...rule, value: 25_00, fromDate: '2026-06-01' });
  // Naming a past day is the way to change a past month on purpose: 25 + 10 = 35.
  expect(await totalOf('2026-06')).toBe(35_00);
});

// Each case gives what is saved on 8 June and the total for pairs sold on the 2nd, 5th, 8th and
// 9th. A change of name alone leaves 20 + 30 + 30 + 30 = 110. A new value of ₹40 counts from the
// 8th: 20 + 30 + 40 + 40 = 130. If only the start moves to the 9th, the ₹20 from before comes back
// for the 8th: 20 + 30 + 20 + 30 = 100.
it.each([
  [{ name: 'Push' }, 110_00],
  [{ value: 40_00 }, 130_00],
  [{ value: 40_00, fromDate: '2026-06-05' }, 140_00],
  [{ value: 40_00, fromDate: '2026-06-09' }, 120_00],
  [{ fromDate: '2026-06-09' }, 100_00],
  [[{ value: 40_00 }, { value: 40_00, fromDate: '2026-06-09' }], 120_00],
  [{ active: false }, 80_00],
  // What is off, or over, is not paid again until its later start.
  [[{ active: false }, { fromDate: '2026-06-10' }], 80_00],
  [[{ toDate: '2026-06-07' }, { fromDate: '2026-06-10' }], 50_00],
  [[{ toDate: '2026-06-08' }, { fromDate: '2026-06-10' }], 80_00],
])('leaves alone what was earned before a rule is changed to %j', async (change, total) => {
  const { shop, shoe, addRule, sellPairs, statement } = await shopWithSalesman();
  // Moves to a day of June, from 1 to 9, as the date is built with one digit.
  const on = async (day: number) => {
    server.setClock(`2026-06-0${day}T06:00Z`);
    Object.assign(shop, await shop.signIn(shop.staff.id, OWNER_PIN));
  };
  await on(2);
  // Sold before any rule exists. It is paid all the same, because a new rule counts from the first
  // of its month.
  await sellPairs(shoe.pair('8'));
  await on(3);
  // A slip is put right for all the days that it had touched.
  const { id } = await addRule({ name: 'Every pair', value: 200_00 });
  const rule = { id, name: 'Every pair', value: 20_00 };
  await addRule(rule);
  await on(4);
  const dearer = { ...rule, value: 30_00, fromDate: '2026-06-04' };
  await addRule(dearer);
  await on(5);
  await sellPairs(shoe.pair('8'));
  await on(8);
  // Each change is laid over the ₹30 rule and not over the change before it, so the second of two
  // does not inherit the first one's fields.
  for (const one of [change].flat()) await addRule({ ...dearer, ...one });
  await sellPairs(shoe.pair('8'));
  await on(9);
  await sellPairs(shoe.pair('8'));
  const { byRule, ...month } = await statement();
  expect(month.total).toBe(total);
  // Pairs sold at different rates must not share a row, or the value times the pairs would not
  // give the amount.
  for (const { value, pairs, amount } of byRule) expect(amount).toBe(value * pairs);
});

it('pays a pair that is swapped for another size as on its first day, whatever has changed since', async () => {
  const { shop, shoe, addRule, sellPairs, statement } = await shopWithSalesman();
  await addRule({ name: 'Push', value: 20_00, toDate: '2026-06-15' });
  await addRule({ name: 'Clearance', scope: 'CLEARANCE', value: 5_00, stackable: true });
  const bill = await sellPairs(shoe.pair('7'));
  server.setClock('2026-06-16T06:00Z');
  Object.assign(shop, await shop.signIn(shop.staff.id, OWNER_PIN));
  await shop.put(`/articles/${shoe.id}`, { status: 'CLEARANCE' });
  // One of the two new pairs stands in for the returned one, and the other is a fresh sale.
  const newLines = [{ variantId: shoe.pair('8').variantId, qty: 2 }];
  await bookExchange(shop, returnOf(bill, {}, { newLines }));
  // The swapped pair earns the ₹20 of 15 June, though that rule has ended and the article is now
  // on clearance. The extra pair is paid by the terms of the 16th, which is ₹5.
  expect(await statement()).toMatchObject({ pairs: 2, total: 25_00 });
});

it('shows a salesman the places of the others, but only his own money', async () => {
  const { shop, ravi, shoe, sellPairs } = await shopWithSalesman();
  await sellPairs(shoe.pair('7'));
  await sellPairs(shoe.pair('8'), 2, shop.staff.id);
  const { rows } = await ravi.get<IncentiveBoard>('/incentives/leaderboard', { month });
  // Ravi may not view staff, so the other row comes without sales and total. His own total is 0
  // because this shop has no rules.
  expect(rows.map(({ rank, me, pairs, sales, total }) => [rank, me, pairs, sales, total])).toEqual([
    [1, false, 2, undefined, undefined],
    [2, true, 1, 1000_00, 0],
  ]);
  expect(await ravi.get('/incentives/statement', { month })).toMatchObject({ staff: { name: 'Ravi' } });
  expect((await failureOf(ravi.get('/incentives/statement', { month, staffId: shop.staff.id }))).status).toBe(403);
});

it('pays an incentive to the first of two who press at once', async () => {
  const { shop, staffId, shoe, addRule, sellPairs, statement } = await shopWithSalesman();
  await addRule({ name: 'Every pair', value: 50_00 });
  await sellPairs(shoe.pair('8'), 2);
  const payout = {
    staffId,
    amount: 100_00,
    mode: 'CASH',
    date: '2026-06-15',
    fromDate: '2026-06-01',
    toDate: '2026-06-30',
  };
  // A new id for each call makes these separate payouts and not one request sent twice.
  const pay = () => shop.post('/incentives/payouts', { id: randomUUID(), ...payout });
  const answers = await Promise.allSettled([pay(), pay()]);
  expect(answers.map(({ status }) => status).toSorted()).toEqual(['fulfilled', 'rejected']);
  // The ₹100 covers both pairs in full, so a later try is refused as well.
  expect((await failureOf(pay())).code).toBe('NOTHING_DUE');
  expect((await statement()).balance).toBe(0);
});

it('books a payout once, against the month that it is for, and takes it back once', async () => {
  const { shop, staffId, statement } = await shopWithSalesman();
  const cash = () => server.inShop(shop, (books) => moneyBalances(books).CASH);
  // Nothing was earned in May, and a payout for such a month is accepted.
  const period = { fromDate: '2026-05-01', toDate: '2026-05-31' };
  const payout = { id: randomUUID(), staffId, amount: 60_00, mode: 'CASH', date: '2026-06-15', ...period };
  await shop.post('/incentives/payouts', payout);
  // The same id again is taken as the same payout, so cash goes down by ₹60 once.
  await shop.post('/incentives/payouts', payout);
  // The money leaves on 15 June but counts as paid in May, the month of `fromDate`.
  expect([cash(), (await statement('2026-05')).paid, (await statement()).paid]).toEqual([-60_00, 60_00, 0]);

  const cancel = () => shop.post<IncentivePayout>(`/incentives/payouts/${payout.id}/cancel`, { reason: 'Twice' });
  await cancel();
  expect((await failureOf(cancel())).code).toBe('ALREADY_CANCELLED');
  expect([cash(), (await statement('2026-05')).paid]).toEqual([0, 0]);
});

// The cases are a brand rule without a brand, a period that ends before it starts, and a slab that
// is reached with nothing sold.
it.each([
  ['rules', { name: 'Brand', scope: 'BRAND', value: 1 }, 'INCENTIVE_RULE_INVALID'],
  ['rules', { name: 'Backwards', value: 1, fromDate: '2026-06-02', toDate: '2026-06-01' }, 'PERIOD_INVALID'],
  ['targets', { month, slabs: [{ basis: 'PAIRS', reach: 0, bonus: 1 }] }, 'TARGET_SLABS_INVALID'],
])('refuses unsound %s: %j', async (list, body, code) => {
  const shop = await server.openShop();
  expect((await failureOf(shop.post(`/incentives/${list}`, body))).code).toBe(code);
});
