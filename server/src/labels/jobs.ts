/*
 * Turns a request for labels into entries, turns chosen entries into printer commands, and books
 * what was printed. A job is built from article lines, cartons or the pairs that still carry an
 * old price. The entries picked from it come back in a second request for the commands, and a
 * third reports the print. Nothing is kept between the first two, so the limit and the right to
 * see costs are checked in both. Booking a new-MRP print is what takes pairs off the next new-MRP
 * list.
 */
import type {
  LabelHistoryEntry,
  LabelJob,
  LabelJobAnswer,
  LabelJobEntry,
  PrintedJobRequest,
  TsplRequest,
} from '@mirvo/domain/api/labels.ts';
import type { StockAlertsQuery } from '@mirvo/domain/api/stock.ts';
import { pairsPerSet } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { toLabelEntry } from '@mirvo/domain/labelModel.ts';
import { encodePriceCode } from '@mirvo/domain/priceCode.ts';
import { buildTsplLabels } from '@mirvo/domain/tsplLabels.ts';
import { inArticleOrder, mrpOf, pairsOfLine, type Pair } from '#articles/pairs.ts';
import { articles, type StoredArticle } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { collection } from '#core/collection.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { brands, setRatios } from '#masters/records.ts';
import { titleOf } from '#stock/holdings.ts';
import { pairsToRelabel, putNewLabels } from '#stock/marks.ts';

const MOST_LABELS = 5000;

function articleEntry(shop: ShopContext, article: StoredArticle, copies: number) {
  return { ...titleOf(article), brand: brands.find(shop, article.brandId)?.name ?? null, copies };
}

/**
 * Without the right to see costs the code is null, so the entry that is sent out carries no trace
 * of the cost.
 */
function pairEntry(shop: ShopContext, { article, variant }: Pair, copies: number): LabelJobEntry {
  const { id: variantId, colour, size, barcode } = variant;
  const priceCode = shop.special('seeCost') ? encodePriceCode(article.cost, shop.settings.priceCodeWord) : null;
  return {
    ...articleEntry(shop, article, copies),
    variantId,
    colour,
    size,
    barcode,
    mrp: mrpOf(article, size),
    priceCode,
  };
}

function relabelEntries(shop: ShopContext, filter: StockAlertsQuery): LabelJobEntry[] {
  // The pairs are grouped first, so one query can fetch their articles, and an article that the
  // brand or category filter drops takes its pairs with it.
  const byArticle = Map.groupBy(pairsToRelabel(shop), (variant) => variant.articleId);
  return articles
    .list(shop, { where: { ...filter, id: { in: [...byArticle.keys()] } }, orderBy: 'articleNo' })
    .flatMap((article) =>
      inArticleOrder(article, byArticle.get(article.id)).map((variant) => ({
        ...pairEntry(shop, { article, variant }, variant.pairs),
        oldMrp: variant.oldMrp,
      })),
    );
}

function entriesOf(shop: ShopContext, job: LabelJob): LabelJobEntry[] {
  if (job.kind === 'RELABEL') return relabelEntries(shop, { brandId: job.brandId, categoryId: job.categoryId });
  if (job.kind === 'ARTICLE')
    return job.items.flatMap((line) => pairsOfLine(shop, line)).map(({ pair, qty }) => pairEntry(shop, pair, qty));
  // A carton label stands for a whole set, so it names no variant and its size is empty; the sizes
  // and pairs go in carton instead.
  return job.items.map(({ articleId, colour = '', setRatioId, copies }) => {
    const article = articles.get(shop, articleId);
    const ratio = setRatios.get(shop, setRatioId);
    const carton = { sizes: ratio.sizes, pairs: ratio.pairs, totalPairs: pairsPerSet(ratio) };
    // A scan of the article number finds the article.
    return {
      ...articleEntry(shop, article, copies),
      colour,
      size: '',
      mrp: article.mrp,
      barcode: article.articleNo,
      carton,
    };
  });
}

/**
 * The limit itself is allowed: with a max of 5000, 5000 copies pass and 5001 are refused.
 */
function countLabels(entries: readonly LabelJobEntry[], max: number): number {
  const labels = sumOf(entries, (entry) => entry.copies);
  if (labels === 0) throw refusal('LABELS_EMPTY');
  if (labels > max) throw refusal('LABELS_TOO_MANY', { labels, max });
  return labels;
}

export function makeLabelJob(shop: ShopContext, job: LabelJob): LabelJobAnswer {
  const entries = entriesOf(shop, job).filter((entry) => entry.copies > 0);
  // The new-MRP job is a list to choose from, which must open however long it is.
  return { kind: job.kind, count: countLabels(entries, job.kind === 'RELABEL' ? Infinity : MOST_LABELS), entries };
}

export function labelCommands(shop: ShopContext, { entries, priceCode, ...choices }: TsplRequest): string {
  // These entries come from the request, so they are counted afresh. A new-MRP list of more than
  // 5000 labels opens, but must be printed in parts.
  countLabels(entries, MOST_LABELS);
  // Letters sent on trial would tell which stand for which digit.
  const priceCodeWord = priceCode && shop.special('seeCost') ? shop.settings.priceCodeWord : null;
  return buildTsplLabels(
    entries.map((entry) => toLabelEntry(entry, priceCodeWord)),
    { ...choices, shopName: shop.profile.name, priceCodeWord },
  );
}

export const printedJobs = collection<LabelHistoryEntry>('labelJobs');

export function recordPrintedJob(shop: ShopContext, { id, kind, labels, items }: PrintedJobRequest): void {
  const relabel = kind === 'RELABEL';
  // Other kinds of job leave the old-price marks alone, and an item without a variant names no
  // pairs to mark.
  for (const { variantId, copies } of items) if (relabel && variantId) putNewLabels(shop, variantId, copies);
  // The history keeps one row for an article, even when several of its sizes were printed.
  const printed = Array.from(new Set(items.map((item) => item.articleId)), (articleId) => ({
    articleNo: articles.get(shop, articleId).articleNo,
  }));
  printedJobs.insert(shop, { id, kind, labels, items: printed, createdAt: shop.now, staffName: shop.staff.name });
  audit(shop, 'LABELS_PRINTED', { kind, labels, sizes: items.length, relabel }, { entity: 'labels', entityId: id });
}
