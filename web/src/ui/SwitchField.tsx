import Box from '@mui/material/Box';
import FormControlLabel from '@mui/material/FormControlLabel';
import Switch from '@mui/material/Switch';
import Typography from '@mui/material/Typography';
import { type ReactNode, useId } from 'react';

interface Props {
  label: ReactNode;
  value: boolean | null | undefined;
  onChange: (on: boolean) => void;
  helperText?: ReactNode;
  disabled?: boolean;
}

export function SwitchField({ label, value, onChange, helperText, disabled }: Props) {
  const helpId = useId();
  return (
    <Box>
      <FormControlLabel
        label={label}
        disabled={disabled}
        control={
          <Switch
            checked={value ?? false}
            onChange={(_, on) => onChange(on)}
            slotProps={{ input: { role: 'switch', 'aria-describedby': helperText ? helpId : undefined } }}
          />
        }
      />
      {helperText && (
        <Typography id={helpId} variant="caption" component="p" color="textSecondary" sx={{ ml: '47px', mt: -0.5 }}>
          {helperText}
        </Typography>
      )}
    </Box>
  );
}
