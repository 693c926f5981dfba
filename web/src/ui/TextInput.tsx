import { toLatinDigits } from '@mirvo/domain/text.ts';
import InputAdornment from '@mui/material/InputAdornment';
import TextField, { type OutlinedTextFieldProps } from '@mui/material/TextField';
import type { InputHTMLAttributes, ReactNode } from 'react';
import type { CodeUse } from '#hands/codeTakers.ts';
import { FIGURES_ONLY } from '#hands/digits.ts';

/** What every field passes on to the text field: label, helper text, error, disabled and so on. */
export interface FieldProps extends Omit<
  OutlinedTextFieldProps,
  'value' | 'onChange' | 'variant' | 'slotProps' | 'defaultValue' | 'select'
> {
  /** Attributes of the `input` element itself. */
  htmlInput?: InputHTMLAttributes<HTMLInputElement>;
  /** Keeps the label above the field: for a placeholder to show, or where the label would pass for a value. */
  floatLabel?: boolean;
  /** For a field made for codes. To any other a scan is a mistake. */
  code?: CodeUse;
}

interface Props extends FieldProps {
  value: string | null | undefined;
  onChange: (text: string) => void;
  maxLength?: number;
  start?: ReactNode;
  end?: ReactNode;
  /** The form was not told of what stands here, and must not be saved without it (`unreadFields.ts`). */
  unread?: boolean;
}

export function TextInput({
  value,
  onChange,
  maxLength,
  start,
  end,
  floatLabel,
  code,
  htmlInput,
  inputMode,
  'aria-label': name,
  unread,
  ...field
}: Props) {
  return (
    <TextField
      autoComplete="off"
      {...(/numeric|decimal/.test(inputMode ?? '') && FIGURES_ONLY)}
      {...field}
      value={value ?? ''}
      onChange={({ target }) =>
        onChange(inputMode || field.type === 'tel' ? toLatinDigits(target.value) : target.value)
      }
      slotProps={{
        htmlInput: {
          maxLength,
          inputMode,
          'aria-label': name,
          'data-unread': unread || undefined,
          'data-code': code,
          ...htmlInput,
        },
        // A long label would run into what stands at the field's end.
        inputLabel: floatLabel || end ? { shrink: true } : undefined,
        input: {
          startAdornment: start && (
            <InputAdornment position="start" disablePointerEvents>
              {start}
            </InputAdornment>
          ),
          endAdornment: end && <InputAdornment position="end">{end}</InputAdornment>,
        },
      }}
    />
  );
}
