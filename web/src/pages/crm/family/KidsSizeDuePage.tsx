/*
 * Lists children whose shoe size is due for a new check and sends their parents WhatsApp
 * reminders, one by one or through a queue. Both ways go through the page's remind function, which
 * sends the message, notes the reminder on the server and refreshes the list. Its result tells the
 * queue whether to move on. One busy flag covers the row buttons and the queue, so that a second
 * reminder isn't started from either while one is under way.
 */
import type { KidsSizeDue } from '@mirvo/domain/api/family.ts';
import Button from '@mui/material/Button';
import LinearProgress from '@mui/material/LinearProgress';
import Typography from '@mui/material/Typography';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState, type ReactNode } from 'react';
import { tOr, useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useMakeWhatsAppSender } from '#topics/whatsapp/sending.tsx';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { ActionRow } from '#ui/ActionRow.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { CheckField } from '#ui/CheckField.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { KIDS_DUE, kidsDueQuery, markKidReminded } from './api.ts';

export function KidsSizeDuePage() {
  const t = useT();
  const queryClient = useQueryClient();
  const mayRemind = useCurrentStaffRights().can('customers', 'edit');
  const whatsApp = useMakeWhatsAppSender();
  const [withReminded, setWithReminded] = useState(false);
  // The flag is part of the query key, so the lists with and without reminded children are cached
  // apart.
  const list = useQuery(kidsDueQuery(withReminded));
  // The rows as they were when the queue was opened. Each reminder refreshes the list, and a child
  // just reminded stops being remindable, so a queue read from the live list would shrink under
  // its position and pass over children.
  const [queue, setQueue] = useState<KidsSizeDue[] | null>(null);
  const [busy, setBusy] = useState(false);
  // Leaves out children reminded recently and customers without a phone number. It is empty while
  // the list loads, and the button for sending to all appears from two rows up.
  const remindable = list.data?.rows.filter((row) => !row.remindedRecently && row.customer.phone) ?? [];

  // Resolves to whether the message was sent, even when noting it on the server failed.
  async function remind({ memberId, messageParams }: KidsSizeDue): Promise<boolean> {
    setBusy(true);
    // When nothing was sent, the child isn't marked and the list isn't refreshed, so the row stays
    // open for another try.
    const sent = await whatsApp.send(messageParams);
    if (sent) {
      // The message has gone whether or not that can be noted.
      await markKidReminded(memberId).catch(() => undefined);
      // Not awaited, so the buttons come back without waiting for the list to load. The bare
      // prefix reaches both variants of the list.
      void queryClient.invalidateQueries({ queryKey: KIDS_DUE });
    }
    setBusy(false);
    return sent;
  }

  // The dialog that the WhatsApp hook hands back has to be rendered here, outside the list and the
  // queue, so that it serves both and outlives a queue that is closed.
  return (
    <>
      <PageHeader
        title={t('crm.kids.title')}
        subtitle={list.data && t('crm.kids.sub', { count: list.data.reminderMonths })}
        back="/customers"
        actions={
          mayRemind &&
          remindable.length > 1 && (
            <WhatsAppButton
              variant="contained"
              label={t('crm.kids.sendAll', { count: remindable.length })}
              onClick={() => setQueue(remindable)}
            />
          )
        }
      />
      <FilterBar>
        <CheckField label={t('crm.kids.showReminded')} value={withReminded} onChange={setWithReminded} />
      </FilterBar>
      <Loaded query={list}>
        {({ rows }) => (
          <ListCard empty={<EmptyState title={t('crm.kids.empty')} sub={t('crm.kids.emptyHelp')} />}>
            {rows.map((row) => (
              <KidRow key={row.memberId} row={row}>
                {mayRemind && row.customer.phone && (
                  <WhatsAppButton label={t('crm.kids.remind')} disabled={busy} onClick={() => remind(row)} />
                )}
              </KidRow>
            ))}
          </ListCard>
        )}
      </Loaded>
      {queue && <ReminderQueue rows={queue} busy={busy} remind={remind} onClose={() => setQueue(null)} />}
      {whatsApp.dialog}
    </>
  );
}

function KidRow({ row, children }: { row: KidsSizeDue; children: ReactNode }) {
  const t = useT();
  const { customer, ageYears, sizeUk, suggestedSize } = row;
  // A relation without a label becomes an empty string, and the line below the title then gives
  // the customer's name alone.
  const relation = tOr(`crm.relation.${row.relation}`, '');
  return (
    <ActionRow
      to={path`/customers/${customer.id}`}
      title={joinParts(row.name, ageYears != null && t('crm.family.age', { count: ageYears }))}
      sub={joinParts(relation ? t('crm.kids.of', { relation, name: customer.name }) : customer.name, customer.phone)}
      chips={
        <>
          <ToneChip label={sizeUk ? t('crm.family.uk', { size: sizeUk }) : t('crm.family.noSize')} />
          {suggestedSize && (
            <>
              <span aria-hidden>→</span>
              <ToneChip label={t('crm.kids.likely', { size: suggestedSize })} tone="success" />
            </>
          )}
          <ToneChip label={t('crm.kids.months', { count: row.monthsSince })} tone="warning" />
          {row.remindedRecently && (
            <ToneChip label={t('crm.kids.reminded', { date: formatDate(row.lastRemindedOn) })} tone="info" />
          )}
        </>
      }
    >
      {children}
    </ActionRow>
  );
}

interface QueueProps {
  rows: readonly KidsSizeDue[];
  busy: boolean;
  /**
   * True moves the queue to the next child; false keeps it on the same one.
   */
  remind: (row: KidsSizeDue) => Promise<boolean>;
  onClose: () => void;
}

/**
 * Walks through the rows one at a time. Every message takes its own press of the send button;
 * nothing is sent just by opening the queue or moving on.
 */
function ReminderQueue({ rows, busy, remind, onClose }: QueueProps) {
  const t = useT();
  const [position, setPosition] = useState(0);
  const row = rows[position];
  // Guards against an empty list. moveOn itself never steps past the last row.
  if (!row) return null;
  const title = t('crm.kids.bulkTitle', { n: position + 1, total: rows.length });
  // With three rows the position runs 0, 1, 2, and moving on from 2 closes the queue. Sending and
  // skipping both end up here, but skipping notes nothing, so that child remains due.
  const moveOn = () => (position + 1 < rows.length ? setPosition(position + 1) : onClose());

  // The bar counts the rows already behind: with three rows it stands at 0, then about 33, then
  // about 67. It doesn't reach 100, because the last step closes the dialog. The line below names
  // the suggested size, or failing that the last known one, or a dash.
  return (
    <AppDialog
      compact
      maxWidth="xs"
      title={title}
      onClose={onClose}
      actions={
        <>
          <Button onClick={onClose}>{t('crm.kids.stop')}</Button>
          <Button disabled={busy} onClick={moveOn}>
            {t('crm.kids.skip')}
          </Button>
          <WhatsAppButton
            variant="contained"
            label={t('crm.kids.sendNext')}
            disabled={busy}
            onClick={async () => (await remind(row)) && moveOn()}
          />
        </>
      }
    >
      <LinearProgress aria-label={title} variant="determinate" value={(position / rows.length) * 100} />
      <Typography sx={{ fontWeight: 700 }}>{joinParts(row.customer.name, row.customer.phone)}</Typography>
      <Hint>
        {t('crm.kids.bulkLine', {
          child: row.name,
          months: row.monthsSince,
          size: row.suggestedSize ?? row.sizeUk ?? '—',
        })}
      </Hint>
    </AppDialog>
  );
}
