/*
 * The list of repair jobs, with tabs, counts and a ticket search. The tab and the search text live
 * in the address, and together they choose the filter of the list query, while a separate summary
 * query supplies the counts and tells whether the repair line is on. A search takes the place of
 * the tabs for as long as it has text. When the line is off, the page stays open for jobs that
 * exist but offers no way to add one.
 */
import type { RepairJob, RepairListFilter, RepairSummary } from '@mirvo/domain/api/repair.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { isRepairOpen } from '@mirvo/domain/repair.ts';
import Alert from '@mui/material/Alert';
import Button from '@mui/material/Button';
import { useQuery } from '@tanstack/react-query';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { repairSummaryQuery } from '#topics/repair/api.ts';
import { repairItemText, repairServiceLabel } from '#topics/repair/repairLabels.ts';
import { RepairStatusChip } from '#topics/repair/RepairStatusChip.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { useAddressChoice, useAddressFilter } from '#ui/address.ts';
import { FilterChips, type FilterOption } from '#ui/FilterChips.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { repairListQuery, useFollowRepairChanges } from './api.ts';
import { RepairOffPage } from './RepairOffPage.tsx';
import { TicketSearch } from './TicketSearch.tsx';

/**
 * OVERDUE and UNCLAIMED are not job statuses but lists of their own. The functions below must deal
 * with these two first, before they use a tab as a status.
 */
const REPAIR_LIST_TABS = ['RECEIVED', 'IN_WORK', 'READY', 'OVERDUE', 'UNCLAIMED', 'DELIVERED', 'CANCELLED'] as const;
type Tab = (typeof REPAIR_LIST_TABS)[number];

function filterOf(tab: Tab): RepairListFilter {
  if (tab === 'OVERDUE') return { list: 'overdue', pageSize: 200 };
  if (tab === 'UNCLAIMED') return { list: 'unclaimed', pageSize: 200 };
  return { status: tab, pageSize: 100 };
}

/** Closed jobs only ever grow in number, so their tabs show no count. */
function countOf(tab: Tab, { overdue, unclaimed, counts }: RepairSummary): number | null {
  if (tab === 'OVERDUE') return overdue;
  if (tab === 'UNCLAIMED') return unclaimed;
  // Null leaves a tab without a number, which differs from 0, a known count of no jobs.
  return isRepairOpen(tab) ? counts[tab] : null;
}

export function RepairJobsPage() {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [tab, setTab] = useAddressChoice('tab', REPAIR_LIST_TABS, 'RECEIVED');
  const [{ q }, setSearch] = useAddressFilter({ q: '' });
  const summary = useQuery(repairSummaryQuery).data;
  // A search sends only its text, without the status of the tab, so it is not held to the tab last
  // chosen. Clearing the text brings that tab back, as the address still holds it.
  const list = useQuery(repairListQuery(q ? { q, pageSize: 100 } : filterOf(tab)));
  // Has to stay above the early return below, because React needs the same hooks in the same order
  // on each render.
  useFollowRepairChanges();

  // Compared with false because the summary is undefined until it has loaded. Until then the page
  // acts as if the line were on.
  const lineOff = summary?.lineOn === false;
  // The whole page gives way only when each count is 0. With one job left, say READY at 1, the
  // list stays and a notice is shown above it.
  if (lineOff && Object.values(summary.counts).every((count) => count === 0))
    return <RepairOffPage title={t('repair.title')} />;
  const tabs = REPAIR_LIST_TABS.map((value): FilterOption<Tab> => ({
    value,
    label: t(`repair.tab.${value}`),
    count: summary && countOf(value, summary),
    tone: value === 'OVERDUE' ? 'error' : undefined,
  }));

  return (
    <>
      <PageHeader
        title={t('repair.title')}
        subtitle={summary && summary.dueToday > 0 && t('repair.dueToday', { count: summary.dueToday })}
        actions={
          !lineOff &&
          can('repair', 'create') && <AddButton label={t('repair.new')} variant="contained" to="/repair/new" />
        }
      />
      {lineOff && <OpenJobsNotice />}
      <TicketSearch value={q} onChange={(text) => setSearch({ q: text })} />
      {!q && <FilterChips value={tab} onChange={setTab} options={tabs} />}
      {!q && tab === 'UNCLAIMED' && summary && (
        <Hint spaced>{t('repair.unclaimedHelp', { days: summary.unclaimedDays })}</Hint>
      )}
      <Loaded query={list}>
        {({ rows }) => (
          <ListCard empty={t(q ? 'repair.noMatch' : 'repair.empty')}>
            {rows.map((job) => (
              <JobRow key={job.id} job={job} />
            ))}
          </ListCard>
        )}
      </Loaded>
    </>
  );
}

function OpenJobsNotice() {
  const t = useT();
  // False for a user without the settings right, who then sees the notice without a button.
  const openSettings = useCurrentStaffRights().can('settings') && (
    <Button color="inherit" size="small" component={Link} to="/settings?tab=lines">
      {t('crm.openSettings')}
    </Button>
  );
  return (
    <Alert severity="info" action={openSettings} sx={{ mb: 2 }}>
      {t('repair.lineOff.openJobs')}
    </Alert>
  );
}

/**
 * An overdue job that is also unclaimed takes the red tone but shows both chips.
 */
function JobRow({ job }: { job: RepairJob }) {
  const t = useT();
  // Set once the job is delivered or cancelled. The right side then shows the total and this date
  // in place of what is left to pay and when the job is due.
  const closedOn = job.deliveredDate ?? job.cancelledDate;
  // A balance below zero shows as 0: with -50 the row reads nothing to pay. A job under warranty
  // shows the no charge text whatever its balance is.
  const toPay = job.underWarranty ? t('repair.noCharge') : formatRupees(Math.max(0, job.balance));
  // Without a promised date the line under the amount says what the amount is.
  const due = job.promisedDate ? t('repair.by', { date: formatDate(job.promisedDate) }) : t('repair.balance');
  return (
    <ListRow
      to={path`/repair/${job.id}`}
      tone={job.overdue ? 'error' : job.unclaimed ? 'warning' : undefined}
      title={joinParts(job.number, job.customerName || t('repair.walkIn'))}
      sub={[repairItemText(job), job.services.map(repairServiceLabel).join(', ')].filter(Boolean).join(' — ')}
      chips={
        <>
          <RepairStatusChip status={job.status} />
          {job.overdue && <ToneChip tone="error" label={t('repair.overdue')} />}
          {job.unclaimed && <ToneChip tone="warning" label={t('repair.waitingDays', { count: job.readyDays ?? 0 })} />}
          {job.underWarranty && <ToneChip tone="info" label={t('repair.warranty')} />}
          {job.assignedName && <ToneChip label={job.assignedName} />}
        </>
      }
      right={closedOn ? formatRupees(job.total) : toPay}
      rightSub={closedOn ? formatDate(closedOn) : due}
    />
  );
}
