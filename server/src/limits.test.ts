/*
 * Tries, as staff with fewer rights, to reach by a side door what a limit should stop, and checks
 * which refusal or approval comes back. The table of cases shares one test: the owner arranges the
 * shop, then a new member of staff makes the attempt. The tests after it need several steps or
 * more than one outcome: missing stock, an approval whose subject changes, the secret price code
 * word, and ordinary work that must pass without a question.
 */
import { randomUUID } from 'node:crypto';
import type { ClaimView } from '@mirvo/domain/api/claims.ts';
import type { Customer } from '@mirvo/domain/api/customers.ts';
import type { LabelJobAnswer } from '@mirvo/domain/api/labels.ts';
import type { CatalogMasters, Location } from '@mirvo/domain/api/masters.ts';
import type { RepairJobView } from '@mirvo/domain/api/repair.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import type { SpecialOrderView } from '@mirvo/domain/api/specialOrders.ts';
import type { Role } from '@mirvo/domain/permissions.ts';
import { expect, test } from 'vitest';
import { addClaim, bookExchange, returnOf } from '#testing/afterSales.ts';
import { failureOf, type ApiClient } from '#testing/apiClient.ts';
import { addArticle, addCustomer, addVoucher, sell } from '#testing/arrange.ts';
import { addParty, addSetArticle, billParty } from '#testing/arrangeWholesale.ts';
import { testServer } from '#testing/testServer.ts';
import type { TestShop } from '#testing/testShop.ts';

// What one screen refuses, or asks the owner for, must not be had through another.

const server = testServer();
/**
 * Amounts are in paise, so cash(500_00) is Rs 500.
 */
const cash = (amount: number) => [{ mode: 'CASH' as const, amount }];

/** Arranges the case as the owner, and answers what the lesser person then tries. */
type Arrange = (shop: TestShop) => Promise<(api: ApiClient) => Promise<unknown>>;

/**
 * The bill names a customer, and the slipper costs Rs 200, which the refund and boot cases below
 * measure against.
 */
async function claimOnBill(shop: TestShop) {
  const [slipper, customer] = [await addArticle(shop, { mrp: 200_00 }), await addCustomer(shop)];
  const bill = await sell(shop, [slipper.pair()], { customerId: customer.id });
  return { slipper, bill, claim: await addClaim(shop, bill) };
}

/**
 * The request is spread last, so a case can put another resolution in place of REPLACE.
 */
const resolve = (api: ApiClient, { id }: { id: string }, request: object) =>
  api.post<ClaimView>(`/claims/${id}/resolve`, { resolution: 'REPLACE', ...request });

/**
 * The outcome is either the code of a refusal or the kind of approval that is asked for; the test
 * at the end of the table tells them apart.
 */
