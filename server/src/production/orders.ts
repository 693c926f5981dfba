/*
 * Plans production orders and takes them through start, stage progress, material issue and return,
 * and cancellation. Creation copies the article's number, name and sizes, the shop's stages and
 * the bill of materials into the order, so later steps work from that copy. Booking goes through
 * workedOrder, which refuses a closed order and starts a planned one. Material moves carry the
 * order's id both as orderId and as refId, which sets floor material apart from material on a
 * challan.
 */
import { allDifferent } from '@mirvo/domain/api/fields.ts';
import type {
  NewOrderRequest,
  OrderMaterialRequest,
  StageProgressRequest,
} from '@mirvo/domain/api/production/orders.ts';
import { pairsIn } from '@mirvo/domain/footwear.ts';
import { OPEN_JOB_STATUSES, orderCells, type PairCell } from '@mirvo/domain/production.ts';
import { articles, type StoredArticle, variants } from '#articles/records.ts';
import { audit } from '#core/audit.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { locations } from '#masters/records.ts';
import { estimateCost, perPair, totalCost } from './boms.ts';
import { postingDate } from './checks.ts';
import { boms, jobWorks, materials, productionOrders, type StoredOrder, workEntries } from './records.ts';
import { moveStage } from './stages.ts';
import { materialsOut, moveMaterial, takeMaterialBack } from './store.ts';

/**
 * A colour and a size can both belong to the article while the pair of them does not, so the
 * active variant is looked up as well.
 */
export function requireMadeCells(shop: ShopContext, article: StoredArticle, cells: readonly PairCell[]): void {
  for (const { colour, size } of cells) {
    if (!article.colours.some(({ name }) => name === colour)) throw refusal('COLOUR_INVALID', { colour });
    if (!article.sizes.includes(size)) throw refusal('SIZE_INVALID', { size });
    if (!variants.first(shop, { where: { articleId: article.id, colour, size, active: true } }))
      throw refusal('CELL_NOT_IN_ARTICLE', { colour, size });
  }
}

export function createOrder(shop: ShopContext, request: NewOrderRequest): StoredOrder {
  const { id, articleId, plannedStart = null, plannedEnd = null, locationId = null, note = null } = request;
  const article = articles.get(shop, articleId);
  // Lines without pairs go first, so an empty second line of a colour does not count as a repeat
  // below.
  const grid = request.grid.filter((line) => orderCells([line]).length > 0);
  const cells = orderCells(grid);
  if (cells.length === 0) throw refusal('ORDER_EMPTY');
  if (!allDifferent(grid.map((line) => line.colour))) throw refusal('COLOUR_REPEATED');
  requireMadeCells(shop, article, cells);
  if (plannedStart && plannedEnd && plannedEnd < plannedStart) throw refusal('DATE_RANGE_INVALID');
  if (locationId) locations.get(shop, locationId);

  const { articleNo, name: articleName, sizes } = article;
  const totalPairs = pairsIn(cells);
  // An article without a bill of materials can still be ordered. Its estimate and estimated cost
  // per pair are then null.
  const bom = boms.find(shop, articleId) ?? null;
  const estimated = bom && estimateCost(bom, cells, materials.byId(shop));
  // The number is taken after the checks above, so a refused order does not reach the counter.
  const { number } = takeNumber(shop, 'PRD');
  audit(shop, 'PRODUCTION_CREATE', { number, articleNo, pairs: totalPairs }, { entityId: id });
  shop.emit('production.changed');
  return productionOrders.insert(shop, {
    id,
    number,
    date: shop.today,
    status: 'PLANNED',
    articleId,
    articleNo,
    articleName,
    sizes,
    grid,
    totalPairs,
    plannedStart,
    plannedEnd,
    locationId,
    note,
    stages: shop.settings.productionStages.map(({ code, name }) => ({ code, name })),
    bom,
    progress: {},
    startedOn: null,
    finishedOn: null,
    cancelReason: null,
    result: [],
    goodPairs: 0,
    secondsPairs: 0,
    rejectedPairs: 0,
    cost: { estimated, actual: null },
    estCostPerPair: estimated && perPair(totalCost(estimated), totalPairs),
    costPerPair: null,
  });
}

/**
 * Gives back orders that are PLANNED or IN_PROGRESS and refuses the two final states with a code
 * for each.
 */
