import CheckIcon from '@mui/icons-material/Check';
import Box from '@mui/material/Box';
import { useT } from '#platform/messages.ts';
import type { Option } from './options.ts';
import { TONE_COLOURS } from './tones.ts';

const STEP = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  gap: 0.5,
  p: 1,
  borderRadius: 1,
  typography: 'body2',
  fontWeight: 600,
  textAlign: 'center',
};
const PASSED = { bgcolor: TONE_COLOURS.success.bg, color: TONE_COLOURS.success.fg };
const CURRENT = { bgcolor: 'primary.main', color: 'primary.contrastText' };
const AHEAD = { border: 1, borderColor: 'divider', color: 'text.secondary' };

interface Props<Status extends string> {
  steps: readonly Option<Status>[];
  status: Status;
  sx?: { mb: number };
}

/** How far a job or an order has come through its four statuses. */
export function StatusStepper<Status extends string>({ steps, status, sx }: Props<Status>) {
  const t = useT();
  const at = steps.findIndex((step) => step.value === status);
  return (
    <Box
      component="ol"
      aria-label={t('common.status')}
      sx={{ display: 'grid', gridTemplateColumns: { xs: '1fr 1fr', sm: 'repeat(4, 1fr)' }, gap: 1, m: 0, p: 0, ...sx }}
    >
      {steps.map(({ value, label }, index) => (
        <Box
          component="li"
          key={value}
          aria-current={index === at ? 'step' : undefined}
          sx={[STEP, index < at && PASSED, index === at && CURRENT, index > at && AHEAD]}
        >
          {index < at && <CheckIcon fontSize="small" />}
          {label}
        </Box>
      ))}
    </Box>
  );
}
