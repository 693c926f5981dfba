import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { formatDate } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';

export interface TimelineStep {
  label: string;
  state: 'done' | 'now' | 'bad' | 'todo';
  date?: string | null;
  detail?: ReactNode;
}

const DOT_COLOURS = { done: 'success.main', now: 'secondary.main', bad: 'error.main', todo: 'background.paper' };

const STEP = {
  position: 'relative',
  display: 'flex',
  gap: 1.5,
  '&:not(:last-child)': { pb: 2 },
  '&:not(:last-child)::before': {
    content: '""',
    position: 'absolute',
    top: 19,
    bottom: -5,
    left: 6,
    borderLeft: 2,
    borderColor: 'divider',
  },
};

export function StepTimeline({ steps }: { steps: readonly TimelineStep[] }) {
  return (
    <Box component="ol" sx={{ m: 0, p: 0, listStyle: 'none' }}>
      {steps.map(({ label, state, date, detail }) => (
        <Box component="li" key={label} aria-current={state === 'now' ? 'step' : undefined} sx={STEP}>
          <Box
            sx={{
              flex: 'none',
              width: 14,
              height: 14,
              mt: '5px',
              borderRadius: '50%',
              bgcolor: DOT_COLOURS[state],
              border: state === 'todo' ? 2 : 0,
              borderColor: 'divider',
            }}
          />
          <Box sx={{ flex: 1, minWidth: 0, overflowWrap: 'anywhere' }}>
            <Typography sx={state === 'todo' ? { color: 'text.secondary' } : { fontWeight: 600 }}>{label}</Typography>
            <Hint>{detail}</Hint>
          </Box>
          {date && <Hint sx={{ mt: '2px', whiteSpace: 'nowrap' }}>{formatDate(date)}</Hint>}
        </Box>
      ))}
    </Box>
  );
}
