import type { AutocompleteRenderInputParams } from '@mui/material/Autocomplete';
import TextField, { type OutlinedTextFieldProps } from '@mui/material/TextField';
import { useState } from 'react';
import type { CodeUse } from '#hands/codeTakers.ts';
import { useT } from '#platform/messages.ts';
import { afterPress } from './afterPress.ts';

interface Props
  extends
    Omit<OutlinedTextFieldProps, 'variant' | 'slotProps' | 'onChange'>,
    Pick<AutocompleteRenderInputParams, 'slotProps'> {
  /** Whether something stands here that has chosen nothing. */
  leftover: boolean;
  /** Whether the records are still to come, one of which it may name. */
  awaited?: boolean;
  code?: CodeUse;
  floatLabel?: boolean;
}

/**
 * The text field of whatever finds records by name. A leftover stays as it was typed and holds up the save
 * (`unreadFields.ts`); once the field is left, it says there what to do.
 */
export function FinderInput({
  leftover,
  awaited = false,
  code,
  floatLabel,
  error,
  helperText,
  onBlur,
  slotProps,
  ...field
}: Props) {
  const t = useT();
  const [left, setLeft] = useState(false);
  const says = leftover && left && !awaited;
  return (
    <TextField
      {...field}
      error={error || says}
      helperText={says && !error ? t('common.chooseOrEmpty') : helperText}
      onChange={() => setLeft(false)}
      onBlur={(event) => {
        afterPress(() => setLeft(true));
        onBlur?.(event);
      }}
      slotProps={{
        ...slotProps,
        htmlInput: {
          ...slotProps.htmlInput,
          'data-code': code,
          'data-unread': leftover || undefined,
          // A name that stands for a record is typed over as a whole, like a figure.
          inputMode: leftover ? undefined : 'text',
        },
        inputLabel: { ...slotProps.inputLabel, shrink: floatLabel },
      }}
    />
  );
}
