/*
 * Shows who would get a reminder of one kind today and lets staff start the run. The preview query
 * fills the list, and the run's answer then replaces it with share links. Both views depend on the
 * preview, because the results have no phone numbers. Socket events keep it current: they refresh
 * the preview and, after a run, withdraw single links.
 */
import type { ReminderItem, ReminderPreview, ReminderRun } from '@mirvo/domain/api/messages.ts';
import type { ReminderKind } from '@mirvo/domain/messaging.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { tOr, useT, type Translate } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents, useOnSocketEvent } from '#platform/socket.ts';
import { ActionRow } from '#ui/ActionRow.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { formatDate, formatDateOrBlank, joinParts } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { usePosting } from '#ui/usePosting.ts';
import { reminderPreviewQuery, runReminders } from '../api.ts';
import { formatMobile } from '../labels.ts';
import { ShareLinkList } from '../ShareLinkList.tsx';

export function ReminderRunDialog({ kind, onClose }: { kind: ReminderKind; onClose: () => void }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const preview = useQuery(reminderPreviewQuery(kind));
  useInvalidateOnSocketEvents({ 'messaging.reminders': [reminderPreviewQuery(kind).queryKey] });
  // Once set, this stays until the dialog unmounts. It swaps the list for the result and hides the
  // run button, so one opening gives at most one successful run.
  const [outcome, setOutcome] = useState<ReminderRun | null>(null);
  const sending = usePosting(() => runReminders(kind), {
    inline: true,
    refresh: [['messaging']],
    onSuccess: setOutcome,
  });
  // Zero while the preview is loading or has failed, which also keeps the run button away.
  const count = preview.data?.counts.toSend ?? 0;
  // Only in API mode does the button speak of sending. In any other mode it speaks of preparing.
  const runLabel = t(preview.data?.mode === 'API' ? 'messages.rem.sendAuto' : 'messages.rem.prepare', { count });

  return (
    <AppDialog
      title={t(`messages.rem.kinds.${kind}`)}
      onClose={() => !sending.busy && onClose()}
      actions={
        <>
          <Button disabled={sending.busy} onClick={onClose}>
            {t('common.close')}
          </Button>
          {!outcome && count > 0 && can('customers', 'create') && (
            <Button variant="contained" disabled={sending.busy} onClick={() => void sending.run()}>
              {sending.busy ? t('messages.rem.sending') : runLabel}
            </Button>
          )}
        </>
      }
    >
      <ErrorAlert error={sending.error} />
      <Loaded query={preview}>
        {(list) => (outcome ? <RunOutcome run={outcome} items={list.items} /> : <TodaysList {...list} />)}
      </Loaded>
    </AppDialog>
  );
}

/**
 * The detail's shape depends on the kind. Outside UDHAAR_DUE its first value is taken as the date,
 * whatever its key, so a second field placed ahead of it would change the text.
 */
function reminderDetailText(t: Translate, { kind, detail }: ReminderItem): string {
  if (kind !== 'UDHAAR_DUE') {
    const [date] = Object.values(detail);
    return typeof date === 'string' ? formatDateOrBlank(date) : '';
  }
  // A missing balance is shown as zero, and the due date is added only if there is one.
  return joinParts(
    `${t('messages.rem.balance')} ${formatRupees(detail.balance ?? 0)}`,
    detail.dueDate && t('messages.rem.dueOn', { date: formatDate(detail.dueDate) }),
  );
}

function TodaysList({ mode, counts: { toSend, alreadySent, skipped }, items }: ReminderPreview) {
  const t = useT();
  // The order matters: an item that was already sent shows that, even if it has a skip reason as
  // well. What has neither is going to be sent.
  function chipOf(item: ReminderItem) {
    if (item.alreadySent) return <ToneChip label={t('messages.rem.alreadySent')} tone="success" />;
    if (item.skipReason)
      return <ToneChip label={tOr(`messages.reasons.${item.skipReason}`, t('messages.status.SKIPPED'))} />;
    return <ToneChip label={t('messages.rem.willSend')} tone="info" />;
  }
  return (
    <>
      <Typography>{t('messages.rem.counts', { toSend, already: alreadySent, skipped })}</Typography>
      {mode === 'SHARE' && toSend > 0 && <Alert severity="info">{t('messages.rem.shareHint')}</Alert>}
      <ListCard empty={t('messages.rem.nobody')}>
        {items.map((item) => (
          <ActionRow
            key={item.customerId}
            title={item.name}
            sub={joinParts(formatMobile(item.phone), reminderDetailText(t, item))}
          >
            {chipOf(item)}
          </ActionRow>
        ))}
      </ListCard>
    </>
  );
}

/** The run's results carry no phone, so it comes from the list that was shown before. */
function RunOutcome({ run: { results, ...counts }, items }: { run: ReminderRun; items: readonly ReminderItem[] }) {
  // The counts are what remains of the run once its results are taken out, and they fill the
  // message of the success alert.
  const t = useT();
  // Whoever pays while this list is worked through is not asked any more.
  const [withdrawn, setWithdrawn] = useState<ReadonlySet<unknown>>(new Set());
  // Builds a new set each time, because React would not render again for the same set changed in
  // place.
  useOnSocketEvent('messaging.reminders', (event) => setWithdrawn((ids) => new Set(ids).add(event.withdrawn)));
  // The items come from the live preview, so after a refetch this map can have fewer customers
  // than the run had.
  const phones = new Map(items.map(({ customerId, phone }) => [customerId, phone]));
  // A link is off for either of two reasons: the customer has left the preview, or the log entry
  // was withdrawn by an event. A result without a logId can be off only for the first.
  const isOff = ({ logId, customerId }: ReminderRun['results'][number]) =>
    !phones.has(customerId) || (logId && withdrawn.has(logId));
  // Results of other modes need no link. One that is off keeps its row but gets the skipped note
  // in place of waLink: of three shared results with one withdrawn, three rows remain and two can
  // be opened.
  const links = results
    .filter(({ mode }) => mode === 'SHARE')
    .map((result) => ({
      key: result.logId ?? result.customerId,
      logId: result.logId,
      name: result.name,
      phone: formatMobile(phones.get(result.customerId)),
      ...(isOff(result) ? { sub: t('messages.status.SKIPPED') } : { waLink: result.waLink }),
    }));
  return (
    <>
      <Alert severity="success">{t('messages.rem.runDone', counts)}</Alert>
      <ShareLinkList items={links} />
    </>
  );
}
