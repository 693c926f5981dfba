import { useState } from 'react';
import { atMost } from './atMost.ts';
import type { NumberFieldProps } from './DecimalField.tsx';
import { TextInput } from './TextInput.tsx';

interface Props extends NumberFieldProps {
  min?: number;
  suffix?: string;
}

export function IntegerField({ value, onChange, min = 0, max = Number.MAX_SAFE_INTEGER, suffix, ...field }: Props) {
  // Nothing, or too little, stays as typed until the field is left: the 0 of a 10 is on its way to 20.
  const [tooLittle, setTooLittle] = useState<string | null>(null);

  function type(typed: string) {
    // A spreadsheet's "12.00" is 12.
    const digits = typed.replace(/\.0+(?!\d)|\D/g, '');
    // Where there is no 0, one that is added to the 1 makes it 10, also when that is selected.
    const isTen = digits === '0' && value === 1 && min === 1 && tooLittle === null;
    const count = isTen ? 10 : atMost(max, Number(digits));
    setTooLittle(digits === '' || count < min ? digits : null);
    onChange(digits === '' ? null : Math.max(min, count));
  }

  return (
    <TextInput
      inputMode="numeric"
      end={suffix}
      {...field}
      unread={Boolean(tooLittle)}
      value={tooLittle ?? (value == null ? '' : String(value))}
      onChange={type}
      onBlur={(event) => {
        setTooLittle(null);
        field.onBlur?.(event);
      }}
    />
  );
}
