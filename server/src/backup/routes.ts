import { restoreRequest, runBackupRequest, type BackupList } from '@mirvo/domain/api/backup.ts';
import { fileAnswer, refuseAfterCommit } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { chore } from '#core/chores.ts';
import { refusal } from '#core/refusal.ts';
import type { Right } from '#core/rights.ts';
import { get, post } from '#core/route.ts';
import { copyToDrive, driveStatus } from './drive.ts';
import { backupRuns } from './records.ts';
import { restoreBackup } from './restore.ts';
import { listBackups, readBackup } from './shelf.ts';
import { takeBackup, takeNightlyBackups } from './takeBackup.ts';

const right: Right = { any: ['owner', 'backupRestore'] };
const MAX_FILE_BYTES = 512 * 1024 * 1024;

chore(takeNightlyBackups);

get('/backup', { right }, ({ shop }): BackupList => ({
  backups: listBackups(shop),
  runs: backupRuns.list(shop, { newestFirst: true, limit: 10 }),
}));

post('/backup/run', { right, body: runBackupRequest }, ({ shop, body }) => {
  const fileName = takeBackup(shop, 'MANUAL', shop.staff.name, body.drive);
  return fileName ? { fileName } : refuseAfterCommit(refusal('BACKUP_FAILED'));
});

get('/backup/files/:name', { right }, ({ shop, params: { name } }) => {
  const body = readBackup(shop, name);
  audit(shop, 'BACKUP_DOWNLOAD', { name });
  return fileAnswer({ name, type: 'application/octet-stream', body });
});

post('/backup/restore/:name', { right, body: restoreRequest }, ({ shop, params, body }) => {
  if (!body.confirm) throw refusal('RESTORE_CONFIRM_REQUIRED');
  return restoreBackup(shop, readBackup(shop, params.name));
});

post(
  '/backup/restore',
  { right, body: restoreRequest, upload: { maxBytes: MAX_FILE_BYTES } },
  ({ shop, body, file }) => {
    if (!body.confirm) throw refusal('RESTORE_CONFIRM_REQUIRED');
    return restoreBackup(shop, file.bytes);
  },
);

get('/backup/drive', { right }, ({ shop }) => driveStatus(shop));

post('/backup/drive/upload', { right }, ({ shop }) => {
  const latest = listBackups(shop).find(({ valid }) => valid);
  if (!latest) throw refusal('NOT_FOUND', { what: 'backup' });
  return copyToDrive(shop, latest.fileName);
});

for (const step of ['connect-url', 'connect', 'disconnect']) {
  post(`/backup/drive/${step}`, { right: 'owner' }, () => {
    throw refusal('DRIVE_NOT_CONFIGURED');
  });
}
