/*
 * Packs pairs of one article and colour into barcoded cartons, breaks them open again and prices a
 * scanned one for a party. A carton only sets pairs aside: nothing here books a stock movement, so
 * loose stock is worked out as the good pairs at the default location less those in cartons that
 * are `IN_STOCK`. Making cartons checks against that figure, less the open lot, and breaking one
 * frees its pairs by the change of status alone.
 */
import type { CartonRequest, CartonScan, WholesaleCarton } from '@mirvo/domain/api/wholesale/cartons.ts';
import { expandSetRatio, pairsPerSet } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { articles, variants } from '#articles/records.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { takeCode } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { defaultLocation, setRatios } from '#masters/records.ts';
import { goodPairs } from '#stock/holdings.ts';
import { itemsOf, valueOf, variantsOf } from './goods.ts';
import type { Party } from './parties.ts';
import { cartons, lots, type StoredCarton } from './records.ts';

/** An article in one colour, as a set holds it. */
type Run = Pick<StoredCarton, 'articleId' | 'colour'>;

/**
 * Cartons and variants are matched on this exact string, so the colour must be written the same
 * way in both.
 */
export const runKey = ({ articleId, colour }: Run) => `${articleId} ${colour}`;

/** Answers the pairs of a run of these articles that are in no sealed carton, by size. */
export function looseStockReader(shop: ShopContext, articleIds: readonly string[]) {
  const articleId = { in: articleIds };
  const sealed = Map.groupBy(cartons.list(shop, { where: { articleId, status: 'IN_STOCK' } }), runKey);
  const made = Map.groupBy(variants.list(shop, { where: { articleId, active: true } }), runKey);
  const good = goodPairs(shop, { articleId, locationId: defaultLocation(shop).id });
  // The records are read once for all the articles, and this function only looks them up. Cartons
  // made or broken later need a new reader.
  return (run: Run) => {
    const packed = (sealed.get(runKey(run)) ?? []).map(({ ratio, sets }) => expandSetRatio(ratio, sets));
    // With 30 good pairs of a size and two cartons holding 12 each, 6 are loose. A size without an
    // active variant has no entry at all, so callers must read it with a fallback of 0.
    const stock = (made.get(runKey(run)) ?? []).map(
      ({ id, size }) => [size, Math.max(0, (good.get(id) ?? 0) - sumOf(packed, (pairs) => pairs[size] ?? 0))] as const,
    );
    return { stock: Object.fromEntries(stock), cartons: packed.length };
  };
}

export const cartonView = ({ articleId: _articleId, ...carton }: StoredCarton): WholesaleCarton => carton;

/** No pair may be in two cartons, or in a carton and a lot. */
export function makeCartons(shop: ShopContext, request: CartonRequest): WholesaleCarton[] {
  const { articleId, colour, setRatioId, sets, count } = request;
  const { articleNo, name } = articles.get(shop, articleId);
  const { sizes, pairs } = setRatios.get(shop, setRatioId);
  const ratio = { sizes, pairs };
  const { stock } = looseStockReader(shop, [articleId])({ articleId, colour });
  // The reader above knows nothing of lots, so the open lot's pairs are taken off separately, size
  // by size.
  const inLot = lots.first(shop, { where: { articleId, colour, status: 'OPEN' } })?.sizes;
  // All the cartons are checked together, and before the first is added: a 1-2-1 ratio with 2 sets
  // in 3 cartons wants 6, 12 and 6 pairs.
  for (const [{ size }, wanted] of variantsOf(shop, {
    articleId,
    colour,
    sizes: expandSetRatio(ratio, sets * count),
  })) {
    const available = Math.max(0, (stock[size] ?? 0) - (inLot?.[size] ?? 0));
    if (wanted > available)
      throw refusal('STOCK_SHORT', {
        articleNo,
        colour,
        size,
        location: defaultLocation(shop).name,
        available,
        wanted,
      });
  }
  audit(shop, 'CARTON_CREATE', { count, articleNo, colour, sets });
  // The code is taken inside the callback, so each carton gets its own: 42 becomes CT000042.
  return Array.from({ length: count }, () =>
    cartonView(
      cartons.add(shop, {
        barcode: `CT${String(takeCode(shop, 'carton')).padStart(6, '0')}`,
        articleId,
        articleNo,
        name,
        colour,
        ratio,
        sets,
        pairs: pairsPerSet(ratio) * sets,
        status: 'IN_STOCK',
        invoiceNo: null,
        closedOn: null,
      }),
    ),
  );
}

export function breakCarton(shop: ShopContext, id: string): void {
  const { barcode, pairs, status } = cartons.get(shop, id);
  if (status !== 'IN_STOCK') throw refusal('CARTON_NOT_IN_STOCK', { barcode });
  audit(shop, 'CARTON_BREAK', { barcode, pairs }, { entityId: id });
  cartons.update(shop, id, { status: 'BROKEN', closedOn: shop.today });
}

export function scanCarton(shop: ShopContext, party: Party, code: string): CartonScan {
  // Barcodes are made with capital letters, so a code typed in small ones still matches.
  const carton = cartons.first(shop, { where: { barcode: code.toUpperCase() } });
  if (!carton) throw refusal('NOT_FOUND', { what: 'carton' });
  const { articleNo, name, pairs, ratio, sets } = carton;
  const items = itemsOf(shop, party, { ...carton, sizes: expandSetRatio(ratio, sets), pack: 'CARTON' });
  // One rate for the whole carton is given only if its items agree. Rates of 250 and 270 give
  // null, as does a carton without items, while the amount still adds up every item.
  const [rate = null, another] = new Set(items.map((item) => item.rate));
  return {
    carton: pick(carton, ['id', 'barcode', 'status', 'colour']),
    article: { articleNo, name },
    pairs,
    rate: another === undefined ? rate : null,
    amount: valueOf(items),
  };
}
