/*
 * Drives the claims API through a test server and checks what each step leaves in stock, in the
 * till, in customer and supplier balances and in the reports. Every test starts with soldPairs,
 * which opens a new shop, so the expected figures can be counted from the same start: five good
 * pairs that sell at 1000_00 and cost 500_00, less those on the first bill. Steps within a test
 * build on each other, so moving or adding one shifts the figures after it.
 */
import { randomUUID } from 'node:crypto';
import type {
  Claim,
  ClaimBatchView,
  ClaimInvoice,
  ClaimView,
  ResolveClaimRequest,
  SupplierClaimsPending,
} from '@mirvo/domain/api/claims.ts';
import type { CreditNoteList } from '@mirvo/domain/api/creditNotes.ts';
import type { CustomerView } from '@mirvo/domain/api/customers.ts';
import type { DashboardSummary } from '@mirvo/domain/api/dashboard.ts';
import type { ReportResult } from '@mirvo/domain/api/reports.ts';
import type { Supplier } from '@mirvo/domain/api/suppliers.ts';
import { addDays, todayIst } from '@mirvo/domain/dates.ts';
import { expect, test } from 'vitest';
import { moneyBalances } from '#core/dayBook.ts';
import { stockLevels } from '#core/stockJournal.ts';
import { supplierBalance } from '#suppliers/account.ts';
import { addClaim, bookExchange, returnOf } from '#testing/afterSales.ts';
import { type ApiClient, codeOf, failureOf } from '#testing/apiClient.ts';
import { addArticle, addCustomer, sell, stockOf } from '#testing/arrange.ts';
import { planOrder } from '#testing/arrangeProduction.ts';
import { testServer } from '#testing/testServer.ts';
import { OWNER_PIN } from '#testing/testShop.ts';

const server = testServer();

/**
 * The quantity is what the first bill takes, so soldPairs(2) leaves GOOD at 3. The stock helper
 * reads the level afresh at each call, and for the sold variant alone: pairs in other sizes do not
 * show in it.
 */
async function soldPairs(qty: number) {
  const shop = await server.openShop();
  const article = await addArticle(shop);
  const pair = article.pair();
  const customer = await addCustomer(shop);
  const bill = await sell(shop, [{ ...pair, qty }], { customerId: customer.id });
  const stock = () =>
    server.inShop(shop, (context) => stockLevels.first(context, { where: { variantId: pair.variantId } }));
  // Claims are settled as the owner unless another client is passed, which is how the tests reach
  // the rules on approval.
  const resolve = async ({ id }: Claim, request: ResolveClaimRequest, api: ApiClient = shop) =>
    (await api.post<ClaimView>(`/claims/${id}/resolve`, request)).claim;
  return { shop, article, pair, customer, bill, stock, resolve };
}

/**
 * Credit notes are listed newest first, so 0 takes the latest note of today and 1 the one before
 * it.
 */
async function cancelLastNote(shop: ApiClient, before = 0) {
  const { rows } = await shop.get<CreditNoteList>('/aftersales/credit-notes', { from: todayIst(), to: todayIst() });
  await shop.post(`/aftersales/credit-notes/${rows[before]?.id}/cancel`, { reason: 'Wrong amount' });
}

