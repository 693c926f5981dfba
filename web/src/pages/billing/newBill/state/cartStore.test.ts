import { beforeEach, expect, it } from 'vitest';
import { testVariant } from '#topics/cart/testCart.ts';
import { createCartStore } from './cartStore.ts';

beforeEach(() => sessionStorage.clear());

it('brings a half-made bill back after a reload, but never a sold one', () => {
  const store = createCartStore();
  store.add(testVariant(), 'me');
  expect(createCartStore().cart()).toEqual(store.cart());

  store.markSold();
  store.step(0, 1);
  const reloaded = createCartStore().cart();
  expect(reloaded.items).toEqual([]);
  expect(reloaded.id).not.toBe(store.cart().id);
});

it('keeps the id of a bill while it has a line, and gives an emptied one a new id', () => {
  const store = createCartStore();
  for (const variantId of ['v1', 'v2']) store.add(testVariant({ variantId }), 'me');
  const { id } = store.cart();
  store.remove(0);
  expect(store.cart().id).toBe(id);
  store.remove(0);
  expect(store.cart().id).not.toBe(id);
});

it.each(['{"id":"old"}', '{"items":', 'null'])('opens an empty bill for the draft %s', (draft) => {
  sessionStorage.setItem('mirvo.bill.draft', draft);
  expect(createCartStore().cart()).toMatchObject({ id: expect.stringMatching(/^[\da-f-]{36}$/), items: [] });
});
