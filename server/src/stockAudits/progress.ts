/*
 * Compares the scans of a count with the good pairs in the books, and builds from this the
 * progress, the detail page and the list of counts. The books and the scans are each summed by
 * article, then joined article by article, with the scope deciding which rows enter the totals.
 * Open counts get their figures worked out afresh on each read, while others are shown as they
 * were stored. Pairs per person come from the scans too, and leave out articles outside the scope.
 */
import type { AuditProgress, StockAudit, StockAuditDetail, StockAuditList } from '@mirvo/domain/api/stockAudits.ts';
import { isInScope } from '@mirvo/domain/auditScope.ts';
import { shareBp, sumOf } from '@mirvo/domain/gst.ts';
import { articles, type StoredArticle } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockLevels } from '#core/stockJournal.ts';
import { titleOf } from '#stock/holdings.ts';
import { auditScans, auditView, stockAudits, type StoredAudit } from './records.ts';

/** A size that the books have pairs of, or that somebody counted. */
export interface SizeTally {
  variantId: string;
  /**
   * Can be below zero, since the levels are read wherever GOOD is not 0.
   */
  expected: number;
  /**
   * Null means that the size has no counted scans, which is not the same as a sum of 0.
   */
  counted: number | null;
}

export interface ArticleTally {
  article: StoredArticle;
  inScope: boolean;
  sizes: SizeTally[];
}

/** The books and the scans side by side. Of an article outside the scope only the scanned sizes are listed. */
export function tallyCount(
  shop: ShopContext,
  count: Pick<StockAudit, 'id' | 'locationId' | 'scope'>,
  articleId?: string,
): ArticleTally[] {
  const levels = stockLevels.list(shop, { where: { locationId: count.locationId, articleId, GOOD: { not: 0 } } });
  const sums = auditScans.sumBy(shop, 'qty', ['articleId', 'variantId'], {
    where: { auditId: count.id, status: 'COUNTED', articleId },
  });
  const books = Map.groupBy(levels, (level) => level.articleId);
  const scanned = Map.groupBy(sums, (sum) => sum.articleId);

  return articles.list(shop, { where: { id: articleId }, orderBy: 'articleNo' }).flatMap((article) => {
    const inScope = isInScope(count.scope, article);
    const expected = new Map(books.get(article.id)?.map((level) => [level.variantId, level.GOOD]));
    const counted = new Map(scanned.get(article.id)?.map((sum) => [sum.variantId ?? '', sum.total]));
    // Joins both sides without doubles. If the books have 3 pairs of size 7 and 2 of size 8, and
    // the scans 2 of size 8 and 1 of size 9, the list holds 7 (3, null), 8 (2, 2) and 9 (0, 1).
    // Outside the scope, 7 drops out.
    const sizes = Array.from(new Set([...(inScope ? expected.keys() : []), ...counted.keys()]), (variantId) => ({
      variantId,
      expected: expected.get(variantId) ?? 0,
      counted: counted.get(variantId) ?? null,
    }));
    return sizes.length > 0 ? [{ article, inScope, sizes }] : [];
  });
}

type Count = Pick<StockAudit, 'id' | 'locationId' | 'scope'>;

/** Of each article the pairs in the books, as a count expects them, and the sizes that have any. */
function booksByArticle(shop: ShopContext, { locationId }: Count): Map<string, { pairs: number; sizes: number }> {
  const books = new Map<string, { pairs: number; sizes: number }>();
  // A size that the books have too few of is looked for too, but no pair of it is expected.
  for (const GOOD of [{ above: 0 }, { below: 0 }])
    for (const { articleId, total, count } of stockLevels.sumBy(shop, 'GOOD', ['articleId'], {
      where: { locationId, GOOD },
    })) {
      // Levels above and below zero are summed apart, so that they don't offset each other. Sizes
      // with 5, 1 and -2 pairs give 6 pairs and 3 sizes, where a single sum would give 4 pairs.
      const { pairs, sizes } = books.get(articleId) ?? { pairs: 0, sizes: 0 };
      books.set(articleId, { pairs: pairs + Math.max(0, total), sizes: sizes + count });
    }
  return books;
}

const totalsOf = (rows: readonly { counted: number; expected: number }[]) => ({
  counted: sumOf(rows, (row) => row.counted),
  expected: sumOf(rows, (row) => row.expected),
});

