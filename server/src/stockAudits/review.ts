import type { StockMove } from '@mirvo/domain/api/journals.ts';
import type { AuditReviewCell, StockAudit } from '@mirvo/domain/api/stockAudits.ts';
import type { KeptApart } from '@mirvo/domain/footwear.ts';
import { shareBp, sumOf } from '@mirvo/domain/gst.ts';
import type { MissingTreatment } from '@mirvo/domain/stockops.ts';
import { articles, variants } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockAt, stockMoves } from '#core/stockJournal.ts';
import { titleOf } from '#stock/holdings.ts';
import { NET_SALE_MOVES } from '#stock/netSales.ts';
import { tallyCount, type SizeTally } from './progress.ts';
import { auditScans, type CountReview, isInScope, type StoredScan } from './records.ts';

/**
 * Found less books, allowing for the shop's work meanwhile. A pair that left after its size was first scanned may or may
 * not have been counted, and so may one that came in. Only what neither explains is a difference.
 */
export function differenceOf(
  counted: number,
  books: number,
  scans: readonly StoredScan[],
  moves: readonly Pick<StockMove, 'createdAt' | 'qty'>[],
): number {
  const standing = scans.some((scan) => scan.qty > 0) ? scans.filter((scan) => scan.qty > 0) : scans.slice(-1);
  const [firstScanAt = ''] = standing.map((scan) => scan.at).toSorted();
  const later = moves.filter((move) => move.createdAt >= firstScanAt);
  const fewest = counted + sumOf(later, (move) => Math.min(0, move.qty));
  const most = counted + sumOf(later, (move) => Math.max(0, move.qty));
  return Math.min(most, Math.max(fewest, books)) - books;
}

function reviewCell(
  { variantId, expected, counted }: SizeTally,
  scans: readonly StoredScan[],
  moves: readonly StockMove[],
  missing: MissingTreatment,
  keptAside: (bucket: KeptApart) => number,
) {
  const cell = { variantId, expectedNow: expected, ok: 0, damaged: 0, seconds: 0, display: 0 };
  if (counted === null) {
    // Pairs that came in meanwhile may not have been there to scan; only the others are missing.
    const cameIn = sumOf(moves, (move) => Math.max(0, move.qty));
    const diff = Math.min(Math.max(0, expected), cameIn) - expected;
    return missing === 'KEEP' || diff === 0 ? { ...cell, counted, diff: null } : { ...cell, counted: 0, diff };
  }

  const found = (kind: StoredScan['found']) => sumOf(scans, (scan) => (scan.found === kind ? scan.qty : 0));
  const isExtra = differenceOf(counted, expected, scans, moves) > 0;
  /** Faulty pairs that the books keep aside already are no new ones. They were scanned if as many were found, or more than the good stock in all. */
  function knownAside(bucket: KeptApart): number {
    const kept = found(bucket) > 0 ? Math.max(0, keptAside(bucket)) : 0;
    return isExtra || found(bucket) >= kept ? Math.min(found(bucket), kept) : 0;
  }
  const [oldDamaged, oldSeconds] = [knownAside('DAMAGED'), knownAside('SECONDS')];
  const foundOfStock = counted - oldDamaged - oldSeconds;
  const diff = differenceOf(foundOfStock, expected, scans, moves);
  const [newDamaged, newSeconds] = [found('DAMAGED') - oldDamaged, found('SECONDS') - oldSeconds];
  // No more can be put aside than is still there.
  const left = Math.max(0, expected + diff);
  const damaged = Math.min(left, newDamaged);
  const seconds = Math.min(left - damaged, newSeconds);
  const ok = found('GOOD') + found('DISPLAY');
  return { ...cell, counted: foundOfStock, diff, damaged, seconds, display: found('DISPLAY'), ok };
}

const shortOf = (cell: AuditReviewCell) => Math.max(0, -(cell.diff ?? 0));
const excessOf = (cell: AuditReviewCell) => Math.max(0, cell.diff ?? 0);

/**
 * What finishing would do now. A stray pair says nothing about the rest of its size, so articles outside the scope are
 * left out, unless one is asked for by `articleId`.
 */
export function reviewAudit(
  shop: ShopContext,
  count: StockAudit,
  missing: MissingTreatment,
  articleId?: string,
): CountReview {
  const tallies = tallyCount(shop, count, articleId).filter((tally) => tally.inScope || articleId);
  const sizes = tallies.flatMap((tally) => tally.sizes);
  const made = Map.groupBy(
    variants.list(shop, { where: { id: { in: sizes.map((size) => size.variantId) } } }),
    (variant) => variant.articleId,
  );
  const scans = Map.groupBy(
    auditScans.list(shop, { where: { auditId: count.id, status: 'COUNTED', articleId } }),
    (scan) => scan.variantId,
  );
  const meanwhile = stockMoves.list(shop, {
    where: { locationId: count.locationId, bucket: 'GOOD', createdAt: { from: count.startedAt }, articleId },
  });
  const moves = Map.groupBy(meanwhile, (move) => move.variantId);

  const rows = tallies.flatMap(({ article, sizes: tallied }) =>
    Array.from(
      Map.groupBy(made.get(article.id) ?? [], (variant) => variant.colour),
      ([colour, ofColour]): CountReview['rows'][number] => {
        const cells = ofColour.flatMap(({ id, size }) => {
          const tally = tallied.find((one) => one.variantId === id);
          if (!tally) return [];
          const keptAside = (bucket: KeptApart) => stockAt(shop, id, count.locationId, bucket);
          const cell = reviewCell(tally, scans.get(id) ?? [], moves.get(id) ?? [], missing, keptAside);
          return [{ ...cell, size, value: (cell.diff ?? 0) * article.cost }];
        });
        return {
          ...titleOf(article),
          colour,
          rack: article.rack,
          sizes: article.sizes,
          cells,
          short: sumOf(cells, shortOf),
          excess: sumOf(cells, excessOf),
          value: sumOf(cells, (cell) => cell.value),
        };
      },
    ),
  );

  const cells = rows.flatMap((row) => row.cells);
  const expectedNowPairs = sumOf(cells, (cell) => Math.max(0, cell.expectedNow));
  const [shortPairs, excessPairs] = [sumOf(cells, shortOf), sumOf(cells, excessOf)];
  const sales = meanwhile.filter((move) => NET_SALE_MOVES.includes(move.type));
  const sold = articles.byId(
    shop,
    sales.map((move) => move.articleId),
  );
  const covered = new Set(
    [...sold.values()].filter((article) => isInScope(count.scope, article)).map((article) => article.id),
  );
  return {
    rows,
    totals: {
      countedPairs: sumOf(cells, (cell) => cell.counted ?? 0),
      expectedNowPairs,
      shortPairs,
      shortValue: sumOf(cells, (cell) => Math.max(0, -(cell.value ?? 0))),
      excessPairs,
      excessValue: sumOf(cells, (cell) => Math.max(0, cell.value ?? 0)),
      shrinkBp: shareBp(shortPairs, expectedNowPairs),
      damagedPairs: sumOf(cells, (cell) => cell.damaged),
      secondsPairs: sumOf(cells, (cell) => cell.seconds),
      displayPairs: sumOf(cells, (cell) => cell.display),
      soldDuring: Math.max(
        0,
        sumOf(sales, (move) => (covered.has(move.articleId) ? -move.qty : 0)),
      ),
      uncountedSizes: sizes.filter((size) => size.counted === null).length,
      adjustPairs: shortPairs + excessPairs,
    },
  };
}
