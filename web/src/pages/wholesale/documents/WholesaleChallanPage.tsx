/*
 * Shows one challan with its party, pair totals, size table, transport and bills, and the actions
 * that are still possible on it. The page loads the record and passes it to the view, which works
 * out whether the challan is still open and hands that to the actions. Billing and returning go
 * through the same picking dialog with the same lines and limits, but end differently: a bill
 * opens the saved-bill dialog, a return just confirms with a toast.
 */
import type { ChallanView, PickRequest } from '@mirvo/domain/api/wholesale/documents.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { OPEN_CHALLAN_STATUSES } from '@mirvo/domain/wholesale.ts';
import Button from '@mui/material/Button';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useRouteId } from '#platform/routes.ts';
import { showToast } from '#platform/toast.ts';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { PageHeader } from '#ui/PageHeader.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { useShownFigures } from '#ui/shownFigures.ts';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { wholesaleApi, wholesaleQueries } from '../api.ts';
import { WholesaleBillSavedDialog } from '../bills/WholesaleBillSavedDialog.tsx';
import { useWholesaleRights } from '../frame/rights.ts';
import { WholesaleLoaded } from '../frame/WholesaleErrorBox.tsx';
import { WholesaleFrame } from '../frame/WholesaleFrame.tsx';
import { CancelButton } from '../kit/CancelButton.tsx';
import { CancelledNotice, RecordTitle } from '../kit/recordParts.tsx';
import { transportRows } from '../kit/TransportForm.tsx';
import { printChallan } from '../print/dispatchers.ts';
import { WholesalePrintButton } from '../print/WholesalePrintButton.tsx';
import { BillsMadeCard, DocumentPartyCard, SizeMetricsTable } from './documentParts.tsx';
import { PickQuantitiesDialog } from './PickQuantitiesDialog.tsx';
import { useMayBill } from './useMayBill.ts';

/**
 * Back target for both the loaded page and the header shown when loading fails.
 */
const LIST = '/wholesale/challans';

/**
 * Passes its own header for the error case, since the normal one is drawn by `Challan` and needs a
 * loaded record.
 */
export function WholesaleChallanPage() {
  const t = useT();
  const challan = useQuery(wholesaleQueries.challan(useRouteId()));
  return (
    <WholesaleFrame>
      <WholesaleLoaded query={challan} errorHeader={<PageHeader title={t('wholesale.challan.one')} back={LIST} />}>
        {(view) => <Challan view={view} />}
      </WholesaleLoaded>
    </WholesaleFrame>
  );
}

/**
 * Draws the loaded challan. The cards show the totals for the whole document, and the table below
 * repeats the same four measures by size: sent, billed, returned and still with the party.
 */
function Challan({ view }: { view: ChallanView }) {
  const t = useT();
  const { challan, totals } = view;
  // Needs both an open status and pairs still with the party. An open status with 0 pairs left
  // gives false, which hides the age in the subtitle and the bill and return buttons.
  const open = OPEN_CHALLAN_STATUSES.includes(challan.status) && totals.open > 0;
  // An empty list means there is nothing to show, and the transport card is left out.
  const transport = transportRows(challan.transport);
  return (
    <>
      <PageHeader
        back={LIST}
        title={<RecordTitle group="challan" number={challan.number} status={challan.status} />}
        subtitle={joinParts(
          t(`wholesale.challan.${challan.kind}`),
          formatDate(challan.date),
          open && t('wholesale.challan.ageN', { count: view.ageDays }),
        )}
        actions={<ChallanActions view={view} open={open} />}
      />
      <CancelledNotice reason={challan.cancelReason} />
      <DocumentPartyCard {...challan} />
      <StatGrid>
        <StatCard
          label={t('wholesale.challan.sent')}
          value={formatCount(totals.pairs)}
          sub={formatRupees(totals.value, 0)}
        />
        <StatCard label={t('wholesale.challan.billed')} value={formatCount(totals.billed)} tone="success" />
        <StatCard label={t('wholesale.challan.returnedPairs')} value={formatCount(totals.returned)} />
        <StatCard
          label={t('wholesale.challan.withParty')}
          value={formatCount(totals.open)}
          sub={totals.open !== 0 && formatRupees(totals.openValue, 0)}
          tone={totals.open !== 0 ? 'error' : 'default'}
        />
      </StatGrid>
      <SizeMetricsTable
        sizes={view.sizeColumns}
        lines={view.lines}
        metrics={[
          { label: t('wholesale.challan.sent'), value: (line) => line.qty },
          { label: t('wholesale.challan.billed'), value: (line) => line.billedQty },
          { label: t('wholesale.challan.returnedPairs'), value: (line) => line.returnedQty },
          { label: t('wholesale.challan.withParty'), value: (line) => line.open, strong: true },
        ]}
      />
      {transport.length > 0 && (
        <SectionCard title={t('wholesale.tr.title')}>
          <DefinitionList rows={transport} />
        </SectionCard>
      )}
      <BillsMadeCard bills={challan.invoices} />
    </>
  );
}

