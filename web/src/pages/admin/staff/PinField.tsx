import { cleaned, digits, type Binding } from '#ui/bindings.ts';
import { TextInput } from '#ui/TextInput.tsx';

interface Props extends Binding<string> {
  label: string;
  help?: string | false;
  error?: boolean;
  /** The current PIN is taken at any length, and may come from a password manager. */
  current?: boolean;
  autoFocus?: boolean;
}

export function PinField({ label, help, error, current, autoFocus, ...pin }: Props) {
  return (
    <TextInput
      type="password"
      inputMode="numeric"
      autoComplete={current ? 'current-password' : 'new-password'}
      label={label}
      autoFocus={autoFocus}
      helperText={help}
      error={error}
      {...cleaned(pin, digits(current ? undefined : 6))}
    />
  );
}
