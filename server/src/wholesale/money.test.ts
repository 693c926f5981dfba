/*
 * Runs the wholesale money routes through a test server and checks what a party or an agent owes
 * after each payment, return, bounce and cancellation. Each test opens its own shop, posts
 * documents to it, then reads the result back from the overview, the statement, the registers or
 * the money balances, which have to agree. Amounts are in paise, so 6_300_00 is ₹6,300. Many
 * figures rest on one grid: ten pairs of size 7 come to ₹6,000 before tax and ₹6,300 on the bill,
 * or ₹630 a pair.
 */
import { randomUUID } from 'node:crypto';
import type { InvoiceView } from '@mirvo/domain/api/invoices.ts';
import type { Brand } from '@mirvo/domain/api/masters.ts';
import type { AgentStatement, ChequeList, ReceiptRow } from '@mirvo/domain/api/wholesale/money.ts';
import type { PartyList, PartyStatement } from '@mirvo/domain/api/wholesale/parties.ts';
import { daysAgoIst, istDatePlusDays, todayIst } from '@mirvo/domain/dates.ts';
import { expect, test } from 'vitest';
import { moneyBalances } from '#core/dayBook.ts';
import { bookExchange, returnOf } from '#testing/afterSales.ts';
import { codeOf } from '#testing/apiClient.ts';
import { addCustomer, sell } from '#testing/arrange.ts';
import { addAgent, addParty, addSetArticle, billParty, overviewOf } from '#testing/arrangeWholesale.ts';
import { testServer } from '#testing/testServer.ts';
import { OWNER_PIN } from '#testing/testShop.ts';

const server = testServer();
/**
 * Draws a new id on every call, so two payments of the same amount stay two payments. Tests that
 * cancel one later keep the object for its id, and fields spread after it replace the date or the
 * id.
 */
const cash = (amount: number) => ({ id: randomUUID(), date: todayIst(), payments: [{ mode: 'CASH', amount }] });
/**
 * Reaches back 100 days, which takes in an opening balance dated 60 days ago but would miss one
 * dated 200 days ago.
 */
const period = () => ({ from: daysAgoIst(100), to: todayIst() });

/** A party that owes ₹5,000 from before, 45 days late, and ₹6,300 on a bill of today. */
async function arrange() {
  const shop = await server.openShop();
  const party = await addParty(shop);
  const path = `/wholesale/parties/${party.id}`;
  // Each opening replaces the one before it, so the three never add up to ₹22,000. The second also
  // moves the date to 60 days ago and the due date to 45 days ago; the third sends only an amount,
  // and so keeps both dates.
  await shop.post(`${path}/opening`, { amount: 9_000_00, date: daysAgoIst(200) });
  await shop.post(`${path}/opening`, { amount: 8_000_00, date: daysAgoIst(60), dueDate: daysAgoIst(45) });
  await shop.post(`${path}/opening`, { amount: 5_000_00 });
  const bill = await billParty(shop, party, [(await addSetArticle(shop)).grid({ 7: 10 })]);
  return {
    shop,
    party,
    bill,
    // The tests compare this as a plain list, so the order counts as well as the amounts: the
    // opening balance, which fell due first, stands ahead of the bill.
    open: async () => (await overviewOf(shop, party)).bills.map((one) => one.outstanding),
    statement: (to = todayIst()) => shop.get<PartyStatement>(`${path}/statement`, { ...period(), to }),
    // Without allocations the receipt names no bill, and the server decides which ones it pays.
    receive: (amount: number, allocations?: object[]) =>
      shop.post('/wholesale/receipts', { ...cash(amount), customerId: party.id, allocations }),
  };
}

