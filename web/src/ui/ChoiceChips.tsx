import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { type ReactElement, type ReactNode, useId } from 'react';
import { OptionChip } from './OptionChip.tsx';
import type { Option } from './options.ts';

type Props<Value> = {
  value: NoInfer<Value> | '' | null | undefined;
  options: readonly (Option<Value> & { icon?: ReactElement })[];
  label?: ReactNode;
  'aria-label'?: string;
  disabled?: boolean;
} & (
  | { clearable: true; onChange: (value: NoInfer<Value> | '') => void }
  | { clearable?: undefined; onChange: (value: NoInfer<Value>) => void }
);

export function ChoiceChips<const Value extends string | number>(props: Props<Value>) {
  const { value, options, label, disabled } = props;
  const labelId = useId();

  function choose(chosen: Value) {
    if (props.clearable && chosen === value) props.onChange('');
    else props.onChange(chosen);
  }

  return (
    <Box role="group" aria-label={props['aria-label']} aria-labelledby={label ? labelId : undefined}>
      {label && (
        <Typography id={labelId} variant="body2" color="textSecondary" sx={{ mb: 0.75 }}>
          {label}
        </Typography>
      )}
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1 }}>
        {options.map((option) => (
          <OptionChip
            key={option.value}
            label={option.label}
            icon={option.icon}
            chosen={option.value === value}
            disabled={disabled || option.disabled}
            onClick={() => choose(option.value)}
          />
        ))}
      </Box>
    </Box>
  );
}
