import { sumOf } from '@mirvo/domain/gst.ts';
import { tableNames, type Scope } from './database.ts';
import { afterOneForm, jsonInOneForm } from './oneForm.ts';

type Collections = readonly { name: string }[];

const tablesBut = (ignored: Collections) => tableNames().filter((table) => !ignored.some(({ name }) => name === table));

/** A record with its collection. */
export type ShopRecord = readonly [table: string, record: { id: string }];

/**
 * The records of one shop as JSON, in the order of saving, but for the collections to `ignore`. Sign-in tokens belong to
 * no shop. They come one by one, because years of trade are more than one text can hold.
 */
export function* dumpShop({ db, id }: Scope, ignore: Collections = []): Generator<[table: string, json: string]> {
  for (const table of tablesBut(ignore))
    for (const { data } of db.each(`SELECT data FROM "${table}" WHERE shop = ? ORDER BY rowid`, [id]))
      yield [table, String(data)];
}

export function countShopRecords({ db, id }: Scope, ignore: Collections): number {
  return sumOf(tablesBut(ignore), (table) =>
    Number(db.rows(`SELECT COUNT(*) AS count FROM "${table}" WHERE shop = ?`, [id])[0]?.count),
  );
}

/**
 * Makes the shop's records these, but for the collections to `keep`. Answers how many were left out, because they belong
 * to collections that there no longer are.
 */
export function replaceShopRecords({ db, id }: Scope, records: Iterable<ShopRecord>, keep: Collections = []): number {
  const tables = new Set(tablesBut(keep));
  for (const table of tables) db.run(`DELETE FROM "${table}" WHERE shop = ?`, [id]);
  let leftOut = 0;
  for (const [table, record] of records) {
    if (tables.has(table))
      db.run(`INSERT INTO "${table}" VALUES (?, ?, ?)`, [id, record.id, jsonInOneForm(JSON.stringify(record))]);
    else leftOut++;
  }
  for (const mend of afterOneForm) mend({ db, id });
  return leftOut;
}

const ANY_ID = /[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}/g;

/** Those of the ids that stand anywhere in a record of the shop, but for the collections to `ignore`. Reads them all. */
export function mentionedIds(scope: Scope, ids: readonly string[], ignore: Collections): Set<string> {
  const sought = new Set(ids);
  const found = new Set<string>();
  if (sought.size === 0) return found;
  for (const [, json] of dumpShop(scope, ignore))
    for (const mention of json.match(ANY_ID) ?? []) if (sought.has(mention)) found.add(mention);
  return found;
}
