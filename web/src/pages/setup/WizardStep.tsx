/*
 * Draws one step of a vertical list: a heading button with a round mark, and the step's contents
 * beside a line that links it to the next step. The component has no state and no flag for being
 * open; it takes that from whether it was given children.
 */
import CheckIcon from '@mui/icons-material/Check';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { THEME_COLOURS } from '#ui/theme.ts';
import { TwoLines } from '#ui/TwoLines.tsx';

interface Props {
  number: number;
  name: string;
  summary: string;
  done: boolean;
  /**
   * Also called when the heading of the open step is pressed.
   */
  onOpen: () => void;
  /** Only the open step has any. */
  children: ReactNode;
}

/**
 * The line under the mark depends on this width: its margin of 13 px plus half of its 2 px border
 * makes 14 px, the middle of 28. Change them together.
 */
const MARK = {
  display: 'grid',
  placeItems: 'center',
  flexShrink: 0,
  width: 28,
  height: 28,
  borderRadius: '50%',
  fontSize: 14,
  fontWeight: 700,
};
/**
 * Without padding the mark starts at the left edge, from which the margin of the line is measured.
 */
const HEAD = {
  width: '100%',
  justifyContent: 'flex-start',
  gap: 1.5,
  minHeight: 48,
  p: 0,
  textAlign: 'left',
  color: 'text.primary',
};

export function WizardStep({ number, name, summary, done, onOpen, children }: Props) {
  // A closed step must pass something falsy; the `false` left by a failed `&&` will do.
  const open = Boolean(children);
  // Open wins over done for the colour, but not for the mark: a finished step that is opened again
  // has the primary colour and still shows the tick. Its summary gives way to the contents.
  const fill = open ? 'primary.main' : done ? 'success.main' : THEME_COLOURS.chipFill;
  return (
    <Box sx={{ '&:last-child > div': { borderColor: 'transparent' } }}>
      <Button onClick={onOpen} aria-current={open ? 'step' : undefined} sx={HEAD}>
        <Box component="span" sx={{ ...MARK, bgcolor: fill, color: open || done ? 'common.white' : 'text.primary' }}>
          {done ? <CheckIcon sx={{ fontSize: 18 }} /> : number}
        </Box>
        <Typography component="span" sx={{ fontWeight: open ? 700 : 500 }}>
          <TwoLines main={name} sub={!open && summary} />
        </Typography>
      </Button>
      <Box
        sx={{
          ml: '13px',
          pl: { xs: 1.5, sm: 3.25 },
          py: open ? 1 : 0.5,
          borderLeft: 2,
          borderColor: 'divider',
          maxWidth: 830,
        }}
      >
        {children}
      </Box>
    </Box>
  );
}
