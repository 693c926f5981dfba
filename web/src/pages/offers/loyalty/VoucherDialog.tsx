/*
 * Shows one gift voucher: its code, the balance over the original amount, its state, its holder
 * and its transactions. A single query keyed by the id feeds two places. The body renders through
 * Loaded, which hands it the fetched data, while the title and action row read the same result
 * directly and so have to cope with it being absent. Cancelling sends the id with the reason that
 * was given, and names the voucher and daybook queries to refresh.
 */
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { BillingStatusChip } from '#topics/billing/BillingStatusChip.tsx';
import { AppDialog } from '#ui/AppDialog.tsx';
import { CancelForReason } from '#ui/CancelForReason.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { exactRupees } from '#ui/rupees.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { cancelVoucher, voucherQuery } from '../api.ts';
import { giftVoucherState, voucherHolderText } from './giftVoucher.ts';

export function VoucherDialog({ id, onClose }: { id: string; onClose: () => void }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const view = useQuery(voucherQuery(id));
  const shown = view.data?.voucher;
  // Cancelling is offered only while the balance still equals the issued amount: 500 of 500
  // passes, 450 of 500 does not. Until the data arrives, shown is undefined, the status comparison
  // fails and nothing is offered. This compares the stored status, not the state from
  // giftVoucherState, so expiry plays no part here.
  const isUntouched = shown?.status === 'ACTIVE' && shown.balance === shown.amount;

  // In the transaction rows an ISSUE passes false in place of its reference number, so that row
  // shows just the date and type.
  return (
    <AppDialog
      title={t('offers.voucher.title')}
      maxWidth="xs"
      onClose={onClose}
      actions={
        <>
          <CancelForReason
            offered={isUntouched && can('billing', 'edit')}
            label={t('offers.voucher.cancel')}
            title={t('offers.voucher.cancelTitle', { code: shown?.code })}
            body={t('offers.voucher.cancelBody')}
            onConfirm={(reason) => cancelVoucher(id, reason)}
            success={t('offers.voucher.cancelled')}
            refresh={[['vouchers'], ['daybook']]}
          />
          <Button onClick={onClose}>{t('common.close')}</Button>
        </>
      }
    >
      <Loaded query={view} errorText={billingErrorText}>
        {({ voucher, txns }) => (
          <>
            <Stack
              spacing={0.5}
              sx={{
                alignItems: 'center',
                p: 2,
                borderRadius: 1,
                bgcolor: THEME_COLOURS.tableHead,
                overflowWrap: 'anywhere',
              }}
            >
              <Typography sx={{ fontSize: 20, fontWeight: 700, letterSpacing: 1.5 }}>{voucher.code}</Typography>
              <Typography color="primary" sx={{ fontSize: 32, fontWeight: 700 }}>
                {exactRupees(voucher.balance)}
              </Typography>
              <Hint>{t('offers.voucher.of', { amount: exactRupees(voucher.amount) })}</Hint>
              <BillingStatusChip status={giftVoucherState(voucher)} />
            </Stack>
            <Hint>
              {joinParts(voucher.number, formatDate(voucher.date), voucherHolderText(t, voucher), voucher.note)}
            </Hint>
            <DefinitionList
              figures
              rows={txns.map(({ date, type, refNo, amount }) => [
                joinParts(formatDate(date), t(`offers.txn.${type}`), type !== 'ISSUE' && refNo),
                exactRupees(amount),
              ])}
            />
          </>
        )}
      </Loaded>
    </AppDialog>
  );
}