test('a defective pair passes through damaged stock to the supplier, whose answer is booked once', async () => {
  const { shop, bill, stock, resolve } = await soldPairs(2);
  const { id: supplierId } = await shop.post<Supplier>('/suppliers', { name: 'Agra Leather' });
  const other = await shop.post<Supplier>('/suppliers', { name: 'Kanpur Soles' });
  // Only the first claim names its supplier. That is what makes sending both to another one a
  // mismatch, while the second claim goes along with whichever supplier the batch is for.
  const [first, second] = [await addClaim(shop, bill, { supplierId }), await addClaim(shop, bill)];
  await resolve(first, { resolution: 'REPLACE' });
  // Of five good pairs two were sold and one was given as the replacement, which leaves 2. The
  // defective one came in as DAMAGED.
  expect(stock()).toMatchObject({ GOOD: 2, DAMAGED: 1 });
  expect(await codeOf(resolve(first, { resolution: 'REPLACE' }))).toBe('CLAIM_CLOSED');

  const claimIds = [first.id, second.id];
  expect(await codeOf(shop.post('/claims/supplier/send', { claimIds, supplierId: other.id }))).toBe(
    'CLAIM_SUPPLIER_MISMATCH',
  );
  // The batch is valued at cost and not at the selling price: twice 500_00.
  const { batch } = await shop.post<ClaimBatchView>('/claims/supplier/send', { claimIds, supplierId });
  expect(batch).toMatchObject({ pairs: 2, value: 1000_00 });
  // This pair is with the supplier already, so it must not turn up in damaged stock.
  await resolve(second, { resolution: 'REPLACE' });
  // The batch took the first pair out of DAMAGED, and the second replacement took GOOD from 2 to
  // 1.
  expect(stock()).toMatchObject({ GOOD: 1, DAMAGED: 0 });
  const salesman = await shop.addStaff('SALESMAN');
  // The whole answer is searched as text, so an amount nested in the claims of some supplier would
  // be caught as well.
  expect(JSON.stringify(await salesman.get('/claims/supplier-pending'))).not.toMatch(/"(value|cost)"/);

  // No amount is given, so the credit is the pair's cost of 500_00. Accepting again must fail, or
  // the supplier's balance would be lowered twice.
  const accept = () => shop.post(`/claims/${first.id}/supplier/accept`, { mode: 'CREDIT' });
  await accept();
  expect(await codeOf(accept())).toBe('CLAIM_SUPPLIER_STATUS_INVALID');
  await shop.post(`/claims/${second.id}/supplier/reject`, { reason: 'Worn out', disposal: 'SECONDS' });
  expect(server.inShop(shop, (context) => supplierBalance(context, supplierId))).toBe(-500_00);
  expect(stock()).toMatchObject({ GOOD: 1, DAMAGED: 0, SECONDS: 1 });

  // A typed article has no cost to fall back on, so its credit needs an amount. The 200_00 then
  // takes the balance from -500_00 to -700_00.
  const typed = await addClaim(shop, null, { articleName: 'Old sandal', supplierId });
  await shop.post(`/claims/${typed.id}/supplier/send`, {});
  const credit = (creditAmount?: number) =>
    shop.post(`/claims/${typed.id}/supplier/accept`, { mode: 'CREDIT', creditAmount });
  expect(await codeOf(credit())).toBe('AMOUNT_INVALID');
  await credit(200_00);
  expect(server.inShop(shop, (context) => supplierBalance(context, supplierId))).toBe(-700_00);
});

test('a pair that its supplier refused goes back to the customer whose claim is then rejected', async () => {
  const { shop, bill, stock, resolve } = await soldPairs(1);
  const { id: supplierId } = await shop.post<Supplier>('/suppliers', { name: 'Agra Leather' });
  const claim = await addClaim(shop, bill);
  // The claim is still open here, so its pair goes from the customer to the supplier without ever
  // having been in the shop's stock.
  await shop.post('/claims/supplier/send', { claimIds: [claim.id], supplierId });
  await shop.post(`/claims/${claim.id}/supplier/reject`, { reason: 'Worn out', disposal: 'SECONDS' });
  // The refused pair comes in as SECONDS although its customer still has a claim on it. GOOD stays
  // at 4, as no replacement was given.
  expect(stock()).toMatchObject({ GOOD: 4, SECONDS: 1 });
  // Rejecting the claim hands the pair back out of SECONDS. Cancelling the bill then brings one
  // pair in, so GOOD ends at 5; had the pair stayed in SECONDS, the shop would count six.
  await resolve(claim, { resolution: 'REJECTED', note: 'Worn out' });
  await shop.post(`/sales/invoices/${bill.invoice.id}/cancel`, { reason: 'Wrong customer' });
  expect(stock()).toMatchObject({ GOOD: 5, SECONDS: 0 });
});

test('a pair that its supplier made good goes back to the customer who has it repaired', async () => {
  const { shop, bill, stock, resolve } = await soldPairs(1);
  const { id: supplierId } = await shop.post<Supplier>('/suppliers', { name: 'Agra Leather' });
  const claim = await addClaim(shop, bill);
  await shop.post('/claims/supplier/send', { claimIds: [claim.id], supplierId });
  await shop.post(`/claims/${claim.id}/supplier/accept`, { mode: 'REPLACEMENT' });
  // The supplier's new pair joins the four good ones while the claim is open. Settling it as a
  // repair gives that pair to the customer, which takes GOOD back to 4.
  expect(stock()).toMatchObject({ GOOD: 5 });
  await resolve(claim, { resolution: 'REPAIR' });
  expect(stock()).toMatchObject({ GOOD: 4 });
});

