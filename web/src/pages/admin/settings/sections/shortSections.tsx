/*
 * Three small settings forms, for exchanges and warranty, reminders, and the automatic lock. They
 * share one pattern: useEditSettingsKeys is given the keys to edit and returns bindings for the
 * inputs and a save, which goes to SettingsSectionFrame along with editable. Just the reminders
 * form adds a validity test; the other two leave valid unset.
 */
import { useT } from '#platform/messages.ts';
import { useEditSettingsKeys, type SectionProps } from '#topics/settings/editSettingsKeys.ts';
import { SettingsSectionFrame } from '#topics/settings/SettingsSectionFrame.tsx';
import { orZero } from '#ui/bindings.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { SwitchRow } from '#ui/SwitchRow.tsx';
import { DaysField } from '../controls.tsx';

export function ExchangeSection({ shop, editable }: SectionProps) {
  const t = useT();
  // The inputs work through field; values is read for refundAllowed, so that the help text under
  // the switch changes with the value it describes.
  const { values, field, save } = useEditSettingsKeys(shop, ['exchangeDays', 'refundAllowed', 'warrantyDays']);
  return (
    <SettingsSectionFrame title={t('settings.sections.exchange')} editable={editable} save={save}>
      <FieldGrid>
        <DaysField
          label={t('settings.exchange.days')}
          help={t('settings.exchange.daysHelp')}
          max={365}
          {...field('exchangeDays')}
        />
        <DaysField
          label={t('settings.exchange.warranty')}
          help={t('settings.exchange.warrantyHelp')}
          {...field('warrantyDays')}
        />
      </FieldGrid>
      <SwitchRow
        label={t('settings.exchange.refund')}
        help={t(values.refundAllowed ? 'settings.exchange.refundOn' : 'settings.exchange.refundOff')}
        {...field('refundAllowed')}
      />
    </SettingsSectionFrame>
  );
}

export function RemindersSection({ shop, editable }: SectionProps) {
  const t = useT();
  const { values, field, save } = useEditSettingsKeys(shop, ['kidsReminderMonths']);
  // Zero months is refused here: 0 gives false, which marks the field as wrong and is passed to
  // the frame, while 1 passes. The upper bound of 24 is left to the field and is not part of this
  // test.
  const valid = values.kidsReminderMonths > 0;
  return (
    <SettingsSectionFrame title={t('settings.sections.reminders')} editable={editable} valid={valid} save={save}>
      <FieldGrid>
        <IntegerField
          label={t('settings.reminders.kids')}
          helperText={t('settings.reminders.kidsHelp')}
          suffix={t('settings.months')}
          min={1}
          max={24}
          error={!valid}
          {...orZero(field('kidsReminderMonths'))}
        />
      </FieldGrid>
    </SettingsSectionFrame>
  );
}

export function SecuritySection({ shop, editable }: SectionProps) {
  const t = useT();
  // This form sets no minimum and no validity test, so zero minutes is not ruled out here. The
  // field gets a maximum of 600 minutes, which is ten hours.
  const { field, save } = useEditSettingsKeys(shop, ['autoLockMinutes']);
  return (
    <SettingsSectionFrame title={t('settings.sections.security')} editable={editable} save={save}>
      <FieldGrid>
        <IntegerField
          label={t('settings.security.autoLock')}
          helperText={t('settings.security.autoLockHelp')}
          suffix={t('settings.minutes')}
          max={600}
          {...orZero(field('autoLockMinutes'))}
        />
      </FieldGrid>
    </SettingsSectionFrame>
  );
}
