/*
 * Gathers what can be done with one estimate: turn it into a bill, print it, share it or cancel
 * it. The status decides first, then the staff member's rights and whether the shop sells retail.
 * Converting only leads to the new bill page with the estimate's id in the address; nothing is
 * changed from here.
 */
import type { Estimate } from '@mirvo/domain/api/invoices.ts';
import ReceiptLongOutlinedIcon from '@mui/icons-material/ReceiptLongOutlined';
import Button from '@mui/material/Button';
import { Link } from 'react-router';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShopLines } from '#platform/shop.ts';
import { useShopOrSnapshot } from '#topics/billing/useShopOrSnapshot.ts';
import { printEstimate } from '#topics/print/printBill.ts';
import { CancelForReason } from '#ui/CancelForReason.tsx';
import { PrintButton } from '../documents/PrintButton.tsx';
import { ShareSaleButton } from '../documents/ShareSaleButton.tsx';
import { cancelEstimate } from './api.ts';

/** An estimate that has been billed or cancelled can only be printed. */
export function EstimateActions({ estimate }: { estimate: Estimate }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  // Counts as retail until the shop's lines are known, so the convert button doesn't wait for
  // them.
  const retail = useCurrentShopLines()?.retail ?? true;
  // May still be missing, in which case the print callback below does nothing.
  const shop = useShopOrSnapshot();
  const { id, number, customer } = estimate;
  // Gates converting, sharing and cancelling. When it is false, printing is the only action left,
  // so its button becomes the filled one in place of the convert button.
  const open = estimate.status === 'OPEN';

  return (
    <>
      {open && retail && can('billing', 'create') && (
        <Button
          variant="contained"
          startIcon={<ReceiptLongOutlinedIcon />}
          component={Link}
          to={path`/billing/new?estimate=${id}`}
        >
          {t('billing.estimates.convert')}
        </Button>
      )}
      <PrintButton
        title={number}
        variant={open ? 'outlined' : 'contained'}
        print={(paper, asPdf) => shop && printEstimate(estimate, shop, paper, asPdf)}
      />
      {open && <ShareSaleButton {...estimate} kind="ESTIMATE" customerName={customer?.name} phone={customer?.phone} />}
      <CancelForReason
        offered={open && can('estimates', 'edit')}
        variant="outlined"
        label={t('billing.estimates.cancel')}
        title={t('billing.estimates.cancelTitle', { number })}
        onConfirm={(reason) => cancelEstimate(id, reason)}
        success={t('billing.estimates.cancelled')}
        refresh={[['sales']]}
      />
    </>
  );
}
