import Box from '@mui/material/Box';
import type { ReactElement } from 'react';
import { OptionChip } from './OptionChip.tsx';
import type { Option } from './options.ts';

interface Props {
  options: readonly (Option<string> & { icon?: ReactElement })[];
  value: readonly string[];
  /** Gets the chosen values in the order of the options. */
  onChange: (values: string[]) => void;
  disabled?: boolean;
}

/** Chips of which any number may be chosen. */
export function ToggleChips({ options, value, onChange, disabled }: Props) {
  function toggle(pressed: string) {
    if (value.includes(pressed)) onChange(value.filter((one) => one !== pressed));
    else onChange(options.map((option) => option.value).filter((one) => one === pressed || value.includes(one)));
  }

  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1 }}>
      {options.map((option) => (
        <OptionChip
          key={option.value}
          label={option.label}
          icon={option.icon}
          chosen={value.includes(option.value)}
          disabled={disabled}
          onClick={() => toggle(option.value)}
        />
      ))}
    </Box>
  );
}
