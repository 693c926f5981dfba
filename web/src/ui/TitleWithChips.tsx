import Box from '@mui/material/Box';
import type { ReactNode } from 'react';

/** A record's number or name with its status chips, as the title of a `PageHeader`. */
export function TitleWithChips({ title, children }: { title: ReactNode; children: ReactNode }) {
  return (
    <Box component="span" sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', columnGap: 1, rowGap: 0.5 }}>
      {title} {children}
    </Box>
  );
}
