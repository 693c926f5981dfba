import Box from '@mui/material/Box';
import Paper from '@mui/material/Paper';
import type { ReactNode } from 'react';

/** The buttons of a long form, kept in view above the tab bar, with its running total or warning on the left. */
export function ActionBar({ summary, children }: { summary?: ReactNode; children: ReactNode }) {
  return (
    <Paper
      variant="outlined"
      sx={{
        position: 'sticky',
        bottom: 'calc(var(--mirvo-tabbar, 0px) + 8px)',
        zIndex: 5,
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        justifyContent: 'flex-end',
        gap: 1,
        p: 1.5,
        boxShadow: '0 4px 16px rgba(43, 29, 20, 0.12)',
      }}
    >
      {summary && <Box sx={{ flexGrow: 1, minWidth: 0 }}>{summary}</Box>}
      {children}
    </Paper>
  );
}
