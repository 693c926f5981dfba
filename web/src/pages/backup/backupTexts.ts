/*
 * Turns the kinds, dates, error codes and sizes of backups into tones and texts.
 */
import type { BackupFile, BackupKind } from '@mirvo/domain/api/backup.ts';
import { t, tOr } from '#platform/messages.ts';
import { formatDate, formatDateTime } from '#ui/format.ts';
import type { Tone } from '#ui/tones.ts';

export const BACKUP_KIND_TONES: Record<BackupKind, Tone> = {
  NIGHTLY: 'default',
  MANUAL: 'info',
  PRE_RESTORE: 'warning',
};

export const backupLabel = ({ createdAt, date }: BackupFile) =>
  createdAt ? formatDateTime(createdAt) : formatDate(date);

/** The text of a failure that the server noted with a run or a Drive copy. */
export const backupErrorText = (code: string | null | undefined) => tOr(`errors.${code}`, t('backup.genericFailure'));

const UNITS = ['B', 'KB', 'MB', 'GB'];

export function formatBytes(bytes: number | null | undefined): string {
  if (!bytes || bytes < 0) return '—';
  // A fraction below 1 matches no unit and gives -1, which max lifts to 0.
  const step = Math.max(
    0,
    UNITS.findLastIndex((_, power) => bytes >= 1024 ** power),
  );
  // 10,239 bytes give 9.999, which is below 10 and prints as 10.0 KB, while 10,240 print as 10 KB.
  const value = bytes / 1024 ** step;
  return `${value.toFixed(step === 0 || value >= 10 ? 0 : 1)} ${UNITS[step]}`;
}