test('a receipt clears the chosen bills, then the oldest, and survives the cancelling of its bill', async () => {
  const { shop, party, bill, open, statement, receive } = await arrange();
  // Reads the bill's id when called, so the same helper serves the refused amounts and the
  // accepted one.
  const against = (amount: number) => [{ invoiceId: bill.id, amount }];
  // One day before the opening's date nothing is owed yet. Had the first opening of 200 days ago
  // survived, ₹9,000 would show here.
  expect(await statement(daysAgoIst(61))).toMatchObject({ closing: 0, ageing: { total: 0 } });
  // Each of the three refusals is one paisa over its limit: the ₹11,300 owed in all, the ₹6,300 of
  // the bill, and the ₹1,000 of the receipt itself. None of them may leave a trace, or the sums
  // below would be off.
  expect(await codeOf(receive(11_300_01))).toBe('RECEIPT_EXCEEDS_OUTSTANDING');
  expect(await codeOf(receive(7_000_00, against(6_300_01)))).toBe('ALLOCATION_INVALID');
  expect(await codeOf(receive(1_000_00, against(1_000_01)))).toBe('ALLOCATION_EXCEEDS_RECEIPT');

  // ₹6,000 goes to the named bill and leaves ₹300 of it; the other ₹1,000 goes to the oldest debt,
  // the opening, and leaves ₹4,000.
  await receive(7_000_00, against(6_000_00));
  expect(await open()).toEqual([4_000_00, 300_00]);
  expect((await statement()).ageing).toMatchObject({ d31_60: 4_000_00, notDue: 300_00, daysOverdue: 45 });

  // Cancelling frees the ₹6,000 the bill had received. ₹4,000 of it pays off the opening and
  // ₹2,000 stays as advance.
  await shop.post(`/wholesale/invoices/${bill.id}/cancel`, { reason: 'Goods refused' });
  expect(await overviewOf(shop, party)).toMatchObject({ bills: [], balances: { UDHAAR: 0, ADVANCE: 2_000_00 } });
  // The cancelled bill counts for nothing in the billed total, while the receipt counts in full:
  // ₹5,000 less ₹7,000 closes at ₹2,000 in the party's favour.
  const totals = { billed: 0, received: 7_000_00 };
  expect(await statement()).toMatchObject({ opening: 5_000_00, closing: -2_000_00, totals });
});

test('a bounced cheque opens the very bills it had cleared, and ageing and statement agree', async () => {
  const { shop, party, open, statement, receive } = await arrange();
  const id = randomUUID();
  // The spread comes last, so a step can carry its own date in place of today's.
  const step = (name: string, more = {}) =>
    shop.post(`/wholesale/cheques/${id}/${name}`, { date: todayIst(), ...more });
  const chequeDate = istDatePlusDays(3);
  // The cheque is dated three days ahead, so entering it pays nothing yet and both debts stay
  // whole. It cannot be cleared before it has been deposited either.
  await shop.post('/wholesale/cheques', { id, customerId: party.id, chequeNo: '004512', chequeDate, amount: 5_000_00 });
  expect(await open()).toEqual([5_000_00, 6_300_00]);
  expect(await codeOf(step('clear'))).toBe('CHEQUE_STATUS_INVALID');

  // The deposit makes the cheque count: its ₹5,000 covers the opening exactly. The ₹1,000 in cash
  // then finds only the bill open and brings it from ₹6,300 to ₹5,300.
  await step('deposit');
  await receive(1_000_00);
  expect(await open()).toEqual([5_300_00]);
  await step('clear', { date: daysAgoIst(2) });
  // Yesterday is refused as the day of the bounce, although the clearing was dated a day before
  // that. A cheque already cleared can still bounce today, but only once.
  expect(await codeOf(step('bounce', { charge: 0, date: daysAgoIst(1) }))).toBe('DATE_INVALID');
  await step('bounce', { charge: 250_00 });
  expect(await codeOf(step('bounce', { charge: 250_00 }))).toBe('CHEQUE_STATUS_INVALID');

  // The opening is owed again in full, and the cash stays on the bill it had paid instead of
  // moving to the older debt.
  expect(await open()).toEqual([5_000_00, 5_300_00]);
  const { rows, ageing, closing, totals } = await statement();
  expect(rows.map((row) => row.kind)).toEqual(['BILL', 'RECEIPT', 'RECEIPT', 'CHEQUE_BOUNCE', 'BOUNCE_CHARGE']);
  // ₹5,000 and ₹5,300 on bills and the ₹250 charge on account make ₹10,550, both as closing and as
  // ageing. Only the cash counts as received, since the bounced cheque is taken off again.
  expect([closing, ageing.total, ageing.onAccount, totals.received]).toEqual([10_550_00, 10_550_00, 250_00, 1_000_00]);
  expect(server.inShop(shop, (books) => moneyBalances(books))).toMatchObject({ CHEQUE: 0, CASH: 1_000_00 });
  // The later receipt comes first. The bounced one stays in the list and still tells which debt it
  // had cleared.
  expect(await shop.get('/wholesale/receipts', { customerId: party.id })).toMatchObject([
    { bounced: false },
    { bounced: true, chequeNo: '004512', allocations: [{ invoiceNo: 'OPENING' }] },
  ]);
});

