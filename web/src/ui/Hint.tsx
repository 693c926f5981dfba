import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';

/** A line of help in the quieter text colour. */
export function Hint({ children }: { children: ReactNode }) {
  return (
    <Typography variant="body2" color="textSecondary">
      {children}
    </Typography>
  );
}
