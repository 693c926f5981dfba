import Box from '@mui/material/Box';
import type { ReactNode } from 'react';

interface Props {
  /** Where there is room for it beside the form. Otherwise it comes after that. */
  from: 'md' | 'lg';
  children: ReactNode;
}

/** Stays in view beside a long form, and scrolls by itself when it is taller than the window. It ends with a `SaveFoot`. */
export function SideColumn({ from, children }: Props) {
  return (
    <Box
      sx={{
        position: { [from]: 'sticky' },
        top: 72,
        // With the page's heading, it just fits into the window. A low one has room for more once that has scrolled away.
        height: { [from]: 'max(100vh - 230px, min(480px, 100vh - 195px))' },
        overflowY: { [from]: 'auto' },
        // What Tab reaches stays clear of the foot.
        scrollPaddingBottom: 104,
        display: 'flex',
        flexDirection: 'column',
        '& > *': { flexShrink: 0 },
      }}
    >
      {children}
    </Box>
  );
}

/** Keeps its place at the foot of the column, so that no answer moves the button under the hand. */
export function SaveFoot({ children }: { children: ReactNode }) {
  return (
    <Box sx={{ position: { md: 'sticky' }, bottom: 0, zIndex: 1, mt: 'auto', py: 1, bgcolor: 'background.default' }}>
      {children}
    </Box>
  );
}
