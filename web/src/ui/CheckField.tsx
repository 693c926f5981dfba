import Checkbox from '@mui/material/Checkbox';
import FormControlLabel from '@mui/material/FormControlLabel';
import type { ReactNode } from 'react';

interface Props {
  label: ReactNode;
  value: boolean | null | undefined;
  onChange: (ticked: boolean) => void;
  disabled?: boolean;
}

export function CheckField({ label, value, onChange, disabled }: Props) {
  return (
    <FormControlLabel
      label={label}
      disabled={disabled}
      control={<Checkbox checked={value ?? false} onChange={(_, ticked) => onChange(ticked)} />}
    />
  );
}
