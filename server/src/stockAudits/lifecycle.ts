/*
 * Opens, finishes and cancels stock counts, and turns what a finished count found into stock
 * moves. Starting refuses an unusable scope or a second open count at the location, then stores a
 * record with the pairs expected at that moment. Finishing reviews the open count, corrects the
 * sizes that differ, keeps the changed rows as the result and fixes the figures on the record.
 * Cancelling removes the scans and moves no stock. All three end in the same save, which announces
 * the change.
 */
import type { StartAuditRequest, StockAudit } from '@mirvo/domain/api/stockAudits.ts';
import { isInScope } from '@mirvo/domain/auditScope.ts';
import { shownSize } from '@mirvo/domain/footwear.ts';
import type { MissingTreatment } from '@mirvo/domain/stockops.ts';
import { getPair, stockItemOf } from '#articles/pairs.ts';
import { articles, variants } from '#articles/records.ts';
import { namedGoods } from '#core/approvals.ts';
import { audit } from '#core/audit.ts';
import type { NoteCode } from '#core/journal.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import { fingerprint } from '#core/secrets.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { moveStock } from '#core/stockJournal.ts';
import { activeLocation, defaultLocation } from '#masters/records.ts';
import { auditProgress, countersOf } from './progress.ts';
import {
  auditResults,
  auditScans,
  auditView,
  type CountedCell,
  type CountReview,
  openAudit,
  stockAudits,
  type StoredAudit,
} from './records.ts';
import { reviewAudit } from './review.ts';

const logged = (id: string) => ({ entity: 'stockAudit', entityId: id });

function save(shop: ShopContext, count: StoredAudit): { audit: StockAudit } {
  shop.emit('stockAudit.changed');
  return { audit: auditView(stockAudits.put(shop, count)) };
}

export function startAudit(
  shop: ShopContext,
  { id, locationId, scope, note = null }: StartAuditRequest,
): { audit: StockAudit } {
  const location = locationId ? activeLocation(shop, locationId) : defaultLocation(shop);
  const running = stockAudits.first(shop, { where: { status: 'OPEN', locationId: location.id } });
  if (running) throw refusal('AUDIT_OPEN_EXISTS', { id: running.id, number: running.number });
  // The id comes with the request, so one that is already stored is refused before anything is
  // written under it.
  if (stockAudits.find(shop, id)) throw refusal('ID_CONFLICT');

  // ALL needs no choice of its own. The id only makes its list non-empty, so that it passes the
  // length check below.
  const chosen = {
    ALL: [id],
    RACK: scope.racks,
    BRAND: scope.brandIds,
    CATEGORY: scope.categoryIds,
    ARTICLES: scope.articleIds,
  };
  if (!chosen[scope.kind]?.length) throw refusal('AUDIT_SCOPE_INVALID');
  // A scope can name racks or brands and still match no article, which would leave nothing to
  // count.
  if (!articles.list(shop).some((article) => isInScope(scope, article))) throw refusal('AUDIT_SCOPE_EMPTY');

  // Worked out after the refusals, so a refused start takes no number. The expected pairs stored
  // here are those of the start, and finishing replaces them.
  const { sizes, expectedPairs } = auditProgress(shop, { id, locationId: location.id, scope });
  const { number } = takeNumber(shop, 'AUD');
  audit(
    shop,
    'STOCK_AUDIT_START',
    { number, location: location.name, kind: scope.kind, sizes, pairs: expectedPairs },
    logged(id),
  );
  return save(shop, {
    id,
    number,
    locationId: location.id,
    locationName: location.name,
    scope,
    note,
    date: shop.today,
    status: 'OPEN',
    countedPairs: 0,
    expectedPairs,
    shortPairs: 0,
    excessPairs: 0,
    shortValue: null,
    shrinkBp: 0,
    staffName: shop.staff.name,
    startedAt: shop.now,
    finishedAt: null,
    finishedByName: null,
    counters: [],
    cancelReason: null,
  });
}

export const correctionSource = ({ id, number }: StockAudit, noteCode: NoteCode) => ({
  refType: 'stockAudit',
  refId: id,
  refNo: number,
  noteCode,
  noteParams: { number },
});

/**
 * Books one size in up to three steps. With a diff of -3 and 2 damaged pairs, an AUDIT move of -3
 * comes first, then a DAMAGE move of -2 and one of +2 into DAMAGED. The last two cancel out, so
 * the size loses 3 pairs in all.
 */
