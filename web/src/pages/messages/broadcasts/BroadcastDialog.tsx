/*
 * Shows one broadcast with its status, its progress and the messages that a person has to send by
 * hand. The broadcast and its messages come from a query, while socket events supply newer counts
 * during sending. Once an event for this broadcast has arrived, its counts take precedence over
 * the loaded ones. The final event also refreshes the messaging queries, which brings in the
 * stored status and the finished list of messages.
 */
import type { BroadcastDetail, BroadcastProgress } from '@mirvo/domain/api/broadcasts.ts';
import Alert from '@mui/material/Alert';
import LinearProgress from '@mui/material/LinearProgress';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useOnSocketEvent } from '#platform/socket.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { broadcastQuery } from '../api.ts';
import { formatMobile } from '../labels.ts';
import { ShareLinkList } from '../ShareLinkList.tsx';
import { BROADCAST_STATUS_TONE, broadcastTitle } from './broadcast.ts';

/** The counts that the server announces while it sends this offer. */
function useLiveProgress(id: string): BroadcastProgress | null {
  const queryClient = useQueryClient();
  const [live, setLive] = useState<BroadcastProgress | null>(null);
  function take(event: Record<string, unknown>): boolean {
    // A count that is missing from the event becomes 0, and one that comes as text becomes a
    // number.
    const count = (name: keyof BroadcastProgress) => Number(event[name] ?? 0);
    // Events for other broadcasts arrive here too. The false keeps the done handler from
    // refreshing on their account.
    if (event.id !== id) return false;
    setLive({
      id,
      total: count('total'),
      apiSent: count('apiSent'),
      shareLinks: count('shareLinks'),
      skipped: count('skipped'),
      failed: count('failed'),
    });
    return true;
  }
  useOnSocketEvent('broadcast.progress', take);
  // Takes the last counts first, then refetches. The shared key covers this dialog's detail as
  // well as the history list behind it.
  useOnSocketEvent('broadcast.done', (event) => {
    if (take(event)) void queryClient.invalidateQueries({ queryKey: ['messaging'] });
  });
  return live;
}

export function BroadcastDialog({ id, onClose }: { id: string; onClose: () => void }) {
  const t = useT();
  const detail = useQuery(broadcastQuery(id));
  const live = useLiveProgress(id);
  return (
    <AppDialog
      title={detail.data ? broadcastTitle(t, detail.data.broadcast) : t('messages.bc.title')}
      onClose={onClose}
    >
      <Loaded query={detail}>{(loaded) => <BroadcastState {...loaded} live={live} />}</Loaded>
    </AppDialog>
  );
}

function BroadcastState({ broadcast, messages, live }: BroadcastDetail & { live: BroadcastProgress | null }) {
  const t = useT();
  // The five counts come from one source as a set, so their sum and the total belong together.
  const { total, apiSent, shareLinks, skipped, failed } = live ?? broadcast;
  // Skipped and failed customers count as dealt with, otherwise the bar could not fill. For a
  // total of 50, 40 sent, 5 links, 3 skipped and 2 failed make 50.
  const done = apiSent + shareLinks + skipped + failed;
  // Live counts that reach the total show DONE before the refetched status arrives. A status other
  // than SENDING is shown as loaded.
  const status = broadcast.status === 'SENDING' && live && done >= total ? 'DONE' : broadcast.status;
  const isAutomatic = broadcast.mode === 'API';
  const progress = t('messages.bc.progress', { done, total });
  // Only messages meant for sharing get a link. The message id serves both as the list key and as
  // the log id that is marked when the link is opened.
  const links = messages
    .filter(({ mode }) => mode === 'SHARE')
    .map((message) => ({
      ...message,
      key: message.id,
      logId: message.id,
      phone: formatMobile(message.phone),
      done: message.status === 'SHARED',
    }));

  // A total of 0 gives a bar at 0 instead of a division by zero, and the bar stops at 100. With 30
  // of 120 done it stands at 25.
  return (
    <>
      <ButtonRow>
        <ToneChip label={t(`messages.bc.status.${status}`)} tone={BROADCAST_STATUS_TONE[status]} />
        <ToneChip label={t(`messages.mode.${broadcast.mode}`)} />
      </ButtonRow>
      {isAutomatic && (
        <Stack spacing={1}>
          <Typography sx={{ fontWeight: 600 }}>{progress}</Typography>
          <LinearProgress
            aria-label={progress}
            variant="determinate"
            value={total > 0 ? Math.min(100, (done / total) * 100) : 0}
          />
          <Hint>{t('messages.bc.counts', { sent: apiSent, share: shareLinks, skipped, failed })}</Hint>
        </Stack>
      )}
      {isAutomatic && links.length > 0 && <Alert severity="warning">{t('messages.bc.fallbackShare')}</Alert>}
      <ShareLinkList items={links} />
    </>
  );
}
