/*
 * Gathers the server calls of the backup page: two cached queries, the posts that make, copy and
 * restore backups, and the steps that join or release a Drive account. Both query keys begin with
 * 'backup', so refreshBackups reaches them through one prefix. The posts don't refresh anything
 * themselves; their callers do that once the call has settled or the dialog closes.
 */
import type {
  BackupList,
  DriveBackupStatus,
  DriveConnectRequest,
  DriveConsent,
  DriveCopyResult,
  RestoreResult,
} from '@mirvo/domain/api/backup.ts';
import { queryOptions } from '@tanstack/react-query';
import { downloadFile } from '#platform/files.ts';
import { apiGet, apiPost } from '#platform/http.ts';
import { path } from '#platform/path.ts';
import { queryClient } from '#platform/queryClient.ts';
import { sendWithProgress } from '#platform/uploadProgress.ts';

/**
 * 15 × 60,000 is 900,000 ms, a quarter of an hour.
 */
const BACKUP_REQUEST_OPTIONS = { timeout: 15 * 60_000 };
/** For a whole shop with its photos, up or down a slow line. */
const FILE_TIMEOUT_MS = 60 * 60_000;

export const backupListQuery = queryOptions({
  queryKey: ['backup', 'list'],
  // The server reads copies that it doesn't know yet from end to end.
  queryFn: () => apiGet<BackupList>('/backup', undefined, BACKUP_REQUEST_OPTIONS),
});

export const driveStatusQuery = queryOptions({
  queryKey: ['backup', 'drive'],
  queryFn: () => apiGet<DriveBackupStatus>('/backup/drive'),
});

/** Wanted after a failure too, since a failed run is listed. */
export const refreshBackups = () => void queryClient.invalidateQueries({ queryKey: ['backup'] });

export const runBackup = (drive: boolean) => apiPost('/backup/run', { drive }, BACKUP_REQUEST_OPTIONS);

export const downloadBackup = (fileName: string) =>
  downloadFile(path`/backup/files/${fileName}`, `mirvo-${fileName}`, {}, FILE_TIMEOUT_MS);

export const restoreStoredBackup = (fileName: string) =>
  apiPost<RestoreResult>(path`/backup/restore/${fileName}`, { confirm: true }, BACKUP_REQUEST_OPTIONS);

/**
 * Form data holds only text and files, so confirm travels as the string 'true' here and as a
 * boolean in restoreStoredBackup.
 */
export function restoreBackupFile(file: File, onPercent: (percent: number | null) => void) {
  const form = new FormData();
  form.append('confirm', 'true');
  form.append('file', file);
  return apiPost<RestoreResult>('/backup/restore', form, {
    timeout: FILE_TIMEOUT_MS,
    send: sendWithProgress(onPercent),
  });
}

export const copyLatestToDrive = () => apiPost<DriveCopyResult>('/backup/drive/upload', {}, BACKUP_REQUEST_OPTIONS);

/**
 * The same redirectUri has to reach connectDrive later, so leaveForConsent stores it along with
 * the state.
 */
export const getDriveConsent = (redirectUri: string) =>
  apiPost<DriveConsent>('/backup/drive/connect-url', { redirectUri });

export const connectDrive = (request: DriveConnectRequest) => apiPost('/backup/drive/connect', request);

export const disconnectDrive = () => apiPost('/backup/drive/disconnect');
