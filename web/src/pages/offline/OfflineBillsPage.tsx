/*
 * Shows the bills waiting in this device's outbox, lets the user send them, and handles the
 * removal of a single one. The outbox, the connection state and the snapshot time come from the
 * shared offline state, so the page follows changes made elsewhere. The table reports the entry to
 * remove, the page keeps it in its own state, and the confirm dialog passes the reason on to
 * discardOutboxEntry.
 */
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useLeftBills } from '#topics/offline/leftBills.ts';
import { LeftBills } from '#topics/offline/LeftBills.tsx';
import { useOfflineState } from '#topics/offline/offlineState.ts';
import type { OutboxEntry } from '#topics/offline/outboxEntry.ts';
import { discardOutboxEntry, syncOutbox } from '#topics/offline/sync.ts';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDateTime } from '#ui/format.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { OutboxTable } from './OutboxTable.tsx';

export function OfflineBillsPage() {
  const t = useT();
  // The selector returns the whole state, so a change to any part of it renders the page again.
  const { online, outbox, syncing, lastSnapshot } = useOfflineState((state) => state);
  // Can be undefined, which the optional chaining below allows for. The empty message needs a real
  // list of length 0, so it does not appear before the answer is known.
  const left = useLeftBills();
  // Holds the entry itself and not just its id, so the dialog can still name the bill after the
  // entry has left the outbox. Null keeps the dialog unmounted.
  const [removing, setRemoving] = useState<OutboxEntry | null>(null);
  // The success text counts the entries that syncOutbox reports as synced, which need not be the
  // number that was waiting.
  const sync = usePosting(syncOutbox, { success: ({ synced }) => t('offline.synced', { count: synced }) });
  // Compared with null and not by truthiness, because the snapshot time is a number. Null leaves
  // the header without a subtitle.
  const savedAt = lastSnapshot === null ? null : new Date(lastSnapshot).toISOString();

  return (
    <>
      <PageHeader
        title={t('offline.title')}
        subtitle={savedAt && t('offline.snapshot', { when: formatDateTime(savedAt) })}
        actions={
          <Button
            variant="contained"
            disabled={!online || syncing || outbox.length === 0}
            onClick={() => void sync.run()}
          >
            {t('offline.syncNow')}
          </Button>
        }
      />
      {!online && (
        <Alert severity="warning" sx={{ mb: 2 }}>
          {t('offline.offlineHelp')}
        </Alert>
      )}
      {outbox.length === 0 && left?.length === 0 && <EmptyState title={t('offline.none')} />}
      {outbox.length > 0 && (
        <SectionCard dense>
          <OutboxTable outbox={outbox} onRemove={setRemoving} />
          <Typography variant="caption" component="p" color="textSecondary" sx={{ mt: 1.5 }}>
            {t('offline.orderNote')}
          </Typography>
        </SectionCard>
      )}
      <LeftBills />
      {removing && (
        <ConfirmDialog
          danger
          requireReason
          title={t('offline.discardTitle', { number: removing.number })}
          body={t('offline.discardBody', { number: removing.number })}
          confirmLabel={t('offline.discard')}
          onConfirm={(reason) => discardOutboxEntry(removing.id, reason)}
          success={(removed) => t(removed ? 'offline.discarded' : 'offline.stands', { number: removing.number })}
          onClose={() => setRemoving(null)}
        />
      )}
    </>
  );
}
