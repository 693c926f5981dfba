import { join } from 'node:path';
import type { OfflineStoreEntry } from '@mirvo/domain/bridge.ts';
import { readMembers, replaceFile } from './files.ts';

/** Each key with the JSON text of its value. */
type Store = ReadonlyMap<string, string>;

/**
 * The JSON stores under `offline/`. The outbox shares its file with a catalogue of many megabytes, so a store is
 * parsed once and then kept as text; this process is the file's only writer.
 */
export function createOfflineStores(userDir: string) {
  const stores = new Map<string, Store>();
  const pathOf = (name: string) => join(userDir, 'offline', `${name.replace(/[^\w-]/g, '')}.json`);

  function readStore(name: string): Store {
    const path = pathOf(name);
    const store = stores.get(path) ?? new Map(readMembers(path).map(([key, value]) => [key, JSON.stringify(value)]));
    stores.set(path, store);
    return store;
  }

  function writeStore(name: string, store: Store): void {
    const members = [...store].map(([key, json]) => `${JSON.stringify(key)}:${json}`);
    replaceFile(pathOf(name), `{${members.join(',')}}`);
    stores.set(pathOf(name), store);
  }

  return {
    get: (name: string, key: string): unknown => JSON.parse(readStore(name).get(key) ?? 'null'),
    all: (name: string): OfflineStoreEntry[] =>
      [...readStore(name)].map(([key, json]) => ({ key, value: JSON.parse(json) })),
    put: (name: string, key: string, value: unknown) =>
      writeStore(name, new Map(readStore(name)).set(key, JSON.stringify(value ?? null))),
    del: (name: string, key: string) =>
      writeStore(name, new Map([...readStore(name)].filter(([kept]) => kept !== key))),
  };
}
