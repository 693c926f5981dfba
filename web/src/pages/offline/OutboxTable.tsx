import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { billingErrorText } from '#billing/billingError.ts';
import { findOutboxKind } from '#offline/kinds.ts';
import { useOfflineState } from '#offline/offlineState.ts';
import type { OutboxEntry } from '#offline/outboxEntry.ts';
import { retryOutboxEntry } from '#offline/sync.ts';
import { ApiError } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { formatDateTime } from '#ui/format.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { usePosting } from '#ui/usePosting.ts';

interface Props {
  outbox: OutboxEntry[];
  onRemove: (entry: OutboxEntry) => void;
}

export function OutboxTable({ outbox, onRemove }: Props) {
  const t = useT();
  return (
    <DataTable
      bare
      label={t('offline.title')}
      rows={outbox}
      rowKey={(entry) => entry.id}
      columns={[
        { header: t('offline.billNo'), cell: (entry) => entry.number, bold: true, noWrap: true },
        {
          header: t('common.time'),
          cell: (entry) => formatDateTime(new Date(entry.createdAt).toISOString()),
          noWrap: true,
        },
        { header: t('common.amount'), money: (entry) => entry.amount },
        { header: t('common.status'), cell: (entry) => <EntryStatus entry={entry} /> },
        { header: null, cell: (entry) => <EntryActions entry={entry} onRemove={() => onRemove(entry)} /> },
      ]}
    />
  );
}

function EntryStatus({ entry }: { entry: OutboxEntry }) {
  const t = useT();
  if (entry.status === 'PENDING') return <ToneChip tone="warning" label={t('offline.pending')} />;
  // Worded as at the counter, where amounts in a refusal read as rupees and not as paise.
  const refusal = new ApiError(entry.error ?? 'UNKNOWN', 0, entry.errorDetails ?? undefined);
  return <ToneChip tone="error" label={billingErrorText(refusal)} />;
}

function EntryActions({ entry, onRemove }: { entry: OutboxEntry; onRemove: () => void }) {
  const t = useT();
  const online = useOfflineState((state) => state.online);
  const printEntry = findOutboxKind(entry.kind)?.print;
  const print = usePosting(() => printEntry?.(entry));
  const retry = usePosting(() => retryOutboxEntry(entry.id));
  return (
    <Box sx={{ display: 'flex', justifyContent: 'flex-end', gap: 0.5, whiteSpace: 'nowrap' }}>
      {printEntry && (
        <Button size="small" disabled={print.busy} onClick={() => void print.run()}>
          {t('common.print')}
        </Button>
      )}
      {entry.status === 'FAILED' && (
        <>
          <Button size="small" disabled={retry.busy} onClick={() => void retry.run()}>
            {t('common.retry')}
          </Button>
          <Button size="small" color="error" disabled={!online} onClick={onRemove}>
            {t('offline.discard')}
          </Button>
        </>
      )}
    </Box>
  );
}
