import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto';
import { gunzipSync, gzipSync } from 'node:zlib';
import { refusal } from '#core/refusal.ts';
import type { ShopDump } from '#core/shopDump.ts';

// A .mirvo file is: "MIRVOBAK", the format's version (1 byte), the key's mark (8), the nonce (12), the tag (16), and
// then, under AES-256-GCM, the summary as one line of JSON followed by the records as gzipped JSON.
const MAGIC = Buffer.from('MIRVOBAK');
const VERSION = 1;
const AT = { version: 8, keyMark: 9, nonce: 17, tag: 29, contents: 45 };
const CIPHER = 'aes-256-gcm';

export interface BackupSummary {
  shopId: string;
  createdAt: string;
  rows: number;
  files: number;
}

/** Tells a file of another server from a damaged one, which would fail to open in just the same way. */
const markOf = (key: Buffer) => createHash('sha256').update(key).digest().subarray(0, 8);

export function sealBackup(key: Buffer, summary: BackupSummary, records: ShopDump): Buffer {
  const nonce = randomBytes(12);
  const cipher = createCipheriv(CIPHER, key, nonce);
  const contents = [
    cipher.update(`${JSON.stringify(summary)}\n`),
    cipher.update(gzipSync(JSON.stringify(records), { level: 3 })),
    cipher.final(),
  ];
  return Buffer.concat([MAGIC, Buffer.of(VERSION), markOf(key), nonce, cipher.getAuthTag(), ...contents]);
}

function decrypt(key: Buffer, file: Buffer): Buffer {
  try {
    const decipher = createDecipheriv(CIPHER, key, file.subarray(AT.nonce, AT.tag));
    decipher.setAuthTag(file.subarray(AT.tag, AT.contents));
    return Buffer.concat([decipher.update(file.subarray(AT.contents)), decipher.final()]);
  } catch {
    throw refusal('BACKUP_FILE_CORRUPT');
  }
}

/** Nothing is parsed or unpacked until the tag has proved that this server wrote every byte. */
export function openBackup(key: Buffer, file: Buffer): { summary: BackupSummary; readRecords: () => ShopDump } {
  if (!file.subarray(0, AT.version).equals(MAGIC)) throw refusal('BACKUP_FILE_INVALID');
  if (file.length <= AT.contents) throw refusal('BACKUP_FILE_CORRUPT');
  if (file[AT.version] !== VERSION) throw refusal('BACKUP_FORMAT_UNSUPPORTED');
  if (!file.subarray(AT.keyMark, AT.nonce).equals(markOf(key))) throw refusal('BACKUP_KEY_MISMATCH');
  const contents = decrypt(key, file);
  const lineEnd = contents.indexOf('\n');
  return {
    summary: JSON.parse(contents.toString('utf8', 0, lineEnd)),
    readRecords: () => JSON.parse(gunzipSync(contents.subarray(lineEnd + 1)).toString()),
  };
}
