/*
 * A small numeric input for one cell of a grid. It holds no text of its own: each keystroke is
 * parsed to a number, limited to max and reported, and the caller's value is what shows next.
 */
import { styled } from '@mui/material/styles';
import { FIGURES_ONLY } from '#hands/digits.ts';
import { parseCellPairs } from '#topics/footwear/gridValue.ts';
import { atMost } from '#ui/atMost.ts';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';

const Input = styled('input')({
  ...TABULAR,
  boxSizing: 'border-box',
  height: 44,
  padding: 0,
  border: `1px solid ${THEME_COLOURS.border}`,
  borderRadius: 8,
  backgroundColor: THEME_COLOURS.white,
  color: THEME_COLOURS.text,
  fontFamily: 'inherit',
  fontSize: 15,
  fontWeight: 700,
  textAlign: 'center',
  '&::placeholder': { fontWeight: 400 },
  '&:focus': { outline: `2px solid ${THEME_COLOURS.tan}`, outlineOffset: -1 },
});

interface Props {
  value: number;
  onChange: (value: number) => void;
  label: string;
  /**
   * Infinity when left out, which means no upper limit.
   */
  max?: number;
  width?: number;
  disabled?: boolean;
}

/**
 * A value of 0 is shown as an empty field, so the placeholder 0 appears and typing 5 gives 5
 * without first deleting a digit.
 */
export function DigitCellInput({ value, onChange, label, max = Infinity, width = 48, disabled }: Props) {
  return (
    <Input
      aria-label={label}
      inputMode="numeric"
      autoComplete="off"
      placeholder="0"
      disabled={disabled}
      style={{ width }}
      value={value || ''}
      onChange={(event) => onChange(atMost(max, parseCellPairs(event.target.value)))}
      {...FIGURES_ONLY}
    />
  );
}