test('money that names no bill pays those open when it came, and no later bill opens them again', async () => {
  const shop = await server.openShop();
  const party = await addParty(shop);
  const goods = [(await addSetArticle(shop)).grid({ 7: 10 })];
  // The first bill falls due in 30 days and the later one in 7, so a receipt that was shared out
  // afresh by due date would move to the later bill.
  await billParty(shop, party, goods, { dueDate: istDatePlusDays(30) });
  const id = randomUUID();
  await shop.post('/customers/receipts', { ...cash(6_300_00), id, customerId: party.id });
  const later = await billParty(shop, party, goods, { dueDate: istDatePlusDays(7) });
  // The receipt stays with the bill that was open when it came, and the later bill is owed whole.
  expect((await overviewOf(shop, party)).bills).toMatchObject([{ number: later.number, outstanding: 6_300_00 }]);
  await shop.post(`/customers/receipts/${id}/cancel`, { reason: 'Wrong party' });
  // With the receipt gone both bills are open, and the one that falls due sooner is listed first
  // although it was made second.
  expect((await overviewOf(shop, party)).bills).toMatchObject([{ number: later.number }, { outstanding: 6_300_00 }]);
});

test.each([
  ['takes the advance', 0],
  ['leaves what was refunded as other dues, not as the bill', 2_000_00],
])('a cheque that bounces after its bill was cancelled %s', async (_what, refunded) => {
  const shop = await server.openShop();
  const party = await addParty(shop);
  const bill = await billParty(shop, party, [(await addSetArticle(shop)).grid({ 7: 10 })]);
  // A cheque dated today counts from its entry, without a deposit, which is why the cancelled bill
  // leaves its whole amount as advance below.
  const cheque = { id: randomUUID(), customerId: party.id, chequeNo: '004512', chequeDate: todayIst() };
  await shop.post('/wholesale/cheques', { ...cheque, amount: bill.total });
  await shop.post(`/wholesale/invoices/${bill.id}/cancel`, { reason: 'Goods refused' });
  expect((await overviewOf(shop, party)).balances).toMatchObject({ ADVANCE: bill.total, UDHAAR: 0 });
  // The first case has nothing to refund and skips this call.
  if (refunded) await shop.post('/customers/refunds', { ...cash(refunded), customerId: party.id });
  await shop.post(`/wholesale/cheques/${cheque.id}/bounce`, { date: todayIst(), charge: 0 });
  const { bills, ageing, ...after } = await overviewOf(shop, party);
  // The bounce takes ₹6,300 back out of an advance that holds ₹6,300 or, after the refund, ₹4,300.
  // The ₹2,000 it cannot find there becomes udhaar, on account, because the bill it once paid no
  // longer exists.
  expect(after.balances).toMatchObject({ ADVANCE: 0, UDHAAR: refunded });
  expect([bills, ageing.onAccount]).toEqual([[], refunded]);
});

test('a bill that an advance has paid is open again, until its own date, when the advance turns out a mistake', async () => {
  const shop = await server.openShop();
  const party = await addParty(shop);
  const goods = [(await addSetArticle(shop)).grid({ 7: 10 })];
  const wrong = await billParty(shop, party, goods);
  const receipt = { ...cash(wrong.total), id: randomUUID(), customerId: party.id };
  await shop.post('/customers/receipts', receipt);
  // The receipt outlives the bill it was meant for and turns into an advance, which the next bill
  // uses up at once.
  await shop.post(`/wholesale/invoices/${wrong.id}/cancel`, { reason: 'Wrong pairs' });
  const dueDate = istDatePlusDays(30);
  const { number, total } = await billParty(shop, party, goods, { dueDate });
  await shop.post(`/customers/receipts/${receipt.id}/cancel`, { reason: 'Wrong party' });
  // The bill comes back whole and with its own due date, not as a debt due on the day the receipt
  // was cancelled.
  expect((await overviewOf(shop, party)).bills).toMatchObject([{ number, dueDate, outstanding: total }]);
});

