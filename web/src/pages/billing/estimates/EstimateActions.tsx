import type { Estimate } from '@mirvo/domain/api/invoices.ts';
import ReceiptLongOutlined from '@mui/icons-material/ReceiptLongOutlined';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { Link } from 'react-router';
import { useShopOrSnapshot } from '#billing/useShopOrSnapshot.ts';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { printEstimate } from '#print/printBill.ts';
import { ConfirmDialog } from '#ui/ConfirmDialog.tsx';
import { PrintButton } from '../documents/PrintButton.tsx';
import { ShareSaleButton } from '../documents/ShareSaleButton.tsx';
import { cancelEstimate } from './api.ts';

/** An estimate that has been billed or cancelled can only be printed. */
export function EstimateActions({ estimate }: { estimate: Estimate }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const shop = useShopOrSnapshot();
  const [cancelling, setCancelling] = useState(false);
  const { id, number, customer } = estimate;
  const open = estimate.status === 'OPEN';

  return (
    <>
      {open && can('billing', 'create') && (
        <Button
          variant="contained"
          startIcon={<ReceiptLongOutlined />}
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
      {open && can('estimates', 'edit') && (
        <Button variant="outlined" color="error" onClick={() => setCancelling(true)}>
          {t('billing.estimates.cancel')}
        </Button>
      )}
      <ConfirmDialog
        open={cancelling}
        danger
        requireReason
        title={t('billing.estimates.cancelTitle', { number })}
        confirmLabel={t('billing.estimates.cancel')}
        onConfirm={(reason) => cancelEstimate(id, reason)}
        success={t('billing.estimates.cancelled')}
        refresh={[['sales']]}
        onClose={() => setCancelling(false)}
      />
    </>
  );
}
