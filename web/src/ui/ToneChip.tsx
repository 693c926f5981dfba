import Chip from '@mui/material/Chip';
import type { ReactNode } from 'react';
import { type Tone, TONE_COLOURS } from './tones.ts';

interface Props {
  label: ReactNode;
  tone?: Tone;
  size?: 'small' | 'medium';
}

export function ToneChip({ label, tone = 'default', size = 'small' }: Props) {
  const { bg, fg } = TONE_COLOURS[tone];
  return (
    <Chip
      component="span"
      label={label}
      size={size}
      sx={{ bgcolor: bg, color: fg, fontWeight: 600, maxWidth: '100%' }}
    />
  );
}