test('a bill that is owed in parts gets no more of a receipt than was meant for it', async () => {
  const shop = await server.openShop();
  const party = await addParty(shop);
  const goods = [(await addSetArticle(shop)).grid({ 7: 10 })];
  // The advance pays ₹1,000 of the first bill, and cancelling it opens that part again. The bill
  // is then owed in two parts, ₹5,300 and ₹1,000, while the second bill is owed in one.
  const advance = { ...cash(1_000_00), customerId: party.id };
  await shop.post('/customers/advances', advance);
  const inParts = await billParty(shop, party, goods);
  await shop.post(`/customers/receipts/${advance.id}/cancel`, { reason: 'Wrong party' });
  const other = await billParty(shop, party, goods);
  const allocations = [inParts, other].map(({ id }) => ({ invoiceId: id, amount: 2_000_00 }));
  await shop.post('/wholesale/receipts', { ...cash(4_000_00), customerId: party.id, allocations });
  // ₹2,000 is the limit for a bill and not for each of its parts. Counted by part, the first bill
  // would take ₹2,000 and ₹1,000, and end at ₹3,300.
  expect((await overviewOf(shop, party)).bills.map((bill) => bill.outstanding)).toEqual([4_300_00, 4_300_00]);
});

test("an agent earns and loses by each brand's rate, and cannot be paid more", async () => {
  const shop = await server.openShop();
  const brand = await shop.post<Brand>('/catalog/brands', { name: 'Stride' });
  // Rates are in basis points: 500 is 5% on this brand's goods, while other goods earn the agent's
  // ordinary rate.
  const agent = await addAgent(shop, { brandCommission: { [brand.id]: 500 } });
  const party = await addParty(shop, { agentId: agent.id });
  const plain = await addSetArticle(shop);
  const branded = await addSetArticle(shop, { articleNo: 'OX-2', brandId: brand.id });
  // Both grids are worth ₹6,000 before tax. The brand earns 5%, or ₹300, and the plain article
  // ₹120, which is 2%; the charges of ₹900 earn nothing.
  const bill = await billParty(shop, party, [branded.grid({ 7: 10 }), plain.grid({ 7: 10 })], { charges: 900_00 });

  const path = `/wholesale/agents/${agent.id}`;
  // One paisa more than the ₹420 earned is refused, and the payout of ₹400 then leaves ₹20.
  expect(await codeOf(shop.post(`${path}/payouts`, cash(420_01)))).toBe('PAYOUT_EXCEEDS_BALANCE');
  await shop.post(`${path}/payouts`, cash(400_00));
  // Sales leave out tax and charges, but what the parties owe has both: ₹12,600 for the goods and
  // ₹900 make ₹13,500.
  expect(await shop.get<AgentStatement>(`${path}/statement`, period())).toMatchObject({
    totals: { sales: 12_000_00, earned: 420_00, paid: 400_00 },
    closing: 20_00,
    outstanding: 13_500_00,
  });
  expect(server.inShop(shop, (books) => moneyBalances(books).CASH)).toBe(-400_00);

  // The rates change before the goods come back. The return must still take away the ₹300 that the
  // branded pairs had earned at 5%, so ₹120 is left; at the new 1% only ₹60 would go.
  await shop.put(path, { name: agent.name, commissionBp: 100 });
  await bookExchange(shop, returnOf(await shop.get<InvoiceView>(`/sales/invoices/${bill.id}`), { qty: 10 }));
  expect(await shop.get('/wholesale/agents')).toMatchObject([{ commission: { earned: 120_00 } }]);
});

