/*
 * Builds the full view of one production order: material needs, progress, work, jobs and cost. The
 * needs compare the order's own copy of its bill of materials with what materialsOut reports, and
 * the shortage list is a filter over those same rows. Cost uses the figures stored on the order
 * once they exist and is worked out live until then.
 */
import type {
  FinishCount,
  MaterialRequirement,
  ProductionCost,
  ProductionOrderView,
} from '@mirvo/domain/api/production/orders.ts';
import { shareBp, sumOf } from '@mirvo/domain/gst.ts';
import { isOpenOrder, orderCells, type PairCell, sumMaterialNeed } from '@mirvo/domain/production.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { totalCost } from './boms.ts';
import { jobRows } from './jobViews.ts';
import { jobWorks, materials, productionOrders, type StoredOrder, workEntries } from './records.ts';
import { orderWip } from './stages.ts';
import { materialsOut } from './store.ts';
import { orderAnswer, workRow } from './views.ts';

/**
 * Rejected pairs are included because they used material too.
 */
export const countedCells = (counts: readonly FinishCount[]): PairCell[] =>
  counts.map(({ colour, size, good, seconds, rejected }) => ({ colour, size, qty: good + seconds + rejected }));

/** Labour is wages and job charges, less what was recovered from job workers. More than that was recovered for material. */
export function costSoFar(shop: ShopContext, orderId: string): { material: number; labour: number } {
  // Cancelled entries are left out, so cancelling work lowers the labour at the next call.
  const wages = workEntries.sum(shop, 'amount', { where: { orderId, status: 'ACTIVE' } });
  const jobCharges = sumOf(jobWorks.list(shop, { where: { orderId } }), (job) => job.charges - job.deducted);
  const labour = wages + jobCharges;
  const material = sumOf(materialsOut(shop, { orderId }).values(), (out) => out.value);
  // A negative labour sum is taken off material instead. With 5000_00 of material, no wages and
  // 4000_00 deducted from a job worker, labour is 0 and material 1000_00. Neither goes below 0.
  return { material: Math.max(0, material + Math.min(0, labour)), labour: Math.max(0, labour) };
}

/** The materials of the order's bill of materials, then any others that were issued to it. */
function requirementOf(shop: ShopContext, order: StoredOrder): MaterialRequirement[] {
  const lines = order.bom?.lines ?? [];
  const required = sumMaterialNeed(lines, orderCells(order.grid));
  // A finished order is measured by the pairs counted. At 2000 a pair, 17 counted of 20 planned
  // give a standard of 34_000, not 40_000.
  const standard = order.status === 'DONE' ? sumMaterialNeed(lines, countedCells(order.result)) : required;
  const out = materialsOut(shop, { orderId: order.id });
  // What went out on a challan comes back on that challan, so only the rest can be returned from the floor.
  const onFloor = materialsOut(shop, { refId: order.id });

  // Required materials come first because a Set keeps insertion order. The filter drops an extra
  // material that has been returned in full.
  return [...new Set([...required.keys(), ...out.keys()])]
    .filter((materialId) => required.get(materialId) || out.get(materialId)?.outMilli)
    .map((materialId) => {
      const { name, unit, qtyMilli: stockMilli } = materials.get(shop, materialId);
      const requiredMilli = required.get(materialId) ?? 0;
      const standardMilli = standard.get(materialId) ?? 0;
      const { outMilli = 0, value = 0 } = out.get(materialId) ?? {};
      // Material on a job worker's challan also counts as issued here, so it is no longer pending
      // although consumedMilli leaves it out. A closed order has nothing pending.
      const pendingMilli = isOpenOrder(order) ? Math.max(0, requiredMilli - outMilli) : 0;
      // With 36_000 out and a standard of 34_000 the waste is 2000. Using less than the standard
      // gives 0.
      const wasteMilli = Math.max(0, outMilli - standardMilli);
      return {
        materialId,
        name,
        unit,
        requiredMilli,
        standardMilli,
        consumedMilli: onFloor.get(materialId)?.outMilli ?? 0,
        pendingMilli,
        stockMilli,
        shortMilli: Math.max(0, pendingMilli - stockMilli),
        wasteMilli,
        wastageBp: standardMilli > 0 ? shareBp(wasteMilli, standardMilli) : null,
        value,
      };
    });
}

function costOf(
  shop: ShopContext,
  { id, cost: { estimated, actual }, estCostPerPair, costPerPair }: StoredOrder,
): ProductionCost {
  // Once actual is set, its material and labour are used as stored. Before that, overheadCost and
  // actualCost stay null.
  const { material, labour } = actual ?? costSoFar(shop, id);
  return {
    estMaterial: estimated && estimated.material,
    estLabour: estimated && estimated.labour,
    estOverhead: estimated && estimated.overhead,
    estTotal: estimated && totalCost(estimated),
    estCostPerPair,
    materialCost: material,
    labourCost: labour,
    overheadCost: actual && actual.overhead,
    actualCost: actual && totalCost(actual),
    costPerPair,
    variancePerPair: costPerPair && estCostPerPair ? costPerPair - estCostPerPair : null,
  };
}

export function orderView(shop: ShopContext, id: string): ProductionOrderView {
  const order = productionOrders.get(shop, id);
  const requirement = requirementOf(shop, order);
  return {
    order: orderAnswer(order),
    sizes: order.sizes,
    requirement,
    shortage: requirement.filter((row) => row.shortMilli > 0),
    wip: orderWip(order),
    work: workEntries.list(shop, { where: { orderId: id }, orderBy: '-date', newestFirst: true }).map(workRow),
    jobs: jobRows(shop, { orderId: id }),
    cost: costOf(shop, order),
  };
}
