/*
 * Edits how the shop charges GST: its mode, whether prices include tax, the dated footwear rate
 * rules, rounding, the PAN threshold and the HSN digits. The rules are the involved part. They may
 * be typed in any order and are sorted by date when tidied, so a row can stand for a different
 * rule after saving; the `moves` counter then gives the rows new keys. Checks on the list as a
 * whole are made in the section, and each row is told its result.
 */
import { MAX_GST_BP, type FootwearGstRule } from '@mirvo/domain/gst.ts';
import { formatPercent, formatRupees } from '@mirvo/domain/money.ts';
import { GST_MODES } from '@mirvo/domain/shopSettings.ts';
import Divider from '@mui/material/Divider';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useEditSettingsKeys, type SectionProps } from '#topics/settings/editSettingsKeys.ts';
import { SettingsHeading, SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { SettingsSectionFrame } from '#topics/settings/SettingsSectionFrame.tsx';
import { membersOf, orZero, rowsOf, type Binding } from '#ui/bindings.ts';
import { DateField } from '#ui/DateField.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { formatDate } from '#ui/format.ts';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { SwitchRow } from '#ui/SwitchRow.tsx';
import { AddRowButton, EditableRow, RowBox } from '../controls.tsx';
import { areGstRulesValid, hasOwnDate, nextGstRule } from '../listRules.ts';

/**
 * Marks the add button as full; it is not part of `valid`.
 */
const MAX_RULES = 50;

export function TaxSection({ shop, editable }: SectionProps) {
  const t = useT();
  // Part of every rule row's key. Raising it makes React discard the rows and mount new ones,
  // along with any text their inputs still hold.
  const [moves, setMoves] = useState(0);
  // `onSaved` reads `rules`, which is declared further down. That works because it is called after
  // this render has finished, not during the hook call.
  const { values, set, field, save } = useEditSettingsKeys(
    shop,
    ['gstMode', 'retailPriceInclusive', 'footwearGstRules', 'roundingStepRupees', 'panThresholdPaise', 'hsnDigits'],
    {
      // Dates are year-month-day texts, so text order is date order, and `toSorted` leaves the
      // draft's own array alone. If 2026-04-01 was typed before 2022-01-01, the second is below
      // the one before it and `moves` goes up. Rules already in order leave it as it is, so the
      // rows and their focus survive the save.
      tidy: (typed) => ({ footwearGstRules: typed.footwearGstRules.toSorted((a, b) => a.from.localeCompare(b.from)) }),
      // Saved rules stand in the order of their dates, and what is typed for one must not go into the next.
      onSaved: () => rules.some(({ from }, index) => from < (rules[index - 1]?.from ?? '')) && setMoves(moves + 1),
    },
  );
  const rules: FootwearGstRule[] = values.footwearGstRules;
  // At least one rule is needed, each with a date of its own and a limit above zero. The rates are
  // not tested here; their fields are given `MAX_GST_BP` as the maximum.
  const valid = areGstRulesValid(rules);

  // Outside the REGULAR mode the hint above the rules changes, but they stay editable and must
  // still be valid. The last remaining rule gets no `onRemove`, because an empty list could not be
  // saved. A new rule may arrive without a date, and the section is then invalid until one is
  // picked.
  return (
    <SettingsSectionFrame title={t('settings.sections.tax')} editable={editable} valid={valid} save={save}>
      <OptionSelect
        label={t('settings.tax.gstMode')}
        helperText={t(`settings.tax.modeHelp.${values.gstMode}`)}
        options={toOptions(GST_MODES, (mode) => t(`settings.tax.modes.${mode}`))}
        {...field('gstMode')}
      />
      <SwitchRow
        label={t('settings.tax.inclusive')}
        help={t('settings.tax.inclusiveHelp')}
        {...field('retailPriceInclusive')}
      />
      <Divider />
      <SettingsHeading
        title={t('settings.tax.rulesTitle')}
        hint={t(values.gstMode === 'REGULAR' ? 'settings.tax.rulesHelp' : 'settings.tax.rulesNotUsed')}
      />
      {rowsOf(field('footwearGstRules')).map(({ remove, ...rule }, index) => (
        <GstRuleRow
          key={`${moves} ${index}`}
          rule={rule}
          dateOk={hasOwnDate(rules, index)}
          onRemove={rules.length > 1 ? remove : undefined}
        />
      ))}
      {!valid && <SettingsHint error>{t('settings.tax.rulesInvalid')}</SettingsHint>}
      <AddRowButton
        label={t('settings.tax.addRule')}
        full={rules.length >= MAX_RULES}
        onClick={() => set({ footwearGstRules: [...rules, nextGstRule(rules)] })}
      />
      <Divider />
      <FieldGrid columns={3}>
        <OptionSelect
          label={t('settings.tax.rounding')}
          options={[
            { value: 0, label: t('settings.tax.noRounding') },
            { value: 1, label: t('settings.tax.round1') },
            { value: 10, label: t('settings.tax.round10') },
          ]}
          {...field('roundingStepRupees')}
        />
        <RupeeField
          label={t('settings.tax.panThreshold')}
          helperText={t('settings.tax.panHelp')}
          {...orZero(field('panThresholdPaise'))}
        />
        <OptionSelect
          label={t('settings.tax.hsnDigits')}
          helperText={t('settings.tax.hsnHelp')}
          options={[
            { value: 4, label: t('settings.tax.hsn4') },
            { value: 6, label: t('settings.tax.hsn6') },
          ]}
          {...field('hsnDigits')}
        />
      </FieldGrid>
    </SettingsSectionFrame>
  );
}

interface RuleProps {
  rule: Binding<FootwearGstRule>;
  /**
   * Decided by the section, because whether a date is taken depends on the other rules, which a
   * row does not see.
   */
  dateOk: boolean;
  /**
   * Left out when this is the only rule.
   */
  onRemove?: () => void;
}

/**
 * Shows one rule as four fields, with a sentence that spells it out. Every edit goes through the
 * rule's binding into the section's draft, so the row keeps no state of its own.
 */
function GstRuleRow({ rule, dateOk, onRemove }: RuleProps) {
  const t = useT();
  const field = membersOf(rule);
  const { from, thresholdPaise, lowBp, highBp } = rule.value;

  // The sentence waits for a date and a limit above zero, as it has nothing to say without them. A
  // rule whose date is taken still gets it, next to the marked field. With 250000 paise, 500 and
  // 1800 it speaks of 2500 rupees, 5 % and 18 %.
  return (
    <RowBox>
      <EditableRow onRemove={onRemove}>
        <FieldGrid columns={4} minWidth={150}>
          <DateField look="around" label={t('settings.tax.ruleFrom')} clearable error={!dateOk} {...field('from')} />
          <RupeeField
            label={t('settings.tax.ruleLimit')}
            error={thresholdPaise <= 0}
            {...orZero(field('thresholdPaise'))}
          />
          <PercentField label={t('settings.tax.ruleLow')} max={MAX_GST_BP} {...orZero(field('lowBp'))} />
          <PercentField label={t('settings.tax.ruleHigh')} max={MAX_GST_BP} {...orZero(field('highBp'))} />
        </FieldGrid>
      </EditableRow>
      {from !== '' && thresholdPaise > 0 && (
        <SettingsHint>
          {t('settings.tax.ruleExplain', {
            date: formatDate(from),
            amount: formatRupees(thresholdPaise, 0),
            low: formatPercent(lowBp),
            high: formatPercent(highBp),
          })}
        </SettingsHint>
      )}
    </RowBox>
  );
}