test('pairs returned at the counter come off their own bill, the commission and the profit', async () => {
  const shop = await server.openShop();
  const agent = await addAgent(shop);
  const party = await addParty(shop, { agentId: agent.id });
  const lines = [(await addSetArticle(shop)).grid({ 7: 10 })];
  await billParty(shop, party, lines);
  // The return is made against the second of two equal bills, to show that the credit goes to the
  // bill of the returned pairs and not to the older one.
  const { id } = await billParty(shop, party, lines);
  const { creditNote } = await bookExchange(
    shop,
    returnOf(await shop.get<InvoiceView>(`/sales/invoices/${id}`), { qty: 5 }),
  );

  // Five pairs at ₹630 are ₹3,150, shown as adjusted on the second bill while the first stays
  // whole.
  expect((await overviewOf(shop, party)).bills).toMatchObject([
    { outstanding: 6_300_00 },
    { adjusted: 3_150_00, outstanding: 3_150_00 },
  ]);
  // Pairs and taxable value stay as billed, 20 pairs at ₹600, while the profit is given net of the
  // return.
  for (const report of ['party-sales', 'top-articles'])
    expect(await shop.get(`/wholesale/reports/${report}`, period())).toMatchObject({
      rows: [{ pairs: 20, taxable: 12_000_00, profit: 1_500_00 }],
    });
  // Commission is left on 15 of the 20 pairs: 2% of ₹9,000 is ₹180.
  expect(await shop.get('/wholesale/agents')).toMatchObject([{ commission: { earned: 180_00 } }]);

  await shop.post(`/aftersales/credit-notes/${creditNote.id}/cancel`, { reason: 'Wrong bill' });
  const statement = (to: string) =>
    shop.get<AgentStatement>(`/wholesale/agents/${agent.id}/statement`, { from: daysAgoIst(9), to });
  const { rows, ...after } = await statement(todayIst());
  // Cancelling the credit note adds a row that gives the commission back and keeps the earlier
  // reversal, so the agent is at ₹240 again, 2% of ₹12,000.
  expect(rows.map((row) => row.type)).toEqual(['COMMISSION', 'COMMISSION', 'CN_REVERSAL', 'CN_CANCELLED']);
  expect(after).toMatchObject({ closing: 240_00, outstanding: 12_600_00 });
  // A statement that ends yesterday knows none of today's bills, so it has no parties to list.
  expect(await statement(daysAgoIst(1))).toMatchObject({ closing: 0, outstanding: 0, parties: [] });
});

test('a party owes its bills less all that it has given, whatever was corrected', async () => {
  const shop = await server.openShop();
  const party = await addParty(shop);
  const shoe = await addSetArticle(shop);
  const bill = (qty: number, fields = {}) => billParty(shop, party, [shoe.grid({ 7: qty })], fields);
  const cancel = ({ id }: { id: string }) => shop.post(`/wholesale/invoices/${id}/cancel`, { reason: 'Wrong bill' });
  // Gives udhaar, advance, credit notes and open bills together, so that a sum which only moved
  // from one account to another is noticed.
  const account = async () => {
    const { balances, bills } = await overviewOf(shop, party);
    return [balances.UDHAAR, balances.ADVANCE, balances.CREDIT_NOTE, bills.map((one) => one.outstanding)];
  };
  const advance = { ...cash(1_000_00), customerId: party.id };

  const wrong = await bill(10);
  const receipt = { ...cash(6_300_00), customerId: party.id };
  await shop.post('/wholesale/receipts', receipt);
  // The paid bill is cancelled, and its ₹6,300 waits as an advance. Four pairs then use ₹2,520 of
  // it, and ten more use the other ₹3,780 and still owe ₹2,520.
  await cancel(wrong);
  expect(await account()).toEqual([0, 6_300_00, 0, []]);
  const right = await bill(4);
  expect(await account()).toEqual([0, 3_780_00, 0, []]);
  await bill(10);
  expect(await account()).toEqual([2_520_00, 0, 0, [2_520_00]]);

  const paidBill = await shop.get<InvoiceView>(`/sales/invoices/${right.id}`);
  // The returned pair belongs to a bill that is already paid, so its ₹630 goes against the open
  // one. With the ₹1,000 advance, ₹2,520 comes down to ₹890, and no credit note is left over.
  await bookExchange(shop, returnOf(paidBill, { qty: 1 }, { settle: 'CREDIT' }));
  await shop.post('/customers/advances', advance);
  expect(await account()).toEqual([890_00, 0, 0, [890_00]]);
  await shop.post(`/customers/receipts/${advance.id}/cancel`, { reason: 'Wrong party' });
  expect(await account()).toEqual([1_890_00, 0, 0, [1_890_00]]);
  // Without the receipt the party owes ₹8,820 for 14 pairs less the ₹630 returned, which is
  // ₹8,190.
  await shop.post(`/customers/receipts/${receipt.id}/cancel`, { reason: 'Typed twice' });
  expect((await account())[0]).toBe(8_190_00);

  const { rows, closing } = await shop.get<PartyStatement>(`/wholesale/parties/${party.id}/statement`, period());
  expect(closing).toBe(8_190_00);
  // No movement may fall into the catch-all kind, or the reader could not tell what changed the
  // balance.
  expect(rows.filter((row) => row.kind === 'OTHER')).toEqual([]);
});

