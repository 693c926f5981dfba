/*
 * Keeps the session as one encrypted file, and the named secrets as base64 text in a JSON object.
 * Nothing is cached, so each call goes to the disk. Reads give null on failure, whereas a disk
 * error during a write is thrown.
 */
import { readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import type { Encryption } from '../host.ts';
import { readMembers, replaceFile } from './files.ts';

/** The sign-in session and the secure key store. Without the system's encryption nothing is stored at all. */
export function createSecretStores(userDir: string, encryption: Encryption) {
  const sessionFile = join(userDir, 'session.bin');
  const secureFile = join(userDir, 'secure.json');

  // Takes a callback so that a missing file is caught by the same `try` as a failed decryption,
  // and so that nothing is read while encryption is unavailable.
  function decrypted(read: () => Buffer | null): string | null {
    try {
      const bytes = encryption.isAvailable() ? read() : null;
      return bytes && encryption.decrypt(bytes);
    } catch {
      return null;
    }
  }

  return {
    loadSession: () => decrypted(() => readFileSync(sessionFile)),

    saveSession(json?: string): boolean {
      // Deleting comes before the encryption check, so signing out works without it.
      if (json === undefined) rmSync(sessionFile, { force: true });
      else if (encryption.isAvailable()) replaceFile(sessionFile, encryption.encrypt(json));
      else return false;
      return true;
    },

    secureGet: (key: string) =>
      decrypted(() => {
        // A `Map` finds no inherited members, so the key "toString" gives undefined.
        const stored = new Map(readMembers(secureFile)).get(key);
        return typeof stored === 'string' && stored ? Buffer.from(stored, 'base64') : null;
      }),

    secureSet(key: string, value?: string): void {
      const entries = new Map(readMembers(secureFile));
      if (value === undefined) entries.delete(key);
      else if (encryption.isAvailable()) entries.set(key, encryption.encrypt(value).toString('base64'));
      replaceFile(secureFile, JSON.stringify(Object.fromEntries(entries)));
    },
  };
}
