import Box from '@mui/material/Box';
import type { ReactNode } from 'react';

/** A row of `StatCard`s: two abreast on a phone, as many as fit elsewhere. */
export function StatGrid({ children }: { children: ReactNode }) {
  const gridTemplateColumns = { xs: 'repeat(2, minmax(0, 1fr))', sm: 'repeat(auto-fit, minmax(190px, 1fr))' };
  return (
    <Box
      sx={{
        display: 'grid',
        gridTemplateColumns,
        gap: 1.5,
        mb: 2,
        '& > :last-child:nth-of-type(odd)': { gridColumn: { xs: 'span 2', sm: 'auto' } },
      }}
    >
      {children}
    </Box>
  );
}
