import Box from '@mui/material/Box';
import type { ReactNode } from 'react';

/** The wrapping row of filters over a list. Fields share the width, and a `SearchBox` takes the most. */
export function FilterBar({ children }: { children: ReactNode }) {
  return (
    <Box
      sx={{
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        columnGap: 1,
        rowGap: 1.5,
        mb: 2,
        '& > .MuiTextField-root': { flex: '1 1 150px', maxWidth: { sm: 220 } },
        '& > .MuiTextField-root:has(.MuiSelect-select)': { flexBasis: { lg: 130 }, '&:lang(ta)': { flexBasis: 160 } },
        '& > .mirvo-search, & > .MuiAutocomplete-root': { flex: '2 1 240px', maxWidth: { sm: 420 } },
        // Room for the longer Tamil words.
        '& > .mirvo-search:lang(ta)': { flexBasis: 330 },
      }}
    >
      {children}
    </Box>
  );
}
