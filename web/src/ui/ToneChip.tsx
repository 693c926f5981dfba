import Chip from '@mui/material/Chip';
import type { ReactElement, ReactNode } from 'react';
import { WRAPPING_CHIP } from './theme.ts';
import { type Tone, TONE_COLOURS } from './tones.ts';

interface Props {
  label: ReactNode;
  tone?: Tone;
  size?: 'small' | 'medium';
  icon?: ReactElement;
}

/** A medium chip may hold a whole sentence, which a phone must show to its end. */
const SENTENCE = { ...WRAPPING_CHIP, minHeight: 32, py: 0.5 };
/** A small one wraps only where a whole row is too narrow for it. */
const LABEL = { ...WRAPPING_CHIP, width: 'max-content', flexShrink: 0 };

export function ToneChip({ label, tone = 'default', size = 'small', icon }: Props) {
  const { bg, fg } = TONE_COLOURS[tone];
  return (
    <Chip
      component="span"
      label={label}
      size={size}
      icon={icon}
      sx={{
        bgcolor: bg,
        color: fg,
        fontWeight: 600,
        maxWidth: '100%',
        '& .MuiChip-icon': { color: 'inherit' },
        ...(size === 'medium' ? SENTENCE : LABEL),
      }}
    />
  );
}
