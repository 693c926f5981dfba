import { join } from 'node:path';
import type { OfflineStoreEntry } from '@mirvo/domain/bridge.ts';
import { readMembers, replaceFile } from './files.ts';

/** Each key with the JSON text of its value, in UTF-8. */
type Store = ReadonlyMap<string, Buffer>;

const encode = (value: unknown) => Buffer.from(JSON.stringify(value ?? null));
const decode = (json: Buffer): unknown => JSON.parse(json.toString());

/** The text of one JSON object, in parts. A member stands as it is, however long. */
function encodeStore(store: Store): (string | Buffer)[] {
  const members = [...store].flatMap(([key, json], index) => [`${index ? ',' : ''}${JSON.stringify(key)}:`, json]);
  return ['{', ...members, '}'];
}

/**
 * The JSON stores under `offline/`. The outbox shares its file with a catalogue of many megabytes, and each put writes
 * the whole file, so a store is parsed once and then kept as it is written; this process is the file's only writer.
 */
export function createOfflineStores(userDir: string) {
  const stores = new Map<string, Store>();
  const pathOf = (name: string) => join(userDir, 'offline', `${name.replace(/[^\w-]/g, '')}.json`);

  function readStore(name: string): Store {
    const path = pathOf(name);
    const store = stores.get(path) ?? new Map(readMembers(path).map(([key, value]) => [key, encode(value)]));
    stores.set(path, store);
    return store;
  }

  function writeStore(name: string, store: Store): void {
    replaceFile(pathOf(name), ...encodeStore(store));
    stores.set(pathOf(name), store);
  }

  return {
    get(name: string, key: string): unknown {
      const json = readStore(name).get(key);
      return json ? decode(json) : null;
    },
    all: (name: string): OfflineStoreEntry[] =>
      [...readStore(name)].map(([key, json]) => ({ key, value: decode(json) })),
    put: (name: string, key: string, value: unknown) =>
      writeStore(name, new Map(readStore(name)).set(key, encode(value))),
    del: (name: string, key: string) =>
      writeStore(name, new Map([...readStore(name)].filter(([kept]) => kept !== key))),
  };
}