test('a claimed pair that staff put among the good ones leaves from there, and one that was written off is gone', async () => {
  const { shop, pair, bill, stock, resolve } = await soldPairs(2);
  const { id: supplierId } = await shop.post<Supplier>('/suppliers', { name: 'Agra Leather' });
  // Both rounds share one stock. The first goes from 3 to 2 with the replacement, to 3 as the
  // repaired pair is moved to GOOD, and to 2 when it is sent. The second gives another
  // replacement, which leaves 1, and sending the written-off pair moves nothing more.
  for (const [path, move, left] of [
    ['rebucket', { from: 'DAMAGED', to: 'GOOD', reason: 'REPAIRED' }, 2],
    ['write-off', { bucket: 'DAMAGED' }, 1],
  ] as const) {
    const claim = await addClaim(shop, bill);
    await resolve(claim, { resolution: 'REPLACE' });
    await shop.post(`/stock/${path}`, { id: randomUUID(), variantId: pair.variantId, qty: 1, ...move });
    await shop.post(`/claims/${claim.id}/supplier/send`, { supplierId });
    // DAMAGED has to stay at 0 and not fall to -1, which is what sending a pair from where it no
    // longer lies would give.
    expect(stock()).toMatchObject({ GOOD: left, DAMAGED: 0 });
  }
});

test('a supplier is not asked again for claimed pairs that went back with a debit note', async () => {
  const { shop, article, pair, bill, resolve } = await soldPairs(3);
  const { id: supplierId } = await shop.post<Supplier>('/suppliers', { name: 'Agra Leather' });
  const sendBack = (bucket: string) =>
    shop.post('/purchase-returns', {
      id: randomUUID(),
      supplierId,
      bucket,
      lines: [{ articleId: article.id, colour: pair.colour, sizes: { [pair.size]: 1 } }],
    });
  const waiting = async () => (await shop.get<SupplierClaimsPending>('/claims/supplier-pending')).pairs;
  // Three damaged pairs come in, but only two of them have a claim. The third is a plain return,
  // so the shop holds one damaged pair more than it has claims waiting.
  for (const amount of [1000_00, 1000_00]) await resolve(await addClaim(shop, bill), { resolution: 'CREDIT', amount });
  await bookExchange(shop, returnOf(bill, { condition: 'DAMAGED' }));

  // A good pair sent back says nothing about the claims. The first damaged one may be the pair
  // without a claim, so both claims still wait; each further one must be a claimed pair and takes
  // one claim off.
  await sendBack('GOOD');
  await sendBack('DAMAGED');
  expect(await waiting()).toBe(2);
  await sendBack('DAMAGED');
  expect(await waiting()).toBe(1);
  await sendBack('DAMAGED');
  expect(await waiting()).toBe(0);
});

test('a pair is paid for once, by a claim, a return or a cancelled bill', async () => {
  const { shop, bill, customer, resolve } = await soldPairs(2);
  const cashier = await shop.addStaff('CASHIER');
  // Three claims may be open on a bill of two pairs. The limit is checked when a claim is settled,
  // so the third fails only after the other two have used up both pairs.
  const [credited, refunded, late] = [
    await addClaim(shop, bill),
    await addClaim(shop, bill),
    await addClaim(shop, bill),
  ];

  await resolve(credited, { resolution: 'CREDIT', amount: 800_00 }, cashier);
  // One unit above the 1000_00 that was paid for the pair is enough to be refused, and the refusal
  // names the worth.
  const tooMuch = resolve(refunded, { resolution: 'REFUND', refund: [{ mode: 'CASH', amount: 1000_01 }] });
  expect(await failureOf(tooMuch)).toMatchObject({ code: 'CLAIM_ABOVE_WORTH', details: { worth: 1000_00 } });
  // The cashier could give the credit of 800_00 alone, but the refund goes through an approval.
  await shop.approved(cashier, (api) =>
    resolve(refunded, { resolution: 'REFUND', refund: [{ mode: 'CASH', amount: 900_00 }] }, api),
  );
  expect(await shop.get(`/customers/${customer.id}`)).toMatchObject({ balances: { CREDIT_NOTE: 800_00 } });
  // The bill brought in 2000_00 and the refund took 900_00. The credit of 800_00 leaves the till
  // alone, and so do the refused attempts below, after which the cash is checked again.
  expect(server.inShop(shop, moneyBalances).CASH).toBe(1100_00);
  expect(await shop.get('/claims/invoice', { q: bill.invoice.id })).toMatchObject({ lines: [{ returnable: 0 }] });

  // Even an amount of 1 is refused, because what has run out is the number of pairs and not the
  // money.
  expect(await codeOf(resolve(late, { resolution: 'CREDIT', amount: 1 }))).toBe('RETURN_QTY_EXCEEDS');
  expect(await codeOf(bookExchange(shop, returnOf(bill)))).toBe('RETURN_QTY_EXCEEDS');
  const cancelling = shop.post(`/sales/invoices/${bill.invoice.id}/cancel`, { reason: 'Billed twice' });
  expect(await codeOf(cancelling)).toBe('BILL_HAS_RETURNS');
  expect(server.inShop(shop, moneyBalances).CASH).toBe(1100_00);
});

