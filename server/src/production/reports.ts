/*
 * Works out the production reports: the order register, material consumption, wages, cost per pair
 * and materials running low. Each one reads stored records, groups or filters them, and returns
 * plain rows, mostly with totals beside them. Costs come from the figures saved on the orders and
 * are not worked out anew from material moves or wages. Quantities ending in `Milli` are passed on
 * in that unit.
 */
import type { ConsumptionReport, LowMaterial, WageFigures } from '@mirvo/domain/api/production/reports.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { shareBp, sumOf } from '@mirvo/domain/gst.ts';
import type { MaterialMoveType } from '@mirvo/domain/production.ts';
import { articles } from '#articles/records.ts';
import { supplierLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { supplierBalance } from '#suppliers/account.ts';
import { suppliers } from '#suppliers/records.ts';
import { accountFigures } from './accounts.ts';
import { marginOn, perPair, totalCost } from './boms.ts';
import { allKarigars, workDone } from './karigars.ts';
import { listMaterials } from './materials.ts';
import { type CostParts, materialMoves, materials, productionOrders, type StoredOrder } from './records.ts';

const sum = <Name extends string>(rows: readonly Record<Name, number>[], name: Name) => sumOf(rows, (row) => row[name]);

/**
 * An order without an actual cost adds nothing, so running orders count as zero here.
 */
const spentOn = (orders: readonly StoredOrder[]) =>
  sumOf(orders, ({ cost }) => (cost.actual ? totalCost(cost.actual) : 0));

// The reports of the whole shop link their rows by ids, which the section's own answers do not carry.

export function registerReport(shop: ShopContext, { from, to }: DateRange) {
  // Cancelled orders stay visible among the rows but are left out of all the totals, so adding up
  // the rows can give more than the totals say.
  const rows = productionOrders.list(shop, { where: { date: { from, to } }, orderBy: 'date' });
  const counted = rows.filter((order) => order.status !== 'CANCELLED');
  return {
    rows,
    totals: {
      orders: counted.length,
      totalPairs: sum(counted, 'totalPairs'),
      goodPairs: sum(counted, 'goodPairs'),
      secondsPairs: sum(counted, 'secondsPairs'),
      rejectedPairs: sum(counted, 'rejectedPairs'),
      actualCost: spentOn(counted),
    },
  };
}

export function consumptionReport(shop: ShopContext, { from, to }: DateRange): ConsumptionReport {
  const used = materialMoves.list(shop, {
    where: { date: { from, to }, type: { in: ['CONSUME', 'ISSUE', 'RETURN'] } },
  });
  // Only materials with a move in the range get a row. Stock going out is held as a negative
  // quantity, hence the minus signs: with 200 consumed, 500 issued and 100 returned, the sum is
  // -600 and `consumedMilli` is 600.
  const rows = [...Map.groupBy(used, (move) => move.materialId)].map(([id, moves]) => {
    const { name, kind, unit } = materials.get(shop, id);
    const moved = (type: MaterialMoveType) =>
      sumOf(moves, (move) => (move.type === type ? Math.abs(move.qtyMilli) : 0));
    return {
      name,
      kind,
      unit,
      floorMilli: moved('CONSUME'),
      jobMilli: moved('ISSUE'),
      returnedMilli: moved('RETURN'),
      consumedMilli: -sum(moves, 'qtyMilli'),
      value: -sum(moves, 'value'),
    };
  });
  return { rows: rows.toSorted((a, b) => a.name.localeCompare(b.name)), totals: { value: sum(rows, 'value') } };
}

export function wagesReport(shop: ShopContext, { from, to }: DateRange) {
  const work = Map.groupBy(workDone(shop, { from, to }), (row) => row.karigarId);
  // Every karigar gets a row, even one without work in the range. Pairs and account figures cover
  // the range, while the balance is read without it.
  const rows = allKarigars(shop).map(({ id, name }) => ({
    karigarId: id,
    name,
    pairs: sumOf(work.get(id) ?? [], (row) => row.pairs),
    ...accountFigures(supplierLedger.entries.list(shop, { where: { partyId: id, date: { from, to } } })),
    balance: supplierBalance(shop, id),
  }));
  const total = (name: keyof WageFigures) => sum(rows, name);
  return {
    rows,
    totals: {
      pairs: total('pairs'),
      wages: total('wages'),
      jobCharges: total('jobCharges'),
      advances: total('advances'),
      paid: total('paid'),
      balance: total('balance'),
    },
  };
}

function articleCost(shop: ShopContext, articleId: string, orders: readonly StoredOrder[]) {
  const { articleNo, name, wsp } = articles.get(shop, articleId);
  const goodPairs = sum(orders, 'goodPairs');
  // Good pairs bear the whole cost. Seconds bear it only when there are no good pairs, and with
  // neither the divisor is 0.
  const bearers = goodPairs || sum(orders, 'secondsPairs');
  // With 90 good, 5 seconds and 5 rejected pairs, the cost is spread over 90, while rejects are
  // weighed against all 100.
  const counted = goodPairs + sum(orders, 'secondsPairs') + sum(orders, 'rejectedPairs');
  const each = (part: keyof CostParts) =>
    perPair(
      sumOf(orders, ({ cost }) => cost.actual?.[part] ?? 0),
      bearers,
    );
  const costPerPair = perPair(spentOn(orders), bearers);
  // The estimate is divided by the planned pairs of just those orders that have one; counting the
  // others would make it look too low.
  const estimated = orders.filter(({ cost }) => cost.estimated);
  const estimate = sumOf(orders, ({ cost }) => (cost.estimated ? totalCost(cost.estimated) : 0));
  // With no pairs to bear the cost, the price is taken as 0 too, so the full price does not appear
  // as margin.
  const margin = marginOn(bearers > 0 ? wsp : 0, costPerPair);
  return {
    articleId,
    articleNo,
    articleName: name,
    goodPairs,
    materialPerPair: each('material'),
    labourPerPair: each('labour'),
    overheadPerPair: each('overhead'),
    costPerPair,
    estCostPerPair: estimated.length > 0 ? perPair(estimate, sum(estimated, 'totalPairs')) : null,
    rejectBp: shareBp(sum(orders, 'rejectedPairs'), counted),
    marginWsp: margin.paise,
    marginWspBp: margin.bp,
  };
}

export function costReport(shop: ShopContext, { from, to }: DateRange) {
  // Orders are picked by the day they were finished, not the day they were opened. Grouping keeps
  // the order of first appearance, so the rows stay sorted by article number.
  const finished = productionOrders.list(shop, { where: { finishedOn: { from, to } }, orderBy: 'articleNo' });
  return {
    rows: [...Map.groupBy(finished, (order) => order.articleId)].map(([articleId, orders]) =>
      articleCost(shop, articleId, orders),
    ),
    totals: { goodPairs: sum(finished, 'goodPairs'), actualCost: spentOn(finished) },
  };
}

export function lowMaterials(shop: ShopContext): LowMaterial[] {
  // A threshold of 5000 with 1200 in stock is short by 3800. A missing threshold counts as 0, and
  // a supplier that is not found leaves the name null.
  return listMaterials(shop)
    .filter((material) => material.low)
    .map(({ name, kind, unit, qtyMilli, lowQtyMilli, supplierId }) => ({
      name,
      kind,
      unit,
      qtyMilli,
      lowQtyMilli,
      shortMilli: (lowQtyMilli ?? 0) - qtyMilli,
      supplierName: suppliers.find(shop, supplierId)?.name ?? null,
    }));
}
