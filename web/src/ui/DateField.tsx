import { useState } from 'react';
import { type FieldProps, TextInput } from './TextInput.tsx';

interface Props extends FieldProps {
  value: string | null | undefined;
  /** Gets yyyy-mm-dd, or the empty text when a `clearable` field is emptied. */
  onChange: (date: string) => void;
  min?: string;
  max?: string;
  clearable?: boolean;
}

// While a year is being typed the browser reports 0002, 0020 and 0202 on its way to 2026.
const WHOLE_DATE = /^[12]\d{3}-\d{2}-\d{2}$/;

/** Reports only whole dates between `min` and `max`; anything else is dropped when the cursor leaves. */
export function DateField({ value, onChange, min, max, clearable, ...field }: Props) {
  const [draft, setDraft] = useState<string | null>(null);
  const [shownValue, setShownValue] = useState(value);
  if (value !== shownValue) {
    setShownValue(value);
    setDraft(null);
  }
  const isAllowed = (date: string) => WHOLE_DATE.test(date) && (!min || date >= min) && (!max || date <= max);

  function type(date: string) {
    setDraft(date);
    if (date === '' ? clearable : isAllowed(date)) onChange(date);
  }

  return (
    <TextInput
      {...field}
      type="date"
      floatLabel
      htmlInput={{ min, max: max ?? '2999-12-31', ...field.htmlInput }}
      error={field.error || (draft !== null && WHOLE_DATE.test(draft) && !isAllowed(draft))}
      value={draft ?? value}
      onChange={type}
      onBlur={(event) => {
        setDraft(null);
        field.onBlur?.(event);
      }}
    />
  );
}
