import type { StockItem, StockMove } from '@mirvo/domain/api/journals.ts';
import type { StockBucket, StockMoveType } from '@mirvo/domain/journals.ts';
import { defaultLocation, locations } from '#masters/records.ts';
import { collection } from './collection.ts';
import { journalFields, linesOf, requireUnlockedDay, standing, wholeNumber, type JournalSource } from './journal.ts';
import { refusal } from './refusal.ts';
import type { ShopContext } from './shopContext.ts';

/** The pairs of one variant at one location, by bucket: the running sum of its moves. */
export interface StockLevel extends Record<StockBucket, number> {
  id: string;
  articleId: string;
  variantId: string;
  locationId: string;
}

/** Read these two freely; write them only through `moveStock` and `reverseStock`. */
export const stockMoves = collection<StockMove>('stockMoves', {
  // The long ones answer what has come and gone, of some articles or since a day, without reading a record.
  indexes: [
    'refId',
    'variantId',
    'createdAt',
    ['articleId', 'type', 'date', 'bucket', 'qty', 'variantId'],
    ['date', 'type', 'articleId', 'variantId', 'qty'],
  ],
});
export const stockLevels = collection<StockLevel>('stockLevels', {
  indexes: [
    ['articleId', 'GOOD'],
    ['variantId', 'GOOD'],
    ['locationId', 'articleId', 'GOOD'],
  ],
});

export interface StockChange extends StockItem {
  type: StockMoveType;
  /** Above 0 comes in, below 0 goes out. */
  qty: number;
  /** The main location and the good pairs, unless given. */
  locationId?: string | null;
  bucket?: StockBucket;
  cost?: number | null;
}

interface StockOptions {
  /** Lets the stock go below zero where it would be refused with `STOCK_SHORT`. */
  allowNegative?: boolean;
}

type MoveListener = (shop: ShopContext, move: Omit<StockMove, 'id'>) => void;

/** Told of pairs that are about to come in, or to leave, while the levels are still the old ones. */
export const arrivalListeners: MoveListener[] = [];
export const departureListeners: MoveListener[] = [];

const levelId = (variantId: string, locationId: string) => `${variantId}@${locationId}`;

export function stockAt(
  shop: ShopContext,
  variantId: string,
  locationId: string,
  bucket: StockBucket = 'GOOD',
): number {
  return stockLevels.find(shop, levelId(variantId, locationId))?.[bucket] ?? 0;
}

function record(shop: ShopContext, move: Omit<StockMove, 'id'>, { allowNegative }: StockOptions): StockMove {
  const { articleId, variantId, locationId, bucket, qty, articleNo, colour, size } = move;
  requireUnlockedDay(shop, move.date);
  const location = locations.get(shop, locationId);
  // Nobody would look for a pair at a place that is no longer in use, say one that a cancelled bill brings back there.
  if (qty > 0 && !location.active) return record(shop, { ...move, locationId: defaultLocation(shop).id }, {});
  const id = levelId(variantId, locationId);
  const level = stockLevels.find(shop, id) ?? { id, articleId, variantId, locationId, GOOD: 0, DAMAGED: 0, SECONDS: 0 };
  if (qty < 0 && level[bucket] + qty < 0 && !allowNegative) {
    const available = Math.max(level[bucket], 0);
    throw refusal('STOCK_SHORT', { articleNo, colour, size, location: location.name, bucket, available, wanted: -qty });
  }
  for (const listener of qty > 0 ? arrivalListeners : departureListeners) listener(shop, move);
  stockLevels.put(shop, { ...level, [bucket]: level[bucket] + wholeNumber(qty) });
  shop.emit('stock.changed');
  return stockMoves.add(shop, move);
}

/** Books the changes in their order; a change of 0 pairs is left out. */
export function moveStock(
  shop: ShopContext,
  source: JournalSource,
  changes: readonly StockChange[],
  options: StockOptions = {},
): StockMove[] {
  const mainLocationId = defaultLocation(shop).id;
  return changes
    .filter((change) => change.qty !== 0)
    .map(({ articleId, variantId, articleNo, colour, size, type, qty, locationId, bucket = 'GOOD', cost = null }) => {
      const item = { articleId, variantId, articleNo, colour, size };
      const move = { type, qty, bucket, cost, locationId: locationId ?? mainLocationId };
      return record(shop, { ...journalFields(shop, source), ...item, ...move }, options);
    });
}

/** The seconds are few, and sold from wherever they lie. */
export const secondsInShop = (shop: ShopContext, variantId: string): number =>
  stockLevels.sum(shop, 'SECONDS', { where: { variantId } });

/** Good or not, and less those that the books miss. */
export const pairsOfArticle = (shop: ShopContext, articleId: string): number =>
  stockMoves.sum(shop, 'qty', { where: { articleId } });

/**
 * The moves that take pairs out from wherever they lie: first from the named location, then from the others, one bucket
 * after the other. If the shop has too few, all are missing at the named location.
 */
function fromWhereTheyLie<Change extends StockChange & { locationId: string }>(
  shop: ShopContext,
  change: Change,
  buckets: readonly StockBucket[],
): Change[] {
  const { variantId, locationId, qty } = change;
  const levels = stockLevels.list(shop, { where: { variantId } });
  const isElsewhere = (level: StockLevel) => Number(level.locationId !== locationId);
  const nearestFirst = levels.toSorted((a, b) => isElsewhere(a) - isElsewhere(b));
  let wanted = qty;
  const taken = buckets.flatMap((bucket) =>
    nearestFirst.map((level) => {
      const pairs = Math.min(wanted, Math.max(0, level[bucket]));
      wanted -= pairs;
      return { ...change, locationId: level.locationId, bucket, qty: -pairs };
    }),
  );
  return wanted > 0 ? [{ ...change, bucket: buckets[0], qty: -qty }] : taken.filter((part) => part.qty !== 0);
}

export function takeOut(
  shop: ShopContext,
  source: JournalSource,
  change: StockChange & { locationId: string },
  buckets: readonly StockBucket[],
): void {
  moveStock(shop, source, fromWhereTheyLie(shop, change, buckets));
}

/**
 * Undoes every move of the source's document, last first, with moves of the given type. Pairs that it brought may have
 * been moved since; those that it took come back to their place, or to the one given.
 */
export function reverseStock(
  shop: ShopContext,
  source: JournalSource,
  type: StockMoveType,
  { backTo, ...options }: StockOptions & { backTo?: string } = {},
): StockMove[] {
  return standing(stockMoves.list(shop, linesOf(source)))
    .toReversed()
    .flatMap((move) => {
      const undone = { ...move, ...journalFields(shop, source, move.id), type };
      const moves =
        move.qty > 0
          ? fromWhereTheyLie(shop, undone, [move.bucket])
          : [{ ...undone, qty: -move.qty, locationId: backTo ?? move.locationId }];
      return moves.map((one) => record(shop, one, options));
    });
}
