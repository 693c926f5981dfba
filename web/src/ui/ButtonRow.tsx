import Box from '@mui/material/Box';
import type { ReactNode } from 'react';

/** Buttons or chips side by side, wrapping where room is short. */
export function ButtonRow({ end, children }: { end?: boolean; children: ReactNode }) {
  const justifyContent = end ? 'flex-end' : undefined;
  return (
    <Box
      sx={{
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        justifyContent,
        gap: 1,
        '&:empty': { display: 'none' },
      }}
    >
      {children}
    </Box>
  );
}
