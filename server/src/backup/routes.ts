import { restoreRequest, runBackupRequest, type BackupList } from '@mirvo/domain/api/backup.ts';
import { afterCommit, fileAnswer } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { chore } from '#core/chores.ts';
import { refusal } from '#core/refusal.ts';
import type { Right } from '#core/rights.ts';
import { get, post } from '#core/route.ts';
import { copyToDrive, driveStatus } from './drive.ts';
import { backupRuns } from './records.ts';
import { restoreBackup } from './restore.ts';
import { backupPath, listBackups, makeRoom, makeRoomForBooks, readParts } from './shelf.ts';
import { takeBackup, takeNightlyBackups } from './takeBackup.ts';

const right: Right = { any: ['owner', 'backupRestore'] };

chore(makeRoomForBooks);
chore(takeNightlyBackups);

get('/backup', { right }, ({ shop }) => {
  const runs = backupRuns.list(shop, { newestFirst: true, limit: 10 });
  return afterCommit(async (): Promise<BackupList> => ({ backups: await listBackups(shop), runs }));
});

post('/backup/run', { right, body: runBackupRequest }, ({ shop, body }) =>
  afterCommit(async () => {
    const fileName = await takeBackup(shop, 'MANUAL', shop.staff.name, body.drive);
    if (!fileName) throw refusal('BACKUP_FAILED');
    return { fileName };
  }),
);

get('/backup/files/:name', { right }, ({ shop, params: { name } }) => {
  const body = ReadableStream.from(readParts(backupPath(shop, name)));
  audit(shop, 'BACKUP_DOWNLOAD', { name });
  return fileAnswer({ name, type: 'application/octet-stream', body });
});

post('/backup/restore/:name', { right, body: restoreRequest }, ({ shop, params, body }) => {
  if (!body.confirm) throw refusal('RESTORE_CONFIRM_REQUIRED');
  return restoreBackup(shop, backupPath(shop, params.name));
});

// What could be downloaded can be restored, however large.
const upload = { maxBytes: Infinity, makeRoom };
post('/backup/restore', { right, body: restoreRequest, upload }, ({ shop, body, file }) => {
  if (!body.confirm) throw refusal('RESTORE_CONFIRM_REQUIRED');
  return restoreBackup(shop, file.path);
});

get('/backup/drive', { right }, ({ shop }) => driveStatus(shop));

post('/backup/drive/upload', { right }, ({ shop }) =>
  afterCommit(async () => {
    const latest = (await listBackups(shop)).find(({ valid }) => valid);
    if (!latest) throw refusal('NOT_FOUND', { what: 'backup' });
    return copyToDrive(shop, latest.fileName);
  }),
);

for (const step of ['connect-url', 'connect', 'disconnect']) {
  post(`/backup/drive/${step}`, { right: 'owner' }, () => {
    throw refusal('DRIVE_NOT_CONFIGURED');
  });
}
