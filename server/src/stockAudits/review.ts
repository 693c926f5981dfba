import type { StockMove } from '@mirvo/domain/api/journals.ts';
import type { AuditReviewCell, StockAudit } from '@mirvo/domain/api/stockAudits.ts';
import { isInScope } from '@mirvo/domain/auditScope.ts';
import type { KeptApart } from '@mirvo/domain/footwear.ts';
import { shareBp, sumOf } from '@mirvo/domain/gst.ts';
import type { MissingTreatment } from '@mirvo/domain/stockops.ts';
import { inArticleOrder } from '#articles/pairs.ts';
import { articles, variants } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockAt, stockMoves } from '#core/stockJournal.ts';
import { titleOf } from '#stock/holdings.ts';
import { NET_SALE_MOVES } from '#stock/netSales.ts';
import { sentMoves } from '#transfers/transfers.ts';
import { tallyCount, type SizeTally } from './progress.ts';
import { auditScans, type CountReview, type StoredScan } from './records.ts';

type Moves = readonly Pick<StockMove, 'id' | 'createdAt' | 'qty' | 'bucket'>[];

/** What else may have been scanned of a size than its good stock. */
interface BesideStock {
  /** What the books keep aside at the place. */
  kept: Record<KeptApart, number>;
  /** The moves that sent what nobody has received yet: it may have come already, or may still stand here. */
  sent: Moves;
}

/** Found less books, allowing for the shop's work meanwhile: a pair that left or came may or may not have been counted. */
function differenceOf(counted: number, books: number, moves: readonly Pick<StockMove, 'qty'>[]): number {
  const fewest = counted + sumOf(moves, (move) => Math.min(0, move.qty));
  const most = counted + sumOf(moves, (move) => Math.max(0, move.qty));
  return Math.min(most, Math.max(fewest, books)) - books;
}

/**
 * What the scans of a size say about its good stock. Only what neither the moves since its first scan nor the pairs beside
 * its stock explain is a difference.
 */
export function judgeScans(scans: readonly StoredScan[], books: number, moves: Moves, beside: BesideStock) {
  const standing = scans.some((scan) => scan.qty > 0) ? scans.filter((scan) => scan.qty > 0) : scans.slice(-1);
  const [firstScanAt = ''] = standing.map((scan) => scan.at).toSorted();
  const later = moves.filter((move) => move.createdAt >= firstScanAt);
  const ofGood = later.filter((move) => move.bucket === 'GOOD');
  const found = (kind: StoredScan['found']) => sumOf(scans, (scan) => (scan.found === kind ? scan.qty : 0));
  const counted = sumOf(scans, (scan) => scan.qty);

  /** With those that have been sold or written off since they were scanned. */
  const keptIn = (bucket: KeptApart) =>
    Math.max(0, beside.kept[bucket]) + sumOf(later, (move) => (move.bucket === bucket ? Math.max(0, -move.qty) : 0));
  // They were scanned with the others if as many were found faulty; if fewer, they stand elsewhere, and these are new.
  const knownIn = (bucket: KeptApart) => (found(bucket) >= keptIn(bucket) ? keptIn(bucket) : 0);
  const [damaged, seconds] = [knownIn('DAMAGED'), knownIn('SECONDS')];

  // An excess is first what else they keep aside, which was scanned as good or with another fault. Who types a count has
  // looked at the pairs.
  const excess = Math.max(0, differenceOf(counted - damaged - seconds, books, ofGood));
  const scanned = sumOf(scans, (scan) => (scan.isTyped ? 0 : scan.qty));
  const keptApart = Math.min(scanned, keptIn('DAMAGED') + keptIn('SECONDS'));
  const otherwise = Math.min(excess, keptApart - damaged - seconds);
  const sent = beside.sent.filter((move) => later.every(({ id }) => id !== move.id));
  const onTheWay = Math.min(excess - otherwise, -sumOf(sent, (move) => move.qty));
  const ofStock = counted - damaged - seconds - otherwise - onTheWay;
  return {
    counted: ofStock,
    diff: differenceOf(ofStock, books, ofGood),
    newDamaged: Math.max(0, found('DAMAGED') - damaged - otherwise),
    newSeconds: Math.max(0, found('SECONDS') - seconds - otherwise),
    display: found('DISPLAY'),
    ok: found('GOOD') + found('DISPLAY'),
  };
}

function reviewCell(
  { variantId, expected, counted }: SizeTally,
  scans: readonly StoredScan[],
  moves: Moves,
  missing: MissingTreatment,
  beside: BesideStock,
) {
  const cell = { variantId, expectedNow: expected, ok: 0, damaged: 0, seconds: 0, display: 0 };
  if (counted === null) {
    // Pairs that came in meanwhile may not have been there to scan; only the others are missing.
    const cameIn = sumOf(moves, (move) => (move.bucket === 'GOOD' ? Math.max(0, move.qty) : 0));
    const diff = Math.min(Math.max(0, expected), cameIn) - expected;
    return missing === 'KEEP' || diff === 0 ? { ...cell, counted, diff: null } : { ...cell, counted: 0, diff };
  }
  const { newDamaged, newSeconds, ...judged } = judgeScans(scans, expected, moves, beside);
  // No more can be put aside than is still there.
  const left = Math.max(0, expected + judged.diff);
  const damaged = Math.min(left, newDamaged);
  return { ...cell, ...judged, damaged, seconds: Math.min(left - damaged, newSeconds) };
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
  const { locationId } = count;
  const meanwhile = stockMoves.list(shop, {
    where: { locationId, createdAt: { from: count.startedAt }, articleId },
  });
  const moves = Map.groupBy(meanwhile, (move) => move.variantId);
  const sent = Map.groupBy(sentMoves(shop, locationId), (move) => move.variantId);

  const rows = tallies.flatMap(({ article, sizes: tallied }) =>
    Array.from(
      Map.groupBy(inArticleOrder(article, made.get(article.id)), (variant) => variant.colour),
      ([colour, ofColour]): CountReview['rows'][number] => {
        const cells = ofColour.flatMap(({ id, size }) => {
          const tally = tallied.find((one) => one.variantId === id);
          if (!tally) return [];
          const kept = {
            DAMAGED: stockAt(shop, id, locationId, 'DAMAGED'),
            SECONDS: stockAt(shop, id, locationId, 'SECONDS'),
          };
          const beside = { kept, sent: sent.get(id) ?? [] };
          const cell = reviewCell(tally, scans.get(id) ?? [], moves.get(id) ?? [], missing, beside);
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
  const sales = meanwhile.filter((move) => move.bucket === 'GOOD' && NET_SALE_MOVES.includes(move.type));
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
