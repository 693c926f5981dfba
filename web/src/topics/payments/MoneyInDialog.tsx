import type { Payment } from '@mirvo/domain/api/payments.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { DateField } from '#ui/DateField.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import type { PostingOutcome } from '#ui/usePosting.ts';
import { cleanPaymentRows, sumPayments } from './paymentRows.ts';
import { PaymentRowsEditor } from './PaymentRowsEditor.tsx';
import { PaymentTotal } from './PaymentTotal.tsx';
import { type AmountNow, useAmountForm } from './useAmountForm.ts';

/** Ready to be posted as it is. */
export interface MoneyIn {
  /** The idempotency id: the same for every attempt until one succeeds. */
  id: string;
  payments: Payment[];
  note?: string;
  /** Only when another day than today was chosen. */
  date?: string;
}

interface Props<Result> extends PostingOutcome<Result> {
  open?: boolean;
  title: ReactNode;
  subtitle?: ReactNode;
  /** Stands above the payment rows. */
  info?: ReactNode;
  /** Read when the dialog opens, and again for another `account`. */
  suggested?: number | null;
  suggestedNow?: AmountNow;
  /** Chosen in the dialog: what the money is paid from. */
  account?: string;
  max?: number | null;
  maxLabel?: string;
  confirmLabel?: ReactNode;
  withDate?: boolean;
  errorText?: (error: unknown) => string;
  /** Stands below the payment rows. */
  extra?: ReactNode;
  /** The dialog closes when this succeeds, and shows why when it fails. */
  onSubmit: (money: MoneyIn) => Promise<Result>;
  onClose: () => void;
}

/** Takes an amount of the person's choosing: an udhaar payment, an advance, a refund, a karigar's pay. */
export function MoneyInDialog<Result>({ open = true, ...props }: Props<Result>) {
  return open && <OpenMoneyInDialog {...props} />;
}

function OpenMoneyInDialog<Result>(props: Props<Result>) {
  const {
    info,
    suggested = null,
    suggestedNow,
    account,
    max,
    maxLabel,
    confirmLabel,
    withDate,
    extra,
    source,
    onSubmit,
    ...dialog
  } = props;
  const t = useT();
  const form = useAmountForm(suggested, { note: '', date: todayIst() }, { account, amountNow: suggestedNow });
  const { rows, note, date } = form.values;
  const total = sumPayments(rows);
  const overMax = max != null && total > max;

  const submit = (id: string) =>
    onSubmit({
      id,
      payments: cleanPaymentRows(rows),
      ...(note.trim() !== '' && { note: note.trim() }),
      ...(withDate && date !== todayIst() && { date }),
    });

  return (
    <FormDialog
      {...dialog}
      about={account}
      submitLabel={confirmLabel}
      canSubmit={total > 0 && !overMax}
      onSubmit={submit}
      source={form.source ?? source}
      footer={<PaymentTotal total={total} />}
    >
      {info}
      <PaymentRowsEditor rows={rows} onChange={(edited) => form.set({ rows: edited })} hideTotal autoFocus />
      {max != null && (
        <Typography variant="body2" color={overMax ? 'error' : 'textSecondary'}>
          {maxLabel ?? t('money.maxAllowed')}: {formatRupees(max)}
        </Typography>
      )}
      {extra}
      {withDate && <DateField look="back" orToday label={t('common.date')} max={todayIst()} {...form.field('date')} />}
      <TextInput label={`${t('common.notes')} (${t('common.optional')})`} maxLength={200} {...form.field('note')} />
    </FormDialog>
  );
}
