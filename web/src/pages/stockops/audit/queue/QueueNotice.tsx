/*
 * Shows one notice chosen from the queue's state, with any error of the last requests below it. A
 * retry from either place calls the queue's own `retry`.
 */
import CloudOffIcon from '@mui/icons-material/CloudOff';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useT } from '#platform/messages.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import type { RunningQueue } from './useScanQueue.ts';

/** Where this device's scans stand, for as long as any have not reached the server. */
export function QueueNotice({ queue }: { queue: RunningQueue }) {
  const t = useT();
  const { waiting: count, offline, stored, error, retry } = queue;
  // The count includes undos that still wait for the server, so the notice can outlast the last
  // unsent scan.
  if (count === 0) return null;
  const retryButton = (
    <Button color="inherit" onClick={retry}>
      {t('common.retry')}
    </Button>
  );

  function notice() {
    // Failed storage comes before the network state, since these scans are lost if the page
    // closes.
    if (!stored)
      return (
        <Alert severity="error" action={retryButton}>
          {t('stockops.audit.notStored')}
        </Alert>
      );
    if (!offline) return <Alert severity="info">{t('stockops.audit.sending', { count })}</Alert>;
    return (
      <Alert severity="warning" icon={<CloudOffIcon />} action={retryButton}>
        {t('stockops.audit.offlineKept', { count })}
      </Alert>
    );
  }

  return (
    <div>
      <Box sx={{ mb: 2 }}>{notice()}</Box>
      <ErrorAlert error={error} onRetry={retry} />
    </div>
  );
}
