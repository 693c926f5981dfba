import type { BackupKind, BackupRun } from '@mirvo/domain/api/backup.ts';
import { toIstDate } from '@mirvo/domain/dates.ts';
import { logFailure } from '#core/chores.ts';
import { countShopRecords, dumpShop } from '#core/shopDump.ts';
import { shops } from '#core/shopRecords.ts';
import type { ShopServer } from '#core/shopServer.ts';
import { uploads } from '#uploads/uploads.ts';
import { copyToDrive } from './drive.ts';
import { sealBackup } from './fileFormat.ts';
import { backupRuns, OUTSIDE_BACKUPS } from './records.ts';
import { backupKey, backupName, shelve, type ShopOnServer } from './shelf.ts';

function writeBackup(shop: ShopOnServer, kind: BackupKind, now: Date): string | null {
  try {
    const summary = {
      shopId: shop.id,
      createdAt: now.toISOString(),
      rows: countShopRecords(shop, OUTSIDE_BACKUPS),
      files: uploads.count(shop),
    };
    const fileName = backupName(kind, now);
    shelve(shop, 'backups', fileName, sealBackup(backupKey(shop.server), summary, dumpShop(shop, OUTSIDE_BACKUPS)));
    return fileName;
  } catch (error) {
    logFailure('A backup', error);
    return null;
  }
}

/**
 * Answers the copy's file name, or null when it failed; either way the run is noted. It never waits, so no bill
 * can slip in half-way, and no second backup or restore can begin before it ends.
 */
export function takeBackup(shop: ShopOnServer, kind: BackupKind, byName: string | null, drive = false): string | null {
  const now = shop.server.now();
  const fileName = writeBackup(shop, kind, now);
  const outcome: Pick<BackupRun, 'status' | 'error' | 'driveStatus'> = fileName
    ? { status: 'OK', error: null, driveStatus: drive ? copyToDrive(shop, fileName).driveStatus : null }
    : { status: 'FAILED', error: 'BACKUP_FAILED', driveStatus: drive ? 'SKIPPED' : null };
  backupRuns.add(shop, { startedAt: now.toISOString(), kind, byName, ...outcome });
  return fileName;
}

/** One copy of each shop as soon as a new day has begun, which on a computer that is off at night is the morning. */
export function takeNightlyBackups(server: ShopServer): void {
  const { db } = server;
  const today = toIstDate(server.now());
  for (const { shop, record } of db.transaction(() => shops.acrossShops(db, {}))) {
    db.transaction(() => {
      const last = backupRuns.first(shop, { where: { kind: 'NIGHTLY' }, newestFirst: true });
      if (toIstDate(last?.startedAt ?? record.createdAt) < today)
        takeBackup({ ...shop, server }, 'NIGHTLY', null, record.settings.driveBackup);
    });
  }
}
