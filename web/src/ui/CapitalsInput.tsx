import { toLatinDigits } from '@mirvo/domain/text.ts';
import { styled } from '@mui/material/styles';
import { type ComponentProps, useState } from 'react';
import { TextInput } from './TextInput.tsx';

interface Props extends ComponentProps<typeof TextInput> {
  /** What counts of the typing. */
  clean?: (typed: string) => string;
}

const Capitals = styled(TextInput)({
  '& input': { textTransform: 'uppercase' },
  '& input::placeholder': { textTransform: 'none' },
});

/**
 * For codes and sizes, whose letters are large. The form gets them so with every key, but the text in the field stays as
 * it was typed until the field is left: a phone's keyboard that composes words would write it again behind any change,
 * and the cursor would jump to its end.
 */
export function CapitalsInput({
  value,
  onChange,
  clean = (typed) => toLatinDigits(typed).toUpperCase(),
  ...field
}: Props) {
  const [typed, setTyped] = useState('');
  return (
    <Capitals
      {...field}
      value={clean(typed) === value ? typed : value}
      onChange={(text) => {
        setTyped(text);
        onChange(clean(text));
      }}
      onBlur={(event) => {
        setTyped(value ?? '');
        field.onBlur?.(event);
      }}
      htmlInput={{ autoCapitalize: 'characters', spellCheck: false, ...field.htmlInput }}
    />
  );
}
