import { promisifyRequest } from 'idb-keyval';
import { getDesktopBridge } from './bridge.ts';

const BRIDGE_STORE = 'mirvo';
const DATABASE = 'mirvo-offline';
const TABLE = 'kv';
const FALLBACK_PREFIX = 'mirvo.offline.';

let opening: Promise<IDBDatabase | null> | undefined;

async function openDatabase(): Promise<IDBDatabase> {
  const request = indexedDB.open(DATABASE, 1);
  request.onupgradeneeded = () => request.result.createObjectStore(TABLE);
  const database = await promisifyRequest(request);
  // Safari closes the connections of a page that has been in the background.
  database.onclose = () => (opening = undefined);
  return database;
}

/** Null when the database would not open: the page then stays with local storage for as long as it lives. */
const pageDatabase = () => (opening ??= openDatabase().catch(() => null));

const readFallback = (key: string): unknown => JSON.parse(localStorage.getItem(FALLBACK_PREFIX + key) ?? 'null');

async function read(key: string): Promise<unknown> {
  const bridge = getDesktopBridge();
  if (bridge) return bridge.offline.get(BRIDGE_STORE, key);
  const database = await pageDatabase();
  return database ? promisifyRequest(database.transaction(TABLE).objectStore(TABLE).get(key)) : readFallback(key);
}

/**
 * Holds what the counter needs without a server. Unsent bills exist nowhere else, so nothing is forgiven here:
 * only a missing key reads as null, and a read or write that fails is a failure of the caller.
 */
export const offlineStore = {
  async get<T>(key: string): Promise<T | null> {
    return ((await read(key)) ?? null) as T | null;
  },

  async put(key: string, value: unknown): Promise<void> {
    const bridge = getDesktopBridge();
    if (bridge) return bridge.offline.put(BRIDGE_STORE, key, value);
    const database = await pageDatabase();
    if (!database) return localStorage.setItem(FALLBACK_PREFIX + key, JSON.stringify(value));
    // "strict" waits for the disk, so that a power cut cannot take back a bill that was already printed.
    const transaction = database.transaction(TABLE, 'readwrite', { durability: 'strict' });
    transaction.objectStore(TABLE).put(value, key);
    await promisifyRequest(transaction);
  },
};

/** Every entry whose key ends in `suffix`, whichever shop and device it belongs to. */
export async function findStored<T>(suffix: string): Promise<{ key: string; value: T }[]> {
  const bridge = getDesktopBridge();
  if (bridge) {
    const all = await bridge.offline.all(BRIDGE_STORE);
    return all.filter(({ key }) => key.endsWith(suffix)).map(({ key, value }) => ({ key, value: value as T }));
  }
  const database = await pageDatabase();
  const keys = database
    ? await promisifyRequest(database.transaction(TABLE).objectStore(TABLE).getAllKeys())
    : Object.keys(localStorage).flatMap((key) =>
        key.startsWith(FALLBACK_PREFIX) ? key.slice(FALLBACK_PREFIX.length) : [],
      );
  const found = keys.filter((key) => typeof key === 'string').filter((key) => key.endsWith(suffix));
  return Promise.all(found.map(async (key) => ({ key, value: (await read(key)) as T })));
}

/** What an earlier page left in local storage because the database would not open for it. */
export const strandedStore = {
  /** The stranded keys that begin with `prefix`; none while local storage is itself the store in use. */
  async keys(prefix: string): Promise<string[]> {
    if (getDesktopBridge() || !(await pageDatabase())) return [];
    try {
      return Object.keys(localStorage)
        .filter((key) => key.startsWith(FALLBACK_PREFIX + prefix))
        .map((key) => key.slice(FALLBACK_PREFIX.length));
    } catch {
      return [];
    }
  },

  /** Null for text that is not JSON. */
  get<T>(key: string): T | null {
    try {
      return readFallback(key) as T | null;
    } catch {
      return null;
    }
  },

  remove: (key: string) => localStorage.removeItem(FALLBACK_PREFIX + key),
};
