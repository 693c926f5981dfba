/*
 * Follows reminders, day summaries and offers from the request to the message log. Each test opens
 * its own shop, arranges customers and credit sales, runs or sends something and then reads what
 * was logged. The steps within a test build on each other, because an earlier message decides
 * whether a later run writes again. Amounts are in paise, so 1000_00 is ₹1,000.00.
 */
import { randomUUID } from 'node:crypto';
import type { BroadcastPreview } from '@mirvo/domain/api/broadcasts.ts';
import type { MessageLogPage, MessageSendResult, ReminderRun } from '@mirvo/domain/api/messages.ts';
import { formatDate, istDatePlusDays, todayIst } from '@mirvo/domain/dates.ts';
import { expect, test } from 'vitest';
import { failureOf, type ApiClient } from '#testing/apiClient.ts';
import { addArticle, addCustomer, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import { runDailyReminders } from './reminders.ts';
import { messageLog } from './sendMessage.ts';

const server = testServer();

const logOf = async (shop: ApiClient, query: Record<string, string> = {}) =>
  (await shop.get<MessageLogPage>('/messaging/logs', query)).rows;

test("the shop's own text is used until it is reset, and may name only the details of its kind", async () => {
  const shop = await server.openShop();
  // The name is itself written like a placeholder. It must come out as it is, which shows that
  // filled-in values are not filled a second time.
  const send = () =>
    shop.post<MessageSendResult>('/messaging/send', {
      template: 'BIRTHDAY',
      params: { name: '{shop}' },
      to: '9876500001',
    });
  // A birthday text has no `lrNo` to offer, so the save is refused and the answer names the
  // unknown detail.
  expect(await failureOf(shop.put('/messaging/templates/BIRTHDAY/en', { text: '{name} {lrNo}' }))).toMatchObject({
    code: 'TEMPLATE_UNKNOWN_PARAM',
    details: { params: ['lrNo'] },
  });
  // The kind exists but the language does not, and that is refused as an unknown template.
  expect((await failureOf(shop.put('/messaging/templates/BIRTHDAY/fr', { text: 'Salut' }))).code).toBe(
    'TEMPLATE_UNKNOWN',
  );

  // No link is sent with the message, so the whole part in double brackets drops out, with the
  // space before it.
  await shop.put('/messaging/templates/BIRTHDAY/en', { text: 'Cheers, {name}![[ {link}]]' });
  expect((await send()).text).toBe('Cheers, {shop}!');
  // Deleting the shop's text brings the standard one back.
  await shop.send('DELETE', '/messaging/templates/BIRTHDAY/en');
  expect((await send()).text).toMatch(/^Happy birthday/);
});

test('the daily run reminds once after ten, and udhaar again only after the repeat days', async () => {
  // The clock is set before the shop opens, so that the sales below are dated 28 February 2027.
  server.setClock('2027-02-28T09:00+05:30');
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  // Due has one sale without a due date and another due in June. Later owes nothing before June,
  // and Unwilling owes now but has not agreed to messages, so neither may turn up in the runs
  // checked by name.
  for (const [name, dueDates, whatsappOptIn] of [
    ['Due', [undefined, '2027-06-01'], true],
    ['Later', ['2027-06-01'], true],
    ['Unwilling', [undefined], false],
  ] as const) {
    const { id } = await addCustomer(shop, { name, whatsappOptIn });
    for (const dueDate of dueDates)
      await sell(shop, [shoe.pair()], { customerId: id, payments: [{ mode: 'UDHAAR', amount: 1000_00 }], dueDate });
  }
  // 2027 has no 29 February, so this birthday is expected on the 28th.
  await addCustomer(shop, { name: 'Leapling', dob: '2000-02-29' });
  await shop.put('/messaging/settings', { reminders: { udhaar: true, birthday: true, udhaarRepeatDays: 3 } });
  // The context is kept for its `server` and `db`, which `runAt` needs outside a request.
  const books = server.inShop(shop, (context) => context);

  function runAt(instant: string) {
    server.setClock(`${instant}+05:30`);
    runDailyReminders(books.server);
    return books.db.transaction(() => messageLog.list(books)).map(({ customerName }) => customerName);
  }
  // Five minutes before ten nothing goes out, and at 10:01 both customers are reminded.
  expect(runAt('2027-02-28T09:55')).toEqual([]);
  expect(runAt('2027-02-28T10:01')).toEqual(['Due', 'Leapling']);
  // Two days after the first reminder is too soon with three repeat days. On 3 March the three
  // days are over, and Due is written to again while the birthday is not.
  expect(runAt('2027-03-02T10:01')).toEqual(['Due', 'Leapling']);
  expect(runAt('2027-03-03T18:00')).toEqual(['Due', 'Leapling', 'Due']);
  expect(runAt('2027-04-10T10:01')).toHaveLength(4);
  // The log now holds an entry dated 10 April, later than this run. It must not silence reminders
  // until that date comes round again, so a fifth entry is expected.
  expect(runAt('2027-03-07T10:01'), 'the clock was ahead').toHaveLength(5);
});

test('a run whose answer was lost gives the same links again, until they are opened', async () => {
  const shop = await server.openShop();
  const { id: customerId } = await addCustomer(shop);
  const shoe = await addArticle(shop);
  await sell(shop, [shoe.pair()], { customerId, payments: [{ mode: 'UDHAAR', amount: 1000_00 }] });
  const run = () => shop.post<ReminderRun>('/messaging/reminders/UDHAAR_DUE/run');
  const first = await run();
  expect(first).toMatchObject({ share: 1, skipped: 0 });
  // The link has not been opened yet, so the second run returns the same result, log id included,
  // and adds no entry.
  expect(await run()).toEqual(first);
  // Marking the link as shared is what counts as reminded; from then on the run skips this
  // customer.
  await shop.post(`/messaging/logs/${first.results[0]?.logId}/shared`);
  expect(await run()).toMatchObject({ share: 0, skipped: 1 });
  expect(await logOf(shop)).toHaveLength(1);
});

test('whoever pays is not asked any more, and the next run names what is owed then', async () => {
  const shop = await server.openShop();
  const { id: customerId } = await addCustomer(shop);
  const shoe = await addArticle(shop);
  await sell(shop, [shoe.pair()], { customerId, payments: [{ mode: 'UDHAAR', amount: 1000_00 }] });
  const run = async () => (await shop.post<ReminderRun>('/messaging/reminders/UDHAAR_DUE/run')).results[0];
  const toSend = async () => (await logOf(shop, { status: 'SHARE_LINK' })).map(({ text }) => text);

  const first = await run();
  // Paying ₹600 of the ₹1,000 makes the waiting text wrong. It leaves the list at once, and the
  // next run asks for the remaining ₹400.
  await shop.post('/customers/receipts', {
    id: randomUUID(),
    customerId,
    payments: [{ mode: 'CASH', amount: 600_00 }],
  });
  expect(await toSend()).toEqual([]);
  await run();
  expect(await toSend()).toEqual([expect.stringContaining('₹400.00')]);
  // A new text takes the place of the one that waits.
  await shop.put('/messaging/templates/UDHAAR_DUE/en', { text: '{amount}, please' });
  await run();
  expect(await toSend()).toEqual(['₹400.00, please']);
  // The first one was opened all the same, from a list shown before: then the customer has been reminded.
  await shop.post(`/messaging/logs/${first?.logId}/shared`);
  // The entry of the first run no longer waits, yet its id must still accept the mark.
  expect(await logOf(shop, { status: 'SHARED' })).toHaveLength(1);
});

test('a request for money names its day in the words of its reader, whatever screen it came from', async () => {
  const shop = await server.openShop();
  const { id: customerId } = await addCustomer(shop, { language: 'ta' });
  const payments = [{ mode: 'UDHAAR' as const, amount: 1000_00 }];
  const dueDate = istDatePlusDays(5);
  await sell(shop, [(await addArticle(shop)).pair()], { customerId, payments, dueDate });
  // The date is given in English, as a screen might send it. The expected texts carry a Tamil date
  // worked out by the server instead.
  const params = { amount: '₹1,000.00', asOn: '1 Jan 2027' };
  const textOf = async (template: string) =>
    (await shop.post<MessageSendResult>('/messaging/send', { template, params, customerId })).text;
  // The reminder names the due date, five days from now, while the statement names today.
  expect(await textOf('UDHAAR_DUE')).toContain(formatDate(dueDate, 'ta'));
  expect(await textOf('PARTY_STATEMENT')).toContain(formatDate(todayIst(), 'ta'));
});

test('a reminder goes to the number that can take it now, whatever was written to the old one or in the test mode', async () => {
  const shop = await server.openShop({ settings: { whatsappMode: 'API' } });
  const { id: customerId } = await addCustomer(shop, { phone: '9876500001' });
  const payments = [{ mode: 'UDHAAR' as const, amount: 1000_00 }];
  await sell(shop, [(await addArticle(shop)).pair()], { customerId, payments });
  const run = () => shop.post<ReminderRun>('/messaging/reminders/UDHAAR_DUE/run');
  expect(await run()).toMatchObject({ api: 1 });
  // The customer has just been written to through the API, so the same run again sends nothing.
  expect(await run()).toMatchObject({ api: 0 });

  // Once the shop sends by hand, the earlier API message no longer counts as a reminder, and a
  // link is made.
  await shop.put('/messaging/settings', { whatsappMode: 'SHARE' });
  expect(await run()).toMatchObject({ share: 1 });
  const landline = '0484 2345678';
  // The waiting link was for the old number, so it goes when the number changes. The next run
  // makes a new one.
  await shop.put(`/customers/${customerId}`, { phone: landline, altPhone: '9876500002' });
  expect(await logOf(shop, { status: 'SHARE_LINK' })).toEqual([]);
  expect(await run()).toMatchObject({ share: 1 });
  await shop.put('/messaging/templates/BILL/en', { text: 'You still owe {balance}.' });
  // The landline belongs to the customer and is accepted as `to`, but the link leads to the other
  // number, which can take the message. The balance comes from the books, since `params` is empty.
  expect(await shop.post('/messaging/send', { template: 'BILL', params: {}, customerId, to: landline })).toMatchObject({
    text: 'You still owe ₹1,000.00.',
    waLink: expect.stringContaining('/919876500002'),
  });
  // This number has no customer, so the balance is zero.
  expect(await shop.post('/messaging/send', { template: 'BILL', params: {}, to: '9876500003' })).toMatchObject({
    text: 'You still owe ₹0.00.',
  });
  // Withdrawing consent removes the waiting links of this customer and leaves the one for the
  // unrelated number.
  await shop.put(`/customers/${customerId}`, { whatsappOptIn: false });
  expect(await logOf(shop, { status: 'SHARE_LINK' })).toMatchObject([{ phone: '9876500003' }]);
});

test("the owner is written the day's summary, which only those who see totals can read", async () => {
  const shop = await server.openShop();
  await sell(shop, [(await addArticle(shop)).pair()]);
  await shop.put('/shops/current', { phone: '9876543219' });
  // The day is closed twice, first with ₹90 counted and then with ₹900. A single summary may wait
  // afterwards, the one with the later figure.
  for (const countedCash of [90_00, 900_00])
    await shop.post('/day-close', { date: todayIst(), countedCash, reclose: true });
  const summary = {
    template: 'DAY_CLOSE',
    phone: '9876543219',
    text: expect.stringMatching(/Sales: ₹1,000.00.*₹900.00/),
  };
  expect(await logOf(shop, { status: 'SHARE_LINK' })).toMatchObject([summary]);
  const cashier = await shop.addStaff('CASHIER');
  // The cashier gets an empty list even when asking for the summary by its template.
  expect([await logOf(cashier), await logOf(cashier, { template: 'DAY_CLOSE' })]).toEqual([[], []]);
  // Reopening the day withdraws the summary, as its figures may still change.
  await shop.post(`/day-close/${todayIst()}/reopen`);
  expect(await logOf(shop, { status: 'SHARE_LINK' })).toEqual([]);
});

test('an offer goes once to those who agreed and fit its filters, each in their language', async () => {
  const shop = await server.openShop({ settings: { whatsappMode: 'API' } });
  const asha = await addCustomer(shop, { name: 'Asha', city: 'Kochi', language: 'hi' });
  await addCustomer(shop, { name: 'Binu', city: 'Kollam' });
  await addCustomer(shop, { name: 'Unwilling', city: 'Kochi', whatsappOptIn: false });
  await addCustomer(shop, { name: 'Unreachable', city: 'Kochi', phone: null });
  await sell(shop, [(await addArticle(shop)).pair()], { customerId: asha.id });
  const offer = { occasion: 'DIWALI', message: { en: 'Sale!', hi: 'सेल!', bn: '' } };

  // Unwilling and Unreachable must be missing from each row, even from the one without filters.
  // The city matches in any case, and only Asha has bought something. A brand that nobody bought
  // must give nobody, not everybody.
  for (const [filters, names] of [
    [{}, ['Asha', 'Binu']],
    [{ city: 'kochi' }, ['Asha']],
    [{ language: 'en' }, ['Binu']],
    [{ boughtWithinDays: 30 }, ['Asha']],
    [{ brandId: 'none' }, []],
  ] as const) {
    const { sample } = await shop.post<BroadcastPreview>('/messaging/broadcasts/preview', { ...offer, filters });
    expect(sample.map(({ name }) => name)).toEqual(names);
  }

  const request = { ...offer, id: randomUUID() };
  await shop.post('/messaging/broadcasts', request);
  // The same id is posted a second time, as after a lost answer. The counts stay at 2 and the log
  // below holds two messages, not four.
  expect(await shop.post('/messaging/broadcasts', request)).toMatchObject({ broadcast: { total: 2, apiSent: 2 } });
  // Messages go out in order of name, Asha first, and the log lists the newest first.
  expect((await logOf(shop, { status: 'SENT,MOCK_SENT' })).map(({ text }) => text)).toEqual([
    expect.stringContaining('Binu, Sale!'),
    expect.stringContaining('Asha, सेल!'),
  ]);
  // The search finds the number although it is typed with the country code and a space.
  expect(await logOf(shop, { q: `+91 ${asha.phone}` })).toHaveLength(1);
  expect(
    (await failureOf(shop.post('/messaging/broadcasts', { ...offer, id: randomUUID(), filters: { city: 'Agra' } })))
      .code,
  ).toBe('BROADCAST_NO_AUDIENCE');
});
