/*
 * Runs repair jobs through the routes, from taking a pair in to delivery, cancelling or refusal,
 * and checks the cash drawer along with the job. repairCounter gives a test its own shop and
 * customer, and shorthands to take in a pair and move it on. The last test calls the views
 * directly, since it has to read the same jobs as of several dates.
 */
import { randomUUID } from 'node:crypto';
import type { NewRepairRequest, RepairJobView } from '@mirvo/domain/api/repair.ts';
import { expect, test } from 'vitest';
import { moneyBalances } from '#core/dayBook.ts';
import { codeOf } from '#testing/apiClient.ts';
import { addCustomer } from '#testing/arrange.ts';
import { testServer } from '#testing/testServer.ts';
import { listJobs, repairSummary } from './jobViews.ts';

const server = testServer();
/**
 * Amounts are in paise, so 300_00 is ₹300.00.
 */
const cash = (amount: number) => [{ mode: 'CASH' as const, amount }];

async function repairCounter() {
  const shop = await server.openShop();
  const { id: customerId } = await addCustomer(shop);
  // A pair costs ₹300 unless `fields` changes the services. The route answers with the id alone,
  // so the `job` returned here has no other fields; the steps return the full view.
  async function takeIn(fields: Partial<NewRepairRequest> = {}) {
    const services = [{ code: 'HEEL', name: 'Heel change', charge: 300_00 }];
    const { job } = await shop.post<RepairJobView>('/repair', { id: randomUUID(), customerId, services, ...fields });
    return { job, step: (name: string, body = {}) => shop.post<RepairJobView>(`/repair/${job.id}/${name}`, body) };
  }
  return { shop, takeIn, drawer: () => server.inShop(shop, moneyBalances).CASH };
}

test('a job only moves forward, and is delivered for its exact balance, even with the line off', async () => {
  const { shop, takeIn, drawer } = await repairCounter();
  const { step } = await takeIn({ advance: cash(100_00) });
  await shop.put('/shops/current/settings', {
    lines: { retail: true, wholesale: false, production: false, repair: false },
  });
  // Only taking in is refused. The steps below go on with the pair that was accepted before the
  // line was switched off.
  expect(await codeOf(takeIn())).toBe('LINE_OFF');

  const advance = { id: randomUUID(), payments: cash(50_00) };
  await step('advances', advance);
  // The same id again, as when a phone repeats a request. Booked twice, it would leave a balance
  // of ₹100 and not the ₹150 expected below.
  await step('advances', advance);
  expect(await codeOf(step('deliver', { payments: cash(150_00) }))).toBe('REPAIR_NOT_READY');
  expect((await step('ready')).messageParams?.params).toMatchObject({ balance: '₹150.00' });
  expect(await codeOf(step('start'))).toBe('REPAIR_STATUS_INVALID');
  // One paisa short is refused, as the payment must match exactly.
  expect(await codeOf(step('deliver', { payments: cash(149_99) }))).toBe('PAYMENT_MISMATCH');
  expect((await step('deliver', { payments: cash(150_00) })).job).toMatchObject({ status: 'DELIVERED', balance: 0 });
  expect(await codeOf(step('deliver'))).toBe('REPAIR_CLOSED');
  // ₹100 and ₹50 in advances and ₹150 at delivery.
  expect(drawer()).toBe(300_00);
});

test('an advance goes back in full when it was too much, and in any part on cancelling', async () => {
  const { takeIn, drawer } = await repairCounter();
  const overpaid = await takeIn({ advance: cash(500_00) });
  await overpaid.step('ready');
  // ₹300 of work less ₹500 paid is −₹200, so delivery without a refund does not add up.
  expect(await codeOf(overpaid.step('deliver'))).toBe('REFUND_MISMATCH');
  await overpaid.step('deliver', { refund: cash(200_00) });

  const { step } = await takeIn({ advance: cash(100_00) });
  expect(await codeOf(step('cancel', { reason: 'No heel', refund: cash(100_01) }))).toBe('REFUND_EXCEEDS_ADVANCE');
  // The ₹40 that the shop keeps of the ₹100 becomes the job's total.
  expect((await step('cancel', { reason: 'No heel', refund: cash(60_00) })).job).toMatchObject({ total: 40_00 });
  // ₹300 kept from the first job and ₹40 from the second.
  expect(drawer()).toBe(340_00);
});

test('a job that makes no sense is refused', async () => {
  const { shop, takeIn } = await repairCounter();
  const supplier = await shop.post<{ id: string }>('/suppliers', { name: 'Agra Leather' });
  // The second case fails on the ₹300 service that takeIn adds. The third has no work to charge
  // for, so it passes that check and is refused for its advance of one paisa. The supplier exists
  // but is not of the kind that takes repair work.
  const cases: [string, Partial<NewRepairRequest>][] = [
    ['REPAIR_SERVICE_UNKNOWN', { services: [{ code: 'GONE', name: 'Gone', charge: 0 }] }],
    ['REPAIR_WARRANTY_NO_CHARGE', { underWarranty: true }],
    ['REPAIR_WARRANTY_NO_CHARGE', { underWarranty: true, services: [], advance: cash(1) }],
    ['REPAIR_ASSIGN_ONE', { assignedStaffId: shop.staff.id, karigarId: supplier.id }],
    ['NOT_A_KARIGAR', { karigarId: supplier.id }],
  ];
  for (const [code, fields] of cases) expect(await codeOf(takeIn(fields))).toBe(code);
});

test('jobs become late, and ready pairs unclaimed, as the days pass', async () => {
  // Set before the pairs come in, so that `readyDate` is 1 June.
  server.setClock('2026-06-01T06:00:00Z');
  const { shop, takeIn } = await repairCounter();
  await takeIn({ promisedDate: '2026-06-03' });
  await (await takeIn({ promisedDate: '2026-06-03' })).step('ready');

  server.inShop(shop, (context) => {
    // Both pairs are promised for this day, but the one that is ready no longer counts as due.
    expect(repairSummary(context.at('2026-06-03'))).toMatchObject({
      dueToday: 1,
      overdue: 0,
      counts: { RECEIVED: 1, READY: 1 },
    });
    // The ready pair has waited exactly 30 days, which is still within the limit. One day later it
    // is listed as unclaimed.
    expect(repairSummary(context.at('2026-07-01'))).toMatchObject({ dueToday: 0, overdue: 1, unclaimed: 0 });
    const { rows } = listJobs(context.at('2026-07-02'), { q: null, list: 'unclaimed', pageSize: 10 });
    expect(rows).toMatchObject([{ unclaimed: true, overdue: false, readyDays: 31 }]);
  });
});
