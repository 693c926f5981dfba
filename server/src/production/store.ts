import { roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import { type MaterialMoveType, type MaterialQty, materialValue } from '@mirvo/domain/production.ts';
import { wholeNumber } from '#core/journal.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { materialMoves, materials } from './records.ts';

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

export function moveMaterial(shop: ShopContext, source: MaterialSource, change: MaterialChange): void {
  const { materialId, type, qtyMilli } = change;
  const before = materials.get(shop, materialId);
  const balanceMilli = before.qtyMilli + qtyMilli;
  if (balanceMilli < 0) throw refusal('MATERIAL_SHORT', { material: before.name });

  const atAverage =
    before.qtyMilli > 0
      ? roundHalfAway((before.stockValue * qtyMilli) / before.qtyMilli)
      : materialValue(qtyMilli, before.avgCost);
  // A purchase may be cancelled after some of its value has gone to the floor. Then it takes out no more than there is, and
  // the next bill tells what the rest is worth.
  const value = balanceMilli === 0 ? atAverage : Math.max(change.value ?? atAverage, 0 - before.stockValue);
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
