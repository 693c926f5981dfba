import ClearIcon from '@mui/icons-material/Clear';
import SearchIcon from '@mui/icons-material/Search';
import IconButton from '@mui/material/IconButton';
import { type KeyboardEvent, useRef } from 'react';
import { useT } from '#platform/messages.ts';
import { type FieldProps, TextInput } from './TextInput.tsx';
import { useTypedText } from './useTypedText.ts';

interface Props extends FieldProps {
  value: string;
  /** Gets the trimmed text once typing has paused for `delay`, or at once on Enter. */
  onChange: (text: string) => void;
  delay?: number;
}

export function SearchBox({ value, onChange, delay = 300, ...field }: Props) {
  const t = useT();
  const { text, setText, commit } = useTypedText(value, onChange, delay);
  const box = useRef<HTMLInputElement>(null);
  const placeholder = field.placeholder ?? (field.label ? undefined : t('common.search'));

  function clear() {
    commit('');
    box.current?.focus();
  }

  function onKeyDown(event: KeyboardEvent) {
    if (event.key !== 'Enter') return;
    event.preventDefault();
    commit(text);
  }

  return (
    <TextInput
      aria-label={field.label ? undefined : placeholder}
      inputRef={box}
      code="find"
      {...field}
      className="mirvo-search"
      placeholder={placeholder}
      htmlInput={{ role: 'searchbox', enterKeyHint: 'search', spellCheck: false, onKeyDown }}
      value={text}
      onChange={setText}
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
