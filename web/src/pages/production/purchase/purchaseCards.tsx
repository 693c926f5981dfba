import { BP_SCALE } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { purchaseLineGst, purchaseLineValue } from '@mirvo/domain/production.ts';
import Box from '@mui/material/Box';
import Divider from '@mui/material/Divider';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { openingPaymentRows } from '#topics/payments/paymentRows.ts';
import { PaymentRowsEditor } from '#topics/payments/PaymentRowsEditor.tsx';
import { unitShortName } from '#topics/print/production/texts.ts';
import { useSupplierList } from '#topics/suppliers/supplierChoices.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { DefinitionList } from '#ui/DefinitionList.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { Hint } from '#ui/Hint.tsx';
import { MoneyText } from '#ui/MoneyText.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { TwoLines } from '#ui/TwoLines.tsx';
import type { Form } from '#ui/useForm.ts';
import { FieldRow, MilliQtyField, NotesField } from '../kit/fields.tsx';
import { MaterialPicker, useMaterial } from '../kit/pickers.tsx';
import {
  NEW_PURCHASE_LINE,
  type PurchaseForm,
  type PurchaseLine,
  purchaseTotals,
  withMaterial,
} from './purchaseForm.ts';

export function PurchaseLinesCard({
  value: lines,
  onChange,
}: {
  value: PurchaseLine[];
  onChange: (lines: PurchaseLine[]) => void;
}) {
  const t = useT();
  return (
    <SectionCard title={t('production.purchase.items')}>
      <Stack spacing={1.5} divider={<Divider />}>
        {lines.map((line, index) => (
          <FieldRow key={index} onRemove={lines.length > 1 && (() => onChange(lines.toSpliced(index, 1)))}>
            <PurchaseLineFields
              line={line}
              taken={lines.map((one) => one.materialId)}
              onChange={(changed) => onChange(lines.with(index, changed))}
            />
          </FieldRow>
        ))}
      </Stack>
      <AddButton
        label={t('production.addLine')}
        onClick={() => onChange([...lines, NEW_PURCHASE_LINE])}
        sx={{ mt: 1 }}
      />
    </SectionCard>
  );
}

interface LineProps {
  line: PurchaseLine;
  taken: (string | null)[];
  onChange: (line: PurchaseLine) => void;
}

function PurchaseLineFields({ line, taken, onChange }: LineProps) {
  const t = useT();
  const unit = useMaterial(line.materialId)?.unit;
  const shop = useCurrentShop().data;
  const type = (typed: PurchaseLine['typed']) => onChange({ ...line, ...typed, typed: { ...line.typed, ...typed } });
  return (
    <>
      <MaterialPicker
        exclude={taken}
        value={line.materialId}
        onChange={(material) => onChange(withMaterial(line, material, shop))}
      />
      <MilliQtyField unit={unit} value={line.qtyMilli} onChange={(qtyMilli) => onChange({ ...line, qtyMilli })} />
      <RupeeField
        label={unit ? t('production.materials.ratePer', { unit: unitShortName(unit) }) : t('production.rate')}
        value={line.rate}
        onChange={(rate) => type({ rate })}
      />
      <PercentField
        label={t('production.gst')}
        max={BP_SCALE}
        value={line.gstRateBp}
        onChange={(gstRateBp) => type({ gstRateBp })}
      />
      <Box sx={{ minWidth: 104, ml: 'auto', textAlign: 'right' }}>
        <TwoLines
          main={<MoneyText bold value={purchaseLineValue(line) + purchaseLineGst(line)} />}
          sub={t('common.amount')}
        />
      </Box>
    </>
  );
}

export function PurchasePaymentCard({ form, busy }: { form: Form<PurchaseForm>; busy: boolean }) {
  const t = useT();
  const { otherCharges, paidWhole } = form.values;
  const { value, gst, total, payments, paid, onCredit } = purchaseTotals(form.values);
  const isRegular = useCurrentShop().data?.settings.gstMode === 'REGULAR';
  const supplier = useSupplierList('SUPPLIER').data?.find(({ id }) => id === form.values.supplierId);
  const billTotal = <MoneyText bold size={18} value={total} />;
  const credit = <MoneyText bold value={onCredit} color={onCredit > 0 ? THEME_COLOURS.alert : undefined} />;
  return (
    <SectionCard title={t('production.purchase.payment')}>
      <FieldGrid minWidth={300}>
        <Stack spacing={1.5}>
          <RupeeField
            label={t('production.purchase.otherCharges')}
            helperText={t('production.purchase.otherHelp')}
            {...form.field('otherCharges')}
          />
          <SwitchField
            label={t('production.purchase.payNow')}
            value={Boolean(payments)}
            onChange={(on) => form.set({ payments: on ? openingPaymentRows() : null, paidWhole: true })}
          />
          {payments && (
            <PaymentRowsEditor
              autoFocus
              hideTotal
              disabled={busy}
              rows={payments}
              onChange={(rows) =>
                form.set({
                  payments: rows,
                  paidWhole: paidWhole && rows.length === 1 && (rows[0]?.amount ?? 0) === paid,
                })
              }
            />
          )}
          <NotesField maxLength={200} {...form.field('note')} />
        </Stack>
        <Box sx={{ p: 2, borderRadius: 1, bgcolor: THEME_COLOURS.tableHead }}>
          <DefinitionList
            figures
            rows={[
              [t('production.purchase.subTotal'), formatRupees(value)],
              [t('production.gst'), formatRupees(gst)],
              [t('production.purchase.otherCharges'), formatRupees(otherCharges ?? 0)],
              [t('production.purchase.billTotal'), billTotal],
              [t('production.purchase.paidNow'), formatRupees(paid)],
              [t('production.purchase.onCredit'), credit],
            ]}
          />
          {isRegular && gst > 0 && supplier && !supplier.gstin && <Hint>{t('purchases.detail.creditNeedsGstin')}</Hint>}
          {onCredit < 0 && (
            <Typography variant="body2" color="error" sx={{ mt: 1 }}>
              {t('errors.PAYMENT_EXCEEDS_TOTAL')}
            </Typography>
          )}
        </Box>
      </FieldGrid>
    </SectionCard>
  );
}