const cases: [what: string, role: Exclude<Role, 'OWNER'>, outcome: string, arrange: Arrange][] = [
  [
    'goods for nothing, at a party’s own discount',
    'CASHIER',
    'BELOW_COST',
    async (shop) => {
      // A discount of 10,000 basis points is 100%, so the set would be billed at nothing. The
      // owner may give the party such a discount, but the cashier's bill must still be stopped.
      const [shoe, party] = [await addSetArticle(shop), await addParty(shop, { discountBp: 10_000 })];
      return (api) => billParty(api, party, [shoe.inSets(1)]);
    },
  ],
  [
    'a party’s own discount, beyond what they may give on a bill',
    'CASHIER',
    'DISCOUNT',
    async () => (api) => addParty(api, { discountBp: 6000 }),
  ],
  [
    'pairs on a challan beyond a party’s limit',
    'CASHIER',
    'CREDIT_LIMIT',
    async (shop) => {
      // The goods go out on approval and not on a bill, yet they must count against the limit of
      // Rs 1,000.
      const [shoe, party] = [await addSetArticle(shop), await addParty(shop, { creditLimit: 1000_00 })];
      const challan = { id: randomUUID(), customerId: party.id, kind: 'APPROVAL', lines: [shoe.inSets(1)] };
      return (api) => api.post('/wholesale/challans', challan);
    },
  ],
  [
    'an agent’s commission that eats the price',
    'CASHIER',
    'DISCOUNT',
    async () => (api) => api.post('/wholesale/agents', { name: 'Friend', commissionBp: 10_000 }),
  ],
  [
    'a party’s credit limit, lifted in the customer form',
    'CASHIER',
    'FORBIDDEN',
    async (shop) => {
      // A null limit means no limit, so this edit would open unlimited credit without the
      // wholesale screen.
      const { id } = await addParty(shop, { creditLimit: 1000_00 });
      return (api) => api.put(`/customers/${id}`, { creditLimit: null });
    },
  ],
  ['a voucher that nobody paid for', 'SALESMAN', 'DISCOUNT', async () => (api) => addVoucher(api)],
  [
    'the cash of a cancelled voucher',
    'CASHIER',
    'DELETE',
    async (shop) => {
      // The voucher was paid for with Rs 500, so cancelling it would let that money leave the
      // till.
      const { id } = await addVoucher(shop, { payments: cash(500_00) });
      return (api) => api.post(`/vouchers/${id}/cancel`, { reason: 'Not wanted' });
    },
  ],
  [
    'a repair’s advance, paid back',
    'CASHIER',
    'RETURN',
    async (shop) => {
      const { id: customerId } = await addCustomer(shop);
      const services = [{ name: 'New sole', charge: 400_00 }];
      // The advance of Rs 300 is real money taken by the owner, and the cashier tries to hand all
      // of it back by cancelling.
      const request = { id: randomUUID(), customerId, services, advance: cash(300_00) };
      const { job } = await shop.post<RepairJobView>('/repair', request);
      return (api) => api.post(`/repair/${job.id}/cancel`, { reason: 'Too late', refund: cash(300_00) });
    },
  ],
  [
    'an order’s advance, paid back',
    'CASHIER',
    'RETURN',
    async (shop) => {
      const { id: customerId } = await addCustomer(shop);
      // The same route as for a repair, by way of a special order: pay Rs 300 in advance, then
      // cancel for cash.
      const request = {
        id: randomUUID(),
        customerId,
        articleText: 'Boot',
        qty: 1,
        price: 900_00,
        advance: cash(300_00),
      };
      const { order } = await shop.post<SpecialOrderView>('/special-orders', request);
      return (api) => api.post(`/special-orders/${order.id}/cancel`, { reason: 'Too late', refund: cash(300_00) });
    },
  ],
  [
    'cash for a claimed pair where the shop gives none back',
    'SALESMAN',
    'REFUND_NOT_ALLOWED',
    async (shop) => {
      const { claim } = await claimOnBill(shop);
      // The setting is turned off after the sale and the claim, so it must be read when the claim
      // is resolved.
      await shop.put('/shops/current/settings', { refundAllowed: false });
      return (api) => resolve(api, claim, { resolution: 'REFUND', refund: cash(200_00) });
    },
  ],
  [
    'a clearance price of a rupee',
    'STOCK_KEEPER',
    'BELOW_COST',
    async (shop) => {
      const { id } = await addArticle(shop);
      // The price of 100 is in paise, which makes one rupee.
      return (api) => api.post('/stockops/clearance', { items: [{ articleId: id, clearancePrice: 100 }] });
    },
  ],
  [
    'a boot for a claimed slipper',
    'SALESMAN',
    'RETURN',
    async (shop) => {
      // The boot costs Rs 5,900 and the claimed slipper Rs 200, so the replacement would give away
      // the difference.
      const boot = (await addArticle(shop, { articleNo: 'B-1', mrp: 5900_00 })).pair();
      const { claim } = await claimOnBill(shop);
      return (api) => resolve(api, claim, { replacementVariantId: boot.variantId });
    },
  ],
  [
    'a second replacement of one pair',
    'SALESMAN',
    'RETURN',
    async (shop) => {
      const { bill, claim } = await claimOnBill(shop);
      // The owner's replacement goes through. A second claim on the same bill can still be opened,
      // so the stop has to come when it is resolved.
      await resolve(shop, claim, {});
      const second = await addClaim(shop, bill);
      return (api) => resolve(api, second, {});
    },
  ],
  [
    'credit for a pair that the customer keeps',
    'SALESMAN',
    'RETURN',
    async (shop) => {
      const { claim } = await claimOnBill(shop);
      // With takePair false the customer would have both the pair and Rs 100 of credit.
      return (api) => resolve(api, claim, { resolution: 'CREDIT', amount: 100_00, takePair: false });
    },
  ],
  [
    'a replacement for a pair that no exchange time or warranty covers',
    'SALESMAN',
    'EXCHANGE_WINDOW',
    async (shop) => {
      // Both periods are set to 0 before the sale, so nothing covers the pair from the day it is
      // sold.
      await shop.put('/shops/current/settings', { exchangeDays: 0, warrantyDays: 0 });
      const { claim } = await claimOnBill(shop);
      return (api) => resolve(api, claim, {});
    },
  ],
  [
    'a return, undone',
    'CASHIER',
    'DELETE',
    async (shop) => {
      const bill = await sell(shop, [(await addArticle(shop)).pair()]);
      // Cancelling the credit note would undo a return that the owner has already booked.
      const { creditNote } = await bookExchange(shop, returnOf(bill));
      return (api) => api.post(`/aftersales/credit-notes/${creditNote.id}/cancel`, { reason: 'Not wanted' });
    },
  ],
];

