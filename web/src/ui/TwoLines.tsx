import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';

/** A table cell's main text with a smaller line beneath: a name over its mobile, a number over its date. */
export function TwoLines({ main, sub }: { main: ReactNode; sub?: ReactNode }) {
  return (
    <>
      {main}
      {sub && (
        <Typography variant="caption" color="textSecondary" sx={{ display: 'block' }}>
          {sub}
        </Typography>
      )}
    </>
  );
}
