/*
 * Records an incentive payment to one staff member, starting from their statement. The form opens
 * with the whole balance, in cash and dated today, and the staff id and period are added from the
 * statement on submit. A fresh reading of the statement is compared by the money already paid, so
 * a payment made elsewhere brings in the new balance while a mere new bill does not.
 */
import type { IncentiveStatement } from '@mirvo/domain/api/incentives.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { INCENTIVE_PAY_MODES } from '@mirvo/domain/incentives.ts';
import type { PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { useT } from '#platform/messages.ts';
import { readAgain } from '#platform/readAgain.ts';
import { BankAccountSelect } from '#topics/payments/BankAccountSelect.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { exactRupees } from '#ui/rupees.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { INCENTIVE_QUERIES, payIncentive, statementQuery } from '../api.ts';
import { periodText } from '../labels.ts';

interface PayoutForm extends Record<'bankAccountId' | 'txnRef' | 'date' | 'note', string> {
  /**
   * Null when the field is empty.
   */
  amount: number | null;
  /** Bills change the balance all day. Only money that was paid meanwhile matters to a payment. */
  paid: number;
  mode: PaymentMode;
}

export function IncentivePayoutDialog({ statement, onClose }: { statement: IncentiveStatement; onClose: () => void }) {
  const t = useT();
  const { staff, balance, paid, from, to } = statement;
  const form = useForm<PayoutForm>({
    amount: balance,
    paid,
    mode: 'CASH',
    bankAccountId: '',
    txnRef: '',
    date: todayIst(),
    note: '',
  });
  const { field } = form;
  // `paid` serves only the comparison with a fresh statement. It is taken out here so that
  // spreading `values` does not send it along.
  const { paid: _paid, ...values } = form.values;
  // An empty amount counts as 0, which keeps the submit button disabled.
  const amount = values.amount ?? 0;
  const throughBank = values.mode !== 'CASH';

  // The named properties follow the spread and so replace the form's raw values. A reference or
  // account entered before switching back to cash is still in the form, and `throughBank` makes it
  // go out as null.
  const pay = (id: string) =>
    payIncentive({
      ...values,
      id,
      staffId: staff.id,
      amount,
      fromDate: from,
      toDate: to,
      txnRef: (throughBank && values.txnRef.trim()) || null,
      bankAccountId: (throughBank && values.bankAccountId) || null,
      note: blankToNull(values.note),
    });

  return (
    <FormDialog
      maxWidth="xs"
      title={t('incentives.payTitle', { name: staff.name })}
      subtitle={periodText(from, to)}
      canSubmit={amount > 0}
      submitLabel={t('incentives.payNow', { amount: exactRupees(amount) })}
      onSubmit={pay}
      source={form.figures(async (known) => {
        // Statements are read by month, so a period from 2025-03-01 is looked up as 2025-03.
        const now = await readAgain(statementQuery(staff.id, from.slice(0, 7)));
        // If the dialog opened with 0 paid and a balance of 500, and 200 was paid meanwhile, the
        // form takes 200 and 300. If only the balance has moved, nothing is replaced and a typed
        // amount stands.
        return now.paid === known.paid ? {} : { paid: now.paid, amount: now.balance };
      })}
      success={t('incentives.paidToast', { name: staff.name })}
      refresh={INCENTIVE_QUERIES}
      onClose={onClose}
    >
      <RupeeField autoFocus label={t('common.amount')} {...field('amount')} />
      <OptionSelect
        label={t('common.paymentMode')}
        options={toOptions(INCENTIVE_PAY_MODES, (mode) => t(`common.payModes.${mode}`))}
        {...field('mode')}
      />
      {throughBank && <BankAccountSelect label={t('incentives.bankAccount')} {...field('bankAccountId')} />}
      {throughBank && <TextInput code="keep" label={t('common.reference')} maxLength={60} {...field('txnRef')} />}
      <DateField look="back" orToday label={t('common.date')} max={todayIst()} {...field('date')} />
      <TextInput label={t('common.notes')} maxLength={200} {...field('note')} />
    </FormDialog>
  );
}
