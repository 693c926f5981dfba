/*
 * Renders the MRP, wholesale price, cost and tax fields. Three facts from the editor shape it:
 * stock in hand locks the MRP and hides the size-wise prices, the right to see costs decides on
 * the cost field and the warning about it, and the ticked sizes decide whether size-wise prices
 * are offered. TaxFields below handles HSN, tax kind and rate on the same form.
 */
import { marginPercent } from '@mirvo/domain/footwear.ts';
import { TAX_KINDS } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { digitsOnly } from '#hands/digits.ts';
import { useT } from '#platform/messages.ts';
import { orZero } from '#ui/bindings.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import type { Form } from '#ui/useForm.ts';
import { averageCostHint, mrpBelowCost } from '../prices.ts';
import { SizeMrpFields } from '../SizeMrpFields.tsx';
import type { ArticleForm } from './articleForm.ts';
import { hsnOfUpper } from './picks.ts';
import type { ArticleEditor } from './useArticleEditor.ts';

/**
 * The upper limit of the rate field, in the unit of gstRateBp.
 */
const HIGHEST_GST_BP = 2800;

export function PricesStep({ form, saved, seesCost, stockInHand, tickedSizes, showErrors }: ArticleEditor) {
  const t = useT();
  const { mrp, cost, sizeWise } = form.values;
  // Stays false for users who may not see the cost, so that no warning gives them a hint of it.
  const belowCost = mrpBelowCost(form.values, seesCost);
  // Needs at least two ticked sizes, as a single size is covered by the one MRP. With stock in
  // hand the request carries no MRP at all, so the switch is not offered either.
  const offersSizeWise = !stockInHand && tickedSizes.length > 1;
  const averageHint = averageCostHint(t, saved);
  // Shows the margin only when both prices are filled in and the MRP is not below the cost. An MRP
  // of 999_00 and a cost of 500_00 give an amount of 499_00, followed by the average hint if there
  // is one. In other cases the average hint stands alone, or the general help text takes its
  // place.
  const costHint =
    mrp && cost && !belowCost
      ? joinParts(
          t('stock.wizard.margin', { pct: marginPercent(mrp, cost), amount: formatRupees(mrp - cost, 0) }),
          averageHint,
        )
      : (averageHint ?? t('stock.wizard.costHelp'));

  // The order of the props on the MRP field matters: the last spread overrides the value from
  // form.field, so a locked field shows the stored MRP and not one left in the form.
  return (
    <SectionCard title={t('stock.wizard.steps.prices')}>
      <Stack spacing={2}>
        <FieldGrid columns={3}>
          <RupeeField
            required
            autoFocus={!saved && !mrp}
            label={t('stock.wizard.mrp')}
            disabled={stockInHand}
            error={showErrors && !mrp}
            helperText={t(stockInHand ? 'stock.wizard.mrpLocked' : 'stock.wizard.mrpHelp')}
            sx={{ '& .MuiFormHelperText-root.Mui-disabled': { color: 'text.secondary' } }}
            {...form.field('mrp')}
            {...(stockInHand && { value: saved?.mrp ?? null })}
          />
          <RupeeField label={t('stock.wizard.wsp')} helperText={t('stock.wizard.wspHelp')} {...form.field('wsp')} />
          {seesCost && <RupeeField label={t('stock.wizard.cost')} helperText={costHint} {...form.field('cost')} />}
        </FieldGrid>
        {belowCost && !showErrors && <Alert severity="warning">{t('stock.wizard.belowCost')}</Alert>}
        {offersSizeWise && <SwitchField label={t('stock.wizard.sizeWise')} {...form.field('sizeWise')} />}
        {offersSizeWise && sizeWise && (
          <>
            <Hint>{t('stock.wizard.sizeWiseHelp')}</Hint>
            <SizeMrpFields sizes={tickedSizes} mrp={mrp} {...form.field('sizeMrp')} />
          </>
        )}
        <Typography component="h3" variant="subtitle2">
          {t('stock.wizard.taxTitle')}
        </Typography>
        <TaxFields form={form} />
      </Stack>
    </SectionCard>
  );
}

function TaxFields({ form }: { form: Form<ArticleForm> }) {
  const t = useT();
  const { hsn, taxKind } = form.values;
  // Offered as help text and not written into the field: the text says either that the HSN matches
  // the upper or which one would.
  const suggested = hsnOfUpper(form.values);
  // Any typing in the HSN field sets hsnManual, clearing it included, and from then on a change of
  // category or upper leaves the HSN alone. The rate appears only for the kind FIXED; for other
  // kinds the request sends 0.
  return (
    <FieldGrid columns={3}>
      <TextInput
        label={t('stock.wizard.hsn')}
        inputMode="numeric"
        helperText={
          suggested &&
          t(suggested === hsn ? 'stock.wizard.hsnFromUpper' : 'stock.wizard.hsnSuggest', { hsn: suggested })
        }
        value={hsn}
        onChange={(typed) => form.set({ hsn: digitsOnly(typed, 8), hsnManual: true })}
      />
      <OptionSelect
        label={t('stock.wizard.taxKind')}
        options={toOptions(TAX_KINDS, (kind) => t(`stock.taxKind.${kind}`))}
        {...form.field('taxKind')}
      />
      {taxKind === 'FIXED' && (
        <PercentField label={t('stock.wizard.gstRate')} max={HIGHEST_GST_BP} {...orZero(form.field('gstRateBp'))} />
      )}
    </FieldGrid>
  );
}
