/*
 * Works out how many complete sets the loose pairs of each article and colour still make and which
 * pairs are left over, and turns such leftovers into odd-size lots sold at a rate of their own.
 * The listing and the making of a lot both go through cutSizeRows, so a lot takes just the pairs
 * that the list shows as cut. Open lots are matched to their article and colour by runKey. Making
 * or cancelling one writes the lot first and then an audit entry.
 */
import type { CutSizeRow, CutSizes, LotRequest, OddSizeLot } from '@mirvo/domain/api/wholesale/cartons.ts';
import { expandSetRatio } from '@mirvo/domain/footwear.ts';
import { shareBp, sumOf } from '@mirvo/domain/gst.ts';
import { articles, type StoredArticle } from '#articles/records.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { requireDiscountWithinLimit } from '#customers/saveCustomer.ts';
import { setRatios } from '#masters/records.ts';
import { looseStockReader, runKey } from './cartons.ts';
import { refuseAboveMrp } from './goods.ts';
import { cartons, lots } from './records.ts';

const pairsOf = (sizes: Record<string, number>) => sumOf(Object.values(sizes), (pairs) => pairs);

type SetOfSizes = CutSizeRow['ratio'] & { name?: string };

/** An article is sold in sets when it names one, or when it has been packed in cartons of one. */
function setReader(shop: ShopContext): (article: StoredArticle) => SetOfSizes | undefined {
  // The ratio that an article names wins over the one found on its cartons. Where its cartons
  // differ, the last one listed decides, as later entries replace earlier ones in the map.
  const ratios = setRatios.byId(shop);
  const packed = new Map(cartons.list(shop).map(({ articleId, ratio }) => [articleId, ratio]));
  return ({ id, setRatioId }) => ratios.get(setRatioId ?? '') ?? packed.get(id);
}

function cutSizeRows(shop: ShopContext, candidates: readonly StoredArticle[]): CutSizeRow[] {
  const setOf = setReader(shop);
  // Articles without a set drop out here, before stock is read, so they never get a row.
  const inSets = candidates.flatMap((article) => {
    const set = setOf(article);
    return set ? { article, set } : [];
  });
  const looseStock = looseStockReader(
    shop,
    inSets.map(({ article }) => article.id),
  );
  const openLots = new Map(lots.list(shop, { where: { status: 'OPEN' } }).map((lot) => [runKey(lot), lot]));
  return inSets.flatMap(({ article, set }) =>
    article.colours.map(({ name: colour }) => {
      const run = { articleId: article.id, colour };
      return cutSizeRow(article, set, colour, looseStock(run), openLots.get(runKey(run)));
    }),
  );
}

function cutSizeRow(
  { id: articleId, articleNo, name, sizes, wsp }: StoredArticle,
  set: SetOfSizes,
  colour: string,
  loose: Pick<CutSizeRow, 'stock' | 'cartons'>,
  lot: OddSizeLot | undefined,
): CutSizeRow {
  const perSet = expandSetRatio(set, 1);
  // The scarcest size limits the sets. With a set of 7:1, 8:2, 9:1 and loose stock of 7:3, 8:5,
  // 9:4, the sizes allow 3, 2 and 4 sets, so looseSets is 2 and the cut is 7:1, 8:1, 9:2.
  const setsBySize = Object.entries(perSet).map(([size, pairs]) => Math.floor((loose.stock[size] ?? 0) / pairs));
  // Math.min of nothing is Infinity, so a set without sizes has to be caught first.
  const looseSets = setsBySize.length > 0 ? Math.min(...setsBySize) : 0;
  const cut = Object.fromEntries(
    Object.entries(loose.stock)
      .map(([size, pairs]) => [size, pairs - looseSets * (perSet[size] ?? 0)] as const)
      .filter(([, pairs]) => pairs > 0),
  );
  return {
    articleId,
    articleNo,
    name,
    colour,
    ratioName: set.name,
    ratio: { sizes: set.sizes, pairs: set.pairs },
    sizes,
    ...loose,
    totalPairs: pairsOf(loose.stock),
    looseSets,
    cut,
    cutPairs: pairsOf(cut),
    cutValue: pairsOf(cut) * wsp,
    wsp,
    lot: lot ? pick(lot, ['id', 'pairs', 'rate']) : null,
  };
}

/** Unless `all` are asked for, only what has pairs left over or a lot. */
export function cutSizes(shop: ShopContext, all: boolean): CutSizes {
  const rows = cutSizeRows(shop, articles.list(shop, { orderBy: 'articleNo' })).filter(
    (row) => all || row.cutPairs > 0 || row.lot,
  );
  // The totals cover only the rows that are returned, so without `all` the sets of a run with
  // nothing left over are not counted.
  return {
    rows,
    totals: { looseSets: sumOf(rows, (row) => row.looseSets), cutPairs: sumOf(rows, (row) => row.cutPairs) },
  };
}

export function makeLot(shop: ShopContext, { articleId, colour, rate }: LotRequest): OddSizeLot {
  const article = articles.get(shop, articleId);
  const row = cutSizeRows(shop, [article]).find((one) => one.colour === colour);
  // A run has one open lot at a time. This comes before the check for cut pairs, so a run with a
  // lot gets LOT_EXISTS even when nothing is left over.
  if (row?.lot) throw refusal('LOT_EXISTS');
  // Also catches a colour the article lacks and an article not sold in sets, since neither has a
  // row.
  if (!row?.cutPairs) throw refusal('NO_CUT_SIZES');
  const { articleNo, name, cut: sizes, cutPairs: pairs } = row;
  refuseAboveMrp(shop, { articleId, colour, sizes }, rate);
  // The discount is measured from wsp, or from the MRP where wsp is zero: a rate of 600 against
  // 800 gives away 200 of 800, a quarter.
  const usual = article.wsp || article.mrp;
  requireDiscountWithinLimit(shop, { articleNo }, shareBp(usual - rate, usual));
  const lot = lots.add(shop, {
    articleId,
    articleNo,
    name,
    colour,
    sizes,
    pairs,
    rate,
    date: shop.today,
    status: 'OPEN',
  });
  audit(shop, 'LOT_CREATE', { articleNo, colour, pairs, rate }, { entityId: lot.id });
  return lot;
}

export function removeLot(shop: ShopContext, id: string): void {
  const { articleNo, colour, status } = lots.get(shop, id);
  if (status !== 'OPEN') throw refusal('LOT_NOT_OPEN');
  // The record stays, but only OPEN lots are looked up for the rows, so the run can be made into a
  // lot again.
  lots.update(shop, id, { status: 'CANCELLED' });
  audit(shop, 'LOT_CANCEL', { articleNo, colour }, { entityId: id });
}
