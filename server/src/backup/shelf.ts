import { randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { BackupFile, BackupKind } from '@mirvo/domain/api/backup.ts';
import { toIstDate, toIstTime } from '@mirvo/domain/dates.ts';
import type { Scope } from '#core/database.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopServer } from '#core/shopServer.ts';
import { openBackup, type BackupSummary } from './fileFormat.ts';

/** A `ShopContext`, or as much of one as the nightly run has. */
export interface ShopOnServer extends Scope {
  server: ShopServer;
}

/** The server's own copies, and those that the test mode of Google Drive takes. */
type Shelf = 'backups' | 'drive-test';

const KINDS: readonly BackupKind[] = ['NIGHTLY', 'MANUAL', 'PRE_RESTORE'];
const COPIES_KEPT: Record<BackupKind, number> = { NIGHTLY: 30, MANUAL: 10, PRE_RESTORE: 5 };

function inDataFolder({ dataFolder }: ShopServer, ...parts: string[]): string {
  if (dataFolder === null) throw refusal('BACKUP_FAILED');
  return join(dataFolder, ...parts);
}

/** A power cut leaves either the whole file or none of that name. */
function writeWhole(file: string, bytes: Buffer): void {
  mkdirSync(dirname(file), { recursive: true, mode: 0o700 });
  writeFileSync(`${file}.part`, bytes, { mode: 0o600, flush: true });
  renameSync(`${file}.part`, file);
}

/** Kept outside the database, because a backup is needed most when the database is lost. */
export function backupKey(server: ShopServer): Buffer {
  const file = inDataFolder(server, 'backup.key');
  if (!existsSync(file)) writeWhole(file, randomBytes(32));
  return readFileSync(file);
}

/** Names sort by age, and tell the day and the kind even of a damaged copy: 2026-04-02-213005123-manual.mirvo. */
export function backupName(kind: BackupKind, at: Date): string {
  const time = (toIstTime(at) + at.toISOString().slice(17, 23)).replace(/\D/g, '');
  return `${toIstDate(at)}-${time}-${kind.toLowerCase()}.mirvo`;
}

/** Newest first. */
function filesOn(shop: ShopOnServer, shelf: Shelf) {
  if (shop.server.dataFolder === null) return [];
  const folder = inDataFolder(shop.server, shelf, shop.id);
  const names = statSync(folder, { throwIfNoEntry: false })?.isDirectory() ? readdirSync(folder) : [];
  return names
    .toSorted()
    .toReversed()
    .flatMap((fileName) => {
      const [, date, word] = /^(\d{4}-\d\d-\d\d)-\d+-(\w+)\.mirvo$/.exec(fileName) ?? [];
      const kind = KINDS.find((candidate) => candidate.toLowerCase() === word);
      return date && kind ? [{ fileName, date, kind, path: join(folder, fileName) }] : [];
    });
}

/** Stores a copy, and lets the oldest of each kind go. */
export function shelve(shop: ShopOnServer, shelf: Shelf, fileName: string, bytes: Buffer): void {
  writeWhole(inDataFolder(shop.server, shelf, shop.id, fileName), bytes);
  const files = filesOn(shop, shelf);
  for (const kind of KINDS)
    for (const { path } of files.filter((file) => file.kind === kind).slice(COPIES_KEPT[kind])) rmSync(path);
}

/** The name is looked for among the shop's copies, never made into a path. */
export function readBackup(shop: ShopOnServer, fileName: string): Buffer {
  const file = filesOn(shop, 'backups').find((candidate) => candidate.fileName === fileName);
  if (!file) throw refusal('NOT_FOUND', { what: 'backup' });
  return readFileSync(file.path);
}

/** Checking a copy means reading all of it, so the outcome is remembered until the file changes. */
const checked = new Map<string, { changedAt: number; summary: BackupSummary | null }>();

function summaryOf(server: ShopServer, path: string): BackupSummary | null {
  try {
    return openBackup(backupKey(server), readFileSync(path)).summary;
  } catch {
    return null;
  }
}

export function listBackups(shop: ShopOnServer): BackupFile[] {
  return filesOn(shop, 'backups').map(({ path, ...named }) => {
    const { size, ctimeMs } = statSync(path);
    const known = checked.get(path);
    const summary = known?.changedAt === ctimeMs ? known.summary : summaryOf(shop.server, path);
    checked.set(path, { changedAt: ctimeMs, summary });
    const { createdAt = null, rows = null, files = null } = summary ?? {};
    return { ...named, sizeBytes: size, createdAt, rows, files, valid: summary !== null };
  });
}
