import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto';
import { gunzipSync, gzipSync } from 'node:zlib';
import { refusal } from '#core/refusal.ts';
import type { ShopRecord } from '#core/shopDump.ts';

// A .mirvo file is: "MIRVOBAK", the format's version (1 byte), the key's mark (8), the nonce (12), the tag (16), and
// then, under AES-256-GCM, the summary as one line of JSON followed by the records. These are in packs, each with its
// length (4 bytes) and, gzipped, a line for each record: its collection, a blank and its JSON. In the first version they
// were one gzipped JSON object, which a few years of trade outgrew.
const MAGIC = Buffer.from('MIRVOBAK');
const VERSION = 2;
const PACK_LENGTH = 4_000_000;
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

function* pack(records: Iterable<readonly [table: string, json: string]>): Generator<Buffer> {
  // The server answers nobody meanwhile. Putting a long text together first would take twice the time.
  let lines: Buffer[] = [];
  let size = 0;
  function close(): Buffer {
    const packed = gzipSync(Buffer.concat(lines), { level: 3 });
    const length = Buffer.alloc(4);
    length.writeUInt32BE(packed.length);
    lines = [];
    size = 0;
    return Buffer.concat([length, packed]);
  }
  for (const [table, json] of records) {
    const line = Buffer.from(`${table} ${json}\n`);
    lines.push(line);
    size += line.length;
    if (size > PACK_LENGTH) yield close();
  }
  yield close();
}

function* unpack(packs: Buffer): Generator<ShopRecord> {
  for (let at = 0; at < packs.length; at += 4 + packs.readUInt32BE(at)) {
    const lines = gunzipSync(packs.subarray(at + 4, at + 4 + packs.readUInt32BE(at))).toString();
    for (const line of lines.split('\n').slice(0, -1)) {
      const blank = line.indexOf(' ');
      yield [line.slice(0, blank), JSON.parse(line.slice(blank))];
    }
  }
}

function* unpackFirstVersion(packed: Buffer): Generator<ShopRecord> {
  const records: Record<string, { id: string }[]> = JSON.parse(gunzipSync(packed).toString());
  for (const [table, list] of Object.entries(records)) for (const record of list) yield [table, record];
}

export function sealBackup(
  key: Buffer,
  summary: BackupSummary,
  records: Iterable<readonly [table: string, json: string]>,
): Buffer {
  return seal(key, VERSION, summary, pack(records));
}

export function seal(key: Buffer, version: number, summary: BackupSummary, packed: Iterable<Buffer>): Buffer {
  const nonce = randomBytes(12);
  const cipher = createCipheriv(CIPHER, key, nonce);
  const contents = [cipher.update(`${JSON.stringify(summary)}\n`)];
  for (const part of packed) contents.push(cipher.update(part));
  contents.push(cipher.final());
  return Buffer.concat([MAGIC, Buffer.of(version), markOf(key), nonce, cipher.getAuthTag(), ...contents]);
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
export function openBackup(
  key: Buffer,
  file: Buffer,
): { summary: BackupSummary; readRecords: () => Iterable<ShopRecord> } {
  if (!file.subarray(0, AT.version).equals(MAGIC)) throw refusal('BACKUP_FILE_INVALID');
  if (file.length <= AT.contents) throw refusal('BACKUP_FILE_CORRUPT');
  const read = [undefined, unpackFirstVersion, unpack][file.readUInt8(AT.version)];
  if (!read) throw refusal('BACKUP_FORMAT_UNSUPPORTED');
  if (!file.subarray(AT.keyMark, AT.nonce).equals(markOf(key))) throw refusal('BACKUP_KEY_MISMATCH');
  const contents = decrypt(key, file);
  const lineEnd = contents.indexOf('\n');
  return {
    summary: JSON.parse(contents.toString('utf8', 0, lineEnd)),
    readRecords: () => read(contents.subarray(lineEnd + 1)),
  };
}
