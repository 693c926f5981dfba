import Autocomplete from '@mui/material/Autocomplete';
import TextField from '@mui/material/TextField';
import { type ReactNode, useState } from 'react';
import { useT } from '#platform/messages.ts';
import type { Binding } from './bindings.ts';

interface Props extends Binding<string[]> {
  label: string;
  /** The ids on offer. Others in the value are not shown, and stay through any change. */
  options: readonly string[];
  nameOf: (id: string) => string;
  helperText?: ReactNode;
  loading?: boolean;
  noOptionsText?: string;
}

/** Chooses any number of records by name. A word that has chosen none stays in the field, for the save to point at. */
export function ManySelect({ label, options, nameOf, value, onChange, helperText, ...list }: Props) {
  const t = useT();
  const [typed, setTyped] = useState('');
  const unlisted = value.filter((id) => !options.includes(id));
  return (
    <Autocomplete
      multiple
      size="small"
      clearOnBlur={false}
      options={options}
      getOptionKey={(id) => id}
      getOptionLabel={nameOf}
      value={value.filter((id) => options.includes(id))}
      onChange={(_, chosen) => onChange([...unlisted, ...chosen])}
      inputValue={typed}
      onInputChange={(_, text) => setTyped(text)}
      loadingText={t('common.loading')}
      {...list}
      renderInput={({ slotProps, ...field }) => (
        <TextField
          {...field}
          label={label}
          helperText={helperText}
          slotProps={{
            ...slotProps,
            htmlInput: { ...slotProps.htmlInput, 'data-unread': typed.trim() ? true : undefined },
          }}
        />
      )}
    />
  );
}
