/*
 * Shows the counter's keyboard shortcuts as a row of key caps with translated labels. It handles
 * no keys itself, so a shortcut changed elsewhere must be changed here by hand.
 */
import Box from '@mui/material/Box';
import { memo } from 'react';
import { useT } from '#platform/messages.ts';

/**
 * The first text is printed as it stands and is also the React key, so it must be unique; the
 * second completes the message name under billing.keys.
 */
const KEYS = [
  ['Enter', 'add'],
  ['F2', 'search'],
  ['F4', 'customer'],
  ['F6', 'discount'],
  ['F8', 'hold'],
  ['F9', 'pay'],
  ['+ −', 'qty'],
  ['Del', 'remove'],
  ['Esc', 'close'],
] as const;

export const KeyHints = memo(function KeyHints() {
  const t = useT();
  return (
    <Box
      sx={{
        display: 'flex',
        flexWrap: 'wrap',
        gap: '6px 8px',
        color: 'text.secondary',
        fontSize: 11.5,
        '& kbd': {
          mr: '3px',
          padding: '1px 4px',
          border: 1,
          borderBottomWidth: 2,
          borderColor: 'divider',
          borderRadius: '5px',
          bgcolor: 'background.paper',
          color: 'text.primary',
          font: 'inherit',
          fontWeight: 600,
        },
      }}
    >
      {KEYS.map(([key, action]) => (
        <span key={key}>
          <kbd>{key}</kbd>
          {t(`billing.keys.${action}`)}
        </span>
      ))}
    </Box>
  );
});
