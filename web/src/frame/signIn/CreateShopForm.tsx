/*
 * Takes the details of a new shop, checks them, posts them and hands the new shop's id to the
 * parent. The checks are worked out from the form's values at each drawing, so the messages and
 * the submit go by the same results. Complaints about empty fields wait for the first submit,
 * while a GSTIN that fails its check is marked at once.
 */
import type { CreateShopRequest, ShopLines } from '@mirvo/domain/api/shop.ts';
import { isValidGstin, isValidMobile, isWholeMobile } from '@mirvo/domain/identifiers.ts';
import { INDIAN_STATES } from '@mirvo/domain/states.ts';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { currentLanguage, useT } from '#platform/messages.ts';
import { capitalsAndDigits } from '#ui/bindings.ts';
import { CapitalsInput } from '#ui/CapitalsInput.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid, FullRow } from '#ui/FieldGrid.tsx';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PhoneInput } from '#ui/PhoneInput.tsx';
import { STATE_OPTIONS, typedGstin } from '#ui/stateOptions.ts';
import { TextInput } from '#ui/TextInput.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { createShop } from './api.ts';
import { AuthForm, AuthFrame, AuthHeading } from './AuthFrame.tsx';
import { LanguageSelect } from './LanguageSelect.tsx';
import { LineTiles } from './LineTiles.tsx';

const RETAIL_ONLY: ShopLines = { retail: true, wholesale: false, production: false, repair: false };

/**
 * Turns a condition that ends in a message into field props: a text marks the field and is shown
 * under it, while false gives no error and no helper text. It is spread after the field's other
 * props, so that it wins.
 */
const problem = (text: string | false) => ({ error: Boolean(text), helperText: text || undefined });

export function CreateShopForm({ onBack, onCreated }: { onBack: () => void; onCreated: (id: string) => void }) {
  const t = useT();
  const form = useForm({ name: '', phone: '', stateCode: '', gstin: '', lines: RETAIL_ONLY });
  const [submitted, setSubmitted] = useState(false);
  const creation = usePosting((request: CreateShopRequest) => createShop(request), {
    inline: true,
    endsForm: true,
    onSuccess: ({ id }) => onCreated(id),
  });

  const { phone, stateCode, gstin, lines } = form.values;
  // A name of spaces alone counts as empty, and the trimmed name is the one that is sent.
  const name = form.values.name.trim();
  // The form holds only the code, but the request needs the state's value too. Undefined stands
  // for no choice yet.
  const state = INDIAN_STATES.find(({ code }) => code === stateCode);
  const phoneValid = isWholeMobile(phone) && isValidMobile(phone);
  // The GSTIN is optional: an empty one passes here and is sent as null.
  const gstinValid = !gstin || isValidGstin(gstin);
  const hasLine = Object.values(lines).includes(true);

  function submit() {
    // React would otherwise draw the messages only after this handler, and on a first submit the
    // search below would find no field marked invalid.
    flushSync(() => setSubmitted(true));
    if (!name || !phoneValid || !state || !gstinValid || !hasLine) {
      // The first invalid field in page order gets the cursor. Inputs hidden from assistive
      // technology are passed over, as nobody could type there.
      document.querySelector<HTMLElement>('main [aria-invalid=true]:not([aria-hidden])')?.focus();
      return;
    }
    // The language select is not among the form's values: it switches the interface at once, and
    // the language in force at the submit goes with the shop.
    void creation.run({
      name,
      phone,
      state: state.value,
      stateCode,
      gstin: gstin || null,
      language: currentLanguage(),
      lines,
    });
  }

  return (
    <AuthFrame wide>
      <AuthHeading title={t('setup.createTitle')} sub={t('setup.createSub')} />
      <AuthForm onSubmit={submit}>
        <FieldGrid>
          <FullRow>
            <TextInput
              autoFocus
              required
              label={t('setup.shopName')}
              maxLength={160}
              {...form.field('name')}
              {...problem(submitted && !name && t('common.required'))}
            />
          </FullRow>
          <PhoneInput
            required
            mobileOnly
            label={t('setup.shopPhone')}
            {...form.field('phone')}
            {...problem(!phoneValid && (submitted || isWholeMobile(phone)) && t('setup.phoneInvalid'))}
          />
          <OptionSelect
            required
            label={t('setup.state')}
            options={STATE_OPTIONS}
            {...form.field('stateCode')}
            {...problem(submitted && !state && t('common.required'))}
          />
          <CapitalsInput
            label={t('setup.gstinOptional')}
            clean={capitalsAndDigits(15)}
            value={gstin}
            onChange={(typed) => form.set(typedGstin(typed))}
            {...problem(!gstinValid && t('setup.gstinInvalid'))}
          />
          <LanguageSelect label={t('common.language')} />
        </FieldGrid>
        <LineTiles {...form.field('lines')} />
        <ErrorAlert error={creation.error} />
        <Button type="submit" variant="contained" size="large" disabled={creation.busy || !hasLine}>
          {t('setup.createButton')}
        </Button>
        <Button onClick={onBack}>{t('common.back')}</Button>
      </AuthForm>
    </AuthFrame>
  );
}
