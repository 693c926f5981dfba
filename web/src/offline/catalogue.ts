import type { Variant } from '@mirvo/domain/api/articles.ts';
import type { Offer } from '@mirvo/domain/api/offers.ts';
import type { OfflineCatalogue } from '@mirvo/domain/api/offline.ts';
import type { SaleRequest } from '@mirvo/domain/api/sales.ts';
import { ApiError } from '#platform/apiError.ts';
import { apiGet } from '#platform/http.ts';
import { currentScope, type OfflineScope } from './scope.ts';
import { readSnapshot, updateSnapshot } from './snapshots.ts';

export const CATALOGUE_SNAPSHOT = 'billing.catalogue';

type OfflineVariant = Variant & { altBarcodes?: string[] };

export interface OfflineCatalogueSnapshot {
  /** When it was built. Selling from a copy changes its stock figures, but never this or the order of its rows. */
  at: number;
  variants: OfflineVariant[];
  offers: Offer[];
}

export type OfflineLookupResult =
  | { kind: 'VARIANT'; variant: OfflineVariant }
  | { kind: 'ARTICLE'; articleNo: string; name: string; variants: OfflineVariant[] };

export async function buildCatalogueSnapshot(): Promise<OfflineCatalogueSnapshot> {
  const catalogue = await apiGet<OfflineCatalogue>('/catalog/offline');
  const offers = await apiGet<Offer[]>('/offers/running').catch(() => []);
  const variants = catalogue.variants.map(({ stockQty, cost, ...row }) => ({
    ...row,
    ...(cost ? { cost } : {}),
    stock: stockQty,
  }));
  return { at: Date.now(), variants, offers };
}

interface IndexedArticle {
  articleNo: string;
  name: string;
  rows: number[];
}

/** Positions of rows, by their codes in upper case. */
interface CatalogueIndex {
  byBarcode: Map<string, number>;
  byArticleNo: Map<string, number[]>;
  articles: IndexedArticle[];
}

function buildIndex(variants: OfflineVariant[]): CatalogueIndex {
  const byBarcode = new Map<string, number>();
  const byArticleNo = new Map<string, number[]>();
  const articles = new Map<string, IndexedArticle>();
  variants.forEach((variant, row) => {
    for (const barcode of [variant.barcode, ...(variant.altBarcodes ?? [])]) {
      const code = barcode?.toUpperCase();
      if (code && !byBarcode.has(code)) byBarcode.set(code, row);
    }
    const articleNo = variant.articleNo.toUpperCase();
    const sameNumber = byArticleNo.get(articleNo) ?? [];
    const article: IndexedArticle = articles.get(variant.articleId) ?? {
      articleNo,
      name: variant.name.toUpperCase(),
      rows: [],
    };
    sameNumber.push(row);
    article.rows.push(row);
    byArticleNo.set(articleNo, sameNumber);
    articles.set(variant.articleId, article);
  });
  return { byBarcode, byArticleNo, articles: [...articles.values()] };
}

let indexed: { scope: OfflineScope; at: number; index: CatalogueIndex } | undefined;

async function readIndexedCatalogue() {
  const scope = currentScope();
  const snapshot = await readSnapshot<OfflineCatalogueSnapshot>(CATALOGUE_SNAPSHOT, scope);
  if (!snapshot) return null;
  if (indexed?.scope !== scope || indexed.at !== snapshot.at) {
    indexed = { scope, at: snapshot.at, index: buildIndex(snapshot.variants) };
  }
  return { snapshot, index: indexed.index };
}

/** Also prepares the index, so that the first scan after the counter has opened does not pay for it. */
export async function readOfflineCatalogue(): Promise<OfflineCatalogueSnapshot | null> {
  return (await readIndexedCatalogue())?.snapshot ?? null;
}

/** A typed part of a name or number counts only when it leaves no doubt about the article. */
function rowsOfOnlyMatch({ articles }: CatalogueIndex, text: string): number[] {
  const matches = articles.filter(({ name, articleNo }) => name.includes(text) || articleNo.startsWith(text));
  return matches.length === 1 ? matches.flatMap(({ rows }) => rows) : [];
}

/** Answers a scan from the device's copy of the catalogue: by barcode, else by article number, else by name. */
export async function findOfflineItem(typed: string): Promise<OfflineLookupResult> {
  const catalogue = await readIndexedCatalogue();
  if (!catalogue) throw new ApiError('OFFLINE_NO_DATA', 0);
  const { snapshot, index } = catalogue;
  const code = typed.trim().toUpperCase();

  const variant = snapshot.variants[index.byBarcode.get(code) ?? -1];
  if (variant) return { kind: 'VARIANT', variant };

  const rows = index.byArticleNo.get(code) ?? rowsOfOnlyMatch(index, code);
  const variants = rows.flatMap((row) => snapshot.variants[row] ?? []);
  const [first] = variants;
  if (!first) throw new ApiError('OFFLINE_ITEM_UNKNOWN', 0, { code: typed.trim() });
  return { kind: 'ARTICLE', articleNo: first.articleNo, name: first.name, variants };
}

/** Takes a bill's good pairs off the copy, so that the next scans see what is left. */
export function lowerOfflineStock(scope: OfflineScope, lines: SaleRequest['lines']): Promise<void> {
  const sold = new Map<string, number>();
  for (const { variantId, qty, bucket } of lines) {
    if (bucket !== 'SECONDS') sold.set(variantId, (sold.get(variantId) ?? 0) + qty);
  }
  return updateSnapshot<OfflineCatalogueSnapshot>(scope, CATALOGUE_SNAPSHOT, (snapshot) => ({
    ...snapshot,
    variants: snapshot.variants.map((row) => {
      const qty = sold.get(row.variantId);
      return qty ? { ...row, stock: Math.max(0, (row.stock ?? 0) - qty) } : row;
    }),
  }));
}
