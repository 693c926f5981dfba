import { oneForm } from '@mirvo/domain/text.ts';
import { type Database, type Scope, tableNames } from './database.ts';

/** A value whose texts, and the names of whose members, have the one form that the books know. */
export function inOneForm(value: unknown): unknown {
  if (typeof value === 'string') return oneForm(value);
  if (Array.isArray(value)) return value.map(inOneForm);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [oneForm(name), inOneForm(member)]));
}

/** Most records have that form already, and need not be taken apart. */
export const jsonInOneForm = (json: string): string =>
  oneForm(json) === json ? json : JSON.stringify(inOneForm(JSON.parse(json)));

/** What modules do about names of one shop that only their form told apart. */
export const afterOneForm: ((shop: Scope) => void)[] = [];

/** The version of books whose texts have one form. */
const VERSION = 3;

/** Brings older books to that form, once. */
export function bringToOneForm(db: Database): void {
  const [{ user_version: version = 0 } = {}] = db.rows('PRAGMA user_version', []);
  const tables = Number(version) < VERSION ? tableNames() : [];
  for (const table of tables) {
    const changed: [json: string, row: number][] = [];
    for (const { data, rowid } of db.each(
      `SELECT rowid, data FROM "${table}" WHERE length(data) < octet_length(data)`,
      [],
    )) {
      const json = jsonInOneForm(String(data));
      if (json !== data) changed.push([json, Number(rowid)]);
    }
    for (const row of changed) db.run(`UPDATE "${table}" SET data = ? WHERE rowid = ?`, row);
  }
  if (tables.length > 0)
    for (const { id } of db.rows('SELECT id FROM shops', []))
      for (const mend of afterOneForm) mend({ db, id: String(id) });
  db.run(`PRAGMA user_version = ${VERSION}`, []);
}
