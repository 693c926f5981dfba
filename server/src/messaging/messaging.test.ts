/*
 * Checks single messages sent through the route: the link and its text, the mark for an opened
 * link, and whose language, number and consent apply. The last test needs no shop and compares the
 * standard texts with each other.
 */
import type { Customer } from '@mirvo/domain/api/customers.ts';
import type { MessageSendResult } from '@mirvo/domain/api/messages.ts';
import { MESSAGE_TEMPLATE_KINDS, placeholdersOf } from '@mirvo/domain/messageTemplate.ts';
import { expect, it } from 'vitest';
import { failureOf } from '#testing/apiClient.ts';
import { testServer } from '#testing/testServer.ts';
import { messageLog } from './sendMessage.ts';
import { STANDARD_TEXTS } from './templates.ts';

const server = testServer();
const BILL = { template: 'BILL', params: { number: 'C1/26-27/0001', amount: '₹1,499.00' } };

it('gives a link to send by hand, and notes when it was opened', async () => {
  const shop = await server.openShop({ name: 'Raj & Sons' });
  const sent = await shop.post<MessageSendResult>('/messaging/send', { ...BILL, to: '+91 98765 00001' });
  expect(sent).toMatchObject({
    mode: 'SHARE',
    text: 'Hello, thank you for shopping at Raj & Sons. Your bill C1/26-27/0001 is for ₹1,499.00.',
  });
  // The shop's name contains '&', which would end the text early if the link did not encode it.
  // Reading the link back through `URL` proves that the whole text arrives.
  const link = new URL(sent.waLink ?? '');
  expect([link.pathname, link.searchParams.get('text')]).toEqual(['/919876500001', sent.text]);

  await shop.post(`/messaging/logs/${sent.logId}/shared`);
  expect(server.inShop(shop, (books) => messageLog.list(books))).toMatchObject([{ status: 'SHARED' }]);
});

it("keeps to the customer's language, number and wish", async () => {
  const shop = await server.openShop();
  const send = (to: object) => shop.post<MessageSendResult>('/messaging/send', { ...BILL, ...to });
  const asha = await shop.post<Customer>('/customers', { name: 'Asha', phone: '9876500002', language: 'hi' });
  await shop.post('/customers', { name: 'Ravi', phone: '9876500003', whatsappOptIn: false });

  // A paper may still have the name that was misspelt.
  const params = { ...BILL.params, name: 'Aasa' };
  // The name on record wins over the one sent along, and the customer's language chooses the text.
  expect((await send({ customerId: asha.id, params })).text).toMatch(/^नमस्ते Asha,/);
  // With a customer given, a number that is not theirs is refused, so a message about one person
  // cannot go to another.
  expect((await failureOf(send({ customerId: asha.id, to: '9876500009' }))).code).toBe('PHONE_NOT_CUSTOMERS');
  // No customer is named here; Ravi's refusal is found by his number alone.
  expect(await send({ to: '9876500003' })).toMatchObject({ mode: 'SKIPPED', reason: 'OPTED_OUT', waLink: null });
  expect(await send({ to: '12345' })).toMatchObject({ mode: 'SKIPPED', reason: 'INVALID_PHONE' });
});

it('says the same things in every language', () => {
  const placeholders = (texts: typeof STANDARD_TEXTS.en) =>
    MESSAGE_TEMPLATE_KINDS.map((kind) => [kind, placeholdersOf(texts[kind]).toSorted()]);
  // Placeholders are sorted before comparing, because the word order differs between languages.
  for (const texts of Object.values(STANDARD_TEXTS))
    expect(placeholders(texts)).toEqual(placeholders(STANDARD_TEXTS.en));
});
