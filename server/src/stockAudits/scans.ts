/*
 * Records what staff scan, take back, type or match during an open count. A sent scan is stored
 * under its count and its own id, then either tied to a pair and counted or kept as unknown until
 * somebody matches its barcode. Totals come from summing `qty` over the rows with status COUNTED,
 * so a correction sets a quantity to 0 or changes a status and deletes no row. Each change first
 * checks that the count is open and ends by announcing the new total.
 */
import { randomUUID } from 'node:crypto';
import type {
  AuditCounted,
  AuditGridRequest,
  AuditScanResult,
  AuditScansAnswer,
  ResolveScanRequest,
  SentScan,
  StockAudit,
} from '@mirvo/domain/api/stockAudits.ts';
import { isInScope } from '@mirvo/domain/auditScope.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { getPair, pairByBarcode, type Pair } from '#articles/pairs.ts';
import { addBarcode } from '#articles/variantEdits.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockAt } from '#core/stockJournal.ts';
import { countedPairs } from './progress.ts';
import { auditScans, openAudit, type StoredScan } from './records.ts';

const keyOf = (auditId: string, scanId: string) => `${auditId}/${scanId}`;

/**
 * The defaults describe one unrecognised good pair, scanned now by whoever sends the request.
 * `fields` is spread last, so it overrides them.
 */
function newScan(shop: ShopContext, auditId: string, scanId: string, fields: Partial<StoredScan>): StoredScan {
  return {
    id: keyOf(auditId, scanId),
    auditId,
    scanId,
    status: 'UNKNOWN',
    barcode: '',
    articleId: null,
    variantId: null,
    found: 'GOOD',
    qty: 1,
    at: shop.now,
    staffId: shop.staff.id,
    staffName: shop.staff.name,
    ...fields,
  };
}

const countedAs = ({ article, variant }: Pair) =>
  ({ status: 'COUNTED', articleId: article.id, variantId: variant.id }) as const;

/** Counts a scan as this pair. One that comes late, made before somebody typed what stands there, is part of that figure. */
function countScan(shop: ShopContext, scan: StoredScan, pair: Pair): StoredScan {
  const { auditId, found, at } = scan;
  const ofPair = { auditId, status: 'COUNTED', variantId: pair.variant.id } as const;
  // Takes the newest typed figure from the scan's own time on. Scans made after the typing find
  // none and count in full.
  const typed = auditScans.first(shop, { where: { ...ofPair, isTyped: true, at: { from: at } }, orderBy: '-at' });
  // The typed figure included the display piece, so one moves from the typed row to this scan.
  // With 5 typed, a late display scan leaves 4 + 1.
  if (typed && found === 'DISPLAY' && typed.qty > 0) auditScans.put(shop, { ...typed, qty: typed.qty - 1 });
  // A late good scan is kept with 0, so that its id stays known. Damaged pairs and seconds keep
  // their quantity, because a typed figure does not cover them.
  return { ...scan, ...countedAs(pair), qty: typed && found === 'GOOD' ? 0 : scan.qty };
}

/**
 * An outcome that is not named here, such as SINGLE_SHOE, ends up as DAMAGED.
 */
function foundAs({ outcome, boxFine }: SentScan): StoredScan['found'] {
  if (outcome === 'BOX_DAMAGED') return boxFine ? 'GOOD' : 'SECONDS';
  if (outcome === 'DISPLAY_PIECE') return 'DISPLAY';
  return outcome === 'OK' ? 'GOOD' : 'DAMAGED';
}

/**
 * Reads the total afresh, so it has to come after the writes.
 */
function announce(shop: ShopContext, auditId: string): AuditCounted {
  shop.emit('stockAudit.counted');
  return { countedPairs: countedPairs(shop, auditId) };
}

function bookScan(shop: ShopContext, auditId: string, scan: SentScan): StoredScan {
  const { barcode = '', variantId } = scan;
  const pair = variantId ? getPair(shop, variantId) : pairByBarcode(shop, barcode);
  // A device whose clock runs ahead is held to the server's time. Otherwise its scan would seem
  // newer than a figure typed after it, and would be added to that figure.
  const at = scan.at < shop.now ? scan.at : shop.now;
  const made = newScan(shop, auditId, scan.id, { barcode, at, found: foundAs(scan) });
  return auditScans.insert(shop, pair ? countScan(shop, made, pair) : made);
}

function resultOf(
  shop: ShopContext,
  count: StockAudit,
  { scanId: id, variantId }: StoredScan,
  tallies: Map<string | null, number>,
): AuditScanResult {
  if (!variantId) return { id, status: 'UNKNOWN' };
  const { article, variant } = getPair(shop, variantId);
  return {
    id,
    status: 'COUNTED',
    articleId: article.id,
    colour: variant.colour,
    size: variant.size,
    counted: tallies.get(variantId) ?? 0,
    expected: stockAt(shop, variantId, count.locationId),
    inScope: isInScope(count.scope, article),
  };
}

