import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { THEME_COLOURS } from './theme.ts';

/** Bold, in the colour of bad news (late, short, over a limit) or of good. */
export function Verdict({ bad, children }: { bad: boolean; children: ReactNode }) {
  return (
    <Box component="span" sx={{ fontWeight: 700, color: bad ? THEME_COLOURS.alert : THEME_COLOURS.success }}>
      {children}
    </Box>
  );
}
