import { randomBytes } from 'node:crypto';
import {
  closeSync,
  existsSync,
  fdatasyncSync,
  mkdirSync,
  openSync,
  readdirSync,
  readFileSync,
  readSync,
  renameSync,
  rmSync,
  statfsSync,
  statSync,
  writeFileSync,
  writeSync,
} from 'node:fs';
import { dirname, join } from 'node:path';
import type { BackupFile, BackupKind } from '@mirvo/domain/api/backup.ts';
import { toIstDate, toIstTime } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { Scope } from '#core/database.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopServer } from '#core/shopServer.ts';
import { atOnce, inSteps, type Steps } from '#core/steps.ts';
import { checkBackup, type BackupSummary } from './fileFormat.ts';
import { checkedCopies } from './records.ts';

/** A `ShopContext`, or as much of one as the nightly run has. */
export interface ShopOnServer extends Scope {
  server: ShopServer;
}

/** The server's own copies, and those that the test mode of Google Drive takes. */
type Shelf = 'backups' | 'drive-test';

const KINDS: readonly BackupKind[] = ['NIGHTLY', 'MANUAL', 'PRE_RESTORE'];
const COPIES_KEPT: Record<BackupKind, number> = { NIGHTLY: 30, MANUAL: 10, PRE_RESTORE: 5 };
/** Of each shop, however short the room. */
const LAST_COPIES_KEPT = 2;
const PART_LENGTH = 1_000_000;
/** What no backup takes of the disk, on which the shop also keeps its books. */
const ROOM_FOR_BOOKS = 20_000_000;
const UNFINISHED = '.part';

function inDataFolder({ dataFolder }: ShopServer, ...parts: string[]): string {
  if (dataFolder === null) throw refusal('BACKUP_FAILED');
  return join(dataFolder, ...parts);
}

export function* readParts(path: string): Generator<Buffer, undefined> {
  const file = openSync(path, 'r');
  try {
    for (;;) {
      const part = Buffer.alloc(PART_LENGTH);
      const length = readSync(file, part, 0, PART_LENGTH, null);
      if (length === 0) return undefined;
      yield part.subarray(0, length);
    }
  } finally {
    closeSync(file);
  }
}

/** What `parts` returns takes the place of the file's beginning. */
function* writeParts(
  path: string,
  parts: Iterator<Buffer, Buffer | undefined>,
  roomFor: (length: number) => void,
): Steps<void> {
  const file = openSync(path, 'w', 0o600);
  try {
    for (;;) {
      const { done, value } = parts.next();
      if (done) {
        if (value) writeSync(file, value, 0, value.length, 0);
        return fdatasyncSync(file);
      }
      roomFor(value.length);
      writeFileSync(file, value);
      // Each by itself, because the disk takes long over a large file.
      fdatasyncSync(file);
      yield;
    }
  } finally {
    // A read of the books that is given up halfway would else stay open, and their log could only grow.
    parts.return?.();
    closeSync(file);
  }
}

/** A power cut or a full disk leaves either the whole file or none of that name. */
function* writeWhole(
  path: string,
  parts: Iterator<Buffer, Buffer | undefined>,
  roomFor: (length: number) => void = () => undefined,
): Steps<void> {
  mkdirSync(dirname(path), { recursive: true, mode: 0o700 });
  try {
    yield* writeParts(path + UNFINISHED, parts, roomFor);
    renameSync(path + UNFINISHED, path);
  } catch (error) {
    rmSync(path + UNFINISHED, { force: true });
    throw error;
  }
}

/** Kept outside the database, because a backup is needed most when the database is lost. */
export function backupKey(server: ShopServer): Buffer {
  const file = inDataFolder(server, 'backup.key');
  if (!existsSync(file)) atOnce(writeWhole(file, [randomBytes(32)].values()));
  return readFileSync(file);
}

/** Names sort by age, and tell the day and the kind even of a damaged copy: 2026-04-02-213005123-manual.mirvo. */
export function backupName(kind: BackupKind, at: Date): string {
  const time = (toIstTime(at) + at.toISOString().slice(17, 23)).replace(/\D/g, '');
  return `${toIstDate(at)}-${time}-${kind.toLowerCase()}.mirvo`;
}

function namesOn(shop: ShopOnServer, shelf: Shelf): string[] {
  if (shop.server.dataFolder === null) return [];
  const folder = inDataFolder(shop.server, shelf, shop.id);
  return statSync(folder, { throwIfNoEntry: false })?.isDirectory() ? readdirSync(folder) : [];
}

/** A copy with a date to come was made while the clock was ahead. It counts as the oldest, or newer ones would go for it. */
function newestFirst(server: ShopServer): (a: string, b: string) => number {
  const today = toIstDate(server.now());
  const isAhead = (fileName: string) => Number(fileName.slice(0, today.length) > today);
  return (a, b) => isAhead(a) - isAhead(b) || (a > b ? -1 : 1);
}

