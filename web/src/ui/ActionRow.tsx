import Box from '@mui/material/Box';
import type { ComponentProps, ReactNode } from 'react';
import { ListRow } from './ListRow.tsx';

interface Props extends Omit<ComponentProps<typeof ListRow>, 'right' | 'rightSub'> {
  /** The buttons. They stand outside the part that opens the record, and drop below it where room is short. */
  children?: ReactNode;
}

const ROW = {
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  borderBottom: 1,
  borderColor: 'divider',
  '&:last-child': { borderBottom: 0 },
};
const BUTTONS = {
  display: 'flex',
  flexWrap: 'wrap',
  alignItems: 'center',
  justifyContent: 'flex-end',
  gap: 1,
  ml: 'auto',
  px: 2,
  py: 1,
  '&:empty': { display: 'none' },
};

/** A `ListRow` with buttons of its own. */
export function ActionRow({ tone, children, ...row }: Props) {
  return (
    <Box
      role="group"
      aria-label={typeof row.title === 'string' ? row.title : undefined}
      sx={[
        ROW,
        tone !== undefined && { borderLeft: 3, borderLeftColor: `${tone}.main`, '& > :first-of-type': { ml: '-3px' } },
      ]}
    >
      <Box sx={{ flex: '1 1 210px', minWidth: 0 }}>
        <ListRow {...row} />
      </Box>
      <Box sx={BUTTONS}>{children}</Box>
    </Box>
  );
}