test('a statement tells each bill, payment, return and refund once, and stands as it did on its last day', async () => {
  // A fixed clock gives the statement two known days; this is half past ten in the morning in
  // India.
  server.setClock('2027-05-10T05:00:00Z');
  const shop = await server.openShop();
  const party = await addParty(shop);
  const shoe = await addSetArticle(shop);
  const giveBack = async (id: string, settle: 'CREDIT' | 'REFUND') =>
    bookExchange(shop, returnOf(await shop.get<InvoiceView>(`/sales/invoices/${id}`), {}, { settle }));
  const pay = (path: string, amount: number) =>
    shop.post(path, { ...cash(amount), date: '2027-05-11', customerId: party.id });
  const statement = (to: string) =>
    shop.get<PartyStatement>(`/wholesale/parties/${party.id}/statement`, { from: '2027-05-01', to });

  const { id, number } = await billParty(shop, party, [shoe.grid({ 7: 10 })], { dueDate: '2027-05-10' });
  server.passMinutes(24 * 60);
  // A day has passed, so the owner signs in again. The answer is copied onto the same shop object
  // because the helpers above hold on to it.
  Object.assign(shop, await shop.signIn(shop.staff.id, OWNER_PIN));
  await pay('/wholesale/receipts', 6_300_00);
  await giveBack(id, 'CREDIT');
  await giveBack(id, 'REFUND');
  const goods = [shoe.grid({ 8: 1 })];
  // The order itself is no debt, and only its advance of ₹1,000 shows in the statement, as a
  // receipt.
  await shop.post('/wholesale/orders', {
    id: randomUUID(),
    customerId: party.id,
    lines: goods,
    advance: [{ mode: 'CASH', amount: 1_000_00 }],
  });
  await pay('/customers/refunds', 300_00);
  await billParty(shop, party, goods);
  await sell(shop, [shoe.pair('9')], { customerId: party.id });

  const { rows, closing, totals, ageing } = await statement('2027-05-11');
  // A return settled by refund and a sale paid at the counter each appear once with equal sides,
  // and so leave the balance alone.
  expect(rows.map(({ kind, debit, credit }) => [kind, debit / 100, credit / 100])).toEqual([
    ['BILL', 6300, 0],
    ['RECEIPT', 0, 6300],
    ['CREDIT_NOTE', 0, 630],
    ['CREDIT_NOTE', 630, 630],
    ['RECEIPT', 0, 1000],
    ['REFUND', 300, 0],
    ['BILL', 630, 0],
    ['BILL', 1000, 1000],
  ]);
  // ₹6,300, ₹1,000 and the ₹1,000 of the counter sale came in, and refunds of ₹630 and ₹300 went
  // out: ₹7,370 received. The balance ends at ₹700 in the party's favour.
  expect([closing, ageing.total, totals.received]).toEqual([-700_00, 0, 7_370_00]);
  const receipts = await shop.get<ReceiptRow[]>('/wholesale/receipts', { customerId: party.id });
  expect(receipts.map((receipt) => receipt.amount)).toEqual([1_000_00, 6_300_00]);
  // Seen from the day before, the bill is still unpaid although it has since been settled. It
  // falls due on that very day, which does not make it overdue yet.
  expect(await statement('2027-05-10')).toMatchObject({
    closing: 6_300_00,
    ageing: { total: 6_300_00, notDue: 6_300_00, overdue: 0 },
    openBills: [{ number, outstanding: 6_300_00 }],
  });
});