test('a refund on a claim counts as a return, and can be taken back like one', async () => {
  const { shop, bill, stock, resolve } = await soldPairs(1);
  const claim = await addClaim(shop, bill);
  await resolve(claim, { resolution: 'REFUND', refund: [{ mode: 'CASH', amount: 1000_00 }] });
  expect((await shop.get<DashboardSummary>('/dashboard')).today).toMatchObject({
    returnedPairs: 1,
    netSales: 0,
    profit: 0,
  });
  const { rows } = await shop.get<CreditNoteList>('/aftersales/credit-notes', { from: todayIst(), to: todayIst() });
  expect(rows).toMatchObject([{ invoiceNo: bill.invoice.number, reason: 'DEFECT', refundAmount: 1000_00 }]);

  const cancelNote = () => shop.post(`/aftersales/credit-notes/${rows[0]?.id}/cancel`, { reason: 'Wrong bill' });
  const { id: supplierId } = await shop.post<Supplier>('/suppliers', { name: 'Agra Leather' });
  // A second claim puts another damaged pair of the same variant in stock. Undoing the first
  // claim's note must still fail once its own pair has been sent: the pair that is left belongs to
  // the other claim.
  const other = await resolve(await addClaim(shop, await sell(shop, [{ variantId: claim.variantId ?? '' }])), {
    resolution: 'REPLACE',
  });
  await shop.post(`/claims/${claim.id}/supplier/send`, { supplierId });
  expect([other.pairInStock, await codeOf(cancelNote())]).toEqual([true, 'CLAIM_SUPPLIER_STATUS_INVALID']);
  // Writing the pair off after the refusal does not free the note either, as there is no pair to
  // hand back. The one in DAMAGED is still the other claim's.
  await shop.post(`/claims/${claim.id}/supplier/reject`, { reason: 'Worn out', disposal: 'WRITE_OFF' });
  expect(await codeOf(cancelNote())).toBe('CLAIM_SUPPLIER_STATUS_INVALID');
  expect(stock()).toMatchObject({ DAMAGED: 1 });
});

test('a claim whose credit note is cancelled is open again, and its bill can then be cancelled', async () => {
  const { shop, pair, customer, bill, stock, resolve } = await soldPairs(1);
  const claim = await addClaim(shop, bill);
  await resolve(claim, { resolution: 'CREDIT', amount: 600_00 });
  await cancelLastNote(shop);
  const read = async ({ id }: Claim) => (await shop.get<ClaimView>(`/claims/${id}`)).claim;
  // Cancelling the note hands the pair back to the customer, so the claim has neither an amount
  // nor a pair in stock. Only then can the bill be cancelled without the pair coming in twice.
  expect(await read(claim)).toMatchObject({ customerStatus: 'OPEN', settledAmount: null, pairInStock: false });
  await shop.post(`/sales/invoices/${bill.invoice.id}/cancel`, { reason: 'Billed twice' });
  expect(stock()).toMatchObject({ GOOD: 5, DAMAGED: 0 });

  const away = await addClaim(shop, await sell(shop, [pair], { customerId: customer.id }));
  const { id: supplierId } = await shop.post<Supplier>('/suppliers', { name: 'Agra Leather' });
  // This pair is sent before the claim is settled, so the credit note brings nothing into stock.
  // Cancelling the note is therefore allowed, and the claim stays SENT.
  await shop.post(`/claims/${away.id}/supplier/send`, { supplierId });
  await resolve(away, { resolution: 'CREDIT', amount: 600_00 });
  await cancelLastNote(shop);
  expect(await read(away)).toMatchObject({ customerStatus: 'OPEN', supplierStatus: 'SENT' });
});

