import { mobileDigits } from '@mirvo/domain/identifiers.ts';
import { useT } from '#platform/messages.ts';
import { TextInput, type FieldProps } from './TextInput.tsx';

const cleanPhoneInput = (text: string) => text.replace(/[^\d+]/g, '').slice(0, 15);

/** Begun, but with fewer digits than a mobile has. An empty number is not short. */
export const isShortPhone = (phone: string) => phone !== '' && mobileDigits(phone).length < 10;

interface Props extends FieldProps {
  value: string;
  onChange: (phone: string) => void;
}

/** A mobile number: digits and "+". It says so while the number is too short. */
export function PhoneInput({ onChange, ...field }: Props) {
  const t = useT();
  const short = isShortPhone(field.value);
  return (
    <TextInput
      type="tel"
      error={short}
      helperText={short && t('customers.profile.phoneBad')}
      {...field}
      onChange={(text) => onChange(cleanPhoneInput(text))}
    />
  );
}
