import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { labelWithCount, type Option } from './options.ts';
import type { Tone } from './tones.ts';

export interface FilterOption<Value> extends Option<Value> {
  count?: number | null;
  tone?: Tone;
}

interface Props<Value> {
  value: NoInfer<Value> | null | undefined;
  onChange: (value: NoInfer<Value>) => void;
  options: readonly FilterOption<Value>[];
  dense?: boolean;
}

export function FilterChips<const Value extends string | number>({ value, onChange, options, dense }: Props<Value>) {
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1, mb: dense ? 0 : 2 }}>
      {options.map((option) => {
        const chosen = option.value === value;
        const chosenColour = option.tone === 'error' ? 'error' : 'primary';
        return (
          <Chip
            key={option.value}
            label={labelWithCount(option.label, option.count)}
            aria-pressed={chosen}
            disabled={option.disabled}
            variant={chosen ? 'filled' : 'outlined'}
            color={chosen ? chosenColour : 'default'}
            onClick={() => onChange(option.value)}
            sx={chosen ? undefined : { bgcolor: 'background.paper' }}
          />
        );
      })}
    </Box>
  );
}
