import CircularProgress from '@mui/material/CircularProgress';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';

export function LoadingBlock({ label }: { label?: string }) {
  const t = useT();
  return (
    <Stack role="status" spacing={1.5} sx={{ alignItems: 'center', py: 6 }}>
      <CircularProgress size={32} aria-hidden />
      <Typography variant="body2" color="textSecondary">
        {label ?? t('common.loading')}
      </Typography>
    </Stack>
  );
}
