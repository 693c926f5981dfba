/*
 * Tests the offline and secret stores on real files in scratch folders. Calls to `node:fs` reach
 * the disk unless a test replaces one to cause a fault. Creating a second store object over the
 * same folder plays the part of a restart, because the new object has nothing in memory.
 */
import * as fs from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { scratchFolder } from '../scratchFolder.ts';
import { createOfflineStores } from './offline.ts';
import { createSecretStores } from './secrets.ts';

// Vitest lifts this call above the imports, so the stores under test get the spied functions too.
vi.mock('node:fs', { spy: true });

/**
 * Reversing the bytes undoes itself, "abc" to "cba" and back, yet leaves stored bytes that differ
 * from the text. `decrypt` copies first because `reverse` works in place.
 */
const encryption = (available: boolean) => ({
  isAvailable: () => available,
  encrypt: (text: string) => Buffer.from(text).reverse(),
  decrypt: (bytes: Buffer) => Buffer.from(bytes).reverse().toString(),
});

test('a store keeps every key in order across a restart, and its name cannot leave the folder', () => {
  const folder = scratchFolder();
  const stores = createOfflineStores(folder);
  // The dots, the slash and the space are stripped, so this lands in the same `mirvo` store as the
  // calls below.
  stores.put('../mir vo', 'outbox', [{ id: 'a' }]);
  stores.put('mirvo', 'gone', 1);
  // Assigned to a plain object, this key would set the prototype or be ignored instead of adding a
  // member.
  stores.put('mirvo', '__proto__', 2);
  stores.del('mirvo', 'gone');

  const restarted = createOfflineStores(folder);
  expect(restarted.all('mirvo')).toEqual([
    { key: 'outbox', value: [{ id: 'a' }] },
    { key: '__proto__', value: 2 },
  ]);
  expect(restarted.get('mirvo', 'toString')).toBeNull();
  expect(fs.readdirSync(folder, { recursive: true })).toEqual(['offline', join('offline', 'mirvo.json')]);
});

test.each(['readFileSync', 'openSync', 'writeFileSync', 'fsyncSync', 'renameSync'] as const)(
  'a put that fails in %s says so and leaves the outbox whole',
  (step) => {
    const folder = scratchFolder();
    createOfflineStores(folder).put('mirvo', 'outbox', ['first']);
    // A new object has to read the file during its first put; the one above already holds the
    // store, so a fault in `readFileSync` would never be met.
    const stores = createOfflineStores(folder);
    // Fails once only, so the reads in the checks below reach the disk again.
    vi.mocked(fs[step]).mockImplementationOnce(() => {
      throw new Error('disk fault');
    });

    expect(() => stores.put('mirvo', 'outbox', ['second'])).toThrow('disk fault');
    // The copy in memory is replaced only after the file has been, so a failed put leaves both at
    // the old value.
    expect(stores.get('mirvo', 'outbox')).toEqual(['first']);
    expect(createOfflineStores(folder).get('mirvo', 'outbox')).toEqual(['first']);
    expect(fs.readdirSync(join(folder, 'offline')), 'nothing takes up room on a full disk').toEqual(['mirvo.json']);
  },
);

test('a file that does not parse is set aside, not overwritten', () => {
  const folder = scratchFolder();
  fs.writeFileSync(join(folder, 'secure.json'), '{"torn');
  const secrets = createSecretStores(folder, encryption(true));
  secrets.secureSet('key', 'value');

  expect(secrets.secureGet('key')).toBe('value');
  // The name of the set-aside file contains the time, so the test looks for its contents.
  const contents = fs.readdirSync(folder).map((name) => fs.readFileSync(join(folder, name), 'utf8'));
  expect(contents).toContain('{"torn');
});

test('without encryption nothing is stored or read, but deleting works', () => {
  const folder = scratchFolder();
  // Both work on one folder, so what `able` writes is there for `unable` to refuse or delete.
  const [able, unable] = [createSecretStores(folder, encryption(true)), createSecretStores(folder, encryption(false))];
  expect(unable.saveSession('{}')).toBe(false);
  expect(fs.readdirSync(folder)).toEqual([]);

  able.saveSession('{"a":1}');
  able.secureSet('key', 'value');
  expect([able.loadSession(), unable.loadSession(), unable.secureGet('key')]).toEqual(['{"a":1}', null, null]);

  unable.saveSession();
  unable.secureSet('key');
  expect([able.loadSession(), able.secureGet('key')]).toEqual([null, null]);
});
