/*
 * Asks for the details of a new gift voucher and posts them. The form keeps untyped fields as
 * empty strings, and issueBody turns them into a request in which the payment is worked out from
 * the amount and the mode. A successful issue refreshes the voucher lists and the day book, and
 * hands the new voucher to onIssued.
 */
import type { GiftVoucher, IssueVoucherRequest } from '@mirvo/domain/api/offers.ts';
import { PAYMENT_MODES, type PaymentMode } from '@mirvo/domain/paymentModes.ts';
import { useT } from '#platform/messages.ts';
import { billingErrorText } from '#topics/billing/billingError.ts';
import { capitalsAndDigits } from '#ui/bindings.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { FormDialog } from '#ui/FormDialog.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { blankToNull, unlessBlank } from '#ui/typedText.ts';
import { useForm } from '#ui/useForm.ts';
import { issueVoucher } from '../api.ts';

/**
 * The text fields share one type through Record; amount and mode are declared apart because they
 * are not free text.
 */
interface IssueForm extends Record<'txnRef' | 'name' | 'phone' | 'validTill' | 'code' | 'note', string> {
  amount: number | null;
  /**
   * FREE is a choice of this form, not a payment mode, and is sent as an empty list of payments.
   */
  mode: PaymentMode | 'FREE';
}

const BLANK: IssueForm = {
  amount: null,
  mode: 'CASH',
  txnRef: '',
  name: '',
  phone: '',
  validTill: '',
  code: '',
  note: '',
};

/**
 * The one payment covers the full amount: 500 in CASH gives a voucher of 500 and a payment of 500
 * without a reference. FREE gives the same voucher and no payment. A reference typed before
 * switching to CASH stays in the form but is sent as null.
 */
function issueBody(id: string, { mode, ...form }: IssueForm): IssueVoucherRequest {
  // The request type needs a number. The fallback is not reached from the dialog, where an empty
  // amount blocks submitting.
  const amount = form.amount ?? 0;
  return {
    id,
    amount,
    code: unlessBlank(form.code),
    payments: mode === 'FREE' ? [] : [{ mode, amount, txnRef: mode === 'CASH' ? null : blankToNull(form.txnRef) }],
    customerName: unlessBlank(form.name),
    customerPhone: unlessBlank(form.phone),
    validTill: unlessBlank(form.validTill),
    note: unlessBlank(form.note),
  };
}

export function IssueVoucherDialog({
  onIssued,
  onClose,
}: {
  /**
   * Receives the voucher from the server's answer, which carries the id that the tab needs to open
   * it.
   */
  onIssued: (voucher: GiftVoucher) => void;
  onClose: () => void;
}) {
  const t = useT();
  const form = useForm(BLANK);
  // The amount decides whether the form can be submitted, with null and 0 both blocking it. The
  // mode decides whether the reference field is drawn, which happens for neither CASH nor FREE.
  const { amount, mode } = form.values;
  // FREE comes after the real payment modes and takes its label from a voucher message, apart from
  // the payModes keys.
  const modes = toOptions([...PAYMENT_MODES, 'FREE'] as const, (each) =>
    t(each === 'FREE' ? 'offers.voucher.free' : `common.payModes.${each}`),
  );

  return (
    <FormDialog
      title={t('offers.voucher.issue')}
      submitLabel={t('offers.voucher.issue')}
      canSubmit={Boolean(amount)}
      onSubmit={(id) => issueVoucher(issueBody(id, form.values))}
      success={(voucher) => t('offers.voucher.issued', { code: voucher.code })}
      refresh={[['vouchers'], ['daybook']]}
      errorText={billingErrorText}
      onSuccess={onIssued}
      onClose={onClose}
    >
      <FieldGrid>
        <RupeeField autoFocus required label={t('offers.voucher.amount')} {...form.field('amount')} />
        <OptionSelect label={t('offers.voucher.paidBy')} options={modes} {...form.field('mode')} />
        {mode !== 'CASH' && mode !== 'FREE' && (
          <FullRow>
            <TextInput code="keep" label={t('billing.pay.txnRef')} maxLength={60} {...form.field('txnRef')} />
          </FullRow>
        )}
        <TextInput label={t('offers.voucher.forName')} maxLength={120} {...form.field('name')} />
        <PhoneInput mobileOnly label={t('common.mobile')} {...form.field('phone')} />
        <DateField look="ahead" label={t('offers.voucher.validTill')} clearable {...form.field('validTill')} />
        <CapitalsInput
          code="keep"
          label={t('offers.voucher.ownCode')}
          clean={capitalsAndDigits(30, '-')}
          {...form.field('code')}
        />
      </FieldGrid>
      <TextInput label={t('common.notes')} maxLength={200} {...form.field('note')} />
    </FormDialog>
  );
}
