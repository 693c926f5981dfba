import Box from '@mui/material/Box';
import type { ReactNode } from 'react';

interface Props {
  end?: boolean;
  sx?: { mt?: number; mb?: number };
  children: ReactNode;
}

/** Buttons or chips side by side, wrapping where room is short. */
export function ButtonRow({ end, sx, children }: Props) {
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
        ...sx,
      }}
    >
      {children}
    </Box>
  );
}
