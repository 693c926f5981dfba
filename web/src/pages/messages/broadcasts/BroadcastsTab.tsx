/*
 * Puts the composer for a new offer above the history of earlier ones, for staff with the right to
 * approve customers. One piece of state, the id of the open broadcast, drives the dialog. It is
 * set by the composer after sending and by the Open button of a past offer, so a new offer goes
 * straight to its progress.
 */
import type { Broadcast } from '@mirvo/domain/api/broadcasts.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { ActionRow } from '#ui/ActionRow.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDateTime, joinParts } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { LoadingBlock } from '#ui/LoadingBlock.tsx';
import { OwnerOnlyNotice } from '#ui/OwnerOnlyNotice.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { broadcastListQuery, festivalsQuery } from '../api.ts';
import { BROADCAST_STATUS_TONE, broadcastTitle } from './broadcast.ts';
import { BroadcastComposer } from './BroadcastComposer.tsx';
import { BroadcastDialog } from './BroadcastDialog.tsx';

/** `onBegun` hears whether there is an offer that is not sent. */
export function BroadcastsTab({ onBegun }: { onBegun: (isBegun: boolean) => void }) {
  const t = useT();
  const allowed = useCurrentStaffRights().can('customers', 'approve');
  // The hooks have to run before the early returns below, so the right is passed as `enabled`.
  // Without it neither query sends a request.
  const festivals = useQuery({ ...festivalsQuery, enabled: allowed });
  const history = useQuery({ ...broadcastListQuery, enabled: allowed });
  // Null means that no dialog is open.
  const [openId, setOpenId] = useState<string | null>(null);
  if (!allowed) return <OwnerOnlyNotice sub={t('messages.bc.noAccess')} />;
  // The composer takes its first message from the festivals when it mounts, so it has to wait for
  // them. isFetched also turns true after a failed request; the composer then gets an empty list
  // and starts with blank texts, so writing remains possible.
  if (!festivals.isFetched) return <LoadingBlock />;

  return (
    <>
      <BroadcastComposer festivals={festivals.data ?? []} onBegun={onBegun} onSent={setOpenId} />
      <SectionCard title={t('messages.bc.history')} flush>
        <Loaded query={history}>
          {(broadcasts) => (
            <>
              {broadcasts.length === 0 && <EmptyState title={t('messages.bc.none')} />}
              {broadcasts.map((broadcast) => (
                <PastOffer key={broadcast.id} broadcast={broadcast} onOpen={() => setOpenId(broadcast.id)} />
              ))}
            </>
          )}
        </Loaded>
      </SectionCard>
      {openId && <BroadcastDialog id={openId} onClose={() => setOpenId(null)} />}
    </>
  );
}

/**
 * One line of the history. The total shown is the one from the list, while live counts appear only
 * in the dialog.
 */
function PastOffer({ broadcast, onOpen }: { broadcast: Broadcast; onOpen: () => void }) {
  const t = useT();
  const { status, createdAt, total, mode, createdByName } = broadcast;
  return (
    <ActionRow
      title={
        <TitleWithChips title={broadcastTitle(t, broadcast)}>
          <ToneChip label={t(`messages.bc.status.${status}`)} tone={BROADCAST_STATUS_TONE[status]} />
        </TitleWithChips>
      }
      sub={joinParts(
        formatDateTime(createdAt),
        t('messages.bc.customers', { count: total }),
        t(`messages.mode.${mode}`),
        createdByName,
      )}
    >
      <Button onClick={onOpen}>{t('common.open')}</Button>
    </ActionRow>
  );
}
