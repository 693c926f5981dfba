/*
 * Runs a small workshop that makes one sandal. `openWorkshop` stocks materials, saves what a pair
 * takes and hires the workers; the orders and the job work then draw on the ids it returns. That
 * is why the rest is noted from inside the opening entry, 28 days ago, and has to be dated after
 * it. Quantities are in thousandths of a unit and money is in paise throughout, except in
 * `MATERIALS`.
 */
import { randomUUID } from 'node:crypto';
import { saveKarigarRequest } from '@mirvo/domain/api/production/karigars.ts';
import { newMaterialRequest } from '@mirvo/domain/api/production/materials.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { payKarigar } from '#production/accounts.ts';
import { saveBom } from '#production/boms.ts';
import { finishOrder } from '#production/finishOrder.ts';
import { createJob, receiveJob } from '#production/jobWork.ts';
import { saveKarigar } from '#production/karigars.ts';
import { createMaterial } from '#production/materials.ts';
import { createOrder, issueToOrder, startOrder } from '#production/orders.ts';
import { postMaterialPurchase } from '#production/purchases.ts';
import { postWork } from '#production/work.ts';
import { runOf } from '../articles.ts';
import { MONTH } from '../diary.ts';
import { made } from '../dice.ts';
import { paidBy, phoneNumber } from '../people.ts';
import type { Sample } from '../sample.ts';

/** `each` is what one pair takes, in thousandths of the unit; `bought` and `low` are whole units. */
const MATERIALS = [
  { name: 'Brown upper leather', kind: 'UPPER', unit: 'SQFT', rupees: 140, each: 1500, bought: 200, low: 40 },
  { name: 'Rubber sole', kind: 'SOLE', unit: 'PAIR', rupees: 130, each: 1000, bought: 80, low: 40 },
  { name: 'Cushion insole', kind: 'INSOLE', unit: 'PAIR', rupees: 35, each: 1000, bought: 150, low: 30 },
  { name: 'Sole adhesive', kind: 'ADHESIVE', unit: 'LITRE', rupees: 320, each: 50, bought: 10, low: 2 },
  { name: 'Printed box', kind: 'BOX', unit: 'PIECE', rupees: 18, each: 1000, bought: 300, low: 50 },
];
/**
 * Serves for the size run, the materials issued and the pairs worked and finished, so that these
 * agree.
 */
const OF_EACH_SIZE = 6;
const STAGE_RATE = 22_00;

type Workshop = ReturnType<typeof openWorkshop>;

function openWorkshop(shop: ShopContext, { article, suppliers }: Sample) {
  const supplierId = suppliers.leather;
  // `low` is taken out because the request wants it in thousandths. The other fields stay, as the
  // purchase and the recipe need them.
  const stocked = MATERIALS.map(({ low, ...material }) => {
    const fields = { ...material, lowQtyMilli: low * 1000, supplierId, gstRateBp: 500 };
    return { ...material, materialId: createMaterial(shop, newMaterialRequest.parse(fields)).id };
  });
  const lines = stocked.map(({ materialId, bought, rupees }) => ({
    materialId,
    qtyMilli: bought * 1000,
    rate: rupees * 100,
    gstRateBp: 500,
  }));
  // The lines come to 52,250 rupees before tax, so at least 12,250 of the bill is not paid here.
  const paid = { billNo: 'M-512', payments: paidBy('BANK', 40_000_00) };
  postMaterialPurchase(shop, { id: randomUUID(), supplierId, lines, ...paid });

  const sandal = article('DR-130');
  // `each` is in thousandths already, so it is only multiplied: leather for 20 pairs is 1500 × 20
  // = 30,000, or 30 square feet.
  const materialsFor = (pairs: number) =>
    stocked.map(({ materialId, each }) => ({ materialId, qtyMilli: each * pairs }));
  // One rate for each stage in the shop's settings. The same list prices the labour in the recipe
  // and the work of everyone hired.
  const rates = shop.settings.productionStages.map(({ code }) => ({ stage: code, ratePaise: STAGE_RATE }));
  saveBom(shop, sandal.id, { lines: materialsFor(1), labour: rates, overheadPaise: 25_00 });

  const hire = (name: string, kind: string, serial: number) =>
    saveKarigar(shop, saveKarigarRequest.parse({ name, kind, phone: phoneNumber(serial), rates })).id;
  return {
    run: runOf(sandal, OF_EACH_SIZE),
    stages: rates.map(({ stage }) => stage),
    materialsFor,
    karigars: [hire('Babu Lal', 'KARIGAR', 501), hire('Rafiq Ahmed', 'KARIGAR', 502)],
    jobWorker: hire('Sui Dhaga Upper Works', 'JOBWORKER', 503),
  };
}