test.each(['CASH', 'CHEQUE', 'BANK'] as const)(
  'money paid with a bill in %s pays the one that is made in its place',
  async (mode) => {
    const shop = await server.openShop({ settings: { bankAccounts: [{ id: 'hdfc', name: 'HDFC' }] } });
    const party = await addParty(shop);
    const goods = [(await addSetArticle(shop)).grid({ 7: 10 })];
    const payments = [{ mode, amount: 6_300_00, txnRef: '4512', bankAccountId: 'hdfc' }];
    const wrong = await billParty(shop, party, goods, { payments });
    // The bank account leaves the settings before the bill is cancelled, so the money already in
    // it has to be handled without that entry.
    await shop.put('/shops/current/settings', { bankAccounts: [] });
    expect(await shop.post(`/sales/invoices/${wrong.id}/cancel`, { reason: 'Wrong bill' })).toEqual({
      excessToAdvance: 6_300_00,
    });
    await billParty(shop, party, goods);
    expect(await overviewOf(shop, party)).toMatchObject({ bills: [], balances: { UDHAAR: 0, ADVANCE: 0 } });
    // The money changes its purpose but not its place: it is counted once, under the mode in which
    // it came.
    expect(server.inShop(shop, (books) => moneyBalances(books)[mode])).toBe(6_300_00);
    // The payment made with the cancelled bill is now a receipt of its own, and cancelling that
    // leaves the new bill unpaid.
    const [receipt] = await shop.get<ReceiptRow[]>('/wholesale/receipts', { customerId: party.id });
    await shop.post(`/customers/receipts/${receipt?.id}/cancel`, { reason: 'Handed back' });
    expect(await overviewOf(shop, party)).toMatchObject({ balances: { UDHAAR: 6_300_00 } });
  },
);

test('the same cheque is entered once, and one that was typed wrong leaves the register with its receipt', async () => {
  const { shop, party, open } = await arrange();
  const cheque = { customerId: party.id, chequeNo: '004512', bank: 'SBI', chequeDate: todayIst(), amount: 9_000_00 };
  const enter = (more = {}) => shop.post('/wholesale/cheques', { id: randomUUID(), ...cheque, ...more });
  const id = randomUUID();
  await enter({ id });
  // The number is enough to recognise the cheque, even when the bank is left out. The first entry
  // of ₹9,000 had paid the opening and ₹4,000 of the bill.
  expect(await codeOf(enter({ bank: undefined }))).toBe('CHEQUE_ALREADY_ENTERED');
  expect(await open()).toEqual([2_300_00]);
  // The receipt has the same id as the cheque, so cancelling the one also cancels the other.
  await shop.post(`/customers/receipts/${id}/cancel`, { reason: 'Typed 9000 for 900' });
  expect(await open()).toEqual([5_000_00, 6_300_00]);
  expect(await shop.get('/wholesale/cheques')).toMatchObject({ rows: [{ status: 'CANCELLED' }] });
  // A cancelled entry no longer blocks its number, and the cheque can be entered again with the
  // right amount.
  await enter({ amount: 900_00 });
  expect(await open()).toEqual([4_100_00, 6_300_00]);
});

