import type { StockMove } from '@mirvo/domain/api/journals.ts';
import { isInScope } from '@mirvo/domain/auditScope.ts';
import { toIstDate } from '@mirvo/domain/dates.ts';
import { shareBp, sumOf } from '@mirvo/domain/gst.ts';
import type { StockBucket } from '@mirvo/domain/journals.ts';
import { type Pair, stockItemOf } from '#articles/pairs.ts';
import { STOCK_SET_REF } from '#articles/setStock.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock, stockMoves } from '#core/stockJournal.ts';
import { sentMoves } from '#transfers/transfers.ts';
import { correctionSource } from './lifecycle.ts';
import { auditResults, auditScans, stockAudits, type StoredAudit } from './records.ts';
import { judgeScans } from './review.ts';

export interface LateSale {
  pair: Pair;
  qty: number;
  locationId: string;
  /** The moment of the sale, as closely as it is known. */
  soldAfter: string;
  soldBefore: string;
}

/** How many of the pairs a finished count took out of the books although they were sold. Null if it left their size alone. */
function takenBy(
  shop: ShopContext,
  count: StoredAudit,
  sale: LateSale,
  moves: readonly StockMove[],
  typedAt: string,
): number | null {
  const { pair, qty, soldAfter: createdAt } = sale;
  const scans = auditScans.list(shop, { where: { auditId: count.id, variantId: pair.variant.id, status: 'COUNTED' } });
  if (scans.length === 0) return moves.some((move) => move.refId === count.id) ? qty : null;
  // The size was typed into the stock list between its scans and the count's end, which then found nothing to correct.
  if (scans.every((scan) => scan.at < typedAt)) return null;

  const finishedAt = count.finishedAt ?? '';
  const isBefore = (move: StockMove) => move.createdAt < finishedAt;
  const before = moves.filter(isBefore);
  const meanwhile = before.filter((move) => move.createdAt >= count.startedAt);
  const stock = (bucket: StockBucket) => sumOf(before, (move) => (move.bucket === bucket ? move.qty : 0));
  const sent = sentMoves(shop, sale.locationId, finishedAt).filter(
    (move) => move.variantId === pair.variant.id && isBefore(move),
  );
  const beside = { kept: { DAMAGED: stock('DAMAGED'), SECONDS: stock('SECONDS') }, sent };
  const theSale = { id: '', createdAt, qty: -qty, bucket: 'GOOD' } as const;
  const hadItKnown = judgeScans(scans, stock('GOOD') - qty, [...meanwhile, theSale], beside);
  return hadItKnown.diff - judgeScans(scans, stock('GOOD'), meanwhile, beside).diff;
}

/** The count's page no longer shows the sold pairs as missing. */
function restateResult(shop: ShopContext, count: StoredAudit, { pair, qty }: LateSale, taken: number): void {
  const result = auditResults.find(shop, count.id);
  const row = result?.rows.find((one) => one.cells.some((cell) => cell.variantId === pair.variant.id));
  const cell = row?.cells.find((one) => one.variantId === pair.variant.id);
  const found = Math.min(taken, -(cell?.diff ?? 0));
  if (!result || !row || !cell || found <= 0) return;

  const value = found * pair.article.cost;
  cell.expectedNow -= qty;
  cell.diff = (cell.diff ?? 0) + found;
  cell.value = (cell.value ?? 0) + value;
  row.short -= found;
  row.value = (row.value ?? 0) + value;
  const { totals } = result;
  totals.shortPairs -= found;
  totals.adjustPairs -= found;
  totals.shortValue = (totals.shortValue ?? 0) - value;
  totals.expectedNowPairs -= qty;
  totals.soldDuring += qty;
  totals.shrinkBp = shareBp(totals.shortPairs, totals.expectedNowPairs);
  auditResults.put(shop, result);
  const { shortPairs, shortValue, shrinkBp, expectedNowPairs: expectedPairs } = totals;
  stockAudits.update(shop, count.id, { shortPairs, shortValue, shrinkBp, expectedPairs });
  shop.emit('stockAudit.changed');
}

/**
 * Call it before a bill is booked that comes later than a count of its pairs. They were sold and not on the shelf, so the
 * count took them out of the books already, and the bill would do so again.
 */
export function putBackCounted(shop: ShopContext, sale: LateSale): void {
  const { pair, qty, locationId, soldAfter, soldBefore } = sale;
  const moves = stockMoves.list(shop, { where: { variantId: pair.variant.id, locationId } });
  const typed = moves.findLast((move) => move.refType === STOCK_SET_REF && move.createdAt > soldBefore);
  const since = typed?.createdAt ?? soldAfter;
  const finished = { status: 'FINISHED', locationId, finishedAt: { above: since } } as const;
  const item = { ...stockItemOf(pair), locationId, cost: pair.article.cost || null };

  for (const count of stockAudits.list(shop, { where: finished, newestFirst: true })) {
    const taken = isInScope(count.scope, pair.article)
      ? takenBy(shop, count, sale, moves, typed?.createdAt ?? '')
      : null;
    if (taken === null) continue;
    const at = count.finishedAt ?? shop.now;
    const source = { ...correctionSource(count, 'STOCK_AUDIT'), date: toIstDate(at), at };
    moveStock(shop, source, [{ ...item, type: 'AUDIT', qty: taken }]);
    restateResult(shop, count, sale, taken);
    return;
  }
  if (!typed?.refId) return;
  const { refId, date, note, noteParams, type } = typed;
  const noteCode = type === 'OPENING' ? 'OPENING_STOCK' : 'STOCK_ADJUST';
  const source = { refType: STOCK_SET_REF, refId, date, at: typed.createdAt, note, noteCode, noteParams } as const;
  moveStock(shop, source, [{ ...item, type, qty }]);
}
