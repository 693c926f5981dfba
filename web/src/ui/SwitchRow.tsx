import Box from '@mui/material/Box';
import Switch from '@mui/material/Switch';
import Typography from '@mui/material/Typography';
import { useId } from 'react';

interface Props {
  label: string;
  help?: string;
  value: boolean;
  onChange: (on: boolean) => void;
  disabled?: boolean;
}

const ROW = {
  display: 'flex',
  alignItems: 'center',
  gap: 2,
  minHeight: 44,
  overflowWrap: 'anywhere',
  '&:has(input:enabled)': { cursor: 'pointer' },
};

/** A choice that needs explaining: its texts at the left, and the switch at the far end. The whole row toggles it. */
export function SwitchRow({ label, help, value, onChange, disabled }: Props) {
  const id = useId();
  return (
    <Box component="label" sx={ROW}>
      <Box component="span" sx={{ flex: 1, minWidth: 0 }}>
        <Typography id={`${id}-label`} component="span" sx={{ display: 'block', fontWeight: 600 }}>
          {label}
        </Typography>
        <Typography id={`${id}-help`} component="span" variant="body2" color="textSecondary" sx={{ display: 'block' }}>
          {help}
        </Typography>
      </Box>
      <Switch
        checked={value}
        disabled={disabled}
        onChange={(_, on) => onChange(on)}
        slotProps={{ input: { role: 'switch', 'aria-labelledby': `${id}-label`, 'aria-describedby': `${id}-help` } }}
      />
    </Box>
  );
}
