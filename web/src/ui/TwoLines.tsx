import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { withWholeNumbers } from './wholeNumbers.tsx';

/** A table cell's main text with a smaller line beneath: a name over its mobile, a number over its date. */
export function TwoLines({ main, sub }: { main: ReactNode; sub?: ReactNode }) {
  return (
    <>
      {withWholeNumbers(main)}
      {sub && (
        <Typography variant="caption" color="textSecondary" sx={{ display: 'block' }}>
          {withWholeNumbers(sub)}
        </Typography>
      )}
    </>
  );
}
