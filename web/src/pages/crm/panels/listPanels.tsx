/*
 * Shows a customer's special orders, claims and repair jobs as three panels built alike. Each
 * checks the staff member's rights, runs its query only if they allow it, and maps the rows into
 * `ListRow`s inside `CustomerPanelFrame`. The rows stay undefined until data arrives, which the
 * frame relies on to tell loading from an empty list. What can be started from a panel depends on
 * a separate 'create' right.
 */
import type { RepairJob } from '@mirvo/domain/api/repair.ts';
import { isSpecialOrderOpen } from '@mirvo/domain/crm.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { ClaimStatusChip } from '#topics/claims/ClaimChips.tsx';
import { describePair } from '#topics/footwear/describePair.ts';
import { repairItemText } from '#topics/repair/repairLabels.ts';
import { RepairStatusChip } from '#topics/repair/RepairStatusChip.tsx';
import { AddButton } from '#ui/AddButton.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { customerOrdersQuery } from '../specialOrders/api.ts';
import { OrderStatusChip } from '../specialOrders/OrderStatus.tsx';
import { customerClaimsQuery, customerRepairsQuery } from './api.ts';
import { CustomerPanelFrame } from './CustomerPanelFrame.tsx';

interface Props {
  customerId: string;
}

function NewButton({ to, label }: { to: string; label: string }) {
  return <AddButton label={label} size="small" variant="outlined" to={to} />;
}

export function CustomerSpecialOrdersPanel({ customerId }: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // The query is switched off without the right, so no request goes out that the panel could not
  // show; the frame gets the same check and puts up the no-access hint.
  const list = useQuery({ ...customerOrdersQuery(customerId), enabled: can('billing') });
  // With the right to view but not to create, this is false, and the frame then leaves out the
  // action row.
  const action = can('billing', 'create') && (
    <NewButton to={path`/special-orders/new?customerId=${customerId}`} label={t('crm.orders.new')} />
  );
  return (
    <CustomerPanelFrame allowed={can('billing')} query={list} action={action}>
      {list.data?.orders.map(({ id, number, item, expectedDate, status, inStockNow, total, balance }) => {
        // It is 0 before a price is agreed. Not every server says it here.
        const isDue = total !== 0 && isSpecialOrderOpen(status);
        // The stock chip is left out once the order has arrived, as the status chip already says
        // so. The amount is shown only while something is due, and an overpaid order, say a
        // balance of -200, reads as 0 rather than as a negative sum.
        return (
          <ListRow
            key={id}
            to={path`/special-orders/${id}`}
            title={joinParts(number, item)}
            sub={expectedDate && t('crm.orders.by', { date: formatDate(expectedDate) })}
            chips={
              <>
                <OrderStatusChip status={status} />
                {inStockNow && status !== 'ARRIVED' && <ToneChip label={t('crm.orders.inStockNow')} tone="success" />}
              </>
            }
            right={isDue && formatRupees(Math.max(0, balance), 0)}
            rightSub={isDue && t('crm.orders.balance')}
          />
        );
      })}
    </CustomerPanelFrame>
  );
}

/**
 * Viewing and creating are checked apart, so someone with the plain 'claims' right sees the rows
 * without the button for a new one.
 */
export function CustomerClaimsPanel({ customerId }: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const list = useQuery({ ...customerClaimsQuery(customerId), enabled: can('claims') });
  return (
    <CustomerPanelFrame
      allowed={can('claims')}
      query={list}
      action={can('claims', 'create') && <NewButton to="/claims/new" label={t('claims.new')} />}
    >
      {list.data?.rows.map((claim) => (
        <ListRow
          key={claim.id}
          to={path`/claims/${claim.id}`}
          title={joinParts(claim.number, describePair(claim))}
          sub={t(`claims.defect.${claim.defectType}`)}
          chips={<ClaimStatusChip status={claim.customerStatus} resolution={claim.resolution} />}
          rightSub={formatDate(claim.date)}
        />
      ))}
    </CustomerPanelFrame>
  );
}

export function CustomerRepairJobsPanel({ customerId }: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Has three states: true, false, and undefined while the shop's lines are not known. The strict
  // comparison with false below depends on this.
  const lineOn = useCurrentShopLines()?.repair;
  const list = useQuery({ ...customerRepairsQuery(customerId), enabled: can('repair') });
  // With the line on, staff who may create get the button. With it off, the hint appears only once
  // the list has loaded and is empty, so a customer with earlier jobs still sees them without it.
  // While `lineOn` is undefined neither shows, which keeps the hint from flashing up during
  // loading.
  const action = lineOn
    ? can('repair', 'create') && <NewButton to={path`/repair/new?customerId=${customerId}`} label={t('repair.new')} />
    : lineOn === false && list.data?.rows.length === 0 && <Hint>{t('repair.lineOff.sub')}</Hint>;
  return (
    <CustomerPanelFrame allowed={can('repair')} query={list} action={action}>
      {list.data?.rows.map((job) => (
        <RepairRow key={job.id} job={job} />
      ))}
    </CustomerPanelFrame>
  );
}

/**
 * The row changes with the job's state. An open job shows its promised date, if it has one, and
 * what is still to pay; a closed one shows the job's date and the full total. With a total of 500
 * and a balance of 200, that is 200 under a balance label while open, and 500 without a label once
 * closed. Warranty work shows 'no charge' either way.
 */
function RepairRow({ job }: { job: RepairJob }) {
  const t = useT();
  // Delivered and cancelled both count as closed, so a cancelled job also stops showing a promise
  // or a balance.
  const isClosed = job.status === 'DELIVERED' || job.status === 'CANCELLED';
  return (
    <ListRow
      to={path`/repair/${job.id}`}
      title={joinParts(job.number, repairItemText(job) || t('repair.pair'))}
      sub={
        job.promisedDate && !isClosed ? t('repair.by', { date: formatDate(job.promisedDate) }) : formatDate(job.date)
      }
      chips={
        <>
          <RepairStatusChip status={job.status} />
          {job.overdue && <ToneChip label={t('repair.overdue')} tone="error" />}
        </>
      }
      right={
        job.underWarranty ? t('repair.noCharge') : formatRupees(isClosed ? job.total : Math.max(0, job.balance), 0)
      }
      rightSub={!isClosed && !job.underWarranty && t('repair.balance')}
    />
  );
}