/** A scan is booked the first time that its id is seen. */
export function recordScans(shop: ShopContext, auditId: string, scans: readonly SentScan[]): AuditScansAnswer {
  const count = openAudit(shop, auditId);
  // Looks for the id before booking, so a repeated scan changes nothing and one that was taken
  // back stays out.
  const booked = scans.map((scan) => auditScans.find(shop, keyOf(auditId, scan.id)) ?? bookScan(shop, auditId, scan));
  // Summed after the whole batch is booked: three new scans of one size each answer with 3, not
  // with 1, 2 and 3.
  const sums = auditScans.sumBy(shop, 'qty', ['variantId'], {
    where: { auditId, status: 'COUNTED', variantId: { in: booked.map((scan) => scan.variantId) } },
  });
  const tallies = new Map(sums.map((sum) => [sum.variantId, sum.total]));
  const results = booked.map((scan) => resultOf(shop, count, scan, tallies));
  return { results, ...announce(shop, auditId) };
}

/** Takes back even a scan that has not arrived yet. */
export function removeScan(shop: ShopContext, auditId: string, scanId: string): AuditCounted {
  openAudit(shop, auditId);
  // For a scan that has not arrived, a row is made just to hold the REMOVED status. `recordScans`
  // finds it later and does not book the scan.
  const scan = auditScans.find(shop, keyOf(auditId, scanId)) ?? newScan(shop, auditId, scanId, {});
  auditScans.put(shop, { ...scan, status: 'REMOVED' });
  return announce(shop, auditId);
}

/** A typed count replaces the good pairs recorded for its size. Pairs on display or kept aside stay as they were scanned. */
export function typeCounts(shop: ShopContext, auditId: string, { cells }: AuditGridRequest): AuditCounted {
  openAudit(shop, auditId);
  for (const { variantId, qty } of cells) {
    const pair = getPair(shop, variantId);
    const recorded = auditScans.list(shop, { where: { auditId, variantId, status: 'COUNTED' } });
    const good = recorded.filter((scan) => scan.found === 'GOOD');
    // The typed number includes the pairs on display, so it cannot be lower than those already
    // scanned.
    const display = sumOf(recorded, (scan) => (scan.found === 'DISPLAY' ? scan.qty : 0));
    if (display > qty) throw refusal('AUDIT_DISPLAY_INVALID', { size: pair.variant.size, qty });
    // A number that was only sent back keeps its moment and its counter.
    if (recorded.length > 0 && sumOf(good, (scan) => scan.qty) + display === qty) continue;
    // Earlier typed rows are good ones too and drop to 0 here, so only the newest figure stands.
    for (const scan of good) auditScans.put(shop, { ...scan, qty: 0 });
    // Two pairs scanned and 6 typed, with none on display, leave two rows of 0 and one of 6. A
    // typed 0 also gets a row when nothing was recorded for the size.
    auditScans.insert(
      shop,
      newScan(shop, auditId, randomUUID(), { ...countedAs(pair), qty: qty - display, isTyped: true }),
    );
  }
  return announce(shop, auditId);
}

/** Counts every unrecognised scan of this scan's barcode as the given pair. */
export function resolveScan(
  shop: ShopContext,
  auditId: string,
  scanId: string,
  { variantId, saveBarcode }: ResolveScanRequest,
): { resolved: number } {
  const { number } = openAudit(shop, auditId);
  const { status, barcode } = auditScans.get(shop, keyOf(auditId, scanId));
  if (status === 'REMOVED') throw refusal('NOT_FOUND', { what: 'scan' });
  if (status === 'COUNTED') throw refusal('AUDIT_SCAN_RESOLVED');
  const pair = getPair(shop, variantId);
  if (saveBarcode) {
    // Matching needs only the right to view stock, but a saved barcode changes the article. The
    // check stands before the first write, so a refusal leaves the scans unmatched.
    requireRight(shop, ['stock', 'edit']);
    addBarcode(shop, variantId, barcode);
  }
  const alike = auditScans.list(shop, { where: { auditId, status: 'UNKNOWN', barcode: { sameText: barcode } } });
  // Each scan is counted by its own time, so a figure typed since may absorb some of them.
  // `resolved` is therefore the number of scans matched, not of pairs added.
  for (const scan of alike) auditScans.put(shop, countScan(shop, scan, pair));
  const { colour, size } = pair.variant;
  audit(
    shop,
    'STOCK_AUDIT_RESOLVE',
    { number, barcode, colour, size, pairs: alike.length },
    { entity: 'stockAudit', entityId: auditId },
  );
  announce(shop, auditId);
  return { resolved: alike.length };
}
