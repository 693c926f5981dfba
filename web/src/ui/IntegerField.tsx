import { useRef, useState } from 'react';
import { atMost } from './atMost.ts';
import type { NumberFieldProps } from './DecimalField.tsx';
import { isPuttingBack } from './scans.ts';
import { TextInput } from './TextInput.tsx';

interface Props extends NumberFieldProps {
  min?: number;
  suffix?: string;
}

export function IntegerField({
  value,
  onChange,
  min = 0,
  max = Number.MAX_SAFE_INTEGER,
  suffix,
  proposed,
  ...field
}: Props) {
  // An emptied field stays empty while it has the cursor, even when its form holds a 0 or a 1 in its place.
  const [emptied, setEmptied] = useState(false);
  const ownValues = useRef(new Set<number | null | undefined>());

  function type(typed: string) {
    // A spreadsheet's "12.00" is 12.
    const digits = typed.replace(/\.0+(?!\d)|\D/g, '');
    setEmptied(digits === '');
    const next = digits === '' ? null : Math.max(min, atMost(max, Number(digits)));
    if (!isPuttingBack()) ownValues.current.add(next);
    onChange(next);
  }

  return (
    <TextInput
      inputMode="numeric"
      end={suffix}
      {...field}
      value={emptied || value == null ? '' : String(value)}
      onChange={type}
      onFocus={(event) => {
        const isProposed = (proposed || field.autoFocus) && !ownValues.current.has(value);
        if (isProposed || value === min) event.target.select();
        field.onFocus?.(event);
      }}
      onBlur={(event) => {
        setEmptied(false);
        field.onBlur?.(event);
      }}
    />
  );
}
