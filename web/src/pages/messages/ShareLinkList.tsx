import { useQueryClient } from '@tanstack/react-query';
import { memo, useState } from 'react';
import { openLinkOrNavigate } from '#platform/links.ts';
import { useT } from '#platform/messages.ts';
import { markMessageShared } from '#topics/whatsapp/api.ts';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { ActionRow } from '#ui/ActionRow.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ShowMore } from '#ui/ShowMore.tsx';
import { useShownPart } from '#ui/shownPart.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { useStable } from '#ui/useStable.ts';
import { MESSAGE_LOG } from './api.ts';

const LINKS_AT_A_TIME = 100;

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

/**
 * Opens a prepared message in WhatsApp and notes that in the log. If the note is lost, it can be sent again from there.
 * An offer's own list, which can hold thousands, knows what was opened in it, and is read again only when it next opens.
 */
export function useOpenShareLink() {
  const queryClient = useQueryClient();
  return (link: string, logId: string | null | undefined) => {
    openLinkOrNavigate(link);
    if (!logId) return;
    markMessageShared(logId)
      .then(() => queryClient.invalidateQueries({ queryKey: MESSAGE_LOG }))
      .catch(() => undefined);
  };
}

/** Messages that a person sends one by one. */
export function ShareLinkList({ items }: { items: readonly ShareLinkItem[] }) {
  const t = useT();
  const openShareLink = useOpenShareLink();
  const [openedHere, setOpenedHere] = useState<ReadonlySet<string>>(new Set());
  const part = useShownPart(items.length, LINKS_AT_A_TIME);
  const open = useStable((key: string, waLink: string, logId: ShareLinkItem['logId']) => {
    openShareLink(waLink, logId);
    setOpenedHere(new Set(openedHere).add(key));
  });
  if (items.length === 0) return null;
  const isOpened = ({ key, done }: ShareLinkItem) => done || openedHere.has(key);

  return (
    <>
      <Hint>
        {t('messages.share.left', {
          count: items.filter((item) => item.waLink && !isOpened(item)).length,
          total: items.length,
        })}
      </Hint>
      <ListCard>
        {items.slice(0, part.shown).map((item) => (
          <ShareLink
            key={item.key}
            id={item.key}
            title={item.name || item.phone}
            sub={joinParts(item.name && item.phone, item.sub)}
            waLink={item.waLink}
            logId={item.logId}
            opened={isOpened(item)}
            onOpen={open}
          />
        ))}
        <ShowMore part={part} />
      </ListCard>
    </>
  );
}

interface ShareLinkProps extends Pick<ShareLinkItem, 'waLink' | 'logId'> {
  id: string;
  title: string;
  sub: string;
  opened: boolean;
  onOpen: (id: string, waLink: string, logId: ShareLinkItem['logId']) => void;
}

const ShareLink = memo(function ShareLink({ id, title, sub, waLink, logId, opened, onOpen }: ShareLinkProps) {
  const t = useT();
  return (
    <ActionRow title={title} sub={sub}>
      {opened && <ToneChip label={t('messages.share.opened')} tone="success" />}
      <WhatsAppButton
        variant={opened ? 'outlined' : 'contained'}
        label={t(opened ? 'messages.share.again' : 'messages.share.send')}
        disabled={!waLink}
        onClick={() => waLink && onOpen(id, waLink, logId)}
      />
    </ActionRow>
  );
});
