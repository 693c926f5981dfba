export function BroadcastsTab() {
  const t = useT();
  const allowed = useCurrentStaffRights().can('customers', 'approve');
  const festivals = useQuery({ ...festivalsQuery, enabled: allowed });
  const history = useQuery({ ...broadcastListQuery, enabled: allowed });
  const [openId, setOpenId] = useState<string | null>(null);
  if (!allowed) return <OwnerOnlyNotice sub={t('messages.bc.noAccess')} />;
  if (!festivals.isFetched) return <LoadingBlock />;

  return (
    <>
      <BroadcastComposer festivals={festivals.data ?? []} onSent={setOpenId} />
      <SectionCard title={t('messages.bc.history')} flush>
        <Loaded query={history}>
          {(broadcasts) => (
            <>
              {broadcasts.length === 0 && <EmptyState title={t('messages.bc.none')} />}
              {broadcasts.map((broadcast) => <PastOffer key={broadcast.id} broadcast={broadcast} onOpen={() => setOpenId(broadcast.id)} />)}
            </>
          )}
        </Loaded>
      </SectionCard>
      {openId && <BroadcastDialog id={openId} onClose={() => setOpenId(null)} />}
    </>
  );
}

function PastOffer({ broadcast, onOpen }: { broadcast: Broadcast; onOpen: () => void }) {
  const t = useT();
  const { status, createdAt, total, mode, createdByName } = broadcast;
  return (
    <ActionRow
      title={<TitleWithChips title={broadcastTitle(t, broadcast)}><ToneChip label={t(`messages.bc.status.${status}`)} tone={BROADCAST_STATUS_TONE[status]} /></TitleWithChips>}
      sub={joinParts(formatDateTime(createdAt), t('messages.bc.customers', { count: total }), t(`messages.mode.${mode}`), createdByName)}
    >
      <Button onClick={onOpen}>{t('common.open')}</Button>
    </ActionRow>
  );
}
