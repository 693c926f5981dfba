/*
 * Lists outbox entries with their status and the actions that the status permits. A wide layout
 * uses columns and a narrow one a small grid, but both draw on the same EntryStatus and
 * EntryActions, so the rules live in one place. Retry, print and the "seen" note run here for the
 * row itself, while removal is passed up to the parent, which asks for confirmation. A posting
 * belongs to its row, so a busy retry does not block the buttons of other rows.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { Link } from 'react-router';
import { ApiError } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { EntryContents } from '#topics/offline/EntryContents.tsx';
import { findOutboxKind } from '#topics/offline/kinds.ts';
import { useOfflineState } from '#topics/offline/offlineState.ts';
import { noteToldOf } from '#topics/offline/outbox.ts';
import { type OutboxEntry, standsAlone } from '#topics/offline/outboxEntry.ts';
import { retryOutboxEntry } from '#topics/offline/sync.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { formatDateTime } from '#ui/format.ts';
import { MoneyText } from '#ui/MoneyText.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { usePosting } from '#ui/usePosting.ts';

interface Props {
  outbox: OutboxEntry[];
  /**
   * Only asks for the removal; the table itself discards nothing.
   */
  onRemove: (entry: OutboxEntry) => void;
}

/**
 * Goes through an ISO string because formatDateTime is given text here. toISOString throws a
 * RangeError on an invalid time, so createdAt must be a valid one.
 */
const madeAt = (entry: OutboxEntry) => formatDateTime(new Date(entry.createdAt).toISOString());

export function OutboxTable({ outbox, onRemove }: Props) {
  const t = useT();
  // Shared by the narrow row and the last column. It binds the entry, so EntryActions can call
  // onRemove without arguments.
  const actions = (entry: OutboxEntry) => <EntryActions entry={entry} onRemove={() => onRemove(entry)} />;
  return (
    <DataTable
      bare
      label={t('offline.title')}
      rows={outbox}
      rowKey={(entry) => entry.id}
      narrowRow={(entry) => (
        <Box
          sx={{
            display: 'grid',
            gridTemplateColumns: '1fr auto',
            gap: 1,
            py: 1,
            borderBottom: 1,
            borderColor: 'divider',
          }}
        >
          <div>
            <TwoLines main={<b>{entry.number}</b>} sub={madeAt(entry)} />
          </div>
          <MoneyText value={entry.amount} bold />
          <Box sx={{ gridColumn: '1 / -1' }}>
            <EntryStatus entry={entry} />
            {actions(entry)}
          </Box>
        </Box>
      )}
      columns={[
        { header: t('offline.billNo'), cell: (entry) => entry.number, bold: true, noWrap: true },
        {
          header: t('common.time'),
          cell: madeAt,
          noWrap: true,
        },
        { header: t('common.amount'), money: (entry) => entry.amount },
        { header: t('common.status'), cell: (entry) => <EntryStatus entry={entry} /> },
        { header: null, cell: actions },
      ]}
    />
  );
}

/**
 * PENDING and BOOKED return early with a plain chip. What is left is treated as refused and shows
 * the reason, plus the contents of the entry so that the user can tell what was turned down.
 */
function EntryStatus({ entry }: { entry: OutboxEntry }) {
  const t = useT();
  if (entry.status === 'PENDING') return <ToneChip size="medium" tone="warning" label={t('offline.pending')} />;
  if (entry.status === 'BOOKED') return <ToneChip size="medium" tone="info" label={t('offline.booked')} />;
  // Worded as at the counter, where amounts in a refusal read as rupees and not as paise.
  const refusal = new ApiError(entry.error ?? 'UNKNOWN', 0, entry.errorDetails ?? undefined);
  // The refusal was rebuilt from the stored code and details. A missing code becomes 'UNKNOWN',
  // and the 0 fills the status argument, since no response is at hand here.
  return (
    <>
      <ToneChip size="medium" tone="error" label={billingErrorText(refusal)} />
      <Typography variant="body2" component="div" color="textSecondary" sx={{ mt: 0.5 }}>
        <EntryContents entry={entry} />
      </Typography>
    </>
  );
}

/**
 * Which buttons appear depends on the status: BOOKED offers open and seen, FAILED offers retry and
 * discard, and print is offered before booking only. Discard also needs a connection, whereas
 * retry can be pressed offline.
 */
function EntryActions({ entry, onRemove }: { entry: OutboxEntry; onRemove: () => void }) {
  const t = useT();
  const online = useOfflineState((state) => state.online);
  // Undefined when the kind is not found or has no print function, and then the print button is
  // not rendered. The optional call in the next line covers the same case for the type checker.
  const printEntry = findOutboxKind(entry.kind)?.print;
  const print = usePosting(() => printEntry?.(entry));
  const retry = usePosting(() => retryOutboxEntry(entry.id));
  // Passes the entry along with its id, so noteToldOf receives the entry as this row showed it.
  const seen = usePosting(() => noteToldOf(entry.id, entry));
  // The open link uses the entry's own id as the invoice id. Print also requires standsAlone, so
  // an entry that fails that test has no print button even when its kind can print.
  return (
    <Box sx={{ display: 'flex', justifyContent: 'flex-end', gap: 0.5, whiteSpace: 'nowrap' }}>
      {entry.status === 'BOOKED' && (
        <>
          <Button size="small" component={Link} to={path`/invoices/${entry.id}`}>
            {t('common.open')}
          </Button>
          <Button size="small" onClick={() => void seen.run()}>
            {t('offline.seen')}
          </Button>
        </>
      )}
      {printEntry && standsAlone(entry) && entry.status !== 'BOOKED' && (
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
