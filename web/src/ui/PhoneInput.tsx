import { isLongMobile, isWholeMobile, mobileDigits, withoutMobilePrefix } from '@mirvo/domain/identifiers.ts';
import { FIGURES_ONLY } from '#hands/digits.ts';
import { useT } from '#platform/messages.ts';
import { TextInput, type FieldProps } from './TextInput.tsx';

/** Begun, but with fewer digits than a mobile has. An empty number is not short. */
export const isShortPhone = (phone: string) =>
  phone !== '' && mobileDigits(phone.replace(/^(\+91|0(?=[6-9]))/, '')).length < 10;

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
 * its ten digits. It says so while the number is too short. One with a digit too many is somebody else's, so it is never
 * cut, and its form is not saved with it.
 */
export function PhoneInput({ onChange, mobileOnly, ...field }: Props) {
  const t = useT();
  const long = isLongMobile(field.value);
  const short =
    field.value !== '' && mobileOnly ? !isWholeMobile(withoutMobilePrefix(field.value)) : isShortPhone(field.value);
  return (
    <TextInput
      type="tel"
      {...FIGURES_ONLY}
      unread={long}
      error={short || long}
      helperText={(short && t('customers.profile.phoneBad')) || (long && t('customers.profile.phoneLong'))}
      {...field}
      onChange={(text) => onChange(withoutMobilePrefix(text).slice(0, 15))}
    />
  );
}
