/*
 * Shows the backup page to the owner and to holders of the backupRestore right, and a notice to
 * others. The list query feeds the figures, the stored copies and the run history, while the Drive
 * card also waits for a status query of its own. A stored copy and a file from this device end up
 * in the same source state, and setting it opens the restore dialog. Starting a backup and closing
 * that dialog both mark the backup queries stale, so the page follows the server.
 */
import BackupOutlinedIcon from '@mui/icons-material/BackupOutlined';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import LinearProgress from '@mui/material/LinearProgress';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { formatDateTime } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { OwnerOnlyNotice } from '#ui/OwnerOnlyNotice.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { backupListQuery, driveStatusQuery, refreshBackups, runBackup } from './api.ts';
import { ActivityCard, BackupFigures, StoredBackupsCard, UploadCard } from './backupCards.tsx';
import { backupErrorText } from './backupTexts.ts';
import { useDriveReturn } from './driveConnection.ts';
import { DriveCopyCard } from './DriveCopyCard.tsx';
import { RestoreDialog, type RestoreSource } from './RestoreDialog.tsx';

export function BackupPage() {
  const t = useT();
  const { isOwner, special } = useCurrentStaffRights();
  // Runs before the rights are checked, so a return from the consent page gets its answer even
  // when the visitor then sees only the notice.
  useDriveReturn();
  // Backups is a component of its own, so its queries start only for those who may see the
  // results.
  if (isOwner || special('backupRestore')) return <Backups />;
  return (
    <>
      <PageHeader title={t('backup.title')} />
      <OwnerOnlyNotice sub={t('backup.ownerOnly')} />
    </>
  );
}

function Backups() {
  const t = useT();
  const list = useQuery(backupListQuery);
  const drive = useQuery(driveStatusQuery);
  const [source, setSource] = useState<RestoreSource | null>(null);
  // False until a Drive status has arrived, so a backup started before that is requested without a
  // Drive copy. The MOCK provider needs no connection, but it still needs enabled.
  const toDrive = Boolean(drive.data?.enabled && (drive.data.connected || drive.data.provider === 'MOCK'));
  // The finally refreshes after success and failure alike, and lets the outcome through to
  // usePosting.
  const backingUp = usePosting(() => runBackup(toDrive).finally(refreshBackups), { success: t('backup.done') });

  function closeRestore() {
    setSource(null);
    refreshBackups();
  }

  return (
    <>
      <PageHeader
        title={t('backup.title')}
        subtitle={t('backup.subtitle')}
        actions={
          <Button
            variant="contained"
            size="large"
            startIcon={<BackupOutlinedIcon />}
            disabled={backingUp.busy}
            onClick={() => void backingUp.run()}
          >
            {t(backingUp.busy ? 'backup.running' : 'backup.backupNow')}
          </Button>
        }
      />
      {backingUp.busy && <LinearProgress aria-label={t('backup.running')} sx={{ mt: -1.25, mb: 0.75 }} />}
      <Loaded query={list}>
        {({ backups, runs }) => (
          <>
            <BackupFigures backups={backups} />
            {runs[0]?.status === 'FAILED' && (
              <Alert severity="error" sx={{ mb: 2 }}>
                {t('backup.lastFailed', { when: formatDateTime(runs[0].startedAt) })} {backupErrorText(runs[0].error)}
              </Alert>
            )}
            <DetailColumns
              aside={
                <>
                  <Loaded query={drive}>
                    {(status) => <DriveCopyCard status={status} hasCopy={backups.length > 0} />}
                  </Loaded>
                  <UploadCard onChoose={setSource} />
                  {runs.length > 0 && <ActivityCard runs={runs} />}
                </>
              }
            >
              <StoredBackupsCard backups={backups} onRestore={setSource} />
            </DetailColumns>
          </>
        )}
      </Loaded>
      {source && <RestoreDialog source={source} onClose={closeRestore} />}
    </>
  );
}
