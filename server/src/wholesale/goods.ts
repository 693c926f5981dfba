/*
 * Turns the lines entered on a wholesale document (loose sizes, sets, cartons and lots) into
 * single items of one variant each, with a rate. For each line goodsOf has runOf expand it to
 * pairs by size, checks a typed rate, and lets itemsOf price it. One Goods object is passed along
 * and collects items, sets, cartons and lots, which is how a carton or lot entered twice is
 * noticed. The checks for cost and stock work on the finished items and are separate calls, as is
 * the grouping for display.
 */
import type { GroupedLines, Shortage, WholesaleBillLine } from '@mirvo/domain/api/wholesale/bills.ts';
import { expandSetRatio, pairsIn } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { compareSizesChildFirst, sizeEntries } from '@mirvo/domain/reports.ts';
import type { Pack } from '@mirvo/domain/wholesale.ts';
import { mrpOf, type Pair } from '#articles/pairs.ts';
import { articles, variants, type StoredVariant } from '#articles/records.ts';
import { groupsOf } from '#core/groups.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { setRatios } from '#masters/records.ts';
import type { Party } from './parties.ts';
import { partyRate, stockReader, withinMrp } from './rates.ts';
import { cartons, lots, type Goods, type TradeItem } from './records.ts';

/**
 * Counts items, meaning sizes on lines, not pairs. Exactly 3000 still pass.
 */
const MOST_ITEMS = 3000;

export const valueOf = (lines: readonly { qty: number; rate: number }[]) =>
  sumOf(lines, (line) => line.qty * line.rate);

/** Pairs of one article and colour, by size. */
export interface SizeRun {
  articleId: string;
  colour: string;
  sizes: Record<string, number>;
}

/**
 * Finds the variant for each size of a run. Only active variants count, so a size that was
 * switched off is refused like one that never existed.
 */
export function variantsOf(shop: ShopContext, { articleId, colour, sizes }: SizeRun): [StoredVariant, number][] {
  const made = variants.list(shop, { where: { articleId, colour, active: true } });
  return sizeEntries(sizes).map(([size, qty]) => {
    const variant = made.find((one) => one.size === size);
    if (!variant) throw refusal('SIZE_NOT_IN_ARTICLE', { size, colour });
    return [variant, qty];
  });
}

const pairsOf = (shop: ShopContext, run: SizeRun): Pair[] => {
  const article = articles.get(shop, run.articleId);
  return variantsOf(shop, run).map(([variant]) => ({ article, variant }));
};

/** A typed rate may not charge a party more than the MRP. */
export function refuseAboveMrp(shop: ShopContext, run: SizeRun, rate: number): void {
  // withinMrp lowers a rate that is too high, so a result below the given rate means that the MRP
  // was exceeded. One such size refuses the whole run.
  const above = pairsOf(shop, run).find((pair) => withinMrp(shop, pair, rate) < rate);
  if (above) throw refusal('RATE_ABOVE_MRP', { articleNo: above.article.articleNo });
}

interface PackedRun extends SizeRun {
  pack: Pack;
  note?: string;
  /** In place of the party's rate. */
  rate?: number;
}

/**
 * Makes one item per size. The party's rate is looked up for each pair, so sizes of one run may
 * differ in rate, while a rate on the run applies to all its sizes up to their MRP.
 */
export function itemsOf(shop: ShopContext, party: Party, run: PackedRun): TradeItem[] {
  const article = articles.get(shop, run.articleId);
  const { id: articleId, articleNo, name, hsn } = article;
  return variantsOf(shop, run).map(([variant, qty], index) => {
    const { id: variantId, colour, size } = variant;
    const pair = { article, variant };
    // A lot keeps its rate, but the MRP may have come down since.
    const rate = run.rate === undefined ? partyRate(shop, party, pair).rate : withinMrp(shop, pair, run.rate);
    // As at the counter: it came in on a purchase, where an article needs no MRP yet.
    if (rate === 0 && mrpOf(article, size) === 0) throw refusal('MRP_NOT_SET', { articleNo });
    // Only the first size carries the note. groupLines collects the notes of all items, so a set
    // would otherwise be named once for every size.
    const note = (index === 0 && run.note) || null;
    return { variantId, articleId, articleNo, name, hsn, colour, size, qty, rate, pack: run.pack, note };
  });
}

/**
 * Expands a line to pairs by size, and also records its sets, carton or lot in `taken`, so it must
 * run once per line.
 */
function runOf(shop: ShopContext, line: WholesaleBillLine, taken: Goods): PackedRun {
  switch (line.type) {
    case 'GRID':
      return { ...line, pack: 'LOOSE' };
    case 'SET': {
      const ratio = setRatios.get(shop, line.setRatioId);
      taken.sets += line.sets;
      return {
        ...line,
        pack: 'SET',
        sizes: expandSetRatio(ratio, line.sets),
        note: `SET ${line.sets} x ${ratio.name}`,
      };
    }
    case 'CARTON': {
      const { id, articleId, colour, barcode, status, ratio, sets } = cartons.get(shop, line.cartonId);
      // The carton stays IN_STOCK while the lines are read, since nothing is written yet. Only the
      // list of ids shows that an earlier line has taken it.
      if (status !== 'IN_STOCK' || taken.cartonIds.includes(id)) throw refusal('CARTON_NOT_IN_STOCK', { barcode });
      taken.cartonIds.push(id);
      // Sizes come from the ratio and sets stored on the carton, not from the article's present
      // set. No rate is given, so the party's applies.
      return { articleId, colour, pack: 'CARTON', sizes: expandSetRatio(ratio, sets), note: `CTN ${barcode}` };
    }
    case 'LOT': {
      const lot = lots.get(shop, line.lotId);
      if (lot.status !== 'OPEN' || taken.lotIds.includes(lot.id)) throw refusal('LOT_NOT_OPEN');
      taken.lotIds.push(lot.id);
      // The spread brings the lot's sizes and its rate, so a lot is sold whole and the party's
      // rate is not used.
      return { ...lot, pack: 'LOT', note: 'LOT' };
    }
  }
}

