/*
 * Draws one payment row of a bill and reports each edit upwards; the row itself lives in
 * PaymentDialog. The upper line holds mode, amount and a remove button, and ModeDetails picks the
 * fields below by mode. Edits travel as partial rows that the dialog merges, while the due date
 * and a checked voucher have callbacks of their own because they concern more than this row.
 */
import type { PreviewCustomer } from '@mirvo/domain/api/sales.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import type { TenderMode } from '@mirvo/domain/paymentModes.ts';
import CloseIcon from '@mui/icons-material/Close';
import Box from '@mui/material/Box';
import IconButton from '@mui/material/IconButton';
import Typography from '@mui/material/Typography';
import { useLayoutEffect, useRef } from 'react';
import { isPuttingBack } from '#hands/scans.ts';
import { useT } from '#platform/messages.ts';
import { DateField } from '#ui/DateField.tsx';
import { namedOptions, toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { type BillPaymentRow, isUnchecked, pointValue, takesBankAccount, takesReference } from './billPayments.ts';
import { VoucherField } from './VoucherField.tsx';

interface Props {
  row: BillPaymentRow;
  modes: TenderMode[];
  customer: PreviewCustomer | null;
  bankAccounts: { id: string; name: string }[];
  /** One date serves every udhaar row. */
  dueDate: { value: string; onChange: (date: string) => void };
  /**
   * Merged over the row, so fields left out keep their values: a change of mode alone leaves
   * amount, code and reference as they were.
   */
  onChange: (fields: Partial<BillPaymentRow>) => void;
  /**
   * Kept apart from `onChange` because the dialog applies the balance to its latest rows, not to
   * those of the render in which the check began.
   */
  onVoucher: (voucher: { code: string; balance: number }) => void;
  /**
   * Null for the only row, which disables the button: a bill keeps at least one.
   */
  onRemove: (() => void) | null;
}

/**
 * One payment of a bill: its mode and amount and, under them, what that mode needs. A new one takes the cursor: its amount
 * is typed next, or Enter saves.
 */
export function BillPaymentFields(props: Props) {
  const { row, modes, onChange, onRemove } = props;
  const t = useT();
  // The last amount that was proposed rather than typed. An edit clears `proposed`, but if 500 was
  // proposed, a scan overwrites it and 500 is then put back, the row counts as proposed again.
  // Typing 500 by hand does not do that.
  const lastProposed = useRef(row.amount);
  useLayoutEffect(() => {
    if (row.proposed) lastProposed.current = row.amount;
  });
  // The allowed modes can shrink under a chosen one, for instance when the line goes down. The
  // row's own mode is then added, so that the select still has an option for its value.
  const offered = modes.includes(row.mode) ? modes : [...modes, row.mode];
  return (
    <Box
      role="group"
      aria-label={t(`billing.tender.${row.mode}`)}
      sx={{
        display: 'grid',
        gridTemplateColumns: 'minmax(0, 6fr) minmax(0, 5fr) auto',
        alignItems: 'center',
        gap: '12px 8px',
        '& + &': { pt: 2, borderTop: 1, borderColor: 'divider' },
      }}
    >
      <OptionSelect
        amountNext
        label={t('billing.pay.mode')}
        options={toOptions(offered, (mode) => t(`billing.tender.${mode}`))}
        value={row.mode}
        onChange={(mode) => onChange({ mode })}
      />
      <RupeeField
        label={t(row.mode === 'CASH' ? 'billing.pay.cashGiven' : 'common.amount')}
        value={row.amount}
        onChange={(amount) => onChange({ amount, proposed: isPuttingBack() && amount === lastProposed.current })}
        autoFocus
        sx={{ '& input': { fontWeight: 700 } }}
      />
      <IconButton
        aria-label={t('billing.pay.removeRow')}
        disabled={!onRemove}
        onClick={onRemove ?? undefined}
        edge="end"
      >
        <CloseIcon fontSize="small" />
      </IconButton>
      <Box sx={{ gridColumn: '1 / 3', display: 'flex', gap: 1, '&:empty': { display: 'none' } }}>
        <ModeDetails {...props} />
      </Box>
    </Box>
  );
}

/**
 * Where a mode needs nothing more this returns null, which leaves the surrounding box empty and so
 * hidden, without a gap.
 */
function ModeDetails({ row, customer, bankAccounts, dueDate, onChange, onVoucher }: Props) {
  const t = useT();
  if (row.mode === 'UDHAAR')
    return <DateField look="around" label={t('billing.pay.dueDate')} min={todayIst()} clearable {...dueDate} />;
  if (row.mode === 'VOUCHER') {
    const voucher = { code: row.code, unchecked: isUnchecked(row) };
    return <VoucherField {...voucher} onChange={(code) => onChange({ code })} onChecked={onVoucher} />;
  }
  if (row.mode === 'LOYALTY') {
    // Only whole points count: at 100 a point, an amount of 2550 shows 25. An empty amount shows
    // 0.
    const points = Math.floor((row.amount ?? 0) / pointValue(customer));
    return (
      <Typography variant="caption" color="textSecondary" sx={{ mt: -0.75 }}>
        {t('billing.pay.pointsUsed', { points, balance: customer?.loyalty.balance ?? 0 })}
      </Typography>
    );
  }
  if (!takesReference(row.mode)) return null;
  return (
    <>
      <TextInput
        code="keep"
        label={t(row.mode === 'CHEQUE' ? 'billing.pay.chequeNo' : 'billing.pay.txnRef')}
        maxLength={60}
        value={row.txnRef}
        onChange={(txnRef) => onChange({ txnRef })}
      />
      {takesBankAccount(row.mode) && bankAccounts.length > 0 && (
        <OptionSelect
          label={t('billing.pay.account')}
          options={withEmpty('—', namedOptions(bankAccounts))}
          value={row.bankAccountId}
          onChange={(bankAccountId) => onChange({ bankAccountId })}
        />
      )}
    </>
  );
}