test('a claim sets off what is still owed on the bill before it gives money', async () => {
  const { shop, pair, customer, resolve } = await soldPairs(1);
  const settle = async (udhaar: number, request: ResolveClaimRequest) => {
    const payments = [
      { mode: 'UDHAAR', amount: udhaar },
      { mode: 'CASH', amount: 1000_00 - udhaar },
    ] as const;
    // A bill that is paid wholly in one way would otherwise carry a payment of 0 for the other.
    const paid = payments.filter(({ amount }) => amount > 0);
    const bill = await sell(shop, [pair], { customerId: customer.id, payments: paid });
    return resolve(await addClaim(shop, bill), request);
  };
  const cash = (amount: number) => ({ resolution: 'REFUND' as const, refund: [{ mode: 'CASH' as const, amount }] });
  const balances = async () => (await shop.get<CustomerView>(`/customers/${customer.id}`)).balances;

  // The whole 1000_00 is still owed, so nothing is left to refund in cash. The refused claim
  // leaves that debt standing, and the receipt below clears it before the next bill.
  expect(await failureOf(settle(1000_00, cash(1000_00)))).toMatchObject({ details: { refund: 0 } });
  await shop.post('/customers/receipts', {
    id: randomUUID(),
    customerId: customer.id,
    payments: [{ mode: 'CASH', amount: 1000_00 }],
  });
  // Of the 1000_00 that the pair is worth, 400_00 clears the debt and 600_00 is paid out. On the
  // next bill the credit goes wholly against the debt, so no CREDIT_NOTE balance arises.
  await settle(400_00, cash(600_00));
  await settle(1000_00, { resolution: 'CREDIT', amount: 1000_00 });
  expect(await balances()).toMatchObject({ UDHAAR: 0, CREDIT_NOTE: 0 });
  // Goodwill follows the same rule: 50_00 is less than the 400_00 owed, so none of it may be paid
  // in cash.
  expect(await codeOf(settle(400_00, { ...cash(50_00), takePair: false }))).toBe('REFUND_MISMATCH');
});

test('goodwill for a pair that stays with its customer comes off what the pair is worth later', async () => {
  const { shop, bill, customer, resolve } = await soldPairs(1);
  const goodwill = { resolution: 'CREDIT', amount: 50_00, takePair: false } as const;
  // The customer keeps the pair, so there is nothing to send and the supplier status is NA at
  // once.
  expect(await resolve(await addClaim(shop, bill), goodwill)).toMatchObject({ supplierStatus: 'NA' });
  const again = await addClaim(shop, bill);
  // The next claim starts from 1000_00 less the 50_00 already given.
  expect(again).toMatchObject({ price: 950_00 });
  const replacing = resolve(again, { resolution: 'REPLACE' }, await shop.addStaff('SALESMAN'));
  expect(await codeOf(replacing)).toBe('APPROVAL_REQUIRED');
  await bookExchange(shop, returnOf(bill, {}, { settle: 'CREDIT' }));
  // The return credits the remaining 950_00, which with the goodwill makes 1000_00: the price of
  // the pair, and no more.
  expect(await shop.get(`/customers/${customer.id}`)).toMatchObject({ balances: { CREDIT_NOTE: 1000_00 } });
  // Without the goodwill the pair would have been worth more.
  expect(await codeOf(cancelLastNote(shop, 1))).toBe('RETURN_QTY_EXCEEDS');
});

