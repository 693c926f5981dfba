import { formatTime, readTime } from '@mirvo/domain/dates.ts';
import ClockIcon from '@mui/icons-material/Schedule';
import { type FocusEvent, type KeyboardEvent, useRef, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { Chooser } from './Chooser.tsx';
import { type FieldProps, TextInput } from './TextInput.tsx';

interface Props extends FieldProps {
  value: string | null | undefined;
  /** Gets HH:MM, or the empty text when a `clearable` field is emptied. */
  onChange: (time: string) => void;
  clearable?: boolean;
}

const FORM = 'hh:mm pm';

/** In every language as it can be typed. */
const clockText = (time: string) => time && formatTime(`2000-01-01T${time}`);

/**
 * Takes a time of day as people type it. One that it can't read stays there as it was typed, and keeps the form from being
 * saved (`unreadFields.ts`).
 */
export function TimeField({ value, onChange, clearable, ...field }: Props) {
  const t = useT();
  const input = useRef<HTMLInputElement>(null);
  const time = value ?? '';
  const timeAtFocus = useRef(time);
  const [draft, setDraft] = useState<string | null>(null);
  const [judged, setJudged] = useState(false);
  const isTaken = (text: string) => (text === '' ? clearable === true : readTime(text) !== undefined);
  const unread = draft !== null && !isTaken(draft);
  const wrong = unread && judged;

  function type(text: string) {
    setDraft(text);
    setJudged(false);
    if (isTaken(text)) onChange(readTime(text) ?? '');
  }

  function enter({ target }: FocusEvent<HTMLInputElement>) {
    if (!unread) timeAtFocus.current = time;
    target.select();
  }

  function leave() {
    setJudged(true);
    if (!unread || draft === '') setDraft(null);
    // Typing has passed other times on its way.
    if (unread && timeAtFocus.current !== time) onChange(timeAtFocus.current);
  }

  return (
    <TextInput
      placeholder={FORM}
      {...field}
      inputRef={input}
      unread={unread}
      inputMode="text"
      floatLabel
      error={wrong}
      helperText={wrong ? FORM : field.helperText}
      value={draft ?? clockText(time)}
      onChange={type}
      onFocus={enter}
      onBlur={leave}
      onKeyDown={({ key }: KeyboardEvent) => key === 'Enter' && setJudged(true)}
      end={
        <Chooser
          type="time"
          label={t('common.time')}
          icon={ClockIcon}
          value={time}
          onOpen={() => input.current?.focus()}
          onChange={({ target }) => type(clockText(target.value))}
          onFocus={enter}
          onBlur={leave}
        />
      }
    />
  );
}
