import Box from '@mui/material/Box';
import type { ReactNode } from 'react';

/** The body of a record's page: its main cards, and narrower ones beside them, or below them where room is short. */
export function DetailColumns({ aside, children }: { aside: ReactNode; children: ReactNode }) {
  const gridTemplateColumns = { xs: 'minmax(0, 1fr)', md: 'minmax(0, 1fr) 340px' };
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns, columnGap: 2, alignItems: 'start' }}>
      <div>{children}</div>
      <div>{aside}</div>
    </Box>
  );
}
