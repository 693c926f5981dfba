import Box from '@mui/material/Box';
import Paper from '@mui/material/Paper';
import type { ReactNode } from 'react';

interface Props {
  summary?: ReactNode;
  /** For steps of changing length, whose buttons would jump up and down. The form leaves room under itself. */
  pinned?: boolean;
  children: ReactNode;
}

/** The buttons of a long form, kept in view above the tab bar, with its running total or warning on the left. */
export function ActionBar({ summary, pinned, children }: Props) {
  return (
    <Paper
      variant="outlined"
      sx={{
        position: 'sticky',
        bottom: 'calc(var(--mirvo-tabbar, 0px) + 8px)',
        ...(pinned && { position: 'fixed', insetInline: 12 }),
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