// Unlike test.each, test.for hands over the whole row as one argument, so it is taken apart here;
// the first three values fill the title.
test.for(cases)('%s: a %s gets %s', async ([, role, outcome, arrange]) => {
  const shop = await server.openShop();
  const attempt = await arrange(shop);
  const { code, details } = await failureOf(attempt(await shop.addStaff(role)));
  // An approval request has the same code whatever it is for, so its kind is what tells the cases
  // apart.
  expect(code === 'APPROVAL_REQUIRED' ? details.kind : code).toBe(outcome);
});

test('stock that a count or a transfer finds missing is written off only with leave to correct stock', async () => {
  const shop = await server.openShop();
  const { id: articleId, ...shoe } = await addArticle(shop);
  // The empty special list takes away the leave to correct stock but keeps the role's other
  // rights, so sending a transfer and opening a count still work.
  const keeper = await shop.addStaff('STOCK_KEEPER', { permissions: { special: {} } });
  const { locations } = await shop.get<CatalogMasters>('/catalog/masters');
  const [from, to] = [
    locations[0],
    await shop.post<Location>('/catalog/locations', { name: 'Godown', kind: 'GODOWN' }),
  ];
  const transfer = {
    id: randomUUID(),
    fromLocationId: from?.id,
    toLocationId: to.id,
    lines: [{ articleId, colour: 'Black', sizes: { 8: 2 } }],
  };
  await keeper.post('/transfers', transfer);
  // Nothing is scanned in this count, so its whole scope is missing when it is finished.
  const count = { id: randomUUID(), scope: { kind: 'ALL' } };
  await keeper.post('/stock-audits', count);

  // A transfer line is named by its variant. The quantity 0 says that neither of the 2 pairs sent
  // has arrived.
  const received = { note: 'Lost', lines: [{ lineId: shoe.pair('8').variantId, qty: 0 }] };
  // The request for approval must name the goods: the exact pair for the transfer, and at least
  // the article for the count.
  for (const [url, request, articleNo] of [
    [`/transfers/${transfer.id}/receive`, received, `${shoe.articleNo} Black 8`],
    [`/stock-audits/${count.id}/finish`, { missing: 'SHORT' }, expect.stringContaining(shoe.articleNo)],
  ] as const)
    expect(await failureOf(keeper.post(url, request))).toMatchObject({
      code: 'APPROVAL_REQUIRED',
      details: { kind: 'STOCK_ADJUST', articleNo },
    });
  // KEEP leaves the missing stock on the books, so it needs no leave. That it passes also shows
  // that the refused attempt left the count open.
  await keeper.post(`/stock-audits/${count.id}/finish`, { missing: 'KEEP' });
});

