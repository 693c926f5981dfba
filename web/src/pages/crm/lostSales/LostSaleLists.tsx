/*
 * Shows lost sales in two lists: a log filtered by dates, status and reason, and the requests
 * whose size is back in stock, with buttons to tell the customer. Both build their titles with
 * useLostSaleTitle and change records through useRowAction, whose refresh of the lost-sales
 * queries brings the lists up to date. Sending a message is left to the caller; only a message
 * that was sent marks the request as informed.
 */
import type { SizeBackEntry } from '@mirvo/domain/api/lostSales.ts';
import type { MessageSendRequest } from '@mirvo/domain/api/messages.ts';
import type { LostSale } from '@mirvo/domain/api/sales.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { LOST_SALE_REASONS, LOST_SALE_STATUSES, SHOWN_ARTICLES } from '@mirvo/domain/lostSales.ts';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { namedSize } from '#topics/footwear/labels.ts';
import { WhatsAppButton } from '#topics/whatsapp/WhatsAppButton.tsx';
import { ActionRow } from '#ui/ActionRow.tsx';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { DateRangeChips } from '#ui/DateRangeChips.tsx';
import { EmptyState } from '#ui/EmptyState.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Form } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { closeLostSale, lostSaleLogQuery, markLostSaleInformed, sizeBackQuery, type LostSaleState } from './api.ts';

/**
 * Keyed by the stored status; as const keeps the tones as literal types instead of plain strings.
 */
const STATUS_TONES = { OPEN: 'warning', INFORMED: 'success', CLOSED: 'default' } as const;

/**
 * An empty result is useful here: it makes the title fall back to the category or brand.
 */
function lostSalePairText({ articleNo, articleText, colour }: LostSale): string {
  return describePair({ articleNo, articleName: articleText, colour });
}

/** Whoever tells the customer judges whether that is what was asked for. */
const articlesText = (cameIn: NonNullable<SizeBackEntry['cameIn']>) =>
  joinParts(
    ...cameIn.slice(0, SHOWN_ARTICLES).map(({ articleNo, name }) => describePair({ articleNo, articleName: name })),
    cameIn.length > SHOWN_ARTICLES && '…',
  );

/**
 * Returns a function because hooks can't be called inside the loops that draw the rows. The title
 * takes the first that is known of article, category and brand, or else says that any article will
 * do, and then adds the size if one was asked for.
 */
function useLostSaleTitle(): (lost: LostSale) => string {
  const t = useT();
  const { categoryName, brandName } = useLookupMasters();
  return (lost) =>
    joinParts(
      lostSalePairText(lost) || categoryName(lost.categoryId) || brandName(lost.brandId) || t('crm.lost.anyArticle'),
      lost.size && namedSize(lost.size),
    );
}

/**
 * The server call is passed in as a function, so closing and marking as informed share one
 * posting. Its busy flag therefore disables the action buttons of all rows in the list, not just
 * the one pressed.
 */
function useRowAction() {
  const t = useT();
  return usePosting((action: () => Promise<unknown>) => action(), {
    success: t('common.saved'),
    refresh: [['lost-sales']],
  });
}

interface LogProps {
  /**
   * Held by the caller, so the chosen status and reason aren't lost when this list is unmounted.
   */
  filter: Form<LostSaleState>;
  range: DateRange;
  onRangeChange: (range: DateRange) => void;
  /**
   * Hides the close button when false; the log itself stays readable.
   */
  mayAct: boolean;
}

