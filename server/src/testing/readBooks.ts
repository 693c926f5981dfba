import { tableNames, type Scope } from '#core/database.ts';
import { dumpShop, type ShopRecord } from '#core/shopDump.ts';

type Books = Record<string, ShopRecord[1][]>;

/** Every record of a shop, by collection. */
export function readBooks(shop: Scope): Books {
  const books: Books = Object.fromEntries(tableNames().map((table) => [table, []]));
  for (const [table, json] of dumpShop(shop)) books[table]?.push(JSON.parse(json));
  return books;
}

export const recordsIn = (books: Books) =>
  Object.entries(books).flatMap(([table, list]) => list.map((record): ShopRecord => [table, record]));
