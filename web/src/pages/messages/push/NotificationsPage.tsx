/*
 * Shows the push settings of this device and the history of notifications, to owners and to staff
 * who may approve. The history is read page by page and refreshed when the server announces a new
 * notification. Each row takes its label and its link from the topic, and copes with topics this
 * client does not know.
 */
import type { OwnerNotification } from '@mirvo/domain/api/push.ts';
import { isPushTopic } from '@mirvo/domain/push.ts';
import Button from '@mui/material/Button';
import { useInfiniteQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { ActionRow } from '#ui/ActionRow.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { formatDateTime } from '#ui/format.ts';
import { Loaded } from '#ui/Loaded.tsx';
import { OwnerOnlyNotice } from '#ui/OwnerOnlyNotice.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { notificationsQuery } from './api.ts';
import { TOPIC_ROUTE } from './push.ts';
import { PushDeviceCard } from './PushDeviceCard.tsx';

export function NotificationsPage() {
  const t = useT();
  const { can, isOwner } = useCurrentStaffRights();
  // Device card and history mount only when this holds, so the history is not requested for anyone
  // else.
  const allowed = isOwner || can('approvals', 'approve');
  return (
    <>
      <PageHeader title={t('messages.push.title')} subtitle={allowed && t('messages.push.subtitle')} />
      {allowed ? (
        <>
          <PushDeviceCard />
          <NotificationHistory />
        </>
      ) : (
        <OwnerOnlyNotice sub={t('messages.push.noAccess')} />
      )}
    </>
  );
}

function NotificationHistory() {
  const t = useT();
  const history = useInfiniteQuery(notificationsQuery);
  // Invalidating an infinite query reads its loaded pages again, so a new entry appears at once
  // and the pages already opened stay open.
  useInvalidateOnSocketEvents({ 'owner.notify': [notificationsQuery.queryKey] });
  // Each page is an array, and flat() joins them into one list. The button is disabled during a
  // fetch, so a second click does not ask again.
  return (
    <SectionCard title={t('messages.push.history')} flush>
      <Loaded query={history}>
        {({ pages }) => (
          <>
            {pages.flat().length === 0 && <EmptyState title={t('messages.push.empty')} />}
            {pages.flat().map((alert) => (
              <NotificationRow key={alert.id} {...alert} />
            ))}
            {history.hasNextPage && (
              <Button fullWidth disabled={history.isFetchingNextPage} onClick={() => void history.fetchNextPage()}>
                {t('common.showMore')}
              </Button>
            )}
          </>
        )}
      </Loaded>
    </SectionCard>
  );
}

function NotificationRow({ topic, title, body, createdAt }: OwnerNotification) {
  const t = useT();
  // The check comes before the lookup, so an unknown topic gives false and no button. A route of
  // '/notifications' gets none either.
  const route = isPushTopic(topic) && TOPIC_ROUTE[topic];
  // An unknown topic gets the general label, not a missing translation key.
  const label = t(isPushTopic(topic) ? `messages.push.topics.${topic}` : 'messages.push.topicOther');
  return (
    <ActionRow
      title={
        <TitleWithChips title={title}>
          <ToneChip label={label} tone="accent" />
        </TitleWithChips>
      }
      sub={<TwoLines main={body} sub={formatDateTime(createdAt)} />}
    >
      {route && route !== '/notifications' && (
        <Button component={Link} to={route}>
          {t('common.open')}
        </Button>
      )}
    </ActionRow>
  );
}
