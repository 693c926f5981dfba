/*
 * Tests over the HTTP API how customers are told apart, by the id sent with the request and by
 * their phone numbers, and what a later correction does to bills, claims and searches. The tests
 * share one server, but each opens a shop of its own, so the numbers reused between them do not
 * collide.
 */
import type { Customer } from '@mirvo/domain/api/customers.ts';
import { expect, test } from 'vitest';
import { addClaim } from '#testing/afterSales.ts';
import { failureOf } from '#testing/apiClient.ts';
import { addArticle, addCustomer, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();

test('a retry adds nobody, and a second customer of the same name is added', async () => {
  const shop = await server.openShop();
  // The caller chooses the id, and that is what makes a repeated request recognisable.
  const add = (id: string) => shop.post<Customer>('/customers', { id, name: 'Ravi' });
  const first = await add('one');
  expect(await add('one')).toEqual(first);
  expect((await add('two')).id).not.toBe(first.id);
  // Two and not three: the repeated request for 'one' left no second record.
  expect(await shop.get('/customers', { q: 'Ravi' })).toHaveLength(2);
});

test('one mobile is one customer, however it is written', async () => {
  const shop = await server.openShop();
  const { id } = await addCustomer(shop, { phone: '+91 98765 43210', city: 'Kochi' });

  expect(await shop.get('/customers', { q: '9876543210' })).toMatchObject([{ id }]);
  expect(await shop.get('/search', { q: '+91 9876543210' })).toMatchObject({ results: [{ id, match: 'EXACT' }] });
  // A leading zero is yet another way to write the number saved with +91, so this is refused as a
  // duplicate.
  expect((await failureOf(addCustomer(shop, { phone: '09876543210' }))).code).toBe('DUPLICATE');
  // The sale names no customer id. The phone alone links the bill to the saved customer, although
  // the typed name differs.
  const { invoice } = await sell(shop, [(await addArticle(shop)).pair()], {
    customer: { name: 'Typed offline', phone: '9876543210' },
  });
  expect(invoice.customerId).toBe(id);
  // Sends the name alone, so the city must survive an edit that leaves it out.
  expect(await shop.put(`/customers/${id}`, { name: 'Anita M' })).toMatchObject({ name: 'Anita M', city: 'Kochi' });
});

test('a second number is its customer, unless somebody else has it as the first', async () => {
  const shop = await server.openShop();
  const pair = (await addArticle(shop)).pair();
  const ravi = await addCustomer(shop, { name: 'Ravi', phone: '9876500011', altPhone: '+91 98765 00022' });
  // Sells to Ravi's second number without an id, so the answer shows whom that number stands for
  // at that moment.
  const buyerOf = async (name: string) =>
    (await sell(shop, [pair], { customer: { name, phone: '9876500022' } })).invoice.customerId;
  expect(await buyerOf('Ravi K')).toBe(ravi.id);
  // Part of the second number finds the bill, though the bill itself carries the first.
  expect(await shop.get('/aftersales/find', { mobile: '500022' })).toMatchObject({
    bills: [{ invoice: { customer: { phone: '9876500011' } } }],
  });

  // Somebody's second number does not block a new customer who has it as the first. From then on
  // it means Sita.
  const sita = await addCustomer(shop, { name: 'Sita', phone: '9876500022' });
  expect(await buyerOf('Sita')).toBe(sita.id);
  // Ravi can still be edited while sharing the number, and keeps it, stored without country code
  // and blanks.
  expect(await shop.put(`/customers/${ravi.id}`, { city: 'Kochi' })).toMatchObject({ altPhone: '9876500022' });
});

test('after a correction the papers keep what was printed, and their customer is found and told at the new number', async () => {
  const shop = await server.openShop();
  const customer = await addCustomer(shop, { phone: '9876500011' });
  const bill = await sell(shop, [(await addArticle(shop)).pair()], { customerId: customer.id });
  const claim = await addClaim(shop, bill);
  await shop.put(`/customers/${customer.id}`, { name: 'Anita Menon', phone: '9876500022' });

  const { id } = bill.invoice;
  // The new name with the new number, the new number alone and the old printed number all lead to
  // the same bill, which still shows the old one.
  for (const filter of [{ q: 'menon 9876500022' }, { mobile: '9876500022' }, { q: '9876500011' }])
    expect(await shop.get('/sales/invoices', filter)).toMatchObject({
      rows: [{ id, customer: { phone: '9876500011' } }],
    });
  expect(await shop.get('/aftersales/find', { mobile: '500022' })).toMatchObject({ bills: [{ invoice: { id } }] });
  expect(await shop.get('/claims', { q: '9876500022' })).toMatchObject({ rows: [{ id: claim.id }] });
  // The claim keeps the phone it was written with, and the current one is answered beside it.
  expect(await shop.get(`/claims/${claim.id}`)).toMatchObject({
    claim: { customerPhone: '9876500011' },
    phone: '9876500022',
  });
  // Another shop searching for the same number finds none of these bills.
  expect(await (await server.openShop()).get('/sales/invoices', { q: '9876500022' })).toMatchObject({ rows: [] });
});

test('the state follows a GSTIN that is corrected', async () => {
  const shop = await server.openShop();
  const { id, ...saved } = await addCustomer(shop, { gstin: '23ABCDE1234F1Z5' });
  expect(saved.stateCode).toBe('23');
  // Sends the old state together with the new GSTIN. The first two digits of the GSTIN must win,
  // giving 32 and not 23.
  const correction = { stateCode: saved.stateCode, gstin: '32ABCDE1234F1Z5' };
  expect(await shop.put(`/customers/${id}`, correction)).toMatchObject({ stateCode: '32' });
});
