/*
 * Lists the customers who owe udhaar, with totals, search, due-date filters and actions on the
 * rows. UdhaarPage loads the list and hands it to UdhaarOverview, which keeps search, bucket and
 * sort in one address-backed view. Totals and chip counts are taken from the unfiltered rows,
 * while the list itself goes through shownUdhaarRows. A row can open the receipt dialog or send a
 * reminder, and the dialogs for both are placed once at the end.
 */
import type { UdhaarRow } from '@mirvo/domain/api/customerMoney.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useInvalidateOnSocketEvents } from '#platform/socket.ts';
import { useToday } from '#platform/today.ts';
import { WhatsAppAction } from '#topics/whatsapp/WhatsAppButton.tsx';
import { ActionRow } from '#ui/ActionRow.tsx';
import { useAddressFilter } from '#ui/address.ts';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { ListCard } from '#ui/ListCard.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SearchBox } from '#ui/SearchBox.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { udhaarListQuery } from '../api.ts';
import { useMakeCustomerMoneyActions } from '../money/useMakeCustomerMoneyActions.tsx';
import { useMakeUdhaarReminder } from '../money/useMakeUdhaarReminder.ts';
import { shownUdhaarRows, udhaarBucket, type UdhaarBucket, type UdhaarView } from './udhaarList.ts';

const owed = (rows: readonly UdhaarRow[]) => sumOf(rows, ({ balance }) => balance);

/**
 * Rows without a customer are dropped before anything is counted, since a shown row needs the
 * customer's id for its key and link.
 */
export function UdhaarPage() {
  const t = useT();
  const list = useQuery(udhaarListQuery);
  // A bill created or cancelled elsewhere invalidates the queries under 'udhaar', so the open page
  // can follow it.
  useInvalidateOnSocketEvents({ 'invoice.created': [['udhaar']], 'invoice.cancelled': [['udhaar']] });
  return (
    <>
      <PageHeader title={t('customers.udhaar.title')} subtitle={t('customers.udhaar.subtitle')} />
      <Loaded query={list}>{(all) => <UdhaarOverview rows={all.filter((row) => row.customer)} />}</Loaded>
    </>
  );
}

function UdhaarOverview({ rows }: { rows: readonly UdhaarRow[] }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // setView takes just the changed part, such as { bucket: 'OVERDUE' }. LATER is not offered as a
  // choice, so rows due in more than seven days are listed when no bucket is picked.
  const [view, setView] = useAddressFilter<UdhaarView>(
    { search: '', bucket: '', sort: 'amount' },
    { bucket: ['OVERDUE', 'WEEK', 'NODUE'], sort: ['amount', 'due'] },
  );
  // Called here and not per row, so the rows share one set of dialogs. A row starts a receipt with
  // its balance as UDHAAR and zeros for the rest, which is enough because a RECEIPT takes its
  // limit from UDHAAR alone.
  const money = useMakeCustomerMoneyActions();
  const reminder = useMakeUdhaarReminder();

  // One value for all the bucket calls, so the cards, chips, row tones and DueChip agree on what
  // is overdue.
  const today = useToday();
  // The counts ignore the search text. They need not add up to the total: 10 rows with 3 OVERDUE,
  // 2 WEEK and 1 NODUE leave 4 that are LATER.
  const inBucket = (bucket: UdhaarBucket) => rows.filter(({ dueDate }) => udhaarBucket(dueDate, today) === bucket);
  const overdue = inBucket('OVERDUE');

  // The empty text says no match when the filters hide existing rows, and none when there are no
  // rows at all. The remind button needs both the right and a phone number.
  return (
    <>
      <StatGrid>
        <StatCard
          label={t('customers.udhaar.totalDue')}
          value={formatRupees(owed(rows))}
          sub={t('customers.udhaar.customers', { count: rows.length })}
          tone="error"
        />
        <StatCard
          label={t('customers.udhaar.overdue')}
          value={formatRupees(owed(overdue))}
          sub={t('customers.udhaar.customers', { count: overdue.length })}
          tone={overdue.length > 0 ? 'error' : 'default'}
          onClick={() => setView({ bucket: 'OVERDUE' })}
        />
      </StatGrid>
      <FilterBar>
        <SearchBox
          delay={0}
          placeholder={t('customers.searchHint')}
          value={view.search}
          onChange={(search) => setView({ search })}
        />
        <ToggleChoice
          value={view.sort}
          onChange={(sort) => setView({ sort })}
          options={[
            { value: 'amount', label: t('customers.udhaar.sortAmount') },
            { value: 'due', label: t('customers.udhaar.sortDue') },
          ]}
        />
      </FilterBar>
      <FilterChips<UdhaarView['bucket']>
        value={view.bucket}
        onChange={(bucket) => setView({ bucket })}
        options={[
          { value: '', label: t('common.all'), count: rows.length },
          { value: 'OVERDUE', label: t('customers.udhaar.overdue'), count: overdue.length, tone: 'error' },
          { value: 'WEEK', label: t('customers.udhaar.dueWeek'), count: inBucket('WEEK').length },
          { value: 'NODUE', label: t('customers.udhaar.noDue'), count: inBucket('NODUE').length },
        ]}
      />
      <ListCard empty={t(rows.length > 0 ? 'customers.noMatch' : 'customers.udhaar.none')}>
        {shownUdhaarRows(rows, view, today).map(({ customer, balance, dueDate, lastDate }) => (
          <ActionRow
            key={customer.id}
            to={path`/customers/${customer.id}?tab=ledger`}
            tone={udhaarBucket(dueDate, today) === 'OVERDUE' ? 'error' : undefined}
            title={customer.name}
            sub={joinParts(customer.phone, customer.city)}
            chips={
              <>
                {dueDate && <DueChip dueDate={dueDate} today={today} />}
                <Typography variant="caption" color="textSecondary" sx={{ alignSelf: 'center' }}>
                  {t('customers.udhaar.lastEntry', { date: formatDate(lastDate) })}
                </Typography>
              </>
            }
          >
            <MoneyText value={balance} bold color={THEME_COLOURS.alert} />
            {reminder.canRemind && customer.phone && (
              <WhatsAppAction
                label={t('customers.udhaar.remind')}
                onClick={() => reminder.remind(customer, balance, dueDate)}
              />
            )}
            {can('udhaar', 'create') && (
              <Button
                variant="contained"
                onClick={() => money.start('RECEIPT', customer, { UDHAAR: balance, ADVANCE: 0, CREDIT_NOTE: 0 })}
              >
                {t('customers.money.receiveShort')}
              </Button>
            )}
          </ActionRow>
        ))}
      </ListCard>
      {money.dialogs}
      {reminder.dialog}
    </>
  );
}

/**
 * Expects a due date, so the caller leaves the chip out when there is none; that keeps NODUE from
 * reaching the last return.
 */
function DueChip({ dueDate, today }: { dueDate: string; today: string }) {
  const t = useT();
  const bucket = udhaarBucket(dueDate, today);
  // The earlier day goes first: due on the 1st with today the 4th gives 3 days late.
  if (bucket === 'OVERDUE')
    return <ToneChip tone="error" label={t('customers.udhaar.lateDays', { count: daysBetween(dueDate, today) })} />;
  // WEEK or LATER is left here; udhaar due today counts as WEEK and gets the warning tone.
  return (
    <ToneChip
      tone={bucket === 'WEEK' ? 'warning' : 'default'}
      label={t('customers.udhaar.dueOn', { date: formatDate(dueDate) })}
    />
  );
}