/**
 * The article belongs to the order as a whole, so it is split off, and the rest of the run becomes
 * the only line of the grid.
 */
function placeOrder(shop: ShopContext, { run: { articleId, ...line } }: Workshop): string {
  const dates = { plannedStart: shop.today, plannedEnd: addDays(shop.today, 10) };
  return createOrder(shop, { id: randomUUID(), articleId, grid: [line], ...dates }).id;
}

/** An order that passes a stage a day, and is finished if there have been days enough. */
function planOrder({ on }: Sample, workshop: Workshop, startedDaysAgo: number): void {
  const { run, stages, karigars, materialsFor } = workshop;
  const cells = Object.keys(run.sizes).map((size) => ({ colour: run.colour, size }));
  on(startedDaysAgo, 11, (shop) => {
    const orderId = placeOrder(shop, workshop);
    startOrder(shop, orderId);
    issueToOrder(shop, orderId, { id: randomUUID(), lines: materialsFor(cells.length * OF_EACH_SIZE) });

    const sizes = cells.map((cell) => ({ ...cell, qty: OF_EACH_SIZE }));
    // The cut keeps work out of today and the future: an order started 2 days ago has its first
    // stage that day, its second yesterday, and no more.
    for (const [index, stage] of stages.slice(0, startedDaysAgo).entries()) {
      // The karigars take turns, stage by stage.
      const karigarId = made(karigars[index % karigars.length]);
      on(startedDaysAgo - index, 18, (later) =>
        postWork(later, { id: randomUUID(), karigarId, orderId, stage, sizes }),
      );
    }
    const lines = cells.map((cell, index) => {
      // One pair of the first size comes out as a second: 5 good and 1 second still make the 6
      // that were worked.
      const seconds = index === 0 ? 1 : 0;
      return { ...cell, good: OF_EACH_SIZE - seconds, seconds, rejected: 0 };
    });
    // With five stages, an order started 20 days ago has its last stage on day 16 and is finished
    // at noon on day 15. The strict comparison keeps the finish before today.
    if (stages.length < startedDaysAgo)
      on(startedDaysAgo - stages.length, 12, (later) => finishOrder(later, orderId, { lines }));
  });
}

function planJobWork({ on }: Sample, { run, stages, jobWorker, materialsFor }: Workshop): void {
  const cell = { colour: run.colour, size: '8' };
  on(9, 12, (shop) => {
    // Only the first material, the upper leather, goes out with the job. The process is the second
    // stage, or the first if the shop has just one.
    const { id } = createJob(shop, {
      id: randomUUID(),
      workerId: jobWorker,
      articleId: run.articleId,
      process: stages[1] ?? stages[0],
      ratePaise: 40_00,
      expectedDate: addDays(shop.today, 12),
      materials: materialsFor(20).slice(0, 1),
      pairs: [{ ...cell, qty: 20 }],
    });
    // 12 of the 20 pairs come back, so 8 are still with the job worker.
    on(3, 16, (later) => receiveJob(later, id, { id: randomUUID(), pairs: [{ ...cell, received: 12, rejected: 0 }] }));
  });
}

export function planProduction(sample: Sample): void {
  const { on } = sample;
  // `planOrder` and `planJobWork` are called while this entry runs, and what they note is still
  // picked up. Today's order is placed but not started.
  on(MONTH - 2, 11, (shop) => {
    const workshop = openWorkshop(shop, sample);
    for (const startedDaysAgo of [20, 2]) planOrder(sample, workshop, startedDaysAgo);
    on(0, 11, (later) => placeOrder(later, workshop));
    planJobWork(sample, workshop);
    for (const karigarId of workshop.karigars)
      on(13, 19, (later) =>
        payKarigar(later, karigarId, { id: randomUUID(), kind: 'PAYMENT', payments: paidBy('CASH', 600_00) }),
      );
  });
}
