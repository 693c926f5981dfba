import type { SaveShopRequest, Shop } from '@mirvo/domain/api/shop.ts';
import { INDIAN_STATES } from '@mirvo/domain/states.ts';
import { useT } from '#platform/messages.ts';
import { cleaned, digits, type Binding } from '#ui/bindings.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { STATE_OPTIONS } from '#ui/stateOptions.ts';
import { TextInput } from '#ui/TextInput.tsx';

// What the profile section and the set-up wizard both ask.

type TextKey = Exclude<keyof SaveShopRequest, 'setupStep'>;

/** The profile as its fields hold it, with an empty text for what is missing. */
export type ProfileTexts = Record<TextKey, string>;

export function profileTexts(shop: Shop): ProfileTexts {
  return {
    name: shop.name,
    legalName: shop.legalName ?? '',
    gstin: shop.gstin ?? '',
    pan: shop.pan ?? '',
    address: shop.address ?? '',
    city: shop.city ?? '',
    state: shop.state ?? '',
    stateCode: shop.stateCode ?? '',
    pincode: shop.pincode ?? '',
    phone: shop.phone ?? '',
    email: shop.email ?? '',
    invoicePrefix: shop.invoicePrefix,
    logoFile: shop.logoFile ?? '',
  };
}

/** The listed members, trimmed. An emptied one is sent as null, but for the prefix, which is always a text. */
export function profileChanges(texts: ProfileTexts, keys: readonly TextKey[]): SaveShopRequest {
  return Object.fromEntries(keys.map((key) => [key, texts[key].trim() || (key === 'invoicePrefix' ? '' : null)]));
}

export const isPincodeOk = (pincode: string) => /^(\d{6})?$/.test(pincode);

export function PincodeField({ label, ...pincode }: Binding<string> & { label: string }) {
  return (
    <TextInput label={label} inputMode="numeric" error={!isPincodeOk(pincode.value)} {...cleaned(pincode, digits(6))} />
  );
}

export function ShopPhoneField({ help, ...phone }: Binding<string> & { help?: string }) {
  const t = useT();
  function keepDiallable(typed: string) {
    const phone = typed.replace(/[^\d+ ]/g, '');
    // Too many blanks must not cost the last digits.
    return (phone.length > 15 ? phone.replaceAll(' ', '') : phone).slice(0, 15);
  }
  return <TextInput label={t('common.phone')} type="tel" helperText={help} {...cleaned(phone, keepDiallable)} />;
}

interface StateFieldProps {
  label: string;
  code: string;
  onChange: (chosen: Pick<ProfileTexts, 'state' | 'stateCode'>) => void;
}

export function StateField({ label, code, onChange }: StateFieldProps) {
  function choose(stateCode: string) {
    onChange({ stateCode, state: INDIAN_STATES.find((state) => state.code === stateCode)?.value ?? '' });
  }
  return <OptionSelect label={label} options={STATE_OPTIONS} value={code} onChange={choose} />;
}
