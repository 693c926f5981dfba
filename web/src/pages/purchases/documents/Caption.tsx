import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';

/** A quiet line under the figures of a card. */
export function Caption({ children }: { children: ReactNode }) {
  return (
    <Typography variant="body2" color="textSecondary" sx={{ mt: 1 }}>
      {children}
    </Typography>
  );
}
