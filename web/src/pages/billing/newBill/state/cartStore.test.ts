import { beforeEach, expect, it } from 'vitest';
import { testVariant } from '#topics/cart/testCart.ts';
import type { SaleDone } from '../../done/saleDone.ts';
import { createCartStore } from './cartStore.ts';
import { loadSaleDone } from './draft.ts';

beforeEach(() => sessionStorage.clear());

const DONE = { kind: 'BILL', id: 'sold', number: 'MF/C1/26-27/0001' } as SaleDone;

it('brings a half-made bill back after a reload, but never a sold one', () => {
  const store = createCartStore();
  store.add(testVariant(), 'me');
  expect(createCartStore().cart()).toEqual(store.cart());

  store.markSold(store.cart().id, DONE);
  store.step(0, 1);
  const reloaded = createCartStore().cart();
  expect(reloaded.items).toEqual([]);
  expect(reloaded.id).not.toBe(store.cart().id);
  expect(loadSaleDone()).toEqual(DONE);
});

it('keeps what was scanned behind the done dialog, and leaves the draft of another cart alone', () => {
  const store = createCartStore();
  store.add(testVariant(), 'me');
  const left = createCartStore();
  store.putAside(DONE);
  store.add(testVariant({ variantId: 'next' }), 'me');
  store.startNext();
  left.markSold(left.cart().id, DONE);
  expect([store.cart().items.length, loadSaleDone(), createCartStore().cart()]).toEqual([1, null, store.cart()]);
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
