import type { Payment } from '@mirvo/domain/api/payments.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { FormDialog } from '#ui/FormDialog.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import type { PostingOutcome } from '#ui/usePosting.ts';
import { cleanPaymentRows, sumPayments } from './paymentRows.ts';
import { PaymentRowsEditor } from './PaymentRowsEditor.tsx';
import { PaymentTotal } from './PaymentTotal.tsx';
import { type AmountNow, useAmountForm } from './useAmountForm.ts';

export interface Settlement {
  payments: Payment[];
  /** Empty when none is asked for. */
  reason: string;
}

interface Props<Result> extends PostingOutcome<Result> {
  open?: boolean;
  title: ReactNode;
  subtitle?: ReactNode;
  amount: number;
  amountNow?: AmountNow;
  /** Any part of the amount will do, or none of it. */
  upTo?: boolean;
  amountLabel: string;
  confirmLabel: ReactNode;
  info?: ReactNode;
  /** Asks for a reason. */
  reason?: boolean;
  danger?: boolean;
  /** Also gets an idempotency id. The dialog closes when this succeeds, and shows why when it fails. */
  onSubmit: (settlement: Settlement, id: string) => Promise<Result>;
  onClose: () => void;
}

/** Takes or pays out a given amount: the balance of a repair, the advance of a cancelled order. */
export function SettleDialog<Result>({ open = true, ...props }: Props<Result>) {
  return open && <OpenSettleDialog {...props} />;
}

function OpenSettleDialog<Result>(props: Props<Result>) {
  const {
    amount: proposed,
    amountNow,
    upTo,
    amountLabel,
    confirmLabel,
    info,
    reason: needsReason,
    onSubmit,
    ...dialog
  } = props;
  const t = useT();
  const form = useAmountForm(proposed, { reason: '' }, { amountNow });
  const { rows } = form.values;
  const amount = form.values.amount ?? 0;
  const reason = form.values.reason.trim();
  const paid = sumPayments(rows);
  const hasMoney = amount > 0;
  const fits = !hasMoney || (upTo ? paid <= amount : paid === amount);

  return (
    <FormDialog
      {...dialog}
      submitLabel={confirmLabel}
      canSubmit={fits && (!needsReason || reason !== '')}
      onSubmit={(id) => onSubmit({ payments: hasMoney ? cleanPaymentRows(rows) : [], reason }, id)}
      source={form.source}
      footer={hasMoney && <PaymentTotal total={paid} />}
    >
      {info}
      <Typography>
        {amountLabel}: <MoneyText value={amount} bold />
      </Typography>
      {hasMoney && (
        <PaymentRowsEditor rows={rows} onChange={(edited) => form.set({ rows: edited })} hideTotal autoFocus />
      )}
      {!fits && (
        <Typography variant="body2" color="error" role="status">
          {t(upTo ? 'crm.pay.tooMuch' : 'crm.pay.mustMatch', {
            amount: formatRupees(amount),
            paid: formatRupees(paid),
          })}
        </Typography>
      )}
      {needsReason && (
        <TextInput
          autoFocus={!hasMoney}
          label={t('common.reason')}
          required
          multiline
          minRows={2}
          maxLength={200}
          {...form.field('reason')}
        />
      )}
    </FormDialog>
  );
}
