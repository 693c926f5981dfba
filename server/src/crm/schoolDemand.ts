/*
 * Works out how many pairs the schools' open bookings need and how many of them the stock cannot
 * cover. `schoolDemand` selects the bookings and groups them by article and colour, `shoeDemand`
 * compares each group with its stock size by size, and `schoolOrderSheet` turns what is short into
 * lines for an order. Stock is shared out across schools and seasons in `stockFor`, so the figures
 * for one school depend on the bookings of the others.
 */
import type { SchoolDemand, SchoolOrderSheet, SchoolShoeDemand } from '@mirvo/domain/api/schools.ts';
import { pairsIn } from '@mirvo/domain/footwear.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { articles } from '#articles/records.ts';
import { ShopContext } from '#core/shopContext.ts';
import { suppliers } from '#suppliers/records.ts';
import { schoolBookings, schools, type StoredBooking } from './records.ts';
import { wantedStock } from './wantedStock.ts';

function pairsBySize(bookings: readonly StoredBooking[]): Map<string, number> {
  return new Map([...Map.groupBy(bookings, ({ size }) => size)].map(([size, group]) => [size, pairsIn(group)]));
}

/**
 * The pairs of each size that are there for these bookings. Whoever booked first gets a pair first, whatever the school and
 * the season, so that no two of them count on the same one.
 */
function stockFor(
  shop: ShopContext,
  { articleId, colour }: StoredBooking,
  bookings: readonly StoredBooking[],
): Map<string, number> {
  const own = new Set(bookings.map(({ id }) => id));
  const left = new Map([...wantedStock(shop)({ articleId, colour })].map(({ size, qty }) => [size, qty]));
  // Two tallies start out equal: `left` falls with every booking served, `stock` just with those
  // outside this group.
  const stock = new Map(left);
  // Relies on the list giving the earlier bookings first. With 10 pairs, another school's 4 booked
  // first and 8 of our own, `stock` ends at 6 and 2 are short. Had our 8 come first, the other
  // school would get 2, `stock` would be 8 and nothing short.
  for (const { id, size, qty } of schoolBookings.list(shop, { where: { articleId, colour, status: 'BOOKED' } })) {
    const given = Math.min(left.get(size) ?? 0, qty);
    left.set(size, (left.get(size) ?? 0) - given);
    if (!own.has(id)) stock.set(size, (stock.get(size) ?? 0) - given);
  }
  return stock;
}

function shoeDemand(shop: ShopContext, shoe: StoredBooking, bookings: readonly StoredBooking[]): SchoolShoeDemand {
  const { articleId, colour } = shoe;
  const article = articles.get(shop, articleId);
  const bookedBySize = pairsBySize(bookings);
  const stockBySize = stockFor(shop, shoe, bookings);
  // A size that was booked stays in view even when the article has dropped it since.
  const sizes = [...new Set([...article.sizes, ...bookedBySize.keys()])].map((size) => {
    const booked = bookedBySize.get(size) ?? 0;
    const stock = stockBySize.get(size) ?? 0;
    // Spare pairs of one size cannot serve another, so the shortfall stops at 0 and is summed by
    // size. Booked 5 and 1 against a stock of 2 and 9 is 3 short, although 11 pairs are there for
    // 6.
    return { size, booked, stock, shortfall: Math.max(0, booked - stock) };
  });
  return {
    articleId,
    colour,
    articleNo: article.articleNo,
    name: article.name,
    supplierName: suppliers.find(shop, article.supplierId)?.name ?? null,
    sizes,
    booked: pairsIn(bookings),
    stock: sumOf(sizes, ({ stock }) => stock),
    shortfall: sumOf(sizes, ({ shortfall }) => shortfall),
    byClass: [...Map.groupBy(bookings, ({ className }) => className)]
      .map(([className, group]) => ({
        className,
        sizes: Object.fromEntries(pairsBySize(group)),
        total: pairsIn(group),
      }))
      .toSorted((a, b) => a.className.localeCompare(b.className, 'en', { numeric: true })),
  };
}

/** The pairs still to be delivered against the stock, for one school or for all. */
export function schoolDemand(shop: ShopContext, season: string | null, schoolId?: string): SchoolDemand {
  const bookings = schoolBookings.list(shop, {
    where: { schoolId, status: 'BOOKED', season: { sameText: season ?? undefined } },
  });
  // All bookings of a group have the same article and colour, so the first can stand for the shoe.
  const shoes = [...Map.groupBy(bookings, ({ articleId, colour }) => `${articleId}/${colour}`).values()].flatMap(
    (group) => (group[0] ? shoeDemand(shop, group[0], group) : []),
  );
  return { booked: pairsIn(bookings), shortfall: sumOf(shoes, ({ shortfall }) => shortfall), shoes };
}

export function schoolOrderSheet(shop: ShopContext, schoolId: string, season: string | null): SchoolOrderSheet {
  const { name, contactName, phone } = schools.get(shop, schoolId);
  const demand = schoolDemand(shop, season, schoolId);
  // Shoes fully covered are dropped. They add 0 to the shortfall, so the total of pairs still
  // matches the lines.
  const lines = demand.shoes
    .filter(({ shortfall }) => shortfall > 0)
    .map((shoe) => {
      const { cost } = articles.get(shop, shoe.articleId);
      return {
        articleNo: shoe.articleNo,
        name: shoe.name,
        colour: shoe.colour,
        supplierName: shoe.supplierName,
        sizes: shoe.sizes.flatMap(({ size, shortfall }) => (shortfall > 0 ? { size, qty: shortfall } : [])),
        pairs: shoe.shortfall,
        cost,
        value: cost * shoe.shortfall || null,
      };
    });
  // A value of 0 becomes null, as in the lines, so an article without a cost shows no value
  // instead of a free one.
  const value = sumOf(lines, (line) => line.value ?? 0) || null;
  return { school: { name, contactName, phone }, season, date: shop.today, lines, pairs: demand.shortfall, value };
}
