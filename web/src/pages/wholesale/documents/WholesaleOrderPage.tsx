import type { OrderView } from '@mirvo/domain/api/wholesale/documents.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { OPEN_ORDER_STATUSES } from '@mirvo/domain/wholesale.ts';
import Box from '@mui/material/Box';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { useRouteId } from '#platform/routes.ts';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { wholesaleQueries } from '../api.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { CancelledNotice, Notice, RecordTitle } from '../kit/recordParts.tsx';
import { BillsMadeCard, DocumentPartyCard, SizeMetricsTable } from './documentParts.tsx';
import { OrderActions } from './OrderActions.tsx';

const LIST = '/wholesale/orders';

export function WholesaleOrderPage() {
  const t = useT();
  const order = useQuery(wholesaleQueries.order(useRouteId()));
  return (
    <WholesaleFrame>
      <WholesaleLoaded query={order} errorHeader={<PageHeader title={t('wholesale.order.one')} back={LIST} />}>
        {(view) => <Order view={view} />}
      </WholesaleLoaded>
    </WholesaleFrame>
  );
}

function Order({ view }: { view: OrderView }) {
  const t = useT();
  const { order, totals, advance } = view;
  const { number, status, date, expectedDate } = order;
  const open = OPEN_ORDER_STATUSES.includes(status);
  const short = open && totals.shortfall > 0;
  const dispatchBy = expectedDate && `${t('wholesale.order.expected')} ${formatDate(expectedDate)}`;

  return (
    <>
      <PageHeader
        back={LIST}
        title={<RecordTitle group="order" number={number} status={status} />}
        subtitle={joinParts(formatDate(date), dispatchBy)}
        actions={<OrderActions view={view} open={open} />}
      />
      <CancelledNotice reason={order.cancelReason} />
      {open && view.overdue && <Notice severity="warning">{t('wholesale.order.lateWarn')}</Notice>}
      {short && <Notice severity="error">{t('wholesale.order.shortfallWarn', { count: totals.shortfall })}</Notice>}
      <DocumentPartyCard {...order} />
      <StatGrid>
        <StatCard
          label={t('wholesale.order.ordered')}
          value={formatCount(totals.pairs)}
          sub={formatRupees(totals.value, 0)}
        />
        <StatCard label={t('wholesale.order.dispatched')} value={formatCount(totals.dispatched)} tone="success" />
        <StatCard
          label={t('wholesale.order.pending')}
          value={formatCount(totals.pending)}
          sub={short && t('wholesale.order.shortN', { count: totals.shortfall })}
          tone={short ? 'error' : 'default'}
        />
        <StatCard
          label={t('wholesale.advance')}
          value={formatRupees(advance.taken, 0)}
          sub={advance.used > 0 && t('wholesale.order.advanceUsed', { amount: formatRupees(advance.used, 0) })}
        />
      </StatGrid>
      <SizeMetricsTable
        sizes={view.sizeColumns}
        lines={view.lines}
        metrics={[
          { label: t('wholesale.order.ordered'), value: (line) => line.qty },
          { label: t('wholesale.order.dispatched'), value: (line) => line.dispatchedQty },
          { label: t('wholesale.order.pending'), value: (line) => line.pending, strong: true },
          open && {
            label: t('wholesale.order.inStock'),
            value: (line) => line.available,
            marked: (line) => line.shortfall > 0,
          },
        ]}
      />
      {open && (
        <Box sx={{ mt: -1, mb: 2 }}>
          <Hint>{t('wholesale.order.shortKey')}</Hint>
        </Box>
      )}
      <BillsMadeCard bills={order.invoices} />
    </>
  );
}
