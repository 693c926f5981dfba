import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';

interface Props {
  title?: ReactNode;
  sub?: ReactNode;
  action?: ReactNode;
}

export function EmptyState({ title, sub, action }: Props) {
  const t = useT();
  return (
    <Box
      sx={{
        maxWidth: 520,
        mx: 'auto',
        px: 2,
        py: 5,
        textAlign: 'center',
        color: 'text.secondary',
        overflowWrap: 'anywhere',
      }}
    >
      <Typography sx={{ fontWeight: 600 }}>{title ?? t('common.noData')}</Typography>
      {sub && (
        <Typography variant="body2" sx={{ mt: 0.5 }}>
          {sub}
        </Typography>
      )}
      {action && <Box sx={{ mt: 2 }}>{action}</Box>}
    </Box>
  );
}
