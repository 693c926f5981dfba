import type { CutSizeRow, CutSizes, LotRequest, OddSizeLot } from '@mirvo/domain/api/wholesale/cartons.ts';
import { expandSetRatio } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { articles, type StoredArticle } from '#articles/records.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { setRatios } from '#masters/records.ts';
import { looseStock, openLot } from './cartons.ts';
import { cartons, lots } from './records.ts';

const pairsOf = (sizes: Record<string, number>) => sumOf(Object.values(sizes), (pairs) => pairs);

/** An article is sold in sets when it names one, or when it has been packed in cartons of one. */
function setOf(
  shop: ShopContext,
  { id, setRatioId }: StoredArticle,
): (CutSizeRow['ratio'] & { name?: string }) | undefined {
  return (
    setRatios.find(shop, setRatioId) ?? cartons.first(shop, { where: { articleId: id }, newestFirst: true })?.ratio
  );
}

function cutSizeRow(shop: ShopContext, article: StoredArticle, colour: string): CutSizeRow | undefined {
  const set = setOf(shop, article);
  if (!set) return undefined;
  const { id: articleId, articleNo, name, sizes, wsp } = article;
  const loose = looseStock(shop, articleId, colour);
  const lot = openLot(shop, articleId, colour);
  const perSet = expandSetRatio(set, 1);
  const setsBySize = Object.entries(perSet).map(([size, pairs]) => Math.floor((loose.stock[size] ?? 0) / pairs));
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
  const rows = articles
    .list(shop, { orderBy: 'articleNo' })
    .flatMap((article) => article.colours.flatMap((colour) => cutSizeRow(shop, article, colour.name) ?? []))
    .filter((row) => all || row.cutPairs > 0 || row.lot);
  return {
    rows,
    totals: { looseSets: sumOf(rows, (row) => row.looseSets), cutPairs: sumOf(rows, (row) => row.cutPairs) },
  };
}

export function makeLot(shop: ShopContext, { articleId, colour, rate }: LotRequest): OddSizeLot {
  const row = cutSizeRow(shop, articles.get(shop, articleId), colour);
  if (row?.lot) throw refusal('LOT_EXISTS');
  if (!row?.cutPairs) throw refusal('NO_CUT_SIZES');
  const { articleNo, name, cut: sizes, cutPairs: pairs } = row;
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
  lots.update(shop, id, { status: 'CANCELLED' });
  audit(shop, 'LOT_CANCEL', { articleNo, colour }, { entityId: id });
}
