export function ReminderRunDialog({ kind, onClose }: { kind: ReminderKind; onClose: () => void }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const preview = useQuery(reminderPreviewQuery(kind));
  const [outcome, setOutcome] = useState<ReminderRun | null>(null);
  const sending = usePosting(() => runReminders(kind), { inline: true, refresh: [['messaging']], onSuccess: setOutcome });
  const count = preview.data?.counts.toSend ?? 0;
  const runLabel = t(preview.data?.mode === 'API' ? 'messages.rem.sendAuto' : 'messages.rem.prepare', { count });

  return (
    <AppDialog
      title={t(`messages.rem.kinds.${kind}`)}
      onClose={() => !sending.busy && onClose()}
      actions={
        <>
          <Button disabled={sending.busy} onClick={onClose}>{t('common.close')}</Button>
          {!outcome && count > 0 && can('customers', 'create') && (
            <Button variant="contained" disabled={sending.busy} onClick={() => void sending.run()}>{sending.busy ? t('messages.rem.sending') : runLabel}</Button>
          )}
        </>
      }
    >
      <ErrorAlert error={sending.error} />
      <Loaded query={preview}>{(list) => (outcome ? <RunOutcome run={outcome} items={list.items} /> : <TodaysList {...list} />)}</Loaded>
    </AppDialog>
  );
}

function reminderDetailText(t: Translate, { detail }: ReminderItem): string {
  if (!('balance' in detail)) return formatDateOrBlank(Object.values(detail)[0]);
  return joinParts(`${t('messages.rem.balance')} ${formatRupees(detail.balance)}`, detail.dueDate && t('messages.rem.dueOn', { date: formatDate(detail.dueDate) }));
}

function TodaysList({ mode, counts: { toSend, alreadySent, skipped }, items }: ReminderPreview) {
  const t = useT();
  function chipOf(item: ReminderItem) {
    if (item.alreadySent) return <ToneChip label={t('messages.rem.alreadySent')} tone="success" />;
    if (item.skipReason) return <ToneChip label={tOr(`messages.reasons.${item.skipReason}`, t('messages.status.SKIPPED'))} />;
    return <ToneChip label={t('messages.rem.willSend')} tone="info" />;
  }
  return (
    <>
      <Typography>{t('messages.rem.counts', { toSend, already: alreadySent, skipped })}</Typography>
      {mode === 'SHARE' && toSend > 0 && <Alert severity="info">{t('messages.rem.shareHint')}</Alert>}
      <ListCard empty={t('messages.rem.nobody')}>
        {items.map((item) => (
          <ActionRow key={item.customerId} title={item.name} sub={joinParts(formatMobile(item.phone), reminderDetailText(t, item))}>{chipOf(item)}</ActionRow>
        ))}
      </ListCard>
    </>
  );
}

/** The run's results carry no phone, so it comes from the list that was shown before. */
function RunOutcome({ run: { results, ...counts }, items }: { run: ReminderRun; items: readonly ReminderItem[] }) {
  const t = useT();
  const phones = new Map(items.map(({ customerId, phone }) => [customerId, phone]));
  const links = results
    .filter(({ mode }) => mode === 'SHARE')
    .map(({ logId, customerId, name, waLink }) => ({ key: logId ?? customerId, logId, name, waLink, phone: formatMobile(phones.get(customerId)) }));
  return (
    <>
      <Alert severity="success">{t('messages.rem.runDone', counts)}</Alert>
      <ShareLinkList items={links} />
    </>
  );
}
