import ClearIcon from '@mui/icons-material/Clear';
import SearchIcon from '@mui/icons-material/Search';
import IconButton from '@mui/material/IconButton';
import { useEffect, useEffectEvent, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { type FieldProps, TextInput } from './TextInput.tsx';

interface Props extends FieldProps {
  value: string;
  /** Gets the trimmed text once typing has paused for `delay`, or at once on Enter. */
  onChange: (text: string) => void;
  delay?: number;
}

export function SearchBox({ value, onChange, delay = 300, ...field }: Props) {
  const t = useT();
  const [text, setText] = useState(value);
  const [reported, setReported] = useState(value);
  const [shownValue, setShownValue] = useState(value);
  if (value !== shownValue) {
    setShownValue(value);
    // The box's own report may come back after more has been typed; only a change from elsewhere replaces the text.
    if (value !== reported) {
      setReported(value);
      setText(value);
    }
  }

  function report(typed: string) {
    setReported(typed.trim());
    onChange(typed.trim());
  }

  const reportAfterPause = useEffectEvent(report);
  useEffect(() => {
    if (text.trim() === reported) return;
    const timer = setTimeout(() => reportAfterPause(text), delay);
    return () => clearTimeout(timer);
  }, [text, reported, delay]);

  function clear() {
    setText('');
    report('');
  }

  const placeholder = field.placeholder ?? (field.label ? undefined : t('common.search'));
  return (
    <TextInput
      aria-label={field.label ? undefined : placeholder}
      {...field}
      className="mirvo-search"
      placeholder={placeholder}
      htmlInput={{ role: 'searchbox', enterKeyHint: 'search', spellCheck: false }}
      value={text}
      onChange={setText}
      onKeyDown={(event) => {
        if (event.key !== 'Enter' || !(event.target instanceof HTMLInputElement)) return;
        event.preventDefault();
        report(text);
      }}
      start={<SearchIcon fontSize="small" />}
      end={
        text && (
          <IconButton size="small" edge="end" aria-label={t('searchPage.clear')} onClick={clear}>
            <ClearIcon fontSize="small" />
          </IconButton>
        )
      }
    />
  );
}