function correctSize(shop: ShopContext, count: StockAudit, cell: CountedCell): void {
  const { locationId } = count;
  const pair = getPair(shop, cell.variantId);
  const item = { ...stockItemOf(pair), locationId, cost: pair.article.cost || null };

  moveStock(shop, correctionSource(count, 'STOCK_AUDIT'), [{ ...item, type: 'AUDIT', qty: cell.diff ?? 0 }]);
  for (const [bucket, type, qty] of [
    ['DAMAGED', 'DAMAGE', cell.damaged],
    ['SECONDS', 'SECONDS', cell.seconds],
  ] as const)
    moveStock(shop, correctionSource(count, `STOCK_AUDIT_${bucket}`), [
      { ...item, type, qty: -qty },
      { ...item, type, bucket, qty },
    ]);
  // A display number of 0 leaves the stored one alone. The spread keeps the numbers of the other
  // locations.
  if (cell.display > 0)
    variants.update(shop, cell.variantId, { display: { ...pair.variant.display, [locationId]: cell.display } });
}

/**
 * A negative diff counts as a change, while null and 0 do not.
 */
const changesStock = (cell: CountedCell) => Boolean(cell.diff || cell.damaged || cell.seconds || cell.display);

/** What leave to correct stock is given for. Scans go on while the owner is asked, and may turn it into something else. */
function correctionsIn(rows: CountReview['rows']) {
  const named = rows.map(({ articleNo, colour, cells }) => {
    const sizes = cells.filter(changesStock).map(({ size, diff }) => `${shownSize(size)} (${diff ?? 0})`);
    return [articleNo, colour, sizes.join(', ')].filter(Boolean).join(' ');
  });
  // The text above shows only sizes and diffs. The fingerprint also covers damaged, seconds and
  // display, so it tells apart two sets of corrections that read the same.
  const corrections = rows.flatMap(({ cells }) =>
    cells
      .filter(changesStock)
      .map(({ variantId, diff, damaged, seconds, display }) => [variantId, diff, damaged, seconds, display]),
  );
  return { articleNo: namedGoods(named), corrections: fingerprint(corrections) };
}

export function finishAudit(shop: ShopContext, id: string, missing: MissingTreatment): { audit: StockAudit } {
  const count = openAudit(shop, id);
  // Reviewed before any size is corrected, because the corrections change the books that a count
  // is compared with.
  const { totals, rows } = reviewAudit(shop, count, missing);
  const changed = rows.filter((row) => row.cells.some(changesStock));
  for (const cell of changed.flatMap((row) => row.cells).filter(changesStock)) correctSize(shop, count, cell);
  const pairs = totals.adjustPairs + totals.damagedPairs + totals.secondsPairs;
  if (pairs > 0 && !shop.special('adjustStock'))
    shop.requireApproval('STOCK_ADJUST', { pairs, number: count.number, ...correctionsIn(changed) });
  // A row is kept whole once one of its cells changed, so sizes that agreed can be in it too. Rows
  // without any change are left out.
  auditResults.put(shop, { id, totals, rows: changed });

  const { countedPairs, shortPairs, excessPairs, shortValue, shrinkBp } = totals;
  const figures = {
    short: shortPairs,
    excess: excessPairs,
    damaged: totals.damagedPairs,
    seconds: totals.secondsPairs,
    shrinkBp,
  };
  audit(shop, 'STOCK_AUDIT_FINISH', { number: count.number, location: count.locationName, ...figures }, logged(id));
  shop.emit('stock.changed');
  // From here on the record holds its own figures. The counters are worked out from the scans one
  // last time and stored, because a finished count is shown as stored.
  return save(shop, {
    ...count,
    status: 'FINISHED',
    countedPairs,
    expectedPairs: totals.expectedNowPairs,
    shortPairs,
    excessPairs,
    shortValue,
    shrinkBp,
    finishedAt: shop.now,
    finishedByName: shop.staff.name,
    counters: countersOf(shop, count),
  });
}

export function cancelAudit(shop: ShopContext, id: string, reason: string): { audit: StockAudit } {
  const count = openAudit(shop, id);
  auditScans.removeWhere(shop, { auditId: id });
  audit(shop, 'STOCK_AUDIT_CANCEL', { number: count.number, reason }, logged(id));
  return save(shop, { ...count, status: 'CANCELLED', cancelReason: reason });
}
