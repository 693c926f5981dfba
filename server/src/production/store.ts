import { roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import { type MaterialMoveType, type MaterialQty, materialValue } from '@mirvo/domain/production.ts';
import { costDifferences } from '#articles/costs.ts';
import { wholeNumber } from '#core/journal.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { materialMoves, materialPurchases, materials, type StoredMove } from './records.ts';

// The store keeps each material's quantity and its value in paise. The average cost is their quotient, so the values
// of all moves always add up to the value in store.

export interface MaterialSource {
  date: string;
  refId?: string;
  refNo?: string;
  orderId?: string | null;
  note?: string | null;
}

interface MaterialChange extends MaterialQty {
  type: MaterialMoveType;
  /** Signed like the quantity; at the average cost unless given. */
  value?: number;
}

const rateOf = (value: number, qtyMilli: number) => roundHalfAway((value * 1000) / qtyMilli);

/** Answers the value that was moved, which is all there is when nothing stays. */
export function moveMaterial(shop: ShopContext, source: MaterialSource, change: MaterialChange): number {
  const { materialId, type, qtyMilli } = change;
  const before = materials.get(shop, materialId);
  const balanceMilli = before.qtyMilli + qtyMilli;
  if (balanceMilli < 0) throw refusal('MATERIAL_SHORT', { material: before.name });

  const atAverage =
    before.qtyMilli > 0
      ? roundHalfAway((before.stockValue * qtyMilli) / before.qtyMilli)
      : materialValue(qtyMilli, before.avgCost);
  const value = balanceMilli === 0 ? atAverage : (change.value ?? atAverage);
  const stockValue = wholeNumber(before.stockValue + value);
  const avgCost = balanceMilli > 0 ? rateOf(stockValue, balanceMilli) : before.avgCost;
  materials.update(shop, materialId, { qtyMilli: balanceMilli, stockValue, avgCost });

  const { date, refId = null, refNo = null, orderId = null, note = null } = source;
  const unitCost = qtyMilli === 0 ? avgCost : rateOf(value, qtyMilli);
  materialMoves.add(shop, {
    materialId,
    date,
    type,
    qtyMilli,
    value,
    unitCost,
    balanceMilli,
    refId,
    refNo,
    orderId,
    note,
  });
  shop.emit('material.changed');
  return value;
}

/** What lies in the store without a rate is worth what the first bill says, and goes back to nothing with that. */
export function valueUnrated(
  shop: ShopContext,
  source: MaterialSource,
  { materialId, qtyMilli, value }: MaterialQty & { value: number },
): void {
  const inStore = materials.get(shop, materialId);
  if (inStore.qtyMilli === 0 || inStore.stockValue > 0) return;
  const worth = roundHalfAway((value * inStore.qtyMilli) / qtyMilli);
  moveMaterial(shop, source, { materialId, type: 'OPENING', qtyMilli: 0, value: worth });
}

/**
 * Takes back what a mistaken bill brought. Some of its value may have gone to the floor, so what stays in the store is worth
 * no less and no more than other papers say.
 */
export function takeBillBack(
  shop: ShopContext,
  source: MaterialSource,
  { materialId, refId, qtyMilli, value }: StoredMove,
): void {
  const inStore = materials.get(shop, materialId);
  const papers = { type: { in: ['OPENING', 'PURCHASE'] }, refId: { not: refId }, value: { above: 0 } } as const;
  const worth = materialMoves
    .list(shop, { where: { materialId, ...papers }, newestFirst: true, limit: 10 })
    .filter((move) => move.qtyMilli > 0 && materialPurchases.find(shop, move.refId)?.status !== 'CANCELLED')
    .map((move) => (move.value * (inStore.qtyMilli - qtyMilli)) / move.qtyMilli);
  const [least, most] = worth.length > 0 ? [Math.min(...worth), Math.max(...worth)] : [0, Infinity];
  const left = Math.max(Math.floor(least), Math.min(Math.ceil(most), inStore.stockValue - value));
  const change = {
    materialId,
    type: 'PURCHASE_CANCEL',
    qtyMilli: -qtyMilli,
    value: left - inStore.stockValue,
  } as const;
  const amount = 0 - moveMaterial(shop, source, change) - value;
  if (amount !== 0) costDifferences.add(shop, { date: shop.today, amount });
}

/** What has left the store for one document, or for an order and its challans, by material id. */
export function materialsOut(shop: ShopContext, where: { refId: string } | { orderId: string }) {
  const byMaterial = Map.groupBy(materialMoves.list(shop, { where }), (move) => move.materialId);
  return new Map(
    [...byMaterial].map(([materialId, moves]) => {
      const issuedMilli = sumOf(moves, (move) => Math.max(0, -move.qtyMilli));
      const returnedMilli = sumOf(moves, (move) => Math.max(0, move.qtyMilli));
      const value = sumOf(moves, (move) => -move.value);
      return [materialId, { issuedMilli, returnedMilli, outMilli: issuedMilli - returnedMilli, value }];
    }),
  );
}

/** Material comes back at the cost at which it left, whatever the store's average has become since. */
export function takeMaterialBack(
  shop: ShopContext,
  source: MaterialSource & { refId: string },
  lines: readonly MaterialQty[],
): void {
  for (const { materialId, qtyMilli } of lines) {
    const out = materialsOut(shop, { refId: source.refId }).get(materialId);
    if (!out || qtyMilli > out.outMilli) throw refusal('RETURN_EXCEEDS_ISSUE');
    const value = roundHalfAway((out.value * qtyMilli) / out.outMilli);
    moveMaterial(shop, source, { materialId, type: 'RETURN', qtyMilli, value });
  }
}
