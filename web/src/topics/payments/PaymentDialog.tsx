import type { Tender } from '@mirvo/domain/api/payments.ts';
import type { PreviewCustomer } from '@mirvo/domain/api/sales.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { istDatePlusDays } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import AddIcon from '@mui/icons-material/Add';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useRef, useState } from 'react';
import { useTypeAhead } from '#hands/typeAhead.ts';
import { type Translate, useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { showToast, tellTotalPending } from '#platform/toast.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { TONE_COLOURS } from '#ui/tones.ts';
import { BillPaymentFields } from './BillPaymentFields.tsx';
import {
  addSplitRow,
  allowedModes,
  applyVoucher,
  isUnchecked,
  paymentBalance,
  type PaymentWarning,
  paymentWarnings,
  proposePayment,
  tendered,
  toPayments,
  withProposal,
} from './billPayments.ts';
import { QuickPayments, RestPayments } from './QuickPayments.tsx';
import { UpiQr } from './UpiQr.tsx';

const UDHAAR_DAYS = 30;
/** Nobody hands over twice the bill and wants so much back: it is the code of a pair, from a gun as slow as a person. */
const NO_CHANGE = 10_000_00;
const isCode = (amount: number | null, total: number) =>
  amount !== null && amount >= 2 * total && amount - total >= NO_CHANGE;

/** The change, and whatever keeps Save off, stay in view however many rows there are. */
const VERDICT = {
  position: 'sticky',
  bottom: -8,
  zIndex: 1,
  display: 'grid',
  gap: 1,
  py: 1,
  my: -1,
  bgcolor: 'background.paper',
  '&:empty': { display: 'none' },
  '& .MuiAlert-root': { mb: 0 },
};

interface Props {
  /** `null` until all pairs have come. */
  total: number | null;
  /** The customer's balances and points as the server's preview reported them. */
  customer: PreviewCustomer | null;
  /** Somebody is named who could owe udhaar. */
  canCredit: boolean;
  online: boolean;
  shop: Shop | null | undefined;
  busy: boolean;
  error: unknown;
  errorText?: (error: unknown) => string;
  /** The dialog stays open: the caller closes it on success or hands back the error. */
  onSave: (payments: Tender[], dueDate: string | null) => void;
  onClose: () => void;
}

function warningText(t: Translate, warning: PaymentWarning): string {
  const values = 'amount' in warning ? { amount: formatRupees(warning.amount) } : warning;
  return t(`billing.pay.${warning.kind}`, values);
}

/** Takes the money for a bill in any mix of modes. Mount it only while it shows. */
export function PaymentDialog({
  total: known,
  customer,
  canCredit,
  online,
  shop,
  busy,
  error,
  errorText = billingErrorText,
  onSave,
  onClose,
}: Props) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [typed, setRows] = useState(() => proposePayment('CASH'));
  // Until it is known, nothing that is typed is too little or too much.
  const total = known ?? tendered(typed);
  const rows = withProposal(typed, total);
  const [dueDate, setDueDate] = useState(() => istDatePlusDays(UDHAAR_DAYS));
  // Whoever taps another mode now would take the bill to be booked in that one.
  useTypeAhead(busy && 'save');

  const modes = allowedModes(customer, online, canCredit && can('udhaar', 'create'));
  const warnings = paymentWarnings(rows, total, customer);
  const { change } = paymentBalance(rows, total);
  const upiAmount = rows.find((row) => row.mode === 'UPI' && row.amount)?.amount;
  const canSave = warnings.length === 0 && !rows.some(isUnchecked) && !busy;

  function save() {
    const scanned = rows.findIndex(({ amount }) => isCode(amount, total));
    if (scanned < 0) return onSave(toPayments(rows), (tendered(rows, 'UDHAAR') > 0 && dueDate) || null);
    const proposed = !rows.some((row) => row.proposed);
    setRows(rows.map((row, index) => (index === scanned ? { ...row, amount: null, proposed } : row)));
    showToast(t('common.scanNotTaken'), 'warning');
  }

  return (
    <AppDialog
      title={<Figure label={t('billing.pay.title')} amount={known} />}
      onClose={() => !busy && onClose()}
      onSubmit={() => (known === null ? tellTotalPending() : canSave && save())}
      actions={
        <>
          <Button onClick={onClose} disabled={busy}>
            {t('common.cancel')}
          </Button>
          <Button
            type="submit"
            variant="contained"
            size="large"
            disabled={!canSave && !busy}
            // Disabled, it would lose the focus, and a pair scanned during the save would go nowhere without a word.
            aria-disabled={busy}
            sx={{ minWidth: 160, opacity: busy ? 0.5 : 1 }}
          >
            {t(busy ? 'billing.pay.saving' : 'billing.pay.save')}
          </Button>
        </>
      }
    >
      <QuickPayments rows={rows} onChange={setRows} />

      {rows.map((row, index) => (
        <BillPaymentFields
          key={row.key}
          row={row}
          modes={modes}
          customer={customer}
          bankAccounts={shop?.settings.bankAccounts ?? []}
          dueDate={{ value: dueDate, onChange: setDueDate }}
          onChange={(fields) => setRows(rows.with(index, { ...row, ...fields }))}
          onVoucher={(voucher) => setRows((latest) => applyVoucher(latest, total, row, voucher))}
          onRemove={rows.length > 1 ? () => setRows(rows.toSpliced(index, 1)) : null}
        />
      ))}
      {shop && upiAmount ? <UpiQr shop={shop} amount={upiAmount} /> : null}
      {/* There is a rest, whatever it comes to. */}
      <RestPayments rows={rows} total={known ?? Infinity} modes={modes} customer={customer} onChange={setRows}>
        <Button startIcon={<AddIcon />} onClick={() => setRows(addSplitRow(rows, total))}>
          {t('billing.pay.addRow')}
        </Button>
      </RestPayments>
      {!online && <Alert severity="info">{t('billing.pay.offline')}</Alert>}

      <Box sx={VERDICT}>
        {change > 0 && (
          <Box
            role="status"
            sx={{ px: 2, py: 1.5, borderRadius: 1, bgcolor: TONE_COLOURS.success.bg, color: TONE_COLOURS.success.fg }}
          >
            <Figure label={t('billing.pay.change')} amount={change} />
          </Box>
        )}
        {warnings.map((warning) => (
          <Alert key={warning.kind} severity="warning">
            {warningText(t, warning)}
          </Alert>
        ))}
        <ErrorAlert error={error} errorText={errorText} />
      </Box>
    </AppDialog>
  );
}

function Figure({ label, amount }: { label: string; amount: number | null }) {
  const place = useRef<HTMLElement>(null);
  // Enter waits for it.
  useTypeAhead(amount === null && 'content', place);
  return (
    <Box
      ref={place}
      component="span"
      sx={{
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        justifyContent: 'space-between',
        columnGap: 2,
        fontWeight: 700,
      }}
    >
      {label} <MoneyText value={amount} bold size={28} />
    </Box>
  );
}
