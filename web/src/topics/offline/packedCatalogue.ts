import type { OfflineCatalogue, OfflineVariant } from '@mirvo/domain/api/offline.ts';
import { oneForm, toLatinDigits, undotted } from '@mirvo/domain/text.ts';

/**
 * The catalogue as a few thousand JSON texts. A store hands over texts far quicker than it rebuilds 50,000 objects,
 * and a scan parses only the two that it needs, so neither a start nor a scan grows with the shop.
 */
export interface PackedCatalogue {
  /** A `PackedArticle` each. The other two members name an article by its position here. */
  articles: string[];
  /** A list of `BarcodeEntry` each; a barcode's hash says which. */
  barcodes: string[];
  /** The list of every article's `Heading`. */
  headings: string;
}

/** What all of an article's rows have in common is written once. */
type PackedArticle = [shared: OfflineVariant, rows: Partial<OfflineVariant>[]];
type BarcodeEntry = [code: string, article: number, row: number];
type Heading = [articleNo: string, name: string];

const ROWS_PER_BARCODE_LIST = 100;

function hashOf(code: string): number {
  let hash = 0;
  for (let at = 0; at < code.length; at++) hash = (hash * 31 + code.charCodeAt(at)) >>> 0;
  return hash;
}

function packArticle(variants: OfflineVariant[]): string {
  const rows = variants.map((variant): Record<string, unknown> => ({ ...variant }));
  const [first = {}] = rows;
  const shared = Object.entries(first).filter(([name, value]) => rows.every((row) => row[name] === value));
  // JSON leaves out what is undefined.
  for (const [name] of shared) for (const row of rows) row[name] = undefined;
  return JSON.stringify([Object.fromEntries(shared), rows]);
}

function byArticle(variants: OfflineVariant[]): OfflineVariant[][] {
  const articles = new Map<string, OfflineVariant[]>();
  for (const variant of variants) {
    const rows = articles.get(variant.articleId);
    if (rows) rows.push(variant);
    else articles.set(variant.articleId, [variant]);
  }
  return [...articles.values()];
}

function packCatalogue(variants: OfflineVariant[]): PackedCatalogue {
  const articles: string[] = [];
  const headings: Heading[] = [];
  const barcodes = Array.from({ length: Math.ceil(variants.length / ROWS_PER_BARCODE_LIST) }, (): BarcodeEntry[] => []);

  for (const [article, rows] of byArticle(variants).entries()) {
    articles.push(packArticle(rows));
    for (const [row, { barcode, altBarcodes = [], articleNo, name }] of rows.entries()) {
      if (row === 0) headings.push([articleNo.toUpperCase(), name.toUpperCase()]);
      for (const printed of [barcode, ...altBarcodes]) {
        const code = printed?.toUpperCase();
        if (code) barcodes[hashOf(code) % barcodes.length]?.push([code, article, row]);
      }
    }
  }
  return { articles, barcodes: barcodes.map((list) => JSON.stringify(list)), headings: JSON.stringify(headings) };
}

/** Packs the server's answer as it came. */
export async function packAnswer(answer: Blob): Promise<PackedCatalogue> {
  const { variants }: OfflineCatalogue = JSON.parse(await answer.text());
  return packCatalogue(variants);
}

function rowsOf({ articles }: PackedCatalogue, article: number): OfflineVariant[] {
  const [shared, rows]: PackedArticle = JSON.parse(articles[article] ?? '[{},[]]');
  return rows.map((own) => ({ ...shared, ...own }));
}

/** `typed` is in upper case. As on the server, the code may have lost the zeros that its sticker begins with. */
export function rowWithBarcode(catalogue: PackedCatalogue, typed: string): OfflineVariant | undefined {
  const code = toLatinDigits(typed);
  return rowWithCode(catalogue, code) ?? rowWithCode(catalogue, code.replace(/^0+/, ''));
}

function rowWithCode(catalogue: PackedCatalogue, code: string): OfflineVariant | undefined {
  const list: BarcodeEntry[] = JSON.parse(catalogue.barcodes[hashOf(code) % catalogue.barcodes.length] ?? '[]');
  const [, article = -1, row = -1] = list.find(([barcode]) => barcode === code) ?? [];
  return rowsOf(catalogue, article)[row];
}

const spelt = (text: string) => undotted(toLatinDigits(oneForm(text)));

/** Whether several articles can be meant. A bare number may be a code that the gun has read in part. */
export const mayMeanSeveral = (typed: string): boolean => /\p{L}/u.test(typed);

const MOST_ARTICLES = 30;
const isSoldOut = (rows: OfflineVariant[]) => !rows.some(({ stockQty }) => (stockQty ?? 0) > 0);

/** By article number, else by name, else by words that stand in either, as the server does. `typed` is in upper case. */
export function rowsOfArticleNamed(catalogue: PackedCatalogue, typed: string): OfflineVariant[] {
  const text = spelt(typed);
  const headings: Heading[] = JSON.parse(spelt(catalogue.headings));
  const where = (fits: (heading: Heading) => boolean) =>
    headings.flatMap((heading, article) => (fits(heading) ? article : []));
  const exact = where(([articleNo]) => articleNo === text);
  if (exact.length > 0) return exact.flatMap((article) => rowsOf(catalogue, article));
  const named = where(([, name]) => name === text);
  const words = text.split(/\s+/);
  const found =
    named.length > 0 ? named : where((heading) => words.every((word) => heading.some((part) => part.includes(word))));
  if (found.length > 1 && !mayMeanSeveral(typed)) return [];
  return found
    .map((article) => rowsOf(catalogue, article))
    .toSorted((one, other) => Number(isSoldOut(one)) - Number(isSoldOut(other)))
    .slice(0, MOST_ARTICLES)
    .flat();
}
