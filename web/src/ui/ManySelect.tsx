import Autocomplete from '@mui/material/Autocomplete';
import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { useT } from '#platform/messages.ts';
import { afterPress } from './afterPress.ts';
import type { Binding } from './bindings.ts';
import { FinderInput } from './FinderInput.tsx';
import { namedIn } from './names.ts';
import { useTypedItems } from './useTypedItems.ts';

interface Props extends Binding<string[]> {
  label: string;
  /** The ids on offer. Others in the value are not shown, and stay through any change. */
  options: readonly string[];
  nameOf: (id: string) => string;
  helperText?: ReactNode;
  loading?: boolean;
  noOptionsText?: string;
}

/** Chooses any number of records by name. One that is typed in full is chosen as it stands. */
export function ManySelect({ label, options, nameOf, value, onChange, helperText, ...list }: Props) {
  const t = useT();
  const { text, listed, type, add, press, change } = useTypedItems({ value, onChange });
  const named = text.trim() ? namedIn(options, text, (id) => [nameOf(id)]) : undefined;
  const take = useEffectEvent(() => {
    if (named && !value.includes(named)) type(text, [named]);
  });
  useEffect(() => take(), [named]);

  return (
    <Autocomplete
      multiple
      autoHighlight
      openText={t('common.open')}
      closeText={t('common.close')}
      disableClearable
      filterSelectedOptions
      size="small"
      clearOnBlur={false}
      // Enter takes the first.
      options={named ? [named, ...options.filter((id) => id !== named)] : options}
      getOptionKey={(id) => id}
      getOptionLabel={nameOf}
      value={listed.filter((id) => options.includes(id))}
      onChange={(_event, chosen, _reason, details) => {
        const id = details?.option;
        if (id && chosen.includes(id)) press(id, [nameOf(id)]);
        else change(listed.filter((one) => one !== id));
      }}
      inputValue={text}
      onInputChange={(_, typed, reason) => reason === 'input' && type(typed, [])}
      loadingText={t('common.loading')}
      {...list}
      renderInput={(params) => (
        <FinderInput
          {...params}
          label={label}
          helperText={helperText}
          leftover={text.trim() !== '' && !named}
          awaited={list.loading}
          onBlur={() => named && afterPress(add)}
        />
      )}
    />
  );
}
