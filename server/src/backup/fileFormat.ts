import { createCipheriv, createDecipheriv, createHash, randomBytes } from 'node:crypto';
import { constants, gunzipSync, gzipSync } from 'node:zlib';
import { refusal } from '#core/refusal.ts';
import type { ShopRecord } from '#core/shopDump.ts';
import type { Steps } from '#core/steps.ts';
import { uploads } from '#uploads/uploads.ts';

// A .mirvo file is: "MIRVOBAK", the format's version (1 byte), the key's mark (8), the nonce (12), the tag (16), and
// then, under AES-256-GCM, the summary as one line of JSON followed by the records. These are in packs, each with its
// length (4 bytes) and, gzipped, a line for each record: its collection, a blank and its JSON. In the first version they
// were one gzipped JSON object, which a few years of trade outgrew.
const MAGIC = Buffer.from('MIRVOBAK');
const VERSION = 2;
const PACK_LENGTH = 1_000_000;
const AT = { version: 8, keyMark: 9, nonce: 17, tag: 29, contents: 45 };
const CIPHER = 'aes-256-gcm';

/** A photo is packed already: trying to find more in it takes most of the time, and finds nothing. */
const PHOTOS = { strategy: constants.Z_HUFFMAN_ONLY };
const RECORDS = { level: 3 };

export interface BackupSummary {
  shopId: string;
  createdAt: string;
  rows: number;
  files: number;
}

/** A file from its beginning, each time that it is called. It may be larger than memory. */
export type FileParts = () => Iterable<Buffer>;

/** Tells a file of another server from a damaged one, which would fail to open in just the same way. */
const markOf = (key: Buffer) => createHash('sha256').update(key).digest().subarray(0, 8);

function* pack(records: Iterable<readonly [table: string, json: string]>): Generator<Buffer> {
  let lines: Buffer[] = [];
  let size = 0;
  let packed = '';
  function close(): Buffer {
    const contents = gzipSync(Buffer.concat(lines), packed === uploads.name ? PHOTOS : RECORDS);
    const length = Buffer.alloc(4);
    length.writeUInt32BE(contents.length);
    lines = [];
    size = 0;
    return Buffer.concat([length, contents]);
  }
  for (const [table, json] of records) {
    if (size > PACK_LENGTH || (size > 0 && table !== packed)) yield close();
    packed = table;
    const line = Buffer.from(`${table} ${json}\n`);
    lines.push(line);
    size += line.length;
  }
  yield close();
}

function* unpack(parts: Iterable<Buffer>): Generator<ShopRecord> {
  let rest = Buffer.alloc(0);
  for (const part of parts) {
    rest = Buffer.concat([rest, part]);
    while (rest.length >= 4 && rest.length >= 4 + rest.readUInt32BE()) {
      const end = 4 + rest.readUInt32BE();
      const lines = gunzipSync(rest.subarray(4, end)).toString();
      rest = rest.subarray(end);
      for (const line of lines.split('\n').slice(0, -1)) {
        const blank = line.indexOf(' ');
        yield [line.slice(0, blank), JSON.parse(line.slice(blank))];
      }
    }
  }
}

function* unpackFirstVersion(parts: Iterable<Buffer>): Generator<ShopRecord> {
  const records: Record<string, { id: string }[]> = JSON.parse(gunzipSync(Buffer.concat([...parts])).toString());
  for (const [table, list] of Object.entries(records)) for (const record of list) yield [table, record];
}

const UNPACKERS = [undefined, unpackFirstVersion, unpack];

export const sealBackup = (
  key: Buffer,
  summary: BackupSummary,
  records: Iterable<readonly [table: string, json: string]>,
) => seal(key, VERSION, summary, pack(records));

/** The parts of the file. Its tag is known only at the end, so what is returned takes the place of the first. */
export function* seal(
  key: Buffer,
  version: number,
  summary: BackupSummary,
  packed: Iterable<Buffer>,
): Generator<Buffer, Buffer> {
  const nonce = randomBytes(12);
  const cipher = createCipheriv(CIPHER, key, nonce);
  const head = (tag: Buffer) => Buffer.concat([MAGIC, Buffer.of(version), markOf(key), nonce, tag]);
  yield head(Buffer.alloc(AT.contents - AT.tag));
  yield cipher.update(`${JSON.stringify(summary)}\n`);
  for (const part of packed) yield cipher.update(part);
  cipher.final();
  return head(cipher.getAuthTag());
}

function checkHead(key: Buffer, head: Buffer): void {
  if (!head.subarray(0, AT.version).equals(MAGIC)) throw refusal('BACKUP_FILE_INVALID');
  if (head.length <= AT.contents) throw refusal('BACKUP_FILE_CORRUPT');
  if (!UNPACKERS[head.readUInt8(AT.version)]) throw refusal('BACKUP_FORMAT_UNSUPPORTED');
  if (!head.subarray(AT.keyMark, AT.nonce).equals(markOf(key))) throw refusal('BACKUP_KEY_MISMATCH');
}

const firstOf = ([first = Buffer.alloc(0)]: Iterable<Buffer>) => first;

/** The summary's line stands in the first part. Only the end of the last proves that this server wrote every byte. */
function* decrypt(key: Buffer, file: FileParts): Generator<Buffer> {
  const head = firstOf(file());
  checkHead(key, head);
  const decipher = createDecipheriv(CIPHER, key, head.subarray(AT.nonce, AT.tag));
  decipher.setAuthTag(head.subarray(AT.tag, AT.contents));
  let start = AT.contents;
  for (const part of file()) {
    yield decipher.update(part.subarray(start));
    start = 0;
  }
  try {
    decipher.final();
  } catch {
    throw refusal('BACKUP_FILE_CORRUPT');
  }
}

/** Reads all of the file, and parses nothing before it is proven. */
export function* checkBackup(key: Buffer, file: FileParts): Steps<BackupSummary> {
  let summary: string | undefined;
  for (const part of decrypt(key, file)) {
    summary ??= part.toString('utf8', 0, part.indexOf('\n'));
    yield;
  }
  return JSON.parse(summary ?? '');
}

function* withoutSummary(contents: Iterable<Buffer>): Generator<Buffer> {
  let isFirst = true;
  for (const part of contents) {
    yield isFirst ? part.subarray(part.indexOf('\n') + 1) : part;
    isFirst = false;
  }
}

/** Of a file that has been checked. */
export function* readRecords(key: Buffer, file: FileParts): Generator<ShopRecord> {
  const unpacker = UNPACKERS[firstOf(file()).readUInt8(AT.version)];
  if (unpacker) yield* unpacker(withoutSummary(decrypt(key, file)));
}
