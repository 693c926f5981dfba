import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { type FieldProps, TextInput } from './TextInput.tsx';

export interface NumberFieldProps extends FieldProps {
  value: number | null | undefined;
  onChange: (value: number | null) => void;
  max?: number;
}

interface Props extends NumberFieldProps {
  /** How many held units make one typed unit: 100 for paise typed as rupees, 1000 for grams typed as kilograms. */
  scale?: number;
  /** Reads the typed text as held units, where plain multiplication by `scale` will not do. */
  parse?: (text: string) => number | null;
  /** Cuts the typed digits and points down to what the field takes. */
  limit?: (text: string) => string;
  prefix?: string;
  suffix?: string;
}

function parseScaled(text: string, scale: number): number | null {
  const typed = text === '' ? NaN : Number(text);
  if (!Number.isFinite(typed)) return null;
  return scale === 1 ? typed : Math.round(typed * scale);
}

/** A number with a fraction. The text stays as typed ("12.", "12.50") for as long as it means the value held. */
export function DecimalField({
  value = null,
  onChange,
  max = Infinity,
  scale = 1,
  parse,
  limit,
  prefix,
  suffix,
  ...field
}: Props) {
  const t = useT();
  const readAny = parse ?? ((text: string) => parseScaled(text, scale));
  const isTooHigh = (text: string) => (readAny(text) ?? 0) > max;
  const read = (text: string) => (isTooHigh(text) ? null : readAny(text));
  const textOfValue = value === null ? '' : String(value / scale);
  const [text, setText] = useState(textOfValue);
  const [shownValue, setShownValue] = useState(value);
  if (!Object.is(value, shownValue)) {
    setShownValue(value);
    // A form that holds an emptied field as 0 must not put that 0 back under the cursor.
    if (value !== read(text) && !(value === 0 && read(text) === null && shownValue !== null)) setText(textOfValue);
  }

  const unread = text !== '' && read(text) === null;

  function type(typed: string) {
    // A pasted "Rs. 500" begins with no decimal point. "5%" is no sum and "₹5" no rate: that stays, to be put right.
    const digits = typed.replace(/[\p{L}\p{M}]+\.|[^\d.%₹]/gu, '').replaceAll(prefix ?? suffix ?? '', '');
    const kept = limit?.(digits) ?? digits;
    setText(kept);
    onChange(read(kept));
  }

  return (
    <TextInput
      inputMode="decimal"
      start={prefix}
      end={suffix}
      {...field}
      unread={unread}
      error={field.error || unread}
      helperText={isTooHigh(text) ? t('common.atMost', { max: max / scale }) : field.helperText}
      value={text}
      onChange={type}
      onBlur={(event) => {
        // The form may have refused or capped what was typed.
        if (read(text) !== null && read(text) !== value) setText(textOfValue);
        field.onBlur?.(event);
      }}
    />
  );
}