export function LostSaleLog({ filter, range, onRangeChange, mayAct }: LogProps) {
  const t = useT();
  // Range and filter values go into one flat object, so a change to either asks for a different
  // log.
  const log = useQuery(lostSaleLogQuery({ ...range, ...filter.values }));
  const titleOf = useLostSaleTitle();
  const action = useRowAction();
  // The status matters only where the customer wanted to be told, so other records show just their
  // reason. Closing is offered while such a request is still OPEN; once it is INFORMED or CLOSED
  // only the chip remains. The empty choice in both selects stands for all.
  return (
    <>
      <FilterBar>
        <DateRangeChips value={range} onChange={onRangeChange} />
        <OptionSelect
          label={t('common.status')}
          options={withEmpty(
            t('common.all'),
            toOptions(LOST_SALE_STATUSES, (each) => t(`crm.lostStatus.${each}`)),
          )}
          {...filter.field('status')}
        />
        <OptionSelect
          label={t('common.reason')}
          options={withEmpty(
            t('common.all'),
            toOptions(LOST_SALE_REASONS, (each) => t(`crm.lostReason.${each}`)),
          )}
          {...filter.field('reason')}
        />
      </FilterBar>
      <Loaded query={log}>
        {(records) => (
          <ListCard empty={<EmptyState title={t('crm.lost.empty')} sub={t('crm.lost.emptyHelp')} />}>
            {records.map((lost) => (
              <ListRow
                key={lost.id}
                title={titleOf(lost)}
                sub={joinParts(lost.customerName, lost.customerPhone, lost.note, lost.staffName)}
                rightSub={formatDate(lost.date)}
                chips={
                  <ButtonRow>
                    <ToneChip label={t(`crm.lostReason.${lost.reason}`)} tone="accent" />
                    {lost.wantsAlert && (
                      <ToneChip label={t(`crm.lostStatus.${lost.status}`)} tone={STATUS_TONES[lost.status]} />
                    )}
                    {mayAct && lost.wantsAlert && lost.status === 'OPEN' && (
                      <Button
                        size="small"
                        disabled={action.busy}
                        onClick={() => void action.run(() => closeLostSale(lost.id))}
                      >
                        {t('crm.lost.close')}
                      </Button>
                    )}
                  </ButtonRow>
                }
              />
            ))}
          </ListCard>
        )}
      </Loaded>
    </>
  );
}

/**
 * Lists waiting customers whose size can now be offered. It takes no date range, since an old
 * request counts as much as a recent one once the size is there.
 */
export function SizeBackList({
  mayAct,
  send,
}: {
  mayAct: boolean;
  /**
   * Resolves to true when the message was sent; anything else leaves the request waiting.
   */
  send: (request: MessageSendRequest) => Promise<boolean>;
}) {
  const t = useT();
  const list = useQuery(sizeBackQuery);
  const titleOf = useLostSaleTitle();
  const action = useRowAction();
  // Shared by the WhatsApp button, after a successful send, and by the button for customers who
  // were told in some other way.
  const markTold = (id: string) => action.run(() => markLostSaleInformed(id));
  // The articles that came in are named only when the request had no article number; otherwise the
  // title already says which one it is. The send is awaited before markTold, because marking first
  // would record a customer as informed even if the message never went. Closing ends the request
  // without recording that anyone was told.
  return (
    <Loaded query={list}>
      {(entries) => (
        <ListCard empty={<EmptyState title={t('crm.lost.backEmpty')} sub={t('crm.lost.backHelp')} />}>
          {entries.map((entry) => (
            <ActionRow
              key={entry.id}
              title={titleOf(entry)}
              sub={joinParts(
                entry.customerName,
                entry.customerPhone,
                t('crm.lost.askedOn', { date: formatDate(entry.date) }),
              )}
              chips={
                <>
                  <ToneChip label={t('crm.lost.inStock', { count: entry.inStock })} tone="success" />
                  {!entry.articleNo && entry.cameIn && <ToneChip label={articlesText(entry.cameIn)} />}
                </>
              }
            >
              {mayAct && (
                <>
                  <WhatsAppButton
                    label={t('crm.lost.tell')}
                    disabled={action.busy}
                    onClick={async () => (await send(entry.messageParams)) && markTold(entry.id)}
                  />
                  <Button disabled={action.busy} onClick={() => void markTold(entry.id)}>
                    {t('crm.lost.markInformed')}
                  </Button>
                  <Button disabled={action.busy} onClick={() => void action.run(() => closeLostSale(entry.id))}>
                    {t('crm.lost.close')}
                  </Button>
                </>
              )}
            </ActionRow>
          ))}
        </ListCard>
      )}
    </Loaded>
  );
}
