/*
 * Renders the buttons in the header of one bill and decides which of them apply. The bill's status
 * is checked first and the staff member's rights second, while printing depends on neither.
 * Cancelling runs through CancelForReason, which gets the request, the text for its result and the
 * query keys to refresh.
 */
import type { InvoicePage, InvoiceCancellation } from '@mirvo/domain/api/invoices.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import SwapHorizIcon from '@mui/icons-material/SwapHoriz';
import Button from '@mui/material/Button';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { printInvoice } from '#topics/print/printBill.ts';
import { CancelForReason } from '#ui/CancelForReason.tsx';
import { PrintButton } from '../documents/PrintButton.tsx';
import { ShareSaleButton } from '../documents/ShareSaleButton.tsx';
import { cancelInvoice } from './api.ts';

/** A cancelled bill can only be printed. */
export function InvoiceActions({ invoice }: { invoice: InvoicePage }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const { id, number, customer } = invoice;
  // Exchange also needs the right to create returns, and cancelling the right to edit billing;
  // sharing needs no right beyond an active bill.
  const active = invoice.status === 'ACTIVE';

  // Chosen from the server's answer to the cancellation, not from the bill on the page: an excess
  // of 0 gives the plain message, an excess above 0 the one that names the amount.
  const cancelledText = ({ excessToAdvance }: InvoiceCancellation) =>
    excessToAdvance > 0
      ? t('billing.invoices.cancelledAdvance', { amount: formatRupees(excessToAdvance) })
      : t('billing.invoices.cancelled');

  return (
    <>
      <PrintButton title={number} variant="contained" print={(paper, asPdf) => printInvoice(id, paper, asPdf)} />
      {active && <ShareSaleButton {...invoice} kind="BILL" customerName={customer?.name} phone={customer?.phone} />}
      {active && can('returns', 'create') && (
        <Button variant="outlined" startIcon={<SwapHorizIcon />} component={Link} to={path`/exchange?invoice=${id}`}>
          {t('billing.invoices.exchange')}
        </Button>
      )}
      <CancelForReason
        offered={active && can('billing', 'edit')}
        variant="outlined"
        label={t('billing.invoices.cancel')}
        title={t('billing.invoices.cancelTitle', { number })}
        body={t('billing.invoices.cancelBody')}
        onConfirm={(reason) => cancelInvoice(id, reason)}
        success={cancelledText}
        refresh={[['sales']]}
      />
    </>
  );
}