/**
 * Billing needs `mayBill`, returning needs the create right and a challan that moved stock, and
 * both need it to be open. Cancelling follows another rule: the challan isn't cancelled yet and
 * has no billed pairs, so a single billed pair takes the button away.
 */
function ChallanActions({ view, open }: { view: ChallanView; open: boolean }) {
  const t = useT();
  const { create } = useWholesaleRights();
  // The pairs still open on each line are the most that can be billed or returned. With 3 open on
  // a line, `max` is 3, whatever was sent at first.
  const lines = view.lines.map((line) => ({ ...line, max: line.open }));
  const mayBill = useMayBill(view.challan.customerId, lines);
  const queryClient = useQueryClient();
  // Names the picker in use, so billing and returning can't be open at once.
  const [picking, setPicking] = useState<'bill' | 'return' | null>(null);
  // Stays set after the picker closes, since the saved-bill dialog follows it.
  const [savedId, setSavedId] = useState<string | null>(null);
  const { id, number, status, movedStock } = view.challan;
  // The open pairs, line by line, that the picker works from. This hook sits in a component that
  // is mounted with or without a picker, so the last argument says whether one is open. The order
  // page doesn't pass it, because there the hook sits inside the dialog.
  const source = useShownFigures(
    wholesaleQueries.challan(id),
    (now) => now.lines.map((line) => line.open),
    picking !== null,
  );
  // Props common to both pickers. Billing starts from the proposed pairs, while returning passes
  // `startEmpty`, so the user enters what came back.
  const pick = {
    sizeColumns: view.sizeColumns,
    lines,
    source,
    // Closing either picker clears the same state, and with it the quantities typed in the grid.
    onClose: () => setPicking(null),
  };

  // The id is set after the call has succeeded, so a failed conversion leaves the saved-bill
  // dialog closed.
  async function bill(request: PickRequest) {
    setSavedId((await wholesaleApi.challanConvert(id, request)).invoice.id);
  }

  // A return yields no invoice to show, so a toast confirms it. If the call fails, the error goes
  // on to the dialog and the toast is skipped.
  async function takeBack(request: PickRequest) {
    await wholesaleApi.challanReturn(id, request);
    showToast(t('wholesale.challan.returnSaved'));
  }

  return (
    <>
      {open && mayBill && (
        <Button variant="contained" onClick={() => setPicking('bill')}>
          {t('wholesale.challan.billPairs')}
        </Button>
      )}
      {open && create && movedStock && (
        <Button variant="outlined" onClick={() => setPicking('return')}>
          {t('wholesale.challan.returned')}
        </Button>
      )}
      <WholesalePrintButton
        onPrint={async (paper) => printChallan(await queryClient.fetchQuery(wholesaleQueries.challan(id)), paper)}
      />
      {status !== 'CANCELLED' && view.totals.billed === 0 && (
        <CancelButton of="challan" number={number} onCancel={(reason) => wholesaleApi.challanCancel(id, reason)} />
      )}

      {picking === 'bill' && (
        <PickQuantitiesDialog
          {...pick}
          title={t('wholesale.challan.billTitle', { number })}
          confirmLabel={t('wholesale.order.makeBill')}
          onConfirm={bill}
        >
          <Hint>{t('wholesale.challan.billHelp')}</Hint>
        </PickQuantitiesDialog>
      )}
      {picking === 'return' && (
        <PickQuantitiesDialog
          {...pick}
          startEmpty
          title={t('wholesale.challan.returnTitle', { number })}
          confirmLabel={t('wholesale.challan.takeBack')}
          onConfirm={takeBack}
        >
          <Hint>{t('wholesale.challan.returnHelp')}</Hint>
        </PickQuantitiesDialog>
      )}
      {savedId && <WholesaleBillSavedDialog invoiceId={savedId} onClose={() => setSavedId(null)} />}
    </>
  );
}
