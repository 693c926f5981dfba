/*
 * Edits how stock is watched and priced: the low-stock level, three shares in basis points, the
 * ages that divide old stock, and two switches about price floor and negative stock. Most fields
 * bind straight to their own key in the draft. The ages are a list under one key, so they go
 * through `setAge`, which replaces the list as a whole. Rising ages and valid shares together
 * decide whether the section can be saved.
 */
import type { ShopSettings } from '@mirvo/domain/api/shop.ts';
import { isValidBp } from '@mirvo/domain/gst.ts';
import Divider from '@mui/material/Divider';
import { useT } from '#platform/messages.ts';
import { useEditSettingsKeys, type SectionProps } from '#topics/settings/editSettingsKeys.ts';
import { SettingsHeading, SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { SettingsSectionFrame } from '#topics/settings/SettingsSectionFrame.tsx';
import { orZero } from '#ui/bindings.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { SwitchRow } from '#ui/SwitchRow.tsx';
import { DaysField, ShareField } from '../controls.tsx';
import { isRising } from '../listRules.ts';

/**
 * The places in `ageBuckets`, as literal types so that `step` fits what `setAge` accepts. Labels
 * count from one, hence `step + 1`.
 */
const AGE_STEPS = [0, 1, 2] as const;

export function StockSection({ shop, editable }: SectionProps) {
  const t = useT();
  const { values, set, field, save } = useEditSettingsKeys(shop, [
    'lowStockQty',
    'ageBuckets',
    'allowNegativeStock',
    'priceFloor',
    'defaultMarginBp',
    'costJumpAlertBp',
    'secondsDiscountBp',
  ]);
  // The 0 in front forces the first age above zero, which `isRising` alone would not do, since it
  // accepts a list that starts at 0. Ages 30, 60, 90 pass as 0, 30, 60, 90; ages 0, 60, 90 fail
  // because 0 follows 0.
  const agesRise = isRising([0, ...values.ageBuckets]);
  // All three must be valid, but the result does not tell which one is wrong.
  const sharesOk = [values.defaultMarginBp, values.costJumpAlertBp, values.secondsDiscountBp].every(isValidBp);

  // Changes one age and keeps the other two: with 30, 60, 90, `setAge(1, 45)` gives 30, 45, 90.
  // The order is not enforced here, so a number may be out of order while it is being typed.
  function setAge(step: 0 | 1 | 2, days: number) {
    // A copy, because writing into `values.ageBuckets` would change the current draft in place,
    // behind the back of `set`.
    const ageBuckets: ShopSettings['ageBuckets'] = [...values.ageBuckets];
    ageBuckets[step] = days;
    set({ ageBuckets });
  }

  // The three age fields turn red together, since `agesRise` judges the list as a whole and does
  // not single out a place. The hint below them appears under the same condition.
  return (
    <SettingsSectionFrame
      title={t('settings.sections.stock')}
      editable={editable}
      valid={agesRise && sharesOk}
      save={save}
    >
      <FieldGrid>
        <IntegerField
          label={t('settings.stock.lowQty')}
          helperText={t('settings.stock.lowQtyHelp')}
          suffix={t('common.pairs')}
          max={999}
          {...orZero(field('lowStockQty'))}
        />
        <ShareField
          label={t('settings.stock.margin')}
          help={t('settings.stock.marginHelp')}
          {...field('defaultMarginBp')}
        />
        <ShareField
          label={t('settings.stock.costJump')}
          help={t('settings.stock.costJumpHelp')}
          {...field('costJumpAlertBp')}
        />
        <ShareField
          label={t('settings.stock.secondsDiscount')}
          help={t('settings.stock.secondsDiscountHelp')}
          {...field('secondsDiscountBp')}
        />
      </FieldGrid>
      <Divider />
      <SettingsHeading title={t('settings.stock.ageTitle')} hint={t('settings.stock.ageHelp')} />
      <FieldGrid columns={3} minWidth={130}>
        {AGE_STEPS.map((step) => (
          <DaysField
            key={step}
            label={t('settings.stock.ageStep', { n: step + 1 })}
            error={!agesRise}
            value={values.ageBuckets[step]}
            onChange={(days) => setAge(step, days)}
          />
        ))}
      </FieldGrid>
      {!agesRise && <SettingsHint error>{t('settings.stock.ageInvalid')}</SettingsHint>}
      <Divider />
      <SwitchRow
        label={t('settings.stock.priceFloor')}
        help={t('settings.stock.priceFloorHelp')}
        {...field('priceFloor')}
      />
      <SwitchRow
        label={t('settings.stock.negative')}
        help={t('settings.stock.negativeHelp')}
        {...field('allowNegativeStock')}
      />
    </SettingsSectionFrame>
  );
}
