/*
 * Draws the figures, the stored copies, the upload card and the run history of the backup page.
 * The data comes in as props, and a choice goes back out through onRestore or onChoose, which hand
 * the page a stored copy or a file for the restore dialog. Downloading is the one action that is
 * carried out here, separately for each row. Labels and tones for kinds, sizes and errors come
 * from backupTexts, so the cards word them alike.
 */
import type { BackupFile, BackupKind, BackupRun, DriveCopyStatus } from '@mirvo/domain/api/backup.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import UploadFileOutlinedIcon from '@mui/icons-material/UploadFileOutlined';
import Button from '@mui/material/Button';
import { useRef, type ChangeEvent } from 'react';
import { useT } from '#platform/messages.ts';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDateTime, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Tone } from '#ui/tones.ts';
import { usePosting } from '#ui/usePosting.ts';
import { downloadBackup } from './api.ts';
import { BACKUP_KIND_TONES, backupErrorText, backupLabel, formatBytes } from './backupTexts.ts';

/**
 * A Record over the whole union makes the compiler ask for a tone as soon as a status is added to
 * the domain type.
 */
const RUN_TONES: Record<BackupRun['status'], Tone> = { RUNNING: 'info', OK: 'success', FAILED: 'error' };
const DRIVE_TONES: Record<DriveCopyStatus, Tone> = { OK: 'success', FAILED: 'error', SKIPPED: 'default' };

function KindChip({ kind }: { kind: BackupKind }) {
  const t = useT();
  return <ToneChip tone={BACKUP_KIND_TONES[kind]} label={t(`backup.kinds.${kind}`)} />;
}

export function BackupFigures({ backups }: { backups: BackupFile[] }) {
  const t = useT();
  // Takes the first valid copy, which is the latest only if the list arrives newest first. With a
  // damaged copy on top and two valid ones below, the second is shown as the last backup while the
  // count still reads 3. When none is valid, the card turns to the error tone.
  const last = backups.find(({ valid }) => valid);
  return (
    <StatGrid>
      <StatCard
        label={t('backup.lastBackup')}
        tone={last ? 'success' : 'error'}
        value={last ? backupLabel(last) : t('backup.none')}
        sub={last && joinParts(t(`backup.kinds.${last.kind}`), formatBytes(last.sizeBytes))}
      />
      <StatCard label={t('backup.nightly')} value={t('backup.nightlyValue')} sub={t('backup.keepPolicy')} />
      <StatCard label={t('backup.stored')} value={formatCount(backups.length)} sub={t('backup.storedSub')} />
    </StatGrid>
  );
}

export function StoredBackupsCard({
  backups,
  onRestore,
}: {
  backups: BackupFile[];
  /**
   * Reached only for valid copies, since a damaged one gets no restore button.
   */
  onRestore: (copy: BackupFile) => void;
}) {
  const t = useT();
  return (
    <SectionCard title={t('backup.listTitle')} flush>
      {backups.length === 0 && <EmptyState title={t('backup.empty')} sub={t('backup.emptySub')} />}
      {backups.map((copy) => (
        <BackupRow key={copy.fileName} copy={copy} onRestore={() => onRestore(copy)} />
      ))}
    </SectionCard>
  );
}

function BackupRow({ copy, onRestore }: { copy: BackupFile; onRestore: () => void }) {
  const t = useT();
  const { fileName, kind, valid, sizeBytes, rows, files } = copy;
  // Each row has a posting of its own, so one slow download doesn't block the buttons of the other
  // rows.
  const downloading = usePosting(() => downloadBackup(fileName));
  // The two counts treat zero differently: rows 0 still gives a records part, since only null and
  // undefined are ruled out, whereas files 0 gives no photos part. A damaged copy can still be
  // downloaded.
  return (
    <ListRow
      title={
        <TitleWithChips title={backupLabel(copy)}>
          <KindChip kind={kind} />
          {!valid && <ToneChip tone="error" label={t('backup.damaged')} />}
        </TitleWithChips>
      }
      sub={joinParts(
        formatBytes(sizeBytes),
        rows != null && t('backup.records', { count: rows }),
        Boolean(files) && t('backup.photos', { count: files }),
      )}
      right={
        <>
          <Button loading={downloading.busy} onClick={() => void downloading.run()}>
            {t('common.download')}
          </Button>
          {valid && (
            <Button color="error" onClick={onRestore}>
              {t('backup.restoreButton')}
            </Button>
          )}
        </>
      }
    />
  );
}

export function UploadCard({ onChoose }: { onChoose: (file: File) => void }) {
  const t = useT();
  // The file input is hidden, and the visible button opens its picker through this ref.
  const chooser = useRef<HTMLInputElement>(null);

  function choose({ target }: ChangeEvent<HTMLInputElement>) {
    // Has to be read before the value is cleared below, which empties the input's file list. The
    // File already taken stays usable. No file is there when the choice was cancelled, and then
    // nothing is reported.
    const file = target.files?.[0];
    if (file) onChoose(file);
    // Or choosing the same file again would go unnoticed.
    target.value = '';
  }

  // The accept attribute only narrows what the picker offers, so onChoose may still receive a file
  // with another ending.
  return (
    <SectionCard title={t('backup.uploadTitle')}>
      <SettingsHint>{t('backup.uploadSub')}</SettingsHint>
      <Button
        variant="outlined"
        fullWidth
        startIcon={<UploadFileOutlinedIcon />}
        onClick={() => chooser.current?.click()}
        sx={{ mt: 1.5 }}
      >
        {t('backup.chooseFile')}
      </Button>
      <input ref={chooser} hidden type="file" accept=".mirvo" onChange={choose} />
    </SectionCard>
  );
}

/**
 * A run without byName reads as automatic, and one without driveStatus gets no Drive chip. The
 * error text belongs to the run itself: if the run is OK and only its Drive copy failed, the chip
 * alone tells it. The page leaves this card out when there are no runs.
 */
export function ActivityCard({ runs }: { runs: BackupRun[] }) {
  const t = useT();
  return (
    <SectionCard title={t('backup.activity')} flush>
      {runs.map(({ id, startedAt, kind, status, driveStatus, error, byName }) => (
        <ListRow
          key={id}
          title={
            <TitleWithChips title={formatDateTime(startedAt)}>
              <KindChip kind={kind} />
              <ToneChip tone={RUN_TONES[status]} label={t(`backup.runStatus.${status}`)} />
              {driveStatus && (
                <ToneChip
                  tone={DRIVE_TONES[driveStatus]}
                  label={`${t('backup.driveShort')}: ${t(`backup.driveStatus.${driveStatus}`)}`}
                />
              )}
            </TitleWithChips>
          }
          sub={joinParts(
            byName ? t('backup.by', { name: byName }) : t('backup.automatic'),
            status === 'FAILED' && backupErrorText(error),
          )}
        />
      ))}
    </SectionCard>
  );
}
