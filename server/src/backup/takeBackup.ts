import type { BackupKind } from '@mirvo/domain/api/backup.ts';
import { toIstDate } from '@mirvo/domain/dates.ts';
import { logFailure } from '#core/chores.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { countShopRecords, dumpShop } from '#core/shopDump.ts';
import { shops } from '#core/shopRecords.ts';
import type { ShopServer } from '#core/shopServer.ts';
import { atOnce, inSteps, type Steps } from '#core/steps.ts';
import { uploads } from '#uploads/uploads.ts';
import { copyToDrive } from './drive.ts';
import { sealBackup } from './fileFormat.ts';
import { backupRuns, OUTSIDE_BACKUPS } from './records.ts';
import { backupKey, backupName, listBackups, shelve, type ShopOnServer } from './shelf.ts';

const RETRY_MS = 60 * 60_000;

/** Answers the copy's file name, or null when it failed. */
function* writeBackup(shop: ShopOnServer, kind: BackupKind, now: Date, inUse?: string): Steps<string | null> {
  try {
    const summary = {
      shopId: shop.id,
      createdAt: now.toISOString(),
      rows: countShopRecords(shop, OUTSIDE_BACKUPS),
      files: uploads.count(shop),
    };
    const fileName = backupName(kind, now);
    const parts = sealBackup(backupKey(shop.server), summary, dumpShop(shop, OUTSIDE_BACKUPS));
    // Photos, which are stored as base64, can't be packed any smaller.
    yield* shelve(shop, 'backups', fileName, parts, uploads.bytes(shop) * 0.75, inUse);
    return fileName;
  } catch (error) {
    logFailure('A backup', error);
    return null;
  }
}

const outcomeOf = (fileName: string | null) =>
  fileName ? ({ status: 'OK', error: null } as const) : ({ status: 'FAILED', error: 'BACKUP_FAILED' } as const);

let underWay = false;

/** One backup or restore at a time. */
export function requireNoneUnderWay(): void {
  if (underWay) throw refusal('BACKUP_BUSY');
}

/** Never waits, so that no bill can slip in between this copy and the restore that it precedes. */
export function takeSafetyCopy(shop: ShopContext, restored: string): string | null {
  const fileName = atOnce(writeBackup(shop, 'PRE_RESTORE', new Date(shop.now), restored));
  const startedAt = shop.now;
  const byName = shop.staff.name;
  backupRuns.add(shop, { startedAt, kind: 'PRE_RESTORE', byName, driveStatus: null, ...outcomeOf(fileName) });
  return fileName;
}

/** Copies the books as they are now, while the shop goes on. Either way the run is noted. */
export async function takeBackup(
  { server, db, id }: ShopOnServer,
  kind: BackupKind,
  byName: string | null,
  toDrive: boolean,
): Promise<string | null> {
  requireNoneUnderWay();
  underWay = true;
  const now = server.now();
  const books = db.snapshot();
  try {
    const fileName = await inSteps(writeBackup({ server, db: books, id }, kind, now));
    const driveStatus = !toDrive
      ? null
      : fileName
        ? (await copyToDrive({ server, db, id }, fileName)).driveStatus
        : 'SKIPPED';
    const run = { startedAt: now.toISOString(), kind, byName, driveStatus, ...outcomeOf(fileName) };
    db.transaction(() => backupRuns.add({ db, id }, run));
    return fileName;
  } finally {
    books.close();
    underWay = false;
  }
}

/**
 * One copy of each shop as soon as a new day has begun, which on a computer that is off at night is the morning. The disk for
 * it may be switched on later still.
 */
export async function takeNightlyBackups(server: ShopServer): Promise<void> {
  const { db } = server;
  for (const { shop, record } of db.transaction(() => shops.acrossShops(db, {}))) {
    const last = db.transaction(() => backupRuns.first(shop, { where: { kind: 'NIGHTLY' }, newestFirst: true }));
    const { startedAt = record.createdAt, status } = last ?? {};
    const isDue =
      toIstDate(startedAt) !== toIstDate(server.now()) ||
      (status === 'FAILED' && server.now().getTime() - Date.parse(startedAt) >= RETRY_MS);
    if (isDue && !underWay) await takeBackup({ ...shop, server }, 'NIGHTLY', null, record.settings.driveBackup);
    // This checks new copies, for which nobody then waits who opens the list.
    await listBackups({ ...shop, server });
  }
}