test('leave to finish a count holds for the corrections that the owner was shown', async () => {
  const shop = await server.openShop();
  const keeper = await shop.addStaff('STOCK_KEEPER', { permissions: { special: {} } });
  const [slipper, boot] = [await addArticle(shop, { articleNo: 'S-1' }), await addArticle(shop, { articleNo: 'B-1' })];
  const count = { id: randomUUID(), scope: { kind: 'ALL' } };
  await keeper.post('/stock-audits', count);
  const [url, at] = [`/stock-audits/${count.id}`, new Date().toISOString()];
  const scan = (id: string, { variantId }: { variantId: string }) =>
    keeper.post(`${url}/scans`, { scans: [{ id, variantId, at }] });
  // One boot is scanned while the books hold more, so finishing would correct the boot's stock,
  // and that is what the owner is first asked about.
  await scan('boot', boot.pair());

  let asked = false;
  async function finish(api: ApiClient) {
    // The helper calls finish again once leave is given. Before that second try the boot's scan is
    // swapped for a slipper's, so the leave now covers a different correction.
    if (asked) {
      await keeper.delete(`${url}/scans/boot`);
      await scan('slipper', slipper.pair());
    }
    asked = true;
    return api.post(`${url}/finish`, { missing: 'KEEP' });
  }
  const { code, details } = await failureOf(shop.approved(keeper, finish));
  // The second request must ask anew and name the slipper. The minus sign shows that fewer pairs
  // were counted than the books hold.
  expect([code, details.articleNo]).toEqual(['APPROVAL_REQUIRED', expect.stringMatching(/^S-1 Black 7 \(-\d+\)$/)]);
});

test('the word behind the price code is the secret of those who see costs', async () => {
  const shop = await server.openShop({ settings: { priceCodeWord: 'BLACKHORSE' } });
  // The clerk may open settings, bills, labels and the audit log, the places where the word could
  // leak, but is not given the right to see costs.
  const clerk = await shop.addStaff('CASHIER', {
    permissions: { modules: { settings: ['view', 'edit'], audit: ['view'], billing: ['view'], labels: ['view'] } },
  });
  const shoe = await addArticle(shop);
  const bill = await sell(shop, [shoe.pair()]);
  const { settings } = await clerk.get<Shop>('/shops/current');
  // The three answers are searched as one text, so the word is found at any depth.
  const answers = [settings, await clerk.get(`/sales/invoices/${bill.invoice.id}/print`), await clerk.get('/audit')];
  expect(JSON.stringify(answers)).not.toContain('BLACKHORSE');
  const { entries } = await shop.post<LabelJobAnswer>('/labels/job', {
    kind: 'ARTICLE',
    items: [{ articleId: shoe.id, colour: 'Black', sizes: { 8: 1 } }],
  });
  // The entries come from the owner's job and already hold the code, so the clerk's request below
  // carries it too.
  const tag = { entries, size: '50x25', up: 1, showMrp: false, showShop: false, showColour: false, priceCode: true };
  const coded = entries[0]?.priceCode ?? '';
  expect(await shop.post('/labels/tspl', tag)).toMatchObject({ tspl: expect.stringContaining(coded) });
  // Holding an entry with a code is not enough: the labels leave it out for someone who may not
  // see costs.
  expect(await clerk.post('/labels/tspl', tag)).not.toMatchObject({ tspl: expect.stringContaining(coded) });

  // The clerk does not get the word and so sends back null. Saving must go through without wiping
  // the word that is stored.
  await clerk.put('/shops/current/settings', { label: settings.label, priceCodeWord: null });
  expect((await shop.get<Shop>('/shops/current')).settings.priceCodeWord).toBe('BLACKHORSE');
});

test('what is within a person’s limits stays unasked', async () => {
  const shop = await server.openShop();
  const [cashier, salesman] = [await shop.addStaff('CASHIER'), await shop.addStaff('SALESMAN')];
  const { slipper, claim } = await claimOnBill(shop);
  // The replacement is another size of the same article, so no value is given away, unlike the
  // boot above.
  await resolve(salesman, claim, { replacementVariantId: slipper.pair('8').variantId });
  // This voucher is paid for in full with Rs 500, so the salesman's free one above is the case
  // that needs leave.
  await addVoucher(cashier, { payments: cash(500_00) });

  const shoe = await addSetArticle(shop);
  // 500 basis points is 5%, which a cashier may give.
  const party = await addParty(cashier, { discountBp: 500 });
  await billParty(cashier, party, [shoe.inSets(1)]);
  // Here null passes because the party was given no limit to lift; only the name changes, and the
  // discount must survive the edit.
  expect(await cashier.put<Customer>(`/customers/${party.id}`, { name: 'New name', creditLimit: null })).toMatchObject({
    name: 'New name',
    discountBp: 500,
  });
});