test.each(['returned', 'cancelled', 'claimed again'])(
  'a pair replaced in another size comes back in that size when it is %s',
  async (how) => {
    const { shop, article, pair, bill, resolve } = await soldPairs(1);
    // Only the size differs from the pair sold, so the test can tell which of the two the bill
    // stands for after the replacement.
    const given = article.pair('9');
    await resolve(await addClaim(shop, bill), { resolution: 'REPLACE', replacementVariantId: given.variantId });

    // From here on the bill shows the pair that the customer really holds, and scanning that
    // pair's barcode finds the bill.
    expect(await shop.get(`/aftersales/bills/${bill.invoice.id}`)).toMatchObject({ lines: [{ size: '9' }] });
    expect(await shop.get('/aftersales/find', { code: given.barcode })).toMatchObject({
      bills: [{ invoice: { id: bill.invoice.id } }],
    });
    if (how === 'claimed again') return expect(await addClaim(shop, bill)).toMatchObject({ size: '9' });
    if (how === 'returned') await bookExchange(shop, returnOf(bill));
    else await shop.post(`/sales/invoices/${bill.invoice.id}/cancel`, { reason: 'Billed twice' });
    // The sold size stays at 4, since that pair came back defective. Size 9 went from 5 to 4 as
    // the replacement and is back at 5.
    expect([await stockOf(shop, pair), await stockOf(shop, given)]).toEqual([4, 5]);
  },
);

test('the pair of an open claim is never both in stock and with the supplier', async () => {
  const { shop, pair, bill, stock } = await soldPairs(1);
  const { id: supplierId } = await shop.post<Supplier>('/suppliers', { name: 'Agra Leather' });
  const send = ({ id }: Claim) => shop.post(`/claims/${id}/supplier/send`, { supplierId });
  // With the pair at the supplier, neither a return nor a cancelled bill can bring it in, so both
  // are refused until the supplier has answered.
  await send(await addClaim(shop, bill));
  expect(await codeOf(bookExchange(shop, returnOf(bill)))).toBe('CLAIM_SUPPLIER_STATUS_INVALID');
  const cancelling = shop.post(`/sales/invoices/${bill.invoice.id}/cancel`, { reason: 'Billed twice' });
  expect(await codeOf(cancelling)).toBe('CLAIM_SUPPLIER_STATUS_INVALID');

  const mistaken = await sell(shop, [pair]);
  const wrong = await addClaim(shop, mistaken);
  // Here the order is turned round: the bill is cancelled first, which brings the pair into stock,
  // and sending it takes it out again. Of five pairs two are then away, which leaves 3.
  await shop.post(`/sales/invoices/${mistaken.invoice.id}/cancel`, { reason: 'Billed twice' });
  await send(wrong);
  expect(stock()).toMatchObject({ GOOD: 3 });

  // Once back at the desk, it leaves the stock that it came into. The other damaged pair is another customer's.
  const other = await sell(shop, [{ ...pair, qty: 2 }]);
  // The bill of two leaves GOOD at 1 and the sale in the next line takes it to 0, with that pair
  // back as DAMAGED. The claimed pairs return one good and one damaged, which makes 1 and 2. Each
  // is sent from its own bucket, so GOOD ends at 0 and DAMAGED at 1.
  const claimed = [await addClaim(shop, other), await addClaim(shop, other)];
  await bookExchange(shop, returnOf(await sell(shop, [pair]), { condition: 'DAMAGED' }));
  await bookExchange(shop, returnOf(other));
  const { creditNote } = await bookExchange(shop, returnOf(other, { condition: 'DAMAGED' }));
  for (const claim of claimed) await send(claim);
  expect(stock()).toMatchObject({ GOOD: 0, DAMAGED: 1 });
  const handingBack = shop.post(`/aftersales/credit-notes/${creditNote.id}/cancel`, { reason: 'Wrong bill' });
  expect(await codeOf(handingBack)).toBe('CLAIM_SUPPLIER_STATUS_INVALID');
});

