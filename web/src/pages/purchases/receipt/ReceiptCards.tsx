import { formatRupees } from '@mirvo/domain/money.ts';
import { MAX_ROUND_OFF, owedOnReceipt } from '@mirvo/domain/purchasing.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { LocationSelect } from '#topics/footwear/LocationSelect.tsx';
import { SupplierPicker } from '#topics/suppliers/SupplierPicker.tsx';
import { CheckField } from '#ui/CheckField.tsx';
import { ChoiceChips } from '#ui/ChoiceChips.tsx';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import type { Form } from '#ui/useForm.ts';
import { RupeeAmountField } from '../entry/fields.tsx';
import { PurchasePaymentRows } from '../entry/PurchasePaymentRows.tsx';
import { useCanSeeCost } from '../purchasing.ts';
import { hasCharges, paymentRows, type ReceiptValues } from './receiptRequest.ts';
import type { Receipt } from './useReceipt.ts';

const MAX_CHARGES_GST_BP = 2800;

export function BillHeaderCard({ receipt }: { receipt: Receipt }) {
  const { orderId, startsAt, supplier, location, form, tried } = receipt;
  const t = useT();
  const narrow = useIsNarrowScreen();
  const seeCost = useCanSeeCost();
  return (
    <SectionCard>
      <FieldGrid columns={4} minWidth={150}>
        <FullRow>
          <SupplierPicker
            {...supplier}
            disabled={Boolean(orderId)}
            autoFocus={!narrow && startsAt === 'supplier'}
            error={tried && !supplier.value}
          />
        </FullRow>
        <TextInput
          autoFocus={!narrow && startsAt === 'billNo'}
          code="keep"
          label={t('purchases.billNo')}
          maxLength={40}
          {...form.field('billNo')}
        />
        <DateField look="back" clearable label={t('purchases.billDate')} {...form.field('billDate')} />
        <DateField look="back" orToday label={t('purchases.received')} {...form.field('date')} />
        <LocationSelect {...location} />
      </FieldGrid>
      {seeCost && !orderId && (
        <Box sx={{ mt: 1 }}>
          <CheckField label={t('purchases.form.consignment')} {...form.field('consignment')} />
        </Box>
      )}
    </SectionCard>
  );
}

export function ChargesCard({ form }: { form: Form<ReceiptValues> }) {
  const t = useT();
  const { values } = form;
  return (
    <SectionCard title={t('purchases.form.charges')}>
      <FieldGrid columns={4} minWidth={140}>
        <RupeeField label={t('purchases.form.freight')} {...form.field('freight')} />
        <RupeeField label={t('purchases.form.other')} {...form.field('otherCharges')} />
        <RupeeField label={t('purchases.form.billDiscount')} {...form.field('billDiscount')} />
        <RupeeAmountField label={t('purchases.form.roundOff')} max={MAX_ROUND_OFF} {...form.field('roundOff')} />
        {/* Last, since it comes while the others are typed. */}
        {hasCharges(values) && (
          <PercentField
            label={t('purchases.form.chargesGstPct')}
            max={MAX_CHARGES_GST_BP}
            {...form.field('chargesGstBp')}
          />
        )}
      </FieldGrid>
    </SectionCard>
  );
}

export function PaymentCard({ receipt: { form, preview, totals, total, paid } }: { receipt: Receipt }) {
  const t = useT();
  const mayPay = useCanSeeCost();
  const { date, billDate, consignment, payChoice, paidWhole, dueDate } = form.values;
  const [wasPaying] = useState(payChoice === 'PAID');
  if (consignment) {
    const charges = totals?.total == null ? 0 : owedOnReceipt({ ...totals, consignment });
    return (
      <Alert severity="info" sx={{ mb: 2 }}>
        {t('purchases.form.consignmentHelp')}
        {charges > 0 && (
          <div>
            {joinParts(t('purchases.form.freight'), t('purchases.pay.onCredit', { amount: formatRupees(charges) }))}
          </div>
        )}
      </Alert>
    );
  }
  const onCredit = payChoice === 'CREDIT' || (total !== null && paid < total);
  return (
    <SectionCard title={t('purchases.pay.title')}>
      <Stack spacing={2}>
        {mayPay && (
          <ChoiceChips
            aria-label={t('purchases.pay.title')}
            options={[
              { value: 'CREDIT', label: t('purchases.pay.credit') },
              { value: 'PAID', label: t('purchases.pay.now') },
            ]}
            {...form.field('payChoice')}
          />
        )}
        {payChoice === 'PAID' && (
          <PurchasePaymentRows
            autoFocus={!wasPaying}
            rows={paymentRows(form.values, total)}
            onChange={(payments) =>
              form.set({ payments, paidWhole: paidWhole && payments.length === 1 && payments[0]?.amount === total })
            }
            max={total ?? undefined}
          />
        )}
        {onCredit && (
          <DateField
            look="around"
            start={billDate || date}
            clearable
            label={t('purchases.pay.dueDate')}
            value={dueDate || preview.shown?.dueDate}
            onChange={(typed) => form.set({ dueDate: typed })}
            helperText={total !== null && t('purchases.pay.onCredit', { amount: formatRupees(total - paid) })}
          />
        )}
      </Stack>
    </SectionCard>
  );
}
