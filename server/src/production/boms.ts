/*
 * Keeps one BOM for each article and works out from it what a pair should cost. The cost of any
 * set of pairs comes from estimateCost; the article's estimate applies it to one pair of every
 * colour and size and sets the average against the selling prices. The editor and the list work
 * the estimate out on reading, so it follows material prices without the BOM being saved again.
 * Saving and deleting leave an audit entry with the earlier state and announce the change.
 */
import { allDifferent } from '@mirvo/domain/api/fields.ts';
import type {
  Bom,
  BomEditorRecord,
  BomEstimate,
  BomListRow,
  PairCost,
  SaveBomRequest,
} from '@mirvo/domain/api/production/boms.ts';
import { pairsIn } from '@mirvo/domain/footwear.ts';
import { roundHalfAway, shareBp, sumOf } from '@mirvo/domain/gst.ts';
import { materialValue, type PairCell, sumMaterialNeed } from '@mirvo/domain/production.ts';
import { articles, type StoredArticle } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { requireStage } from './checks.ts';
import { boms, type CostParts, materials, type StoredMaterial } from './records.ts';

/**
 * Materials by id, passed in so that a caller estimating many BOMs reads them once.
 */
type Store = ReadonlyMap<string, StoredMaterial>;

/** What these pairs should cost, with material at today's average. */
export function estimateCost(bom: Required<Bom>, cells: readonly PairCell[], store: Store): CostParts {
  const pairs = pairsIn(cells);
  // A material that is not in the store counts at 0 and so lowers the estimate without an error.
  // Labour and overhead are rates per pair: stages at 300 and 200 paise make 5000 for 10 pairs.
  return {
    material: sumOf(sumMaterialNeed(bom.lines, cells), ([id, qtyMilli]) =>
      materialValue(qtyMilli, store.get(id)?.avgCost ?? 0),
    ),
    labour: sumOf(bom.labour, (stage) => stage.ratePaise) * pairs,
    overhead: bom.overheadPaise * pairs,
  };
}

export const totalCost = ({ material, labour, overhead }: CostParts) => material + labour + overhead;

/**
 * No pairs give 0 instead of a division by zero. The result is rounded, so multiplying it back may
 * miss the total: 1000 over 3 pairs is 333 each, which makes 999.
 */
export const perPair = (amount: number, pairs: number) => (pairs > 0 ? roundHalfAway(amount / pairs) : 0);

/**
 * Without a price there is no margin to speak of, hence null and not 0. A cost above the price
 * gives a negative one: price 400 and cost 450 make -50.
 */
export function marginOn(price: number, cost: number): { paise: number | null; bp: number | null } {
  return price > 0 ? { paise: price - cost, bp: shareBp(price - cost, price) } : { paise: null, bp: null };
}

/** Averages over one pair of every colour and size. */
function bomEstimate(bom: Required<Bom>, { sizes, colours, wsp, mrp }: StoredArticle, store: Store): BomEstimate {
  function averageOf(ofSizes: readonly string[]): PairCost {
    // Each cell holds a single pair, so the number of cells is also the number of pairs to divide
    // by: 3 colours in 5 sizes make 15.
    const cells = colours.flatMap(({ name }) => ofSizes.map((size) => ({ colour: name, size, qty: 1 })));
    const all = estimateCost(bom, cells, store);
    const each = (part: keyof CostParts) => perPair(all[part], cells.length);
    // The parts are rounded before they are added, so the cost per pair is exactly the sum of the
    // three figures shown with it.
    const parts = { material: each('material'), labour: each('labour'), overhead: each('overhead') };
    return { ...parts, costPerPair: totalCost(parts) };
  }

  // Both margins rest on this average over all sizes; the figures by size carry costs only.
  const average = averageOf(sizes);
  const onWsp = marginOn(wsp, average.costPerPair);
  const onMrp = marginOn(mrp, average.costPerPair);
  return {
    ...average,
    wsp,
    mrp,
    marginWsp: onWsp.paise,
    marginWspBp: onWsp.bp,
    marginMrp: onMrp.paise,
    marginMrpBp: onMrp.bp,
    bySize: sizes.map((size) => ({ size, ...averageOf([size]) })),
  };
}

export function bomEditorRecord(shop: ShopContext, articleId: string): BomEditorRecord {
  const article = articles.get(shop, articleId);
  const bom = boms.find(shop, articleId) ?? null;
  return {
    article: { articleNo: article.articleNo, name: article.name, sizes: article.sizes },
    bom,
    stages: shop.settings.productionStages,
    estimate: bom && bomEstimate(bom, article, materials.byId(shop)),
  };
}

export function listBoms(shop: ShopContext): BomListRow[] {
  const byArticle = boms.byId(shop);
  const store = materials.byId(shop);
  // Only articles that have a BOM are asked for, so the others don't appear in the list.
  return articles
    .list(shop, { where: { id: { in: [...byArticle.keys()] } }, orderBy: 'articleNo' })
    .flatMap((article) => {
      const { id: articleId, articleNo, name } = article;
      const bom = byArticle.get(articleId);
      // The ids asked for are this map's own keys, so the check is there for the type of the
      // lookup.
      if (!bom) return [];
      const { costPerPair, marginWspBp } = bomEstimate(bom, article, store);
      return { articleId, articleNo, name, materials: bom.lines.length, costPerPair, marginWspBp };
    });
}

export function saveBom(shop: ShopContext, articleId: string, request: SaveBomRequest): void {
  const { articleNo } = articles.get(shop, articleId);
  // Compares the main material of each line only; an override may name a material that occurs
  // elsewhere.
  if (!allDifferent(request.lines.map((line) => line.materialId))) throw refusal('BOM_MATERIAL_REPEATED');
  // Overrides are walked together with their lines, and one that names no material is passed over.
  for (const { materialId } of request.lines.flatMap((line) => [line, ...(line.overrides ?? [])])) {
    if (materialId) materials.get(shop, materialId);
  }
  for (const { stage } of request.labour) requireStage(shop.settings.productionStages, stage);

  // Must be read before the put, as it decides between edit and create and gives the audit its
  // earlier state.
  const before = boms.find(shop, articleId);
  // The article's id is also the BOM's, which keeps it to one for each article. It stands after
  // the spread so that nothing in the request can replace it.
  const after = boms.put(shop, { ...request, id: articleId, articleId, notes: request.notes ?? null });
  audit(
    shop,
    before ? 'MASTER_EDIT' : 'MASTER_CREATE',
    { entity: 'bom', name: articleNo },
    { entity: 'bom', entityId: articleId, before, after },
  );
  shop.emit('production.changed');
}

export function deleteBom(shop: ShopContext, articleId: string): void {
  // Read before the removal, since the audit entry keeps what was deleted.
  const before = boms.get(shop, articleId);
  boms.remove(shop, articleId);
  audit(shop, 'BOM_DELETE', {}, { entityId: articleId, before });
  shop.emit('production.changed');
}