test.for(['returned', 'cancelled'])('a claim whose pair is %s waits for its supplier alone', async (how) => {
  const { shop, article, bill, stock } = await soldPairs(1);
  const { id: supplierId } = await shop.post<Supplier>('/suppliers', { name: 'Agra Leather' });
  // What is claimed is what the pair had cost, and not what the next ones do.
  await shop.put(`/articles/${article.id}`, { ...article, cost: 630_00 });
  // The article costs 630_00 by now, but the claim keeps the 500_00 that applied when the pair was
  // sold. The loss at the end is the same figure.
  const { id, cost } = await addClaim(shop, bill, { supplierId });
  const read = async () => (await shop.get<ClaimView>(`/claims/${id}`)).claim;
  const lost = async () => (await shop.get<ReportResult>('/reports/net-profit')).totals?.writtenOff ?? 0;
  expect(cost).toBe(500_00);
  if (how === 'returned') {
    const { creditNote } = await bookExchange(shop, returnOf(bill, { condition: 'DAMAGED' }));
    // Nobody settled the claim by hand: returning the pair did it, for the full 1000_00.
    // Cancelling that note opens the claim again, and a second return settles it once more.
    expect(await read()).toMatchObject({ resolution: 'REFUND', settledAmount: 1000_00, pairInStock: true });
    await cancelLastNote(shop);
    expect(await read()).toMatchObject({ customerStatus: 'OPEN', pairInStock: false });
    expect(creditNote.refundAmount).toBe(1000_00);
    await bookExchange(shop, returnOf(bill, { condition: 'DAMAGED' }));
  } else await shop.post(`/sales/invoices/${bill.invoice.id}/cancel`, { reason: 'Sole came off' });
  expect(await read()).toMatchObject({ customerStatus: 'RESOLVED', supplierStatus: 'NOT_SENT' });
  await shop.post(`/claims/${id}/supplier/send`, {});
  // Sending the pair is no loss yet. It becomes one only when the supplier refuses it and it is
  // written off.
  expect([stock(), await lost()]).toMatchObject([{ GOOD: 4, DAMAGED: 0 }, 0]);
  await shop.post(`/claims/${id}/supplier/reject`, { reason: 'Worn out', disposal: 'WRITE_OFF' });
  expect(await lost()).toBe(500_00);
});

test('a pair that was thrown away is lost once, whatever its supplier answers', async () => {
  const { shop, pair, bill, resolve } = await soldPairs(3);
  const { id: supplierId } = await shop.post<Supplier>('/suppliers', { name: 'Agra Leather' });
  // The last figure is the running total for the shop. Each pair thrown away adds 500_00. The
  // refusal adds nothing to that, the credit takes 200_00 off (500 + 500 - 200 = 800), and a
  // replacement pair makes up for its whole cost.
  const answers = [
    ['reject', { reason: 'Worn out', disposal: 'WRITE_OFF' }, 500_00],
    ['accept', { mode: 'CREDIT', creditAmount: 200_00 }, 800_00],
    ['accept', { mode: 'REPLACEMENT' }, 800_00],
  ] as const;
  for (const [answer, body, lost] of answers) {
    const claim = await addClaim(shop, bill);
    await resolve(claim, { resolution: 'CREDIT', amount: 1000_00 });
    const thrownAway = { id: randomUUID(), variantId: pair.variantId, qty: 1, bucket: 'DAMAGED' };
    await shop.post('/stock/write-off', thrownAway);
    await shop.post(`/claims/${claim.id}/supplier/send`, { supplierId });
    await shop.post(`/claims/${claim.id}/supplier/${answer}`, body);
    expect((await shop.get<ReportResult>('/reports/net-profit')).totals).toMatchObject({ writtenOff: lost });
  }
});

test('a pair that stays with its customer leaves nothing to claim from the supplier', async () => {
  const { shop, bill, resolve } = await soldPairs(1);
  const services = [{ code: 'STITCH', name: 'Stitching', charge: 0 }];
  // A repair on a claim opens a job of its own that carries the claim's number and counts as under
  // warranty.
  const repaired = await resolve(await addClaim(shop, bill), { resolution: 'REPAIR', services });
  expect(await shop.get(`/repair/${repaired.repairJobId}`)).toMatchObject({
    job: { underWarranty: true, claimNo: repaired.number, services },
  });

  const doubtful = await addClaim(shop, bill);
  // The repair job belongs to the first claim, so the second cannot be settled with it. The failed
  // attempts leave that claim open, and it can still be rejected with a note.
  expect(await codeOf(resolve(doubtful, { resolution: 'REPAIR', repairJobId: repaired.repairJobId }))).toBe(
    'NOT_FOUND',
  );
  expect(await codeOf(resolve(doubtful, { resolution: 'REJECTED' }))).toBe('CLAIM_REASON_REQUIRED');
  expect(await resolve(doubtful, { resolution: 'REJECTED', note: 'Cut with a knife' })).toMatchObject({
    customerStatus: 'REJECTED',
  });
  await shop.post(`/claims/${(await addClaim(shop, bill)).id}/cancel`, { reason: 'Entered twice' });
  // Repaired, rejected or cancelled, the three claims all leave the pair with the customer, so
  // none of them waits for a supplier.
  expect(await shop.get('/claims/supplier-pending')).toMatchObject({ pairs: 0 });
});

