/*
 * Copies a finished backup into a folder that stands in for Drive, and remembers how the last
 * attempt went. copyToDrive stores one record per shop, under the shop's id, and driveStatus reads
 * it back together with the shop's setting.
 */
import { statSync } from 'node:fs';
import type { DriveBackupStatus, DriveCopyResult } from '@mirvo/domain/api/backup.ts';
import { logFailure } from '#core/chores.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { inSteps } from '#core/steps.ts';
import { driveCopies } from './records.ts';
import { backupPath, readParts, shelve, type ShopOnServer } from './shelf.ts';

/** This server reaches no outside service, so its Drive is always the test mode. */
export function driveStatus(shop: ShopContext): DriveBackupStatus {
  // Before the first attempt there is no record, and all three values are null.
  const { lastUploadAt = null, lastStatus = null, lastError = null } = driveCopies.find(shop, shop.id) ?? {};
  const enabled = shop.settings.driveBackup;
  return { provider: 'MOCK', enabled, connected: false, accountEmail: null, lastUploadAt, lastStatus, lastError };
}

export async function copyToDrive(shop: ShopOnServer, fileName: string): Promise<DriveCopyResult> {
  let result: DriveCopyResult = { driveStatus: 'OK', driveError: null };
  try {
    const path = backupPath(shop, fileName);
    // The await belongs inside the try: without it, a failed write would reject past the catch and
    // leave no record.
    await inSteps(shelve(shop, 'drive-test', fileName, readParts(path), statSync(path).size, path));
  } catch (error) {
    logFailure('The copy to the Drive test folder', error);
    result = { driveStatus: 'FAILED', driveError: 'DRIVE_UPLOAD_FAILED' };
  }
  // Set after a failure too, so it gives the time of the last attempt.
  const lastUploadAt = shop.server.now().toISOString();
  const { driveStatus: lastStatus, driveError: lastError } = result;
  shop.db.transaction(() => driveCopies.put(shop, { id: shop.id, lastUploadAt, lastStatus, lastError }));
  return result;
}
