import { useState } from 'react';
import { atMost } from './atMost.ts';
import type { NumberFieldProps } from './DecimalField.tsx';
import { TextInput } from './TextInput.tsx';
import { useOwnFigure } from './useOwnFigure.ts';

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
  const own = useOwnFigure(value);

  function type(typed: string) {
    // A spreadsheet's "12.00" is 12.
    const digits = typed.replace(/\.0+(?!\d)|\D/g, '');
    setEmptied(digits === '');
    const next = digits === '' ? null : Math.max(min, atMost(max, Number(digits)));
    own.noteTyping();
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
        const isProposed = (proposed || field.autoFocus) && !own.isOwn();
        if (isProposed || value === min) event.target.select();
        field.onFocus?.(event);
      }}
      onBlur={(event) => {
        own.noteLeaving();
        setEmptied(false);
        field.onBlur?.(event);
      }}
    />
  );
}
