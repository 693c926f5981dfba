import { statSync } from 'node:fs';
import { DatabaseSync, type SQLInputValue, type StatementSync } from 'node:sqlite';

const STATEMENT_CACHE_SIZE = 2000;
const WRITES_BETWEEN_SURVEYS = 1000;
const CACHE_KIB = 65_536;

/** Every table that a loaded module has declared, with the statements that create it. */
const tables = new Map<string, string>();

export function declareTable(name: string, schema: string): void {
  if (tables.has(name)) throw new Error(`Two collections are named ${name}`);
  tables.set(name, schema);
}

export const tableNames = () => [...tables.keys()];

export class Database {
  readonly #file: string;
  readonly #sqlite: DatabaseSync;
  readonly #statements = new Map<string, StatementSync>();
  #tablesCreated = 0;
  #writesSinceSurvey = WRITES_BETWEEN_SURVEYS;
  #state = Date.now() * 1000;

  constructor(file: string) {
    this.#file = file;
    this.#sqlite = new DatabaseSync(file, { timeout: 5000 });
    // FULL: a commit is on the disk before its request is answered.
    this.#sqlite.exec(`PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA cache_size = -${CACHE_KIB}`);
    // After a restore, the log would else stay as large as the shop.
    this.#sqlite.exec('PRAGMA journal_size_limit = 10000000');
    this.#createTables();
  }

  rows(sql: string, values: SQLInputValue[]) {
    return this.#statement(sql).all(...values);
  }

  /** For more rows than memory holds at once. */
  each(sql: string, values: SQLInputValue[]) {
    return this.#statement(sql).iterate(...values);
  }

  /** Grows with every write, and over a restart. */
  get state(): number {
    return this.#state;
  }

  /** Answers the number of rows changed. */
  run(sql: string, values: SQLInputValue[]): number {
    this.#survey();
    const changes = Number(this.#statement(sql).run(...values).changes);
    this.#state += changes;
    return changes;
  }

  /** Tried out, since a full disk takes what still fits into the log. */
  canWrite(): boolean {
    try {
      this.#sqlite.exec('PRAGMA application_id = 0');
      return true;
    } catch {
      return false;
    }
  }

  /** All or nothing. Inside another transaction, a failure undoes only this one's part. */
  transaction<T>(work: () => T): T {
    const nested = this.#sqlite.isTransaction;
    if (!nested) this.#createTables();
    this.#sqlite.exec(nested ? 'SAVEPOINT part' : 'BEGIN IMMEDIATE');
    try {
      const result = work();
      if (result instanceof Promise) throw new Error('A transaction cannot wait: use afterCommit for slow work');
      this.#sqlite.exec(nested ? 'RELEASE part' : 'COMMIT');
      return result;
    } catch (error) {
      if (this.#sqlite.isTransaction) this.#sqlite.exec(nested ? 'ROLLBACK TO part; RELEASE part' : 'ROLLBACK');
      throw error;
    }
  }

  /** The records as they are now, to be read at leisure while others write. To be closed afterwards. */
  snapshot(): Database {
    const copy = new Database(this.#file);
    // The first read decides on the moment.
    copy.#sqlite.exec('BEGIN; SELECT * FROM sqlite_schema LIMIT 1');
    return copy;
  }

  /** The room that the disk needs, at most, for what this transaction has yet to write to the log and then to the file. */
  get bytesToWrite(): number {
    const [{ pages, length } = {}] = this.rows(
      'SELECT page_count AS pages, page_size AS length FROM pragma_page_count, pragma_page_size',
      [],
    );
    const size = Number(pages) * Number(length);
    return Math.min(size, CACHE_KIB * 1024) + size - statSync(this.#file).size;
  }

  /** Gives the disk the room back that a large transaction took for its log, also when it was undone. */
  shrinkLog(): void {
    this.#sqlite.exec('PRAGMA wal_checkpoint(TRUNCATE)');
  }

  close(): void {
    this.#sqlite.close();
  }

  #createTables(): void {
    if (this.#tablesCreated === tables.size) return;
    this.#sqlite.exec(`BEGIN; ${[...tables.values()].join('\n')} COMMIT`);
    this.#tablesCreated = tables.size;
  }

  /**
   * Without the sizes of its indexes, SQLite prefers a year of dates to one article's rows. One large import is enough to
   * make them wrong, so this does not wait for its end.
   */
  #survey(): void {
    if (this.#writesSinceSurvey++ < WRITES_BETWEEN_SURVEYS) return;
    this.#writesSinceSurvey = 0;
    this.#sqlite.exec('PRAGMA optimize = 0x10002');
  }

  #statement(sql: string): StatementSync {
    if (!this.#sqlite.isTransaction) throw new Error('Records are read and written inside a transaction');
    let statement = this.#statements.get(sql);
    if (!statement) {
      if (this.#statements.size >= STATEMENT_CACHE_SIZE) this.#statements.clear();
      statement = this.#sqlite.prepare(sql);
      this.#statements.set(sql, statement);
    }
    return statement;
  }
}

/** Whose records a collection reads and writes. A `ShopContext` is one. */
export interface Scope {
  readonly db: Database;
  readonly id: string;
}
