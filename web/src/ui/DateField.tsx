import { styled } from '@mui/material/styles';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useToday } from '#platform/today.ts';
import { formatDate, joinParts } from './format.ts';
import { type FieldProps, TextInput } from './TextInput.tsx';

interface Props extends Omit<FieldProps, 'inputRef'> {
  value: string | null | undefined;
  /** Gets yyyy-mm-dd, or the empty text when a `clearable` field is emptied. */
  onChange: (date: string) => void;
  min?: string;
  max?: string;
  clearable?: boolean;
  /**
   * The day of a new entry: today, also when midnight passes, until another is typed. Emptied, it is today again; without
   * this or `clearable`, it is the date that it held.
   */
  orToday?: boolean;
}

interface Draft {
  text: string;
  /** It was reported, and waits only for the form to take it over. */
  reported: boolean;
}

// While a year is being typed the browser reports 0002, 0020 and 0202 on its way to 2026.
const WHOLE_DATE = /^[12]\d{3}-\d{2}-\d{2}$/;

const dayFirst = (date: string) => date.split('-').toReversed().join('-');

/**
 * A browser in American English would show the month first. So the day stands over its text as papers have it, and gives
 * way to it while somebody types.
 */
const DayInput = styled(TextInput)({
  '& .MuiInputAdornment-positionStart': { position: 'absolute', left: 14, color: 'inherit', pointerEvents: 'none' },
  '& .Mui-focused .MuiInputAdornment-positionStart': { display: 'none' },
  '& .MuiInputBase-adornedStart:not(.Mui-focused) input': { WebkitTextFillColor: 'transparent' },
});

/**
 * Reports only whole dates between `min` and `max`. Any other stays in the field as it was typed, and keeps the form
 * from being saved (`unreadFields.ts`), which would book the date from before.
 */
export function DateField({ value, onChange, min, max, clearable, orToday, ...field }: Props) {
  const t = useT();
  const input = useRef<HTMLInputElement>(null);
  const valueAtFocus = useRef(value);
  const [draft, setDraft] = useState<Draft | null>(null);
  const [left, setLeft] = useState(false);
  const [shownValue, setShownValue] = useState(value);
  if (value !== shownValue) {
    setShownValue(value);
    setDraft(null);
  }

  const today = useToday();
  const dayShown = useRef(today);
  const chosen = useRef(false);
  const turnDay = useEffectEvent(() => {
    if (orToday && !chosen.current && value === dayShown.current && today !== value) onChange(today);
    dayShown.current = today;
  });
  useEffect(() => turnDay(), [today]);

  const isAllowed = (date: string) => WHOLE_DATE.test(date) && (!min || date >= min) && (!max || date <= max);
  const unread = draft !== null && !draft.reported;
  const wrong = unread && (left || WHOLE_DATE.test(draft.text));
  const limits = joinParts(
    min && t('common.notBefore', { date: formatDate(min) }),
    max && t('common.notAfter', { date: formatDate(max) }),
  );

  const isHalfTyped = () => input.current?.validity.badInput === true;

  function type(text: string) {
    const reported = text === '' ? clearable === true && !isHalfTyped() : isAllowed(text);
    setDraft({ text, reported });
    setLeft(false);
    if (!reported) return;
    chosen.current = true;
    onChange(text);
  }

  function leave() {
    const text = input.current?.value ?? '';
    setLeft(true);
    if (!unread && !isHalfTyped()) return setDraft(null);
    if (text === '' && !isHalfTyped()) {
      setDraft(null);
      chosen.current = false;
      if (orToday) onChange(today);
      return;
    }
    setDraft({ text, reported: false });
    // Typing may have passed other dates on its way to this one.
    setShownValue(valueAtFocus.current);
    if (value !== valueAtFocus.current) onChange(valueAtFocus.current ?? '');
  }

  return (
    <DayInput
      {...field}
      inputRef={input}
      unread={unread}
      type="date"
      floatLabel
      start={!unread && <span aria-hidden>{value && dayFirst(value)}</span>}
      htmlInput={{ min, max: max ?? '2999-12-31', ...field.htmlInput }}
      error={field.error || wrong}
      helperText={(wrong && limits) || field.helperText}
      value={draft?.text ?? value}
      onChange={type}
      onFocus={(event) => {
        if (!unread) valueAtFocus.current = value;
        field.onFocus?.(event);
      }}
      onBlur={(event) => {
        leave();
        field.onBlur?.(event);
      }}
    />
  );
}
