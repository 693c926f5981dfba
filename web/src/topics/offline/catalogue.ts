import type { Variant } from '@mirvo/domain/api/articles.ts';
import type { Offer } from '@mirvo/domain/api/offers.ts';
import type { OfflineVariant } from '@mirvo/domain/api/offline.ts';
import type { SaleRequest } from '@mirvo/domain/api/sales.ts';
import { ApiError } from '#platform/apiError.ts';
import { apiGet } from '#platform/http.ts';
import { rowsOfArticleNamed, rowWithBarcode, type PackedCatalogue } from './packedCatalogue.ts';
import { packInBackground } from './packInBackground.ts';
import { canWorkOffline, currentScope, type OfflineScope } from './scope.ts';
import { loadSnapshotTime, readSnapshot, registerSnapshot, updateSnapshot } from './snapshots.ts';

const CATALOGUE_SNAPSHOT = 'billing.catalogue';
const SOLD_SNAPSHOT = 'billing.sold';
/** Megabytes, for which nobody waits. */
const DOWNLOAD_MS = 3 * 60_000;

export interface OfflineCatalogueSnapshot {
  variants: PackedCatalogue;
  offers: Offer[];
  /** When those offers were asked for. */
  offersAt: number;
}

/** What was sold here since the catalogue came, by variant. Kept apart, so that no bill rewrites that. */
type SoldPairs = Record<string, { good?: number; atOldMrp?: number; seconds?: number }>;

export type OfflineLookupResult =
  | { kind: 'VARIANT'; variant: Variant }
  | { kind: 'ARTICLE'; articleNo: string; name: string; variants: Variant[] };

/** If they cannot be had, those from before: without any, the next offline bills would cost more than was promised. */
async function fetchOffers(): Promise<Pick<OfflineCatalogueSnapshot, 'offers' | 'offersAt'>> {
  const offersAt = Date.now();
  try {
    return { offers: await apiGet<Offer[]>('/offers/running'), offersAt };
  } catch {
    const before = await readOfflineCatalogue();
    return { offers: before?.offers ?? [], offersAt: before?.offersAt ?? 0 };
  }
}

async function buildCatalogueSnapshot(): Promise<OfflineCatalogueSnapshot> {
  const answer = await apiGet<Blob>('/catalog/offline', undefined, { responseType: 'blob', timeout: DOWNLOAD_MS });
  return { variants: await packInBackground(answer), ...(await fetchOffers()) };
}

/** In this order: the count of sold pairs starts afresh only once the server's new stock is stored. */
export function registerCatalogueSnapshots(): void {
  registerSnapshot(CATALOGUE_SNAPSHOT, buildCatalogueSnapshot);
  registerSnapshot(SOLD_SNAPSHOT, () => Promise.resolve({}));
}

export const readOfflineCatalogue = (scope = currentScope()) =>
  readSnapshot<OfflineCatalogueSnapshot>(CATALOGUE_SNAPSHOT, scope);

/** Has the store look for the catalogue while the first screen is being drawn, rather than at the first scan. */
export function preloadOfflineCatalogue(): void {
  if (!canWorkOffline()) return;
  const scope = currentScope();
  loadSnapshotTime(scope)
    .then(() => readOfflineCatalogue(scope))
    .catch(() => undefined);
}

function toVariant({ stockQty, cost, ...facts }: OfflineVariant, soldPairs: SoldPairs | null): Variant {
  const variant = { ...facts, ...(cost ? { cost } : {}), stock: stockQty };
  const sold = soldPairs?.[facts.variantId];
  if (!sold) return variant;
  const stock = Math.max(0, (stockQty ?? 0) - (sold.good ?? 0));
  const seconds = Math.max(0, facts.seconds - (sold.seconds ?? 0));
  return {
    ...variant,
    stock,
    seconds,
    oldMrpQty: Math.max(0, Math.min(stock, facts.oldMrpQty - (sold.atOldMrp ?? 0))),
  };
}

/** These pairs as the device's copy has them now, as far as it knows them. */
export async function readLatest(pairs: readonly Variant[]): Promise<Variant[]> {
  const scope = currentScope();
  const catalogue = await readOfflineCatalogue(scope);
  const sold = await readSnapshot<SoldPairs>(SOLD_SNAPSHOT, scope);
  return pairs.flatMap(({ variantId, barcode }) => {
    const row = catalogue && barcode ? rowWithBarcode(catalogue.variants, barcode.toUpperCase()) : undefined;
    return row?.variantId === variantId ? toVariant(row, sold) : [];
  });
}

/**
 * Answers a scan from the device's copy of the catalogue: by barcode, else by article number, else by name. What several
 * articles share is the title over all of their pairs.
 */
export async function findOfflineItem(typed: string): Promise<OfflineLookupResult> {
  const scope = currentScope();
  const [catalogue, sold] = await Promise.all([
    readOfflineCatalogue(scope),
    readSnapshot<SoldPairs>(SOLD_SNAPSHOT, scope),
  ]);
  if (!catalogue) throw new ApiError('OFFLINE_NO_DATA', 0);
  const code = typed.trim().toUpperCase();

  const row = rowWithBarcode(catalogue.variants, code);
  if (row) return { kind: 'VARIANT', variant: toVariant(row, sold) };

  const variants = rowsOfArticleNamed(catalogue.variants, code).map((each) => toVariant(each, sold));
  const [first] = variants;
  if (!first) throw new ApiError('OFFLINE_ITEM_UNKNOWN', 0, { code: typed.trim() });
  const isOne = variants.every(({ articleId }) => articleId === first.articleId);
  const { articleNo, name } = isOne ? first : { articleNo: typed.trim(), name: '' };
  return { kind: 'ARTICLE', articleNo, name, variants };
}

/** Takes a bill's pairs and old stickers off the device's stock, so that the next scans see what is left. */
export function lowerOfflineStock(scope: OfflineScope, lines: SaleRequest['lines']): Promise<void> {
  return updateSnapshot<SoldPairs>(scope, SOLD_SNAPSHOT, (before) => {
    const sold = { ...before };
    for (const { variantId, qty, bucket, oldMrp } of lines) {
      const { good = 0, atOldMrp = 0, seconds = 0 } = sold[variantId] ?? {};
      const isGood = bucket !== 'SECONDS';
      sold[variantId] = {
        good: good + (isGood ? qty : 0),
        atOldMrp: atOldMrp + (oldMrp ? qty : 0),
        seconds: seconds + (isGood ? 0 : qty),
      };
    }
    return sold;
  });
}
