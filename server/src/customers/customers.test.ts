import type { Customer } from '@mirvo/domain/api/customers.ts';
import { expect, test } from 'vitest';
import { failureOf } from '#testing/apiClient.ts';
import { addArticle, addCustomer, sell } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';

const server = testServer();

test('a retry adds nobody, and a second customer of the same name is added', async () => {
  const shop = await server.openShop();
  const add = (id: string) => shop.post<Customer>('/customers', { id, name: 'Ravi' });
  const first = await add('one');
  expect(await add('one')).toEqual(first);
  expect((await add('two')).id).not.toBe(first.id);
  expect(await shop.get('/customers', { q: 'Ravi' })).toHaveLength(2);
});

test('one mobile is one customer, however it is written', async () => {
  const shop = await server.openShop();
  const { id } = await addCustomer(shop, { phone: '+91 98765 43210', city: 'Kochi' });

  expect(await shop.get('/customers', { q: '9876543210' })).toMatchObject([{ id }]);
  expect(await shop.get('/search', { q: '+91 9876543210' })).toMatchObject({ results: [{ id, match: 'EXACT' }] });
  expect((await failureOf(addCustomer(shop, { phone: '09876543210' }))).code).toBe('DUPLICATE');
  const { invoice } = await sell(shop, [(await addArticle(shop)).pair()], {
    customer: { name: 'Typed offline', phone: '9876543210' },
  });
  expect(invoice.customerId).toBe(id);
  expect(await shop.put(`/customers/${id}`, { name: 'Anita M' })).toMatchObject({ name: 'Anita M', city: 'Kochi' });
});