test('a cheque taken with a bill is in the register, and opens the bill when it bounces', async () => {
  // Ten minutes before midnight in India, so that the 20 minutes passed below carry the server
  // into the next day.
  server.setClock(`${todayIst()}T23:50+05:30`);
  const shop = await server.openShop();
  const party = await addParty(shop);
  const advance = { ...cash(300_00), customerId: party.id };
  await shop.post('/customers/advances', advance);
  const payments = [{ mode: 'CHEQUE' as const, amount: 6_000_00, txnRef: '00-4512' }];
  const goods = [(await addSetArticle(shop)).grid({ 7: 10 })];
  const bill = await billParty(shop, party, goods, { payments });
  const { rows } = await shop.get<ChequeList>('/wholesale/cheques');
  // The reference typed as 00-4512 is kept without its hyphen, and the bill's own number stands as
  // the receipt's.
  expect(rows).toMatchObject([{ chequeNo: '004512', status: 'RECEIVED', receiptNo: bill.number }]);
  server.passMinutes(20);
  await shop.post(`/wholesale/cheques/${rows[0]?.id}/bounce`, { date: istDatePlusDays(1), charge: 0 });
  server.passMinutes(24 * 60);
  Object.assign(shop, await shop.signIn(shop.staff.id, OWNER_PIN));
  await shop.post(`/customers/receipts/${advance.id}/cancel`, { reason: 'Wrong party' });
  const { bills, ageing } = await overviewOf(shop, party);
  const ofBill = { invoiceId: bill.id, date: todayIst() };
  // The server is now two days past the bill. The cheque's ₹6,000 has been due since the bounce
  // and is one day late; the ₹300 of the cancelled advance opened only today and is not late.
  expect(bills).toMatchObject([
    { ...ofBill, daysOverdue: 1, outstanding: 6_000_00 },
    { ...ofBill, daysOverdue: 0, outstanding: 300_00 },
  ]);
  expect(ageing).toMatchObject({ overdue: 6_000_00, daysOverdue: 1, notDue: 300_00 });
  expect(server.inShop(shop, (books) => moneyBalances(books).CHEQUE)).toBe(0);
  // Whoever pays what is late, and the next bill, owes the rest of the first until its own day.
  await billParty(shop, party, goods, { dueDate: istDatePlusDays(2) });
  // ₹12,300 is the late ₹6,000 and the new bill's ₹6,300, out of ₹12,600 owed.
  await shop.post('/wholesale/receipts', { ...cash(12_300_00), date: istDatePlusDays(2), customerId: party.id });
  expect((await overviewOf(shop, party)).bills).toMatchObject([{ ...ofBill, outstanding: 300_00 }]);
  await shop.post(`/wholesale/invoices/${bill.id}/cancel`, { reason: 'Goods refused' });
  const { closing, rows: told } = await shop.get<PartyStatement>(`/wholesale/parties/${party.id}/statement`, {
    ...period(),
    to: istDatePlusDays(2),
  });
  // Cancelling takes the whole ₹6,300 off a balance of ₹300, so the party ends ₹6,000 ahead.
  expect([closing, told.map((row) => row.kind)]).toEqual([
    -6_000_00,
    ['RECEIPT', 'BILL', 'CHEQUE_BOUNCE', 'RECEIPT_CANCELLED', 'BILL', 'RECEIPT', 'BILL_CANCELLED'],
  ]);
});

test('what the shop holds of a customer comes off her udhaar as soon as she is a party', async () => {
  const shop = await server.openShop();
  const { id } = await addCustomer(shop, { name: 'Asha', phone: '9840012345' });
  const pair = (await addSetArticle(shop)).pair('7');
  // As a retail customer she can owe ₹1,000 and have ₹400 with the shop at the same time. A party
  // has one account, so the statement closes at the difference, ₹600.
  await sell(shop, [pair], { customerId: id, payments: [{ mode: 'UDHAAR', amount: 1000_00 }] });
  await shop.post('/customers/advances', { ...cash(400_00), id: randomUUID(), customerId: id });
  await shop.put(`/customers/${id}`, { kind: 'WHOLESALE' });
  expect(await shop.get(`/wholesale/parties/${id}/statement`, period())).toMatchObject({ closing: 600_00 });
});

test('a party is found by its landline, from the first digits that are typed', async () => {
  const shop = await server.openShop();
  await addParty(shop, { phone: '0484 2345678' });
  // The number is stored with a space, yet a hyphen in its place finds it too, as does a part that
  // ends within the number.
  for (const q of ['0484', '0484 23', '0484-2345678'])
    expect((await shop.get<PartyList>('/wholesale/parties', { q })).rows).toHaveLength(1);
});