export function openOrder(shop: ShopContext, id: string): StoredOrder {
  const order = productionOrders.get(shop, id);
  if (order.status === 'DONE') throw refusal('ORDER_DONE');
  if (order.status === 'CANCELLED') throw refusal('ORDER_CANCELLED');
  return order;
}

/** Nothing comes out of work before it began. */
export function requireBegun({ startedOn, date: plannedOn }: StoredOrder, date: string): void {
  // Dates are compared as year-month-day text. Until work has started, the day the order was
  // entered is the limit.
  if (date < (startedOn ?? plannedOn)) throw refusal('WORK_DATE_INVALID');
}

/** The order that some work is booked on. The first work starts it, whether or not anybody pressed Start. */
export function workedOrder(shop: ShopContext, id: string, date = shop.today): StoredOrder {
  // The start is saved before the caller makes its own checks. A caller that then refuses depends
  // on the whole request being undone, or the order would stay started with nothing booked.
  const order = openOrder(shop, id);
  shop.emit('production.changed');
  return order.status === 'PLANNED'
    ? productionOrders.update(shop, id, { status: 'IN_PROGRESS', startedOn: date })
    : order;
}

/**
 * Checks for PLANNED itself, because workedOrder accepts a running order without complaint. An
 * order started by its first work gets no PRODUCTION_START entry.
 */
export function startOrder(shop: ShopContext, id: string): void {
  if (openOrder(shop, id).status !== 'PLANNED') throw refusal('ORDER_NOT_PLANNED');
  audit(shop, 'PRODUCTION_START', { number: workedOrder(shop, id).number }, { entityId: id });
}

export function enterProgress(shop: ShopContext, id: string, { stage, cells }: StageProgressRequest): void {
  const order = workedOrder(shop, id);
  moveStage(shop, order, stage, cells);
  audit(shop, 'PRODUCTION_STAGE', { number: order.number, stage, pairs: pairsIn(cells) }, { entityId: id });
}

/**
 * The order id is used twice on purpose: orderId gathers all material of the order, and refId
 * marks what went straight to the floor. The posting date also becomes the start date of a planned
 * order.
 */
function floorSource(shop: ShopContext, id: string, request: OrderMaterialRequest) {
  const date = postingDate(shop, request.date);
  return { date, refId: id, refNo: workedOrder(shop, id, date).number, orderId: id, note: request.note };
}

export function issueToOrder(shop: ShopContext, id: string, request: OrderMaterialRequest): void {
  const source = floorSource(shop, id, request);
  // Stock leaves as a negative quantity. Lines are booked one by one, so a later line sees the
  // stock left by the earlier ones.
  for (const { materialId, qtyMilli } of request.lines)
    moveMaterial(shop, source, { materialId, type: 'CONSUME', qtyMilli: -qtyMilli });
  audit(shop, 'PRODUCTION_ISSUE', { number: source.refNo, materials: request.lines.length }, { entityId: id });
}

export function returnFromOrder(shop: ShopContext, id: string, request: OrderMaterialRequest): void {
  const source = floorSource(shop, id, request);
  // The order is read again because floorSource may just have started it and set startedOn.
  requireBegun(productionOrders.get(shop, id), source.date);
  takeMaterialBack(shop, source, request.lines);
  audit(shop, 'PRODUCTION_RETURN', { number: source.refNo, materials: request.lines.length }, { entityId: id });
}

export function cancelOrder(shop: ShopContext, id: string, reason: string): void {
  const { number } = openOrder(shop, id);
  // A closed challan is settled: whatever did not come back of its pairs and material is lost or used up.
  if (jobWorks.count(shop, { where: { orderId: id, status: { in: OPEN_JOB_STATUSES } } }) > 0)
    throw refusal('ORDER_HAS_JOBS');
  // Only floor material blocks here, since refId leaves out what went on challans. Returning the
  // full quantity brings outMilli to 0 and clears the way.
  if ([...materialsOut(shop, { refId: id }).values()].some((out) => out.outMilli > 0))
    throw refusal('ORDER_HAS_MATERIAL');
  if (workEntries.count(shop, { where: { orderId: id, status: 'ACTIVE' } }) > 0) throw refusal('ORDER_HAS_WORK');
  productionOrders.update(shop, id, { status: 'CANCELLED', cancelReason: reason, cancelledOn: shop.today });
  audit(shop, 'PRODUCTION_CANCEL', { number, reason }, { entityId: id });
  shop.emit('production.changed');
}
