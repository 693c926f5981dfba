/*
 * Shows one wholesale bill, found by the id in the route. The outer component runs the query,
 * redirects bills that are not wholesale ones, and leaves the other loading and error states to
 * the wrapper. Once a view has arrived, the inner component lays it out: header actions, notices,
 * party, lines and transport, with totals, payments and notes at the side. The invoice status
 * decides which actions are offered, and editing transport also needs the user's edit right.
 */
import type { WholesaleBillView } from '@mirvo/domain/api/wholesale/bills.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { Navigate } from 'react-router';
import { isApiErrorCode } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useRouteId } from '#platform/routes.ts';
import { DetailColumns } from '#ui/DetailColumns.tsx';
import { formatDate } from '#ui/format.ts';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { wholesaleApi, wholesaleQueries } from '../api.ts';
import { useWholesaleRights } from '../frame/rights.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { CancelButton } from '../kit/CancelButton.tsx';
import { CancelledNotice, Notice, RecordTitle } from '../kit/recordParts.tsx';
import { printWholesaleBill } from '../print/dispatchers.ts';
import { WholesalePrintButton } from '../print/WholesalePrintButton.tsx';
import { DispatchMessageButton, EwayButton } from './billButtons.tsx';
import { BillPartyCard, BillPaymentCard, BillTransportCard } from './BillCards.tsx';
import { WholesaleLinesTable } from './WholesaleLinesTable.tsx';
import { WholesaleTotalsPanel } from './WholesaleTotalsPanel.tsx';

/**
 * Target of the back link in both headers, the one shown on error and the one of the loaded bill.
 */
const LIST = '/wholesale/invoices';

/**
 * The redirect tests failureReason, which the query library fills after the first failed attempt,
 * so it need not wait for retries to run out. It replaces the history entry, since otherwise going
 * back would land on this address and be redirected again. The hooks stand above the early return
 * so that their order stays the same on each render.
 */
export function WholesaleBillPage() {
  const t = useT();
  const id = useRouteId();
  const bill = useQuery(wholesaleQueries.billView(id));
  // A party may have bought at the retail counter, and owe for that too.
  if (isApiErrorCode(bill.failureReason, 'NOT_A_WHOLESALE_BILL'))
    return <Navigate replace to={path`/invoices/${id}`} />;
  return (
    <WholesaleFrame>
      <WholesaleLoaded query={bill} errorHeader={<PageHeader title={t('wholesale.bill.one')} back={LIST} />}>
        {(view) => <Bill view={view} />}
      </WholesaleLoaded>
    </WholesaleFrame>
  );
}

/**
 * Rendered only with a loaded view, so nothing below has to deal with a missing bill. The e-way
 * notice needs three things at once: an active bill, `eway.required`, and no e-way bill number
 * yet. Once a number is present the notice goes, but the e-way button stays for as long as the
 * bill is active.
 */
function Bill({ view }: { view: WholesaleBillView }) {
  const t = useT();
  const { edit } = useWholesaleRights();
  const { invoice, eway } = view;
  const { id, number, status } = invoice;
  // Gates the dispatch message, the e-way export, cancelling and transport editing. Printing
  // stands outside this test, so a bill with another status can still be printed.
  const active = status === 'ACTIVE';
  return (
    <>
      <PageHeader
        back={LIST}
        title={<RecordTitle group="bill" number={number} status={status} />}
        subtitle={formatDate(invoice.date)}
        actions={
          <>
            <WholesalePrintButton variant="contained" onPrint={(paper) => printWholesaleBill(id, paper)} />
            {active && (
              <>
                <DispatchMessageButton view={view} />
                <EwayButton invoiceId={id} label={t('wholesale.eway.short')} />
                <CancelButton of="bill" number={number} onCancel={(reason) => wholesaleApi.billCancel(id, reason)} />
              </>
            )}
          </>
        }
      />
      <CancelledNotice reason={invoice.cancelReason} />
      {active && eway.required && !eway.ewayBillNo && (
        <Notice severity="info">{t('wholesale.eway.needed', { amount: formatRupees(eway.thresholdPaise, 0) })}</Notice>
      )}
      <DetailColumns
        aside={
          <>
            <SectionCard>
              <WholesaleTotalsPanel figures={invoice} packing={view.packing} />
            </SectionCard>
            <BillPaymentCard view={view} />
            {invoice.notes && <SectionCard title={t('common.notes')}>{invoice.notes}</SectionCard>}
          </>
        }
      >
        <BillPartyCard view={view} />
        <WholesaleLinesTable sizeColumns={view.sizeColumns} groups={view.groups} />
        <BillTransportCard view={view} editable={active && edit} />
      </DetailColumns>
    </>
  );
}
