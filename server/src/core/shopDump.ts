import { tableNames, type Scope } from './database.ts';

/** Every record of one shop, by collection, in the order of saving. Sign-in tokens belong to no shop. */
export type ShopDump = Record<string, { id: string }[]>;

export function dumpShop({ db, id }: Scope): ShopDump {
  return Object.fromEntries(
    tableNames().map((table) => [
      table,
      db
        .rows(`SELECT data FROM "${table}" WHERE shop = ? ORDER BY rowid`, [id])
        .map((row) => JSON.parse(String(row.data))),
    ]),
  );
}

/** Makes the shop's records those of the dump, but for the collections to `keep`. An empty dump clears them. */
export function replaceShopRecords({ db, id }: Scope, dump: ShopDump, keep: readonly { name: string }[] = []): void {
  for (const table of tableNames()) {
    if (keep.some(({ name }) => name === table)) continue;
    db.run(`DELETE FROM "${table}" WHERE shop = ?`, [id]);
    for (const record of dump[table] ?? [])
      db.run(`INSERT INTO "${table}" VALUES (?, ?, ?)`, [id, record.id, JSON.stringify(record)]);
  }
}

const ANY_ID = /[0-9a-f]{8}(?:-[0-9a-f]{4}){3}-[0-9a-f]{12}/g;

/** Those of the ids that stand anywhere in a record of the shop, but for the collections to `ignore`. Reads them all. */
export function mentionedIds(
  { db, id }: Scope,
  ids: readonly string[],
  ignore: readonly { name: string }[],
): Set<string> {
  const sought = new Set(ids);
  const found = new Set<string>();
  for (const table of tableNames()) {
    if (sought.size === 0 || ignore.some(({ name }) => name === table)) continue;
    for (const { data } of db.rows(`SELECT data FROM "${table}" WHERE shop = ?`, [id]))
      for (const mention of String(data).match(ANY_ID) ?? []) if (sought.has(mention)) found.add(mention);
  }
  return found;
}
