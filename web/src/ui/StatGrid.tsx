import Box from '@mui/material/Box';
import { Children, type ReactNode } from 'react';

interface Props {
  /** Keeps a few short figures side by side on a phone too. */
  oneRow?: boolean;
  children: ReactNode;
}

/** A row of `StatCard`s: two abreast on a phone, as many as fit elsewhere. */
export function StatGrid({ oneRow, children }: Props) {
  const onPhone = oneRow ? `repeat(${Children.toArray(children).length}, auto)` : 'repeat(2, minmax(0, 1fr))';
  const gridTemplateColumns = { xs: onPhone, sm: 'repeat(auto-fit, minmax(190px, 1fr))' };
  return (
    <Box
      sx={{
        display: 'grid',
        gridTemplateColumns,
        gap: 1.5,
        mb: 2,
        '& > :last-child:nth-of-type(odd)': { gridColumn: { xs: oneRow ? 'auto' : 'span 2', sm: 'auto' } },
      }}
    >
      {children}
    </Box>
  );
}
