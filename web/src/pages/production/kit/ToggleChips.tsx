/*
 * Renders options as wrapping toggle chips over a selection that the caller holds. A press works
 * out the next selection from `value` and reports it through `onChange`; the chips change only
 * when the caller passes the new `value` back.
 */
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import type { ReactElement } from 'react';
import type { Option } from '#ui/options.ts';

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
    // Removing keeps the order of `value`, while adding rebuilds it from the options: with options
    // A, B, C and value [C], pressing A gives [A, C]. Values that are not among the options drop
    // out on adding.
    if (value.includes(pressed)) onChange(value.filter((one) => one !== pressed));
    else onChange(options.map((option) => option.value).filter((one) => one === pressed || value.includes(one)));
  }

  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1 }}>
      {options.map((option) => {
        const chosen = value.includes(option.value);
        return (
          <Chip
            key={option.value}
            label={option.label}
            icon={option.icon}
            aria-pressed={chosen}
            disabled={disabled}
            variant={chosen ? 'filled' : 'outlined'}
            color={chosen ? 'primary' : 'default'}
            onClick={() => toggle(option.value)}
            sx={{ minHeight: 44, minWidth: 44, px: 0.5, borderRadius: 22 }}
          />
        );
      })}
    </Box>
  );
}
