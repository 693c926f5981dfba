import CircularProgress from '@mui/material/CircularProgress';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useRef } from 'react';
import { useTypeAhead } from '#hands/typeAhead.ts';
import { useT } from '#platform/messages.ts';

export function LoadingBlock({ label }: { label?: string }) {
  const t = useT();
  const place = useRef<HTMLDivElement>(null);
  // With a label it says what somebody else has to do, which may take minutes.
  useTypeAhead(!label && 'content', place);
  return (
    <Stack ref={place} role="status" spacing={1.5} sx={{ alignItems: 'center', py: 6 }}>
      <CircularProgress size={32} aria-hidden />
      <Typography variant="body2" color="textSecondary">
        {label ?? t('common.loading')}
      </Typography>
    </Stack>
  );
}
