import { beforeEach, expect, it, vi } from 'vitest';
import { newCart } from '#topics/cart/cart.ts';
import { testItem, testVariant } from '#topics/cart/testCart.ts';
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
  expect(loadSaleDone()).toEqual({ ...DONE, earlier: true });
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

it('keeps a pair selected when another is removed', () => {
  const store = createCartStore();
  for (const variantId of ['v1', 'v2', 'v3', 'v4']) store.add(testVariant({ variantId }), 'me');
  store.select(2);
  store.remove(3);
  store.remove(0);
  expect(store.cart().items[store.selected()]?.v.variantId).toBe('v3');
});

it('forgets with its last pair what was agreed on the pairs, but not whom it is for', () => {
  const store = createCartStore();
  const newCustomer = { name: 'Asha', phone: '9800000001' };
  const agreed = { billDiscount: 50_00, couponCode: 'EID', notes: 'As quoted', estimateId: 'e1' };
  store.load({ ...agreed, newCustomer, estimate: true, items: [testItem({ variantId: 'v1' }), testItem()] });
  store.remove(0);
  expect(store.cart()).toMatchObject({ billDiscount: 50_00, couponCode: 'EID', notes: 'As quoted' });
  store.remove(0);
  expect(store.cart()).toEqual({ ...newCart(), id: store.cart().id, newCustomer, estimate: true });
});

it('forgets for whom in the family a pair is once the bill is for another customer', () => {
  const store = createCartStore();
  const asha = { id: 'c1', name: 'Asha' };
  const binu = { id: 'c2', name: 'Binu' };
  const held = { customer: asha, items: [testItem({}, { familyMemberId: 'meera' })] };
  const member = () => store.cart().items[0]?.familyMemberId;
  store.load(held);
  store.serve({ customer: asha, newCustomer: null });
  expect(member()).toBe('meera');
  store.serve({ customer: binu, newCustomer: null });
  expect(member()).toBeNull();
  // The customer was typed while the held bill was on its way.
  store.load(held);
  expect([store.cart().customer, member()]).toEqual([binu, null]);
});

it('stays tied to its estimate only while it has a pair of that', () => {
  const store = createCartStore();
  store.load({ estimateId: 'e1', items: [testItem({ variantId: 'v1' }, { ofEstimate: true })] });
  store.add(testVariant({ variantId: 'v2' }), 'me');
  store.remove(1);
  expect(store.cart().estimateId).toBe('e1');
  store.add(testVariant({ variantId: 'v2' }), 'me');
  store.remove(0);
  expect(store.cart().estimateId).toBeNull();
});

it.each([true, false])('keeps what was meant for the next customer off a bill that is leaving (%s)', async (leaves) => {
  const store = createCartStore();
  store.add(testVariant(), 'me');
  const added = vi.fn(() => store.add(testVariant({ variantId: 'next' }), 'me'));
  const notAdded = vi.fn();
  const left = store.end(async () => {
    if (leaves) store.moveOn();
    return leaves;
  });
  store.update({ couponCode: 'EID' });
  await Promise.all([left, store.turns.inTurn(added, notAdded)]);
  expect([added, notAdded].map(({ mock }) => mock.calls.length)).toEqual(leaves ? [1, 0] : [0, 1]);
  expect(store.cart()).toMatchObject(
    leaves
      ? { couponCode: 'EID', items: [{ v: { variantId: 'next' } }] }
      : { couponCode: '', items: [{ v: { variantId: 'v1' } }] },
  );
});

it.each(['{"id":"old"}', '{"items":', 'null'])('opens an empty bill for the draft %s', (draft) => {
  sessionStorage.setItem('mirvo.bill.draft', draft);
  expect(createCartStore().cart()).toMatchObject({ id: expect.stringMatching(/^[\da-f-]{36}$/), items: [] });
});

it.each([
  { stickers: 'stay, beside newer pairs', oldMrp: 649_00, oldMrpQty: 1, isKept: true },
  { stickers: 'are replaced', oldMrp: null, oldMrpQty: 0, isKept: false },
])('keeps a pair at the price of its sticker when the MRP rises: $isKept where the old ones $stickers', (rise) => {
  const { oldMrp, oldMrpQty, isKept } = rise;
  const store = createCartStore();
  store.load({ items: [testItem({ mrp: 649_00 })] });
  store.renew([testVariant({ mrp: 699_00, oldMrp, oldMrpQty, stock: 5 })]);
  expect(store.cart().items[0]).toMatchObject({ v: { mrp: 699_00 }, oldMrp: isKept });
});

it('puts a pair that comes late on the bill as it was opened again since', () => {
  const [left, opened] = [createCartStore(), createCartStore()];
  left.comeOnScreen();
  opened.comeOnScreen();
  left.add(testVariant(), 'me');
  expect([left, opened].map((store) => store.cart().items.length)).toEqual([0, 1]);
});
