/*
 * Edits the shop's identity, contact details, invoice prefix and logo, along with its language.
 * These live in two records, the shop and its settings, so the draft flattens both into one object
 * and saving splits them again into two calls. The other values on show are derived from the
 * draft: the error marks, the GST help and a sample bill number. That sample uses serial 1, the
 * device's series or "C1", and the financial year of today's date in India.
 */
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { financialYearOf, todayIst } from '@mirvo/domain/dates.ts';
import { isValidGstin } from '@mirvo/domain/identifiers.ts';
import { composeBillNumber } from '@mirvo/domain/numbering.ts';
import { useT } from '#platform/messages.ts';
import { useSession } from '#platform/session.ts';
import { saveSettings, saveShop } from '#topics/settings/api.ts';
import { useWorkingCopy, type SectionProps } from '#topics/settings/editSettingsKeys.ts';
import {
  isPincodeOk,
  PincodeField,
  profileChanges,
  profileTexts,
  ShopPhoneField,
  StateField,
} from '#topics/settings/profileFields.tsx';
import { SettingsSectionFrame } from '#topics/settings/SettingsSectionFrame.tsx';
import { capitalsAndDigits } from '#ui/bindings.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { LANGUAGE_OPTIONS } from '#ui/languageOptions.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PhotoPicker } from '#ui/PhotoPicker.tsx';
import { TextInput } from '#ui/TextInput.tsx';

/**
 * The profile fields this section may change, passed to `profileChanges` on saving. A field added
 * to the form must be listed here too. The language is left out because it belongs to the settings
 * and is saved by its own call.
 */
const PROFILE_SECTION_FIELDS = [
  'name',
  'legalName',
  'gstin',
  'pan',
  'address',
  'city',
  'state',
  'stateCode',
  'pincode',
  'phone',
  'email',
  'invoicePrefix',
  'logoFile',
] as const;

export function ShopProfileSection({ shop, editable }: SectionProps) {
  const t = useT();
  // Merges the shop's texts with the language from its settings, so that the form can bind to all
  // of them in the same way.
  const storedIn = (from: Shop) => ({ ...profileTexts(from), language: from.settings.language });
  // The shop goes first and is awaited, so if that call fails the language is not sent. The
  // settings call is skipped when the language is the one already stored, which spares a second
  // request on most edits of the profile alone.
  const { values, set, field, save } = useWorkingCopy(shop, storedIn, async ({ language, ...texts }) => {
    await saveShop(profileChanges(texts, PROFILE_SECTION_FIELDS));
    if (language !== shop.settings.language) await saveSettings({ language });
  });

  // One that is too long for a bill number is left out of it.
  const billNumber = composeBillNumber({
    prefix: values.invoicePrefix,
    series: useSession((session) => session.device?.seriesCode) ?? 'C1',
    fyCode: financialYearOf(todayIst()).code,
    serial: 1,
  });

  // A name made of spaces counts as missing.
  const nameMissing = values.name.trim() === '';
  // An empty GSTIN is allowed, for a shop that has none.
  const gstinWrong = values.gstin !== '' && !isValidGstin(values.gstin);
  // A first GSTIN makes the shop a regular one, unless it trades under the composition scheme.
  const { gstMode } = shop.settings;
  // The stored GSTIN, not the typed one, tells whether this is the first. With one stored, the
  // mode must already be REGULAR; with none stored, typing one is enough in every mode but
  // COMPOSITION. The result picks the help text under the field and has no part in `valid`.
  const chargesGst = values.gstin !== '' && (shop.gstin ? gstMode === 'REGULAR' : gstMode !== 'COMPOSITION');
  // The optional group lets an empty PAN pass. Otherwise the whole text must be five capitals,
  // four digits and a capital: "ABCDE1234F" passes, while "ABCDE123" is marked until it is
  // complete.
  const panWrong = !/^([A-Z]{5}\d{4}[A-Z])?$/.test(values.pan);

  // `StateField` is given `set` itself, not the binding of one field, so a choice can change
  // several values at once. The picker works with a list but the draft holds one text: an empty
  // text becomes an empty list, and when the picker returns an empty list the default '' clears
  // the logo.
  return (
    <SettingsSectionFrame
      title={t('settings.sections.profile')}
      help={t('settings.profile.help')}
      editable={editable}
      valid={!nameMissing && !gstinWrong && !panWrong && isPincodeOk(values.pincode)}
      save={save}
    >
      <FieldGrid>
        <TextInput
          label={t('settings.profile.name')}
          required
          maxLength={160}
          error={nameMissing}
          helperText={nameMissing && t('common.required')}
          {...field('name')}
        />
        <TextInput label={t('settings.profile.legalName')} maxLength={160} {...field('legalName')} />
        <CapitalsInput
          label={t('settings.profile.gstin')}
          error={gstinWrong}
          helperText={
            gstinWrong ? t('settings.profile.gstinInvalid') : chargesGst && t('settings.tax.modeHelp.REGULAR')
          }
          clean={capitalsAndDigits(15)}
          {...field('gstin')}
        />
        <CapitalsInput
          label={t('settings.profile.pan')}
          error={panWrong}
          helperText={panWrong && t('settings.profile.panInvalid')}
          clean={capitalsAndDigits(10)}
          {...field('pan')}
        />
        <FullRow>
          <TextInput label={t('common.address')} multiline minRows={2} maxLength={300} {...field('address')} />
        </FullRow>
        <TextInput label={t('settings.profile.city')} maxLength={80} {...field('city')} />
        <StateField label={t('settings.profile.state')} code={values.stateCode} onChange={set} />
        <PincodeField label={t('settings.profile.pincode')} {...field('pincode')} />
        <ShopPhoneField {...field('phone')} />
        <TextInput label={t('common.email')} inputMode="email" maxLength={120} {...field('email')} />
        <CapitalsInput
          label={t('settings.profile.invoicePrefix')}
          helperText={joinParts(
            t('settings.profile.invoicePrefixHelp'),
            t('settings.profile.invoicePrefixShown', { number: billNumber }),
          )}
          clean={capitalsAndDigits(6)}
          {...field('invoicePrefix')}
        />
        <OptionSelect
          label={t('settings.profile.language')}
          helperText={t('settings.profile.languageHelp')}
          options={LANGUAGE_OPTIONS}
          {...field('language')}
        />
      </FieldGrid>
      <PhotoPicker
        kind="logo"
        max={1}
        label={t('settings.profile.logo')}
        value={values.logoFile ? [values.logoFile] : []}
        onChange={([logoFile = '']) => set({ logoFile })}
      />
    </SettingsSectionFrame>
  );
}
