import type { DriveBackupStatus, DriveCopyResult } from '@mirvo/domain/api/backup.ts';
import { logFailure } from '#core/chores.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { driveCopies } from './records.ts';
import { readBackup, shelve, type ShopOnServer } from './shelf.ts';

/** This server reaches no outside service, so its Drive is always the test mode. */
export function driveStatus(shop: ShopContext): DriveBackupStatus {
  const { lastUploadAt = null, lastStatus = null, lastError = null } = driveCopies.find(shop, shop.id) ?? {};
  const enabled = shop.settings.driveBackup;
  return { provider: 'MOCK', enabled, connected: false, accountEmail: null, lastUploadAt, lastStatus, lastError };
}

export function copyToDrive(shop: ShopOnServer, fileName: string): DriveCopyResult {
  let result: DriveCopyResult = { driveStatus: 'OK', driveError: null };
  try {
    shelve(shop, 'drive-test', fileName, readBackup(shop, fileName));
  } catch (error) {
    logFailure('The copy to the Drive test folder', error);
    result = { driveStatus: 'FAILED', driveError: 'DRIVE_UPLOAD_FAILED' };
  }
  const lastUploadAt = shop.server.now().toISOString();
  driveCopies.put(shop, { id: shop.id, lastUploadAt, lastStatus: result.driveStatus, lastError: result.driveError });
  return result;
}