test('no supplier is asked about a pair that the shop has made itself', async () => {
  const { shop, resolve } = await soldPairs(1);
  const { article, order } = await planOrder(shop);
  const lines = [{ colour: 'Black', size: '7', good: 2, seconds: 0, rejected: 0 }];
  // Finishing the order records the production that marks the article as the shop's own make.
  // Without it, the article would merely have no supplier and its claim would wait for one.
  await shop.post(`/production/orders/${order.id}/finish`, { lines });
  const claim = await addClaim(shop, await sell(shop, [article.pair('7')]));
  expect(await resolve(claim, { resolution: 'REPLACE' })).toMatchObject({ supplierStatus: 'NA', pairInStock: true });
  expect(await shop.get('/claims/supplier-pending')).toMatchObject({ pairs: 0 });
  const { id: supplierId } = await shop.post<Supplier>('/suppliers', { name: 'Agra Leather' });
  // Naming a supplier while sending does not get round this: once the claim is settled, its status
  // NA rules out sending.
  expect(await codeOf(shop.post(`/claims/${claim.id}/supplier/send`, { supplierId }))).toBe(
    'CLAIM_SUPPLIER_STATUS_INVALID',
  );
});

test('a bill is found by the last digits of its number, unless another has them too', async () => {
  const { shop, pair, bill } = await soldPairs(1);
  await sell(shop, [pair]);
  const find = (q: string) => shop.get<ClaimInvoice>('/claims/invoice', { q });
  expect(await find(bill.invoice.number.slice(-4))).toMatchObject({ id: bill.invoice.id });
  // Both bills have these digits in their numbers, so neither is chosen, and the text is no bill's
  // id either.
  expect(await codeOf(find('000'))).toBe('NOT_FOUND');
});

test('a warranty that runs out while the claim waits covers the pair all the same', async () => {
  const { shop, pair } = await soldPairs(1);
  await shop.put('/shops/current/settings', { warrantyDays: 30 });
  const { id } = await addClaim(shop, await sell(shop, [pair]));
  // Forty days pass on a warranty of thirty. The claim was made in time, so it is shown as IN with
  // 0 days left and not as OUT since ten days.
  server.passMinutes(40 * 24 * 60);
  const owner = await shop.signIn(shop.staff.id, OWNER_PIN);
  expect((await owner.get<ClaimView>(`/claims/${id}`)).warranty).toEqual({ status: 'IN', daysLeft: 0 });
});

test('without a bill the warranty follows the typed date', async () => {
  const { shop, pair } = await soldPairs(1);
  await shop.put('/shops/current/settings', { warrantyDays: 90 });
  const warranty = (daysAgo?: number) =>
    shop.get('/claims/warranty', { variantId: pair.variantId, billDate: daysAgo && addDays(todayIst(), -daysAgo) });
  // The last day still counts: 90 days after the bill 0 are left, and a day later the warranty is
  // out with -1. Without a date there is nothing to count from.
  expect([await warranty(90), await warranty(91), await warranty()]).toEqual([
    { status: 'IN', daysLeft: 0 },
    { status: 'OUT', daysLeft: -1 },
    { status: 'UNKNOWN' },
  ]);
  const polish = await addArticle(shop, { name: 'Polish', kind: 'ACCESSORY', sizes: ['FREE'], stock: 0 });
  const { variantId } = polish.pair();
  expect(await shop.get('/claims/warranty', { variantId, billDate: todayIst() })).toEqual({
    status: 'IN',
    daysLeft: 90,
  });
  const typed = { articleName: 'Old sandal' };
  // The date of a typed bill may not lie in the future.
  expect(await codeOf(addClaim(shop, null, { ...typed, billDate: addDays(todayIst(), 2) }))).toBe(
    'CLAIM_BILL_DATE_INVALID',
  );
  // A photo has to exist before a claim can name it.
  expect(await codeOf(addClaim(shop, null, { ...typed, photos: ['claim-gone.jpg'] }))).toBe('ATTACHMENT_INVALID');
});
