import FormControlLabel from '@mui/material/FormControlLabel';
import Radio from '@mui/material/Radio';
import RadioGroup from '@mui/material/RadioGroup';
import type { Option } from './options.ts';

interface Props<Value> {
  value: Value;
  onChange: (value: Value) => void;
  options: readonly Option<NoInfer<Value>>[];
  row?: boolean;
}

export function RadioField<Value extends string>({ value, onChange, options, row }: Props<Value>) {
  return (
    <RadioGroup row={row} value={value} sx={{ rowGap: 1 }}>
      {options.map((option) => (
        <FormControlLabel key={option.value} {...option} control={<Radio onChange={() => onChange(option.value)} />} />
      ))}
    </RadioGroup>
  );
}