function checkTypedRate(shop: ShopContext, party: Party, run: PackedRun): void {
  const { rate } = run;
  if (rate === undefined) return;
  // Comes before the look at changePrice, so that even staff who may change prices cannot go above
  // the MRP.
  refuseAboveMrp(shop, run, rate);
  if (shop.special('changePrice')) return;
  // Without that right a typed rate passes only if it equals the party's rate for every size, as
  // when a form sends back the rate it was given.
  const changed = pairsOf(shop, run).find((pair) => partyRate(shop, party, pair).rate !== rate);
  if (changed) throw refusal('RATE_CHANGE_NOT_ALLOWED', { articleNo: changed.article.articleNo });
}

/** The pairs that the entered lines stand for, at their rates. Writes nothing. */
export function goodsOf(shop: ShopContext, party: Party, lines: readonly WholesaleBillLine[]): Goods {
  const goods: Goods = { items: [], sets: 0, cartonIds: [], lotIds: [] };
  for (const line of lines) {
    const run = runOf(shop, line, goods);
    // A lot's rate usually differs from the party's and would be refused here as a change. itemsOf
    // holds it within the MRP instead.
    if (line.type !== 'LOT') checkTypedRate(shop, party, run);
    goods.items.push(...itemsOf(shop, party, run));
    // Checked after each line, so an oversized request stops early instead of being expanded to
    // its end.
    if (goods.items.length > MOST_ITEMS) throw refusal('TOO_MANY_VARIANTS');
  }
  // Lines can be present and still hold no pairs, so the items are counted and not the lines.
  if (goods.items.length === 0) throw refusal('BILL_EMPTY');
  return goods;
}

/**
 * Asks for leave to sell below cost. A party's discount, a lot and a typed rate can all go that low, so what counts is
 * the rate that each pair ends up with.
 */
export function requireRatesAboveCost(shop: ShopContext, items: readonly TradeItem[]): void {
  // Nothing is checked when the shop has no price floor or the staff member may sell below cost.
  if (!shop.settings.priceFloor || shop.special('sellBelowCost')) return;
  const costs = articles.byId(
    shop,
    items.map((item) => item.articleId),
  );
  // A pair that is given away is below cost even where no cost is known.
  const below = items.filter(({ articleId, rate }) => rate < Math.max(1, costs.get(articleId)?.cost ?? 0));
  if (below.length === 0) return;
  const articleNo = [...new Set(below.map((item) => item.articleNo))].join(', ');
  // The amount is what the pairs below cost are being sold for, not the loss: 10 pairs at 480 that
  // cost 500 ask for approval of 4,800.
  shop.requireApproval('BELOW_COST', { amount: valueOf(below), pairs: pairsIn(below), articleNo });
}

/**
 * Adds up a variant over all lines before comparing. With 10 in stock, 6 loose pairs and 6 in a
 * set are each covered, but the 12 together are short.
 */
export function shortagesOf(shop: ShopContext, items: readonly TradeItem[]): Shortage[] {
  const stockOf = stockReader(shop);
  return groupsOf(items, (item) => item.variantId)
    .map(([{ variantId, articleNo, colour, size }, same]) => ({
      articleNo,
      colour,
      size,
      available: stockOf(variantId),
      wanted: pairsIn(same),
    }))
    .filter(({ available, wanted }) => wanted > available);
}

export const pairsBySize = (lines: readonly { size: string; qty: number }[]): Record<string, number> =>
  Object.fromEntries(groupsOf(lines, (line) => line.size).map(([{ size }, same]) => [size, pairsIn(same)]));

export const bySize = (a: { size: string }, b: { size: string }) => compareSizesChildFirst(a.size, b.size);

/**
 * Arranges items as a grid with a row for each article, rate and colour. Sizes of one colour at
 * different rates get separate rows, so each row has a single rate and its amount is pairs times
 * that rate. The size columns are shared by all rows, so a row may lack some of them.
 */
export function groupLines(items: readonly TradeItem[]): GroupedLines {
  return {
    sizeColumns: [...new Set(items.toSorted(bySize).map((item) => item.size))],
    groups: groupsOf(items, (item) => `${item.articleId} ${item.rate} ${item.colour}`).map(
      ([{ articleNo, colour, name, hsn, rate }, same]) => ({
        articleNo,
        colour,
        name,
        hsn,
        rate,
        notes: same.flatMap((item) => item.note ?? []),
        sizes: pairsBySize(same),
        pairs: pairsIn(same),
        amount: valueOf(same),
      }),
    ),
  };
}
