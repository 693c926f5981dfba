import { z } from 'zod';

export type BackupKind = 'NIGHTLY' | 'MANUAL' | 'PRE_RESTORE';
export type DriveCopyStatus = 'OK' | 'FAILED' | 'SKIPPED';

/** One stored copy of the shop. What a damaged copy held is not known. */
export interface BackupFile {
  fileName: string;
  date: string;
  createdAt?: string | null;
  kind: BackupKind;
  sizeBytes: number;
  rows?: number | null;
  /** The number of photos. */
  files?: number | null;
  valid: boolean;
}

export interface BackupRun {
  id: string;
  startedAt: string;
  kind: BackupKind;
  status: 'RUNNING' | 'OK' | 'FAILED';
  driveStatus?: DriveCopyStatus | null;
  error?: string | null;
  /** Null for the nightly run. */
  byName?: string | null;
}

/** Both newest first. */
export interface BackupList {
  backups: BackupFile[];
  runs: BackupRun[];
}

export const runBackupRequest = z.object({ drive: z.boolean().default(false) });

/** A form sends its tick as text. */
export const restoreRequest = z.object({
  confirm: z
    .union([z.boolean(), z.string()])
    .optional()
    .transform((tick) => tick === true || tick === 'true'),
});

export interface RestoreResult {
  rows: number;
  from: { date: string };
  /** The file name of the safety copy. */
  preRestoreBackup?: string | null;
}

export interface DriveBackupStatus {
  /** MOCK is the test mode, whose copies go to a folder on the server. */
  provider: 'MOCK' | 'GOOGLE';
  enabled: boolean;
  connected: boolean;
  accountEmail?: string | null;
  lastUploadAt?: string | null;
  lastStatus?: DriveCopyStatus | null;
  lastError?: string | null;
}

export interface DriveCopyResult {
  driveStatus: DriveCopyStatus;
  driveError?: string | null;
}

/** Google's consent page, and the value that it will send back with its code. */
export interface DriveConsent {
  url: string;
  state: string;
}

export interface DriveConnectRequest {
  code: string;
  state: string;
  redirectUri: string;
}
