/*
 * Shows the log of customer messages page by page, with filters for period, type, status and phone
 * number. The filters and the page number live in one form object that goes straight into the
 * query, so a change to either asks for a different result. Rows can be unfolded to read the
 * message text, one at a time, and a message that waits to be shared by hand offers a button for
 * it.
 */
import type { MessageLogEntry } from '@mirvo/domain/api/messages.ts';
import { MESSAGE_TEMPLATE_KINDS } from '@mirvo/domain/messageTemplate.ts';
import type { MessageStatus } from '@mirvo/domain/messaging.ts';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { tOr, useT } from '#platform/messages.ts';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { ActionRow } from '#ui/ActionRow.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDateTime, joinParts } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { Pager } from '#ui/Pager.tsx';
import { PeriodFilter } from '#ui/PeriodFilter.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { TitleWithChips } from '#ui/TitleWithChips.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Tone } from '#ui/tones.ts';
import { useForm } from '#ui/useForm.ts';
import { MESSAGE_LOG_PAGE_SIZE, messageLogQuery } from './api.ts';
import { formatMobile, templateKindLabel } from './labels.ts';
import { useOpenShareLink } from './ShareLinkList.tsx';

/**
 * The status choices on offer: `key` picks the label and `status` is the filter value itself. One
 * choice may cover several statuses joined by a comma, as `sent` does with SENT and MOCK_SENT.
 * PENDING has no choice of its own, so such messages show up just when no status is chosen.
 */
const MESSAGE_LOG_FILTERS = [
  { key: 'toSend', status: 'SHARE_LINK' },
  { key: 'shared', status: 'SHARED' },
  { key: 'sent', status: 'SENT,MOCK_SENT' },
  { key: 'skipped', status: 'SKIPPED' },
  { key: 'failed', status: 'FAILED' },
] as const;

/**
 * Typed as a full record, so a status added to `MessageStatus` won't compile until it has a tone
 * here.
 */
const MESSAGE_STATUS_TONE: Record<MessageStatus, Tone> = {
  PENDING: 'default',
  SENT: 'success',
  MOCK_SENT: 'info',
  SHARE_LINK: 'warning',
  SHARED: 'success',
  SKIPPED: 'default',
  FAILED: 'error',
};

export function MessageLogTab() {
  const t = useT();
  const { values: filter, set } = useForm({ from: '', to: '', template: '', status: '', q: '', page: 1 });
  const log = useQuery(messageLogQuery(filter));
  // One id rather than a flag per row, so opening a row closes the one before it.
  const [openId, setOpenId] = useState<string | null>(null);
  // Builds the value and change handler for one filter. The page is left out of the allowed names
  // because it must be set by itself, without the reset below.
  const field = (name: Exclude<keyof typeof filter, 'page'>) => ({
    value: filter[name],
    // Back to the first page in the same step: someone on page 4 who narrows the list to one page
    // would otherwise look at an empty one.
    onChange: (value: string) => set({ [name]: value, page: 1 }),
  });
  const statuses = MESSAGE_LOG_FILTERS.map(({ key, status }) => ({
    value: status,
    label: t(`messages.logs.filter.${key}`),
  }));

  // The period sets its dates and the first page together, for the same reason as the other
  // filters. The pager changes the page alone and leaves the filters as they are.
  return (
    <>
      <FilterBar>
        <PeriodFilter value={filter} onChange={(period) => set({ ...period, page: 1 })} />
        <OptionSelect<string>
          label={t('messages.logs.type')}
          options={withEmpty(t('common.all'), toOptions(MESSAGE_TEMPLATE_KINDS, templateKindLabel))}
          {...field('template')}
        />
        <OptionSelect<string>
          label={t('common.status')}
          options={withEmpty(t('common.all'), statuses)}
          {...field('status')}
        />
        <SearchBox label={t('messages.logs.searchPhone')} inputMode="tel" {...field('q')} />
      </FilterBar>
      <Loaded query={log}>
        {({ rows, total }) => (
          <>
            <ListCard empty={t('messages.logs.empty')}>
              {rows.map((entry) => (
                <LogRow
                  key={entry.id}
                  entry={entry}
                  open={entry.id === openId}
                  onToggle={() => setOpenId(entry.id === openId ? null : entry.id)}
                />
              ))}
            </ListCard>
            <Pager
              page={filter.page}
              total={total}
              pageSize={MESSAGE_LOG_PAGE_SIZE}
              onChange={(page) => set({ page })}
            />
          </>
        )}
      </Loaded>
    </>
  );
}

/**
 * The row itself unfolds the text, and the parent decides which row is open, so this component
 * keeps no state of its own for it.
 */
function LogRow({ entry, open, onToggle }: { entry: MessageLogEntry; open: boolean; onToggle: () => void }) {
  const t = useT();
  const openShareLink = useOpenShareLink();
  const { id, customerName, status, waLink } = entry;
  // Heads the row when the customer has no name. With a name it moves to the line below, so the
  // number is never shown twice.
  const phone = formatMobile(entry.phone);
  // The button needs both the SHARE_LINK status and a link; once the status has moved on, it goes
  // away. The reason is looked up with a blank fallback, so an entry without a known reason adds
  // no raw key. `pre-wrap` keeps the line breaks of the message, and `anywhere` lets long links
  // wrap.
  return (
    <>
      <ActionRow
        title={
          <TitleWithChips title={customerName || phone}>
            <ToneChip label={t(`messages.status.${status}`)} tone={MESSAGE_STATUS_TONE[status]} />
          </TitleWithChips>
        }
        sub={joinParts(
          templateKindLabel(entry.template),
          formatDateTime(entry.createdAt),
          customerName && phone,
          tOr(`messages.reasons.${entry.reason}`, ''),
        )}
        onClick={onToggle}
      >
        {status === 'SHARE_LINK' && waLink && (
          <WhatsAppButton label={t('messages.share.send')} onClick={() => openShareLink(waLink, id)} />
        )}
      </ActionRow>
      {open && (
        <Typography
          variant="body2"
          sx={{ p: 2, bgcolor: 'background.default', whiteSpace: 'pre-wrap', overflowWrap: 'anywhere' }}
        >
          {entry.text}
        </Typography>
      )}
    </>
  );
}