function filesOn(shop: ShopOnServer, shelf: Shelf) {
  return namesOn(shop, shelf)
    .toSorted(newestFirst(shop.server))
    .flatMap((fileName) => {
      const [, date, word] = /^(\d{4}-\d\d-\d\d)-\d+-(\w+)\.mirvo$/.exec(fileName) ?? [];
      const kind = KINDS.find((candidate) => candidate.toLowerCase() === word);
      return date && kind ? [{ fileName, date, kind, path: inDataFolder(shop.server, shelf, shop.id, fileName) }] : [];
    });
}

/**
 * While the disk is short of room, the oldest copies on it go, whichever shop's they are, unless even all of them would not
 * do. Two of each shop stay: the last ones, or the last and the one that is `inUse`.
 */
export function makeRoom(server: ShopServer, length: number, inUse = ''): void {
  if (server.dataFolder === null) return;
  const folder = inDataFolder(server);
  const missing = () => {
    const { bavail, bsize } = statfsSync(folder);
    return ROOM_FOR_BOOKS + length - bavail * bsize;
  };
  if (missing() <= 0) return;
  const isInUse = ({ path }: { path: string }) => Number(path === inUse);
  const copiesOn = (shelf: Shelf, kept: number) => {
    const shopIds = existsSync(join(folder, shelf)) ? readdirSync(join(folder, shelf)) : [];
    const copies = shopIds.map((id) =>
      filesOn({ server, db: server.db, id }, shelf).toSorted((a, b) => isInUse(b) - isInUse(a)),
    );
    return copies.flatMap((ofShop) => ofShop.slice(kept));
  };
  const byAge = newestFirst(server);
  const oldestFirst = [...copiesOn('backups', LAST_COPIES_KEPT), ...copiesOn('drive-test', 0)].toSorted((a, b) =>
    byAge(b.fileName, a.fileName),
  );
  if (sumOf(oldestFirst, ({ path }) => statSync(path).size) < missing()) throw new Error('The disk is full');
  for (const { path } of oldestFirst) if (missing() > 0) rmSync(path);
}

/** Whatever has filled the disk, the shop goes before its old copies. */
export function makeRoomForBooks(server: ShopServer): void {
  if (!server.db.canWrite()) makeRoom(server, 0);
}

/**
 * Stores a copy of at least this length, and lets the oldest of each kind go, but for the one that is `inUse`. None goes for
 * a copy that is too long for the disk all the same.
 */
export function* shelve(
  shop: ShopOnServer,
  shelf: Shelf,
  fileName: string,
  parts: Iterator<Buffer, Buffer | undefined>,
  length: number,
  inUse = '',
): Steps<void> {
  // A power cut has left these behind.
  for (const name of namesOn(shop, shelf))
    if (name.endsWith(UNFINISHED)) rmSync(inDataFolder(shop.server, shelf, shop.id, name));
  makeRoom(shop.server, length, inUse);
  yield* writeWhole(inDataFolder(shop.server, shelf, shop.id, fileName), parts, (partLength) =>
    makeRoom(shop.server, partLength, inUse),
  );
  const files = filesOn(shop, shelf);
  for (const kind of KINDS)
    for (const { path } of files.filter((file) => file.kind === kind).slice(COPIES_KEPT[kind]))
      if (path !== inUse) rmSync(path);
}

/** The name is looked for among the shop's copies, never made into a path. */
export function backupPath(shop: ShopOnServer, fileName: string): string {
  const file = filesOn(shop, 'backups').find((candidate) => candidate.fileName === fileName);
  if (!file) throw refusal('NOT_FOUND', { what: 'backup' });
  return file.path;
}

/** Null for a copy that cannot be read now. It is read again next time, when its disk or the right key may be back. */
async function summaryOf(shop: ShopOnServer, fileName: string, path: string): Promise<BackupSummary | null> {
  const changedAt = statSync(path).ctimeMs;
  const known = shop.db.transaction(() => checkedCopies.find(shop, fileName));
  if (known?.changedAt === changedAt) return known.summary;
  try {
    const summary = await inSteps(checkBackup(backupKey(shop.server), () => readParts(path)));
    shop.db.transaction(() => checkedCopies.put(shop, { id: fileName, changedAt, summary }));
    return summary;
  } catch {
    return null;
  }
}

export async function listBackups(shop: ShopOnServer): Promise<BackupFile[]> {
  const backups: BackupFile[] = [];
  for (const { path, ...named } of filesOn(shop, 'backups')) {
    // A newer one may take its place meanwhile.
    const sizeBytes = statSync(path, { throwIfNoEntry: false })?.size;
    if (sizeBytes === undefined) continue;
    const summary = await summaryOf(shop, named.fileName, path);
    const { createdAt = null, rows = null, files = null } = summary ?? {};
    backups.push({ ...named, sizeBytes, createdAt, rows, files, valid: summary !== null });
  }
  return backups;
}
