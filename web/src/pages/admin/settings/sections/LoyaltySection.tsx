/*
 * Edits the loyalty scheme: what a customer earns, what a point is worth, the least number to
 * redeem, expiry and referral points. All fields are members of the single `loyalty` object in the
 * draft. The example sentence under them is worked out from that same draft, so it changes with
 * the typing, before anything is saved.
 */
import { loyaltyPointsEarned } from '@mirvo/domain/loyalty.ts';
import { formatCount, formatRupees } from '@mirvo/domain/money.ts';
import { useT } from '#platform/messages.ts';
import { useEditSettingsKeys, type SectionProps } from '#topics/settings/editSettingsKeys.ts';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { SettingsSectionFrame } from '#topics/settings/SettingsSectionFrame.tsx';
import { membersOf, orZero } from '#ui/bindings.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SwitchRow } from '#ui/SwitchRow.tsx';
import { DaysField } from '../controls.tsx';

/**
 * 1000 rupees, in paise.
 */
const EXAMPLE_BILL = 1000_00;
/**
 * The upper limit of both fields that count points: the least to redeem and the referral reward.
 */
const MAX_POINTS = 100_000;

export function LoyaltySection({ shop, editable }: SectionProps) {
  const t = useT();
  const section = useEditSettingsKeys(shop, ['loyalty']);
  const field = membersOf(section.field('loyalty'));
  const { loyalty } = section.values;
  // The limit itself is allowed: 10000 paise passes and 10001 does not.
  const earnOk = loyalty.earnPaisePer100 <= 100_00;
  // A point worth zero would make the example come to nothing, however many points the bill earns.
  const valueOk = loyalty.redeemPaisePerPoint > 0;
  // Uses the domain's own earning rule, not a copy of the sum, so the example cannot drift away
  // from it.
  const points = loyaltyPointsEarned(EXAMPLE_BILL, loyalty);
  const inPoints = { suffix: t('settings.loyalty.points'), max: MAX_POINTS };

  // While the scheme is off its fields are hidden, so their faults must not block saving: nobody
  // could see what to correct. In the example, points times paise per point gives paise, so 10
  // points at 50 paise are 500 paise, shown as 5 rupees.
  return (
    <SettingsSectionFrame
      title={t('settings.sections.loyalty')}
      editable={editable}
      valid={!loyalty.enabled || (earnOk && valueOk)}
      save={section.save}
    >
      <SwitchRow label={t('settings.loyalty.enabled')} help={t('settings.loyalty.enabledHelp')} {...field('enabled')} />
      {loyalty.enabled && (
        <>
          <FieldGrid>
            <RupeeField
              label={t('settings.loyalty.earn')}
              error={!earnOk}
              helperText={t(earnOk ? 'settings.loyalty.earnHelp' : 'settings.loyalty.earnMax')}
              {...orZero(field('earnPaisePer100'))}
            />
            <RupeeField
              label={t('settings.loyalty.pointValue')}
              error={!valueOk}
              {...orZero(field('redeemPaisePerPoint'))}
            />
            <IntegerField label={t('settings.loyalty.minRedeem')} {...inPoints} {...orZero(field('minRedeemPoints'))} />
            <DaysField
              label={t('settings.loyalty.expiry')}
              help={t('settings.loyalty.expiryHelp')}
              {...field('expiryDays')}
            />
            <IntegerField
              label={t('settings.loyalty.referral')}
              helperText={t('settings.loyalty.referralHelp')}
              {...inPoints}
              {...orZero(field('referralPoints'))}
            />
          </FieldGrid>
          <SettingsHint>
            {t('settings.loyalty.example', {
              spend: formatRupees(EXAMPLE_BILL, 0),
              points: formatCount(points),
              value: formatRupees(points * loyalty.redeemPaisePerPoint, 0),
            })}
          </SettingsHint>
        </>
      )}
    </SettingsSectionFrame>
  );
}
