import { readDate } from '@mirvo/domain/dates.ts';
import CalendarIcon from '@mui/icons-material/CalendarTodayOutlined';
import {
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { useT } from '#platform/messages.ts';
import { useToday } from '#platform/today.ts';
import { Chooser } from './Chooser.tsx';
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
  /** The form was not told of it. */
  unread: boolean;
  /** What the form holds beside it. When that changes otherwise, the field shows it. */
  held: string;
}

const LATEST = '2999-12-31';
const FORM = 'dd-mm-yyyy';

const dayFirst = (date: string) => date.split('-').toReversed().join('-');

/**
 * Takes a date as people type it, the day first. Reports only whole dates between `min` and `max`. Any other stays in the
 * field as it was typed, and keeps the form from being saved (`unreadFields.ts`), which would book the date from before.
 */
export function DateField({ value, onChange, min = '', max = LATEST, clearable, orToday, ...field }: Props) {
  const t = useT();
  const input = useRef<HTMLInputElement>(null);
  const date = value ?? '';
  const dateAtFocus = useRef(date);
  const [typed, setDraft] = useState<Draft | null>(null);
  // A form that proposes a date for an empty field waits until that is left.
  const draft = typed?.held === date || typed?.text === '' ? typed : null;
  const [judged, setJudged] = useState(false);
  const justEntered = useRef(false);

  const today = useToday();
  const dayShown = useRef(today);
  const chosen = useRef(false);
  const turnDay = useEffectEvent(() => {
    if (orToday && !chosen.current && date === dayShown.current && today !== date) onChange(today);
    dayShown.current = today;
  });
  useEffect(() => turnDay(), [today]);

  const unread = draft?.unread ?? false;
  const wrong = unread && judged;
  const limits = joinParts(
    min && t('common.notBefore', { date: formatDate(min) }),
    max !== LATEST && t('common.notAfter', { date: formatDate(max) }),
  );

  function type(text: string) {
    const read = readDate(text, min, max) ?? '';
    const reported = read === '' ? text === '' && clearable === true : read >= min && read <= max;
    setDraft({ text, unread: !reported, held: reported ? read : date });
    setJudged(false);
    if (!reported) return;
    chosen.current = true;
    onChange(read);
  }

  function enter(event: FocusEvent<HTMLInputElement>) {
    if (!unread) dateAtFocus.current = date;
    event.target.select();
    justEntered.current = true;
    field.onFocus?.(event);
  }

  /** Whoever presses a date means to type another. Only a second press puts the cursor somewhere in it. */
  function press({ target }: MouseEvent) {
    if (justEntered.current && target === input.current) input.current.select();
    justEntered.current = false;
  }

  function leave(event: FocusEvent<HTMLInputElement>) {
    setJudged(true);
    if (draft && unread) {
      const isEmpty = draft.text === '';
      // Typing may have passed other dates on its way to this one.
      const held = isEmpty && orToday ? today : dateAtFocus.current;
      setDraft(isEmpty ? null : { ...draft, held });
      if (isEmpty) chosen.current = false;
      if (held !== date) onChange(held);
    } else setDraft(null);
    field.onBlur?.(event);
  }

  return (
    <TextInput
      placeholder={FORM}
      {...field}
      inputRef={input}
      unread={unread}
      inputMode="numeric"
      floatLabel
      error={field.error || wrong}
      helperText={wrong ? (readDate(draft?.text ?? '') ? limits : FORM) : field.helperText}
      value={draft?.text ?? dayFirst(date)}
      onChange={type}
      onFocus={enter}
      onBlur={leave}
      onClick={press}
      onKeyDown={(event: KeyboardEvent<HTMLDivElement>) => {
        if (event.key === 'Enter') setJudged(true);
        field.onKeyDown?.(event);
      }}
      end={
        <Chooser
          type="date"
          label={t('common.calendar')}
          icon={CalendarIcon}
          disabled={field.disabled}
          min={min}
          max={max}
          value={date}
          onOpen={() => input.current?.focus()}
          onChange={({ target }) => type(dayFirst(target.value))}
          onFocus={enter}
          onBlur={leave}
        />
      }
    />
  );
}
