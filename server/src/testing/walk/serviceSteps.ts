import type { InvoiceView } from '@mirvo/domain/api/invoices.ts';
import type { RepairJobView } from '@mirvo/domain/api/repair.ts';
import type { SavedBill } from '@mirvo/domain/api/wholesale/bills.ts';
import type { OrderView } from '@mirvo/domain/api/wholesale/documents.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { expect } from 'vitest';
import { addVoucher } from '../arrange.ts';
import { cancelOne, inCash, newId, ofMoney, reason, some, type Step, type World } from './world.ts';

const randomGoods = ({ pick, shoes }: World, qty: number) => [
  { type: 'GRID' as const, articleId: pick(shoes).id, colour: 'Black', sizes: { [pick(['7', '8', '9'])]: qty } },
];

async function takeRepair({ shop, pick, customers, repairs }: World) {
  const charge = pick([250_00, 399_00]);
  const { job } = await shop.post<RepairJobView>('/repair', {
    ...newId(),
    customerId: pick(customers).id,
    services: [{ name: 'New sole', charge }],
    advance: inCash(pick([0, 100_00, 450_00])),
  });
  repairs.push(job.id);
}

/** Whatever the advance does not cover is paid, or what it was too much is given back. */
async function closeRepair(world: World) {
  const { shop, chance } = world;
  const path = `/repair/${some(world, world.repairs)}`;
  const { job } = await shop.get<RepairJobView>(path);
  if (chance(0.3)) {
    await shop.post(`${path}/cancel`, { reason, refund: inCash(chance(0.5) ? job.advanceTotal : 0) });
    return;
  }
  const due = job.total - job.advanceTotal;
  await shop.post(`${path}/ready`);
  await shop.post(`${path}/deliver`, { payments: inCash(Math.max(0, due)), refund: inCash(Math.max(0, -due)) });
}

async function takeOrder({ shop, pick, customers, specialOrders }: World) {
  const { id } = newId();
  const wanted = { articleText: 'Size 13', qty: 1, price: 1500_00, advance: inCash(500_00) };
  await shop.post('/special-orders', { id, customerId: pick(customers).id, ...wanted });
  specialOrders.push(id);
}

async function partyOrder(world: World) {
  const { shop, pick, parties, orders } = world;
  const { id } = newId();
  const advance = inCash(pick([0, 1000_00]));
  await shop.post('/wholesale/orders', { id, customerId: pick(parties).id, lines: randomGoods(world, 3), advance });
  orders.push(id);
}

/** Notes the bill that a document was turned into, with the pairs that left the stock with it. */
async function noteBill({ shop, bills }: World, { invoice }: SavedBill, pairs: number): Promise<number> {
  const bill = await shop.get<InvoiceView>(`/sales/invoices/${invoice.id}`);
  bills.push({ ...bill, retail: false, pairs, untaxedFreight: 0 });
  return -pairs;
}

async function dispatch(world: World): Promise<number> {
  const path = `/wholesale/orders/${some(world, world.orders)}`;
  const qty = world.pick([1, 2]);
  const { taken, used } = (await world.shop.get<OrderView>(path)).advance;
  const made = await world.shop.post<SavedBill>(`${path}/dispatch`, { ...newId(), lines: [{ lineNo: 1, qty }] });
  const { payments, invoice } = await world.shop.get<InvoiceView>(`/sales/invoices/${made.invoice.id}`);
  const spent = sumOf(payments, ({ mode, amount }) => (mode === 'ADVANCE' ? amount : 0));
  expect(spent, 'the advance that the dispatch promised').toBeGreaterThanOrEqual(Math.min(taken - used, invoice.total));
  return noteBill(world, made, qty);
}

async function challan(world: World): Promise<number> {
  const { shop, pick, parties, challans } = world;
  const { id } = newId();
  await shop.post('/wholesale/challans', {
    id,
    customerId: pick(parties).id,
    kind: 'APPROVAL',
    lines: randomGoods(world, 3),
  });
  challans.push(id);
  return -3;
}

async function closeChallan(world: World): Promise<number> {
  const { shop, chance, challans } = world;
  const path = `/wholesale/challans/${some(world, challans)}`;
  const picked = { ...newId(), lines: [{ lineNo: 1, qty: 1 }] };
  if (chance(0.5)) return noteBill(world, await shop.post<SavedBill>(`${path}/convert`, picked), 0);
  return (await shop.post<{ pairs: number }>(`${path}/return`, picked)).pairs;
}

async function giftVoucher({ shop, pick, vouchers }: World) {
  const { id } = await addVoucher(shop, { payments: inCash(pick([0, 200_00, 500_00])) });
  vouchers.push(id);
}

/** What people want of a shop besides pairs off the shelf. */
export const SERVICE_STEPS: Record<string, Step> = {
  takeRepair: { take: ofMoney(takeRepair) },
  closeRepair: { take: ofMoney(closeRepair) },
  takeOrder: { weight: 0.5, take: ofMoney(takeOrder) },
  cancelOrder: {
    weight: 0.5,
    take: ofMoney((world) =>
      world.shop.post(`/special-orders/${some(world, world.specialOrders)}/cancel`, {
        reason,
        refund: inCash(world.pick([0, 500_00])),
      }),
    ),
  },
  partyOrder: { take: ofMoney(partyOrder) },
  dispatch: { take: dispatch },
  cancelPartyOrder: cancelOne('/wholesale/orders', ({ orders }) => orders),
  challan: { take: challan },
  closeChallan: { take: closeChallan },
  giftVoucher: { take: ofMoney(giftVoucher) },
  cancelVoucher: cancelOne('/vouchers', ({ vouchers }) => vouchers),
};
