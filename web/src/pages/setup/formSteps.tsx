/*
 * Holds the wizard's form steps for the shop's profile and its tax settings, together with the
 * frame they share. Each step keeps its fields in useForm, works out whether they are valid and
 * supplies a `send` function. StepForm runs `send` on submit, then refreshShop, and passes
 * `onSaved` on as what follows success.
 */
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { isValidGstin } from '@mirvo/domain/identifiers.ts';
import { GST_MODES } from '@mirvo/domain/shopSettings.ts';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import type { FormEvent, ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { refreshShop, saveSettings, saveShop } from '#topics/settings/api.ts';
import {
  isPincodeOk,
  PincodeField,
  profileChanges,
  profileTexts,
  ShopPhoneField,
  StateField,
} from '#topics/settings/profileFields.tsx';
import { SettingsHint } from '#topics/settings/SettingsHint.tsx';
import { capitalsAndDigits } from '#ui/bindings.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SwitchRow } from '#ui/SwitchRow.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';

interface StepProps {
  shop: Shop;
  onSaved: () => void;
}

interface StepFormProps {
  intro: string;
  valid: boolean;
  /**
   * Must reject when a save fails, since refreshShop runs only after it has resolved.
   */
  send: () => Promise<unknown>;
  onSaved: () => void;
  children: ReactNode;
}

function StepForm({ intro, valid, send, onSaved, children }: StepFormProps) {
  const t = useT();
  // refreshShop is chained into the action itself, so the action ends only after it. The steps
  // fill their fields from the shop when they mount, and would otherwise start from the values
  // before the save.
  const save = usePosting(() => send().then(refreshShop), { inline: true, endsForm: true, onSuccess: onSaved });

  function submit(event: FormEvent) {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    void save.run();
  }

  // noValidate turns off the browser's own checks, so `valid` is what holds back a bad form. The
  // disabled submit button stops Enter in a field as well.
  return (
    <Stack component="form" noValidate onSubmit={submit} sx={{ gap: 2 }}>
      <SettingsHint>{intro}</SettingsHint>
      {children}
      <div>
        <ErrorAlert error={save.error} />
        <Button type="submit" variant="contained" disabled={!valid} loading={save.busy}>
          {t('setupWizard.saveNext')}
        </Button>
      </div>
    </Stack>
  );
}

/**
 * The profile texts that this step hands to profileChanges; a new field in the form needs its name
 * here too. `state` has no input of its own: StateField receives `set` rather than the props of
 * one field, and so can write more than the code.
 */
const SHOP_PROFILE_FIELDS = ['name', 'phone', 'address', 'city', 'stateCode', 'state', 'pincode'] as const;

export function SetupProfileStep({ shop, onSaved }: StepProps) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  const { values, set, field } = useForm(() => profileTexts(shop));
  // Only the name is required, and blanks alone do not count as one; the pincode is left to
  // isPincodeOk.
  return (
    <StepForm
      intro={t('setupWizard.profile.sub')}
      valid={values.name.trim() !== '' && isPincodeOk(values.pincode)}
      send={() => saveShop(profileChanges(values, SHOP_PROFILE_FIELDS))}
      onSaved={onSaved}
    >
      <FieldGrid>
        <TextInput label={t('setupWizard.profile.name')} required maxLength={160} {...field('name')} />
        <ShopPhoneField help={t('setupWizard.profile.phoneHelp')} {...field('phone')} />
      </FieldGrid>
      <TextInput
        autoFocus={!narrow}
        label={t('common.address')}
        multiline
        minRows={2}
        maxLength={300}
        {...field('address')}
      />
      <FieldGrid columns={3} minWidth={160}>
        <TextInput label={t('setupWizard.profile.city')} maxLength={80} {...field('city')} />
        <StateField label={t('setupWizard.profile.state')} code={values.stateCode} onChange={set} />
        <PincodeField label={t('setupWizard.profile.pincode')} {...field('pincode')} />
      </FieldGrid>
    </StepForm>
  );
}

export function SetupTaxStep({ shop, onSaved }: StepProps) {
  const t = useT();
  const { gstMode, retailPriceInclusive } = shop.settings;
  // A shop without a number starts with an empty text, because the input needs a string; on
  // saving, an empty text turns back into null.
  const { values, field } = useForm({ gstMode, retailPriceInclusive, gstin: shop.gstin ?? '' });
  // The number is split off because it is saved with the shop, while the other values go to the
  // settings.
  const { gstin: typedGstin, ...settings } = values;
  const registered = settings.gstMode !== 'UNREGISTERED';
  // Null when the shop is unregistered or the field is empty. The typed number stays in the form's
  // values, so switching to UNREGISTERED and back shows it again.
  const gstin = (registered && typedGstin) || null;
  // Null passes, so a registered shop can go on without a number; one that is typed must be valid
  // before the button works.
  const valid = gstin === null || isValidGstin(gstin);

  // The calls run one after the other, so the number is not sent if saving the settings fails.
  // After a failure of the second call, pressing the button again sends both.
  async function send() {
    await saveSettings(settings);
    await saveShop({ gstin });
  }

  return (
    <StepForm intro={t('setupWizard.tax.sub')} valid={valid} send={send} onSaved={onSaved}>
      <FieldGrid>
        <OptionSelect
          label={t('setupWizard.tax.gstMode')}
          helperText={t(`setupWizard.tax.modeHelp.${settings.gstMode}`)}
          options={toOptions(GST_MODES, (mode) => t(`setupWizard.tax.modes.${mode}`))}
          {...field('gstMode')}
        />
        {registered && (
          <CapitalsInput
            label={t('setupWizard.tax.gstin')}
            error={!valid}
            helperText={t(valid ? 'setupWizard.tax.gstinHelp' : 'setupWizard.tax.gstinInvalid')}
            clean={capitalsAndDigits(15)}
            {...field('gstin')}
          />
        )}
      </FieldGrid>
      <SwitchRow
        label={t('setupWizard.tax.inclusive')}
        help={t('setupWizard.tax.inclusiveHelp')}
        {...field('retailPriceInclusive')}
      />
    </StepForm>
  );
}