/** Read after every few scans by each device that counts, so it adds up whole articles where `tallyCount` lists sizes. */
export function auditProgress(shop: ShopContext, count: Count): AuditProgress {
  const books = booksByArticle(shop, count);
  const sums = auditScans.sumBy(shop, 'qty', ['articleId', 'variantId'], {
    where: { auditId: count.id, status: 'COUNTED' },
  });
  const scanned = Map.groupBy(sums, (sum) => sum.articleId);
  // Only the levels of scanned sizes are read, to tell which of them the books have as well. Sums
  // without a variant are left out of the search.
  const scannedLevels = stockLevels.list(shop, {
    where: {
      locationId: count.locationId,
      variantId: { in: sums.flatMap(({ variantId }) => variantId ?? []) },
      GOOD: { not: 0 },
    },
  });
  const inBooks = Map.groupBy(scannedLevels, (level) => level.articleId);

  const tallies = articles.list(shop, { orderBy: 'articleNo' }).flatMap((article) => {
    const inScope = isInScope(count.scope, article);
    const [counted, known] = [scanned.get(article.id) ?? [], inBooks.get(article.id) ?? []];
    // Outside the scope, only the sizes that were scanned are looked for.
    const sought = inScope
      ? books.get(article.id)
      : { pairs: sumOf(known, (level) => Math.max(0, level.GOOD)), sizes: known.length };
    // Scanned sizes that the books have too would be counted twice, so they are taken off once.
    // With 5 sizes in the books and 3 scanned, 2 of them known to the books, 5 + 3 - 2 gives 6.
    // Outside the scope the known sizes cancel out, which leaves the scanned ones.
    const sizes = (sought?.sizes ?? 0) + counted.length - known.length;
    if (sizes === 0) return [];
    const figures = { counted: sumOf(counted, (sum) => sum.total), expected: sought?.pairs ?? 0 };
    // Done means that each size has been scanned, not that the numbers agree.
    const row = { ...titleOf(article), ...figures, rack: article.rack, done: counted.length === sizes, inScope };
    return { row, sizes, sizesCounted: counted.length };
  });
  const byArticle = tallies.map(({ row }) => row);
  // Articles outside the scope stay in byArticle but enter neither the totals nor the racks.
  const covered = tallies.filter(({ row }) => row.inScope);
  const coveredRows = covered.map(({ row }) => row);
  const { counted: countedPairs, expected: expectedPairs } = totalsOf(coveredRows);
  // Racks sort with their numbers read as numbers, so A2 comes before A10, and articles without a
  // rack come first.
  return {
    countedPairs,
    expectedPairs,
    articles: covered.length,
    articlesDone: coveredRows.filter((article) => article.done).length,
    sizes: sumOf(covered, (tally) => tally.sizes),
    sizesCounted: sumOf(covered, (tally) => tally.sizesCounted),
    byRack: Array.from(
      Map.groupBy(coveredRows, (article) => article.rack),
      ([rack, onRack]) => ({ rack, ...totalsOf(onRack) }),
    ).toSorted((a, b) => (a.rack ?? '').localeCompare(b.rack ?? '', 'en', { numeric: true })),
    byArticle,
  };
}

/** The pairs that each person counted of each article. Those that nobody set out to count fill nothing up. */
function countedInScope(shop: ShopContext, { id, scope }: Pick<StockAudit, 'id' | 'scope'>) {
  const sums = auditScans.sumBy(shop, 'qty', ['staffId', 'staffName', 'articleId'], {
    where: { auditId: id, status: 'COUNTED' },
  });
  // A count of everything leaves nothing to filter, so the articles need not be read.
  if (scope.kind === 'ALL') return sums;
  const scanned = articles.byId(
    shop,
    sums.map(({ articleId }) => articleId),
  );
  return sums.filter(({ articleId }) => {
    const article = scanned.get(articleId ?? '');
    return article && isInScope(scope, article);
  });
}

export const countedPairs = (shop: ShopContext, auditId: string): number =>
  sumOf(countedInScope(shop, stockAudits.get(shop, auditId)), ({ total }) => total);

/**
 * The sums are split by name and article as well, so each person's are added up again by staff id.
 * Someone scanned under two names gets one entry, with the name of the first sum.
 */
export function countersOf(shop: ShopContext, count: Pick<StockAudit, 'id' | 'scope'>): StoredAudit['counters'] {
  return Array.from(
    Map.groupBy(countedInScope(shop, count), ({ staffId }) => staffId),
    ([staffId, own]) => ({
      staffId,
      staffName: own[0]?.staffName ?? '',
      pairs: sumOf(own, ({ total }) => total),
    }),
  ).toSorted((a, b) => b.pairs - a.pairs);
}

/** An open count with its figures as they stand now. */
function currentFigures(shop: ShopContext, count: StoredAudit, progress = auditProgress(shop, count)): StoredAudit {
  if (count.status !== 'OPEN') return count;
  const { countedPairs, expectedPairs } = progress;
  return { ...count, countedPairs, expectedPairs, counters: countersOf(shop, count) };
}

/**
 * The progress is read once and serves both parts. For a count that is no longer open, the audit
 * shows the stored figures, while the progress still compares the scans with the books of now.
 */
export function auditDetail(shop: ShopContext, id: string): StockAuditDetail {
  const count = stockAudits.get(shop, id);
  const progress = auditProgress(shop, count);
  return {
    audit: auditView(currentFigures(shop, count, progress)),
    progress,
    unknown: auditScans
      .list(shop, { where: { auditId: id, status: 'UNKNOWN' } })
      .map(({ scanId, barcode, at, staffName }) => ({ id: scanId, barcode, at, staffName })),
  };
}

export function listAudits(shop: ShopContext, limit: number): StockAuditList {
  // The status is checked before the call, because the default argument of currentFigures would
  // work out the progress even for a count that is returned as stored.
  const rows = stockAudits
    .list(shop, { newestFirst: true, limit })
    .map((count) => (count.status === 'OPEN' ? currentFigures(shop, count) : count));
  const shares = rows
    .filter((count) => count.status === 'FINISHED')
    .flatMap((count) => count.counters.map((counter) => ({ ...counter, count })));
  const byStaff = Array.from(
    Map.groupBy(shares, (share) => share.staffId),
    ([staffId, own]) => {
      // Shortage belongs to a count as a whole, so each person who took part carries all of it,
      // once per count. Counts short by 2 of 100 and 4 of 200 pairs give a share of 6 in 300. Only
      // the counts within the limit enter.
      const counts = new Set(own.map((share) => share.count));
      return {
        staffId,
        staffName: own[0]?.staffName ?? '',
        audits: counts.size,
        pairs: sumOf(own, (share) => share.pairs),
        shrinkBp: shareBp(
          sumOf(counts, (count) => count.shortPairs),
          sumOf(counts, (count) => count.expectedPairs),
        ),
      };
    },
  );
  return { rows: rows.map(auditView), byStaff: byStaff.toSorted((a, b) => b.pairs - a.pairs) };
}
