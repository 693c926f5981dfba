import { isWholeMobile, mobileDigits, withoutMobilePrefix } from '@mirvo/domain/identifiers.ts';
import { useT } from '#platform/messages.ts';
import { TextInput, type FieldProps } from './TextInput.tsx';

/** Begun, but with fewer digits than a mobile has. An empty number is not short. */
export const isShortPhone = (phone: string) =>
  phone !== '' && mobileDigits(phone.replace(/^(\+91|0(?=[6-9]))/, '')).length < 10;

/** With its prefix, a mobile is longer than ten digits until it is whole. */
const keepMobile = (phone: string) => phone.slice(0, /^(\+|0|91\d{9})/.test(phone) ? 14 : 10);

interface Props extends FieldProps {
  value: string;
  onChange: (phone: string) => void;
  /** Takes no landline and no number from abroad. Only `isWholeMobile` says that it is complete. */
  mobileOnly?: boolean;
  /** See `TextInput`. */
  unread?: boolean;
}

/**
 * Every field for a person's number. However a mobile is typed or pasted, with +91, 0, blanks or dashes, the form gets
 * its ten digits. It says so while the number is too short.
 */
export function PhoneInput({ onChange, mobileOnly, ...field }: Props) {
  const t = useT();
  const short =
    field.value !== '' && mobileOnly ? !isWholeMobile(withoutMobilePrefix(field.value)) : isShortPhone(field.value);
  return (
    <TextInput
      type="tel"
      error={short}
      helperText={short && t('customers.profile.phoneBad')}
      {...field}
      onChange={(text) => {
        const phone = withoutMobilePrefix(text);
        onChange(mobileOnly ? keepMobile(phone) : phone.slice(0, 15));
      }}
    />
  );
}
