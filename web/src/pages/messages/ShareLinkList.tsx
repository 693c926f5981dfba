import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { openLinkOrNavigate } from '#platform/links.ts';
import { useT } from '#platform/messages.ts';
import { markMessageShared } from '#topics/whatsapp/api.ts';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { ActionRow } from '#ui/ActionRow.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { MESSAGE_LOG } from './api.ts';

export interface ShareLinkItem {
  key: string;
  logId?: string | null;
  name?: string | null;
  /** As it is to be shown. */
  phone: string;
  sub?: string;
  waLink?: string | null;
  /** Opened before this list was shown. */
  done?: boolean;
}

/** Opens a prepared message in WhatsApp and notes that in the log. If the note is lost, it can be sent again from there. */
export function useOpenShareLink() {
  const queryClient = useQueryClient();
  return (link: string, logId: string | null | undefined) => {
    openLinkOrNavigate(link);
    if (!logId) return;
    markMessageShared(logId)
      .then(() =>
        Promise.all(
          [MESSAGE_LOG, ['messaging', 'broadcast']].map((queryKey) => queryClient.invalidateQueries({ queryKey })),
        ),
      )
      .catch(() => undefined);
  };
}

/** Messages that a person sends one by one. */
export function ShareLinkList({ items }: { items: readonly ShareLinkItem[] }) {
  const t = useT();
  const openShareLink = useOpenShareLink();
  const [openedHere, setOpenedHere] = useState<ReadonlySet<string>>(new Set());
  if (items.length === 0) return null;
  const isOpened = ({ key, done }: ShareLinkItem) => done || openedHere.has(key);

  function open({ key, waLink, logId }: ShareLinkItem) {
    if (!waLink) return;
    openShareLink(waLink, logId);
    setOpenedHere(new Set(openedHere).add(key));
  }

  return (
    <>
      <Hint>
        {t('messages.share.left', { count: items.filter((item) => !isOpened(item)).length, total: items.length })}
      </Hint>
      <ListCard>
        {items.map((item) => (
          <ActionRow key={item.key} title={item.name || item.phone} sub={joinParts(item.name && item.phone, item.sub)}>
            {isOpened(item) && <ToneChip label={t('messages.share.opened')} tone="success" />}
            <WhatsAppButton
              variant={isOpened(item) ? 'outlined' : 'contained'}
              label={t(isOpened(item) ? 'messages.share.again' : 'messages.share.send')}
              disabled={!item.waLink}
              onClick={() => open(item)}
            />
          </ActionRow>
        ))}
      </ListCard>
    </>
  );
}
