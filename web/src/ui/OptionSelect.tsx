import MenuItem from '@mui/material/MenuItem';
import TextField from '@mui/material/TextField';
import type { Option } from './options.ts';
import type { FieldProps } from './TextInput.tsx';

interface Props<Value> extends Omit<FieldProps, 'htmlInput'> {
  value: NoInfer<Value> | '' | null | undefined;
  onChange: (value: NoInfer<Value>) => void;
  options: readonly Option<Value>[];
}

/** A value that is not among the options shows as the empty choice, or as no choice when there is none. */
export function OptionSelect<const Value extends string | number>({
  value,
  onChange,
  options,
  'aria-label': name,
  ...field
}: Props<Value>) {
  const hasEmptyChoice = options.some((option) => option.value === '');

  function choose(chosen: string) {
    const option = options.find((candidate) => String(candidate.value) === chosen);
    if (option) onChange(option.value);
  }

  return (
    <TextField
      {...field}
      select
      value={options.some((option) => option.value === value) ? String(value) : ''}
      onChange={(event) => choose(event.target.value)}
      slotProps={{
        select: { displayEmpty: hasEmptyChoice, SelectDisplayProps: name ? { 'aria-label': name } : undefined },
        inputLabel: hasEmptyChoice ? { shrink: true } : undefined,
      }}
    >
      {options.map((option) => (
        <MenuItem
          key={option.value}
          value={String(option.value)}
          disabled={option.disabled}
          // As in the browser's own lists. The kit's closes without a choice.
          onKeyDown={({ key, shiftKey, currentTarget }) => key === 'Tab' && !shiftKey && currentTarget.click()}
        >
          {option.label}
        </MenuItem>
      ))}
    </TextField>
  );
}
