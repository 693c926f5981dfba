import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { leadByEnter } from '#hands/pressKey.ts';
import { WIDE_SCRIPT } from './theme.ts';

interface Props {
  /** The most fields in one row; fewer stand there when they would be narrower than `minWidth`. */
  columns?: number;
  minWidth?: number;
  /** The labels are sizes, which take the same room in every script. Enter leads from one to the next. */
  sizes?: boolean;
  children: ReactNode;
}

const GAP_PX = 16;
/** How much more room a label takes in a wide script. */
const WIDE_LABEL = 1.5;

/** Lays fields out by the room that its container has, so the same form suits a page, a dialog and a phone. */
export function FieldGrid({ columns = 2, minWidth = 200, sizes, children }: Props) {
  const share = `(100% - ${(columns - 1) * GAP_PX + 1}px) / ${columns}`;
  const fitting = (least: number) => ({
    gridTemplateColumns: `repeat(auto-fill, minmax(min(100%, max(${least}px, ${share})), 1fr))`,
  });
  return (
    <Box
      onKeyDown={sizes ? leadByEnter : undefined}
      sx={{
        display: 'grid',
        gap: `${GAP_PX}px`,
        alignItems: 'start',
        ...fitting(minWidth),
        [`&${WIDE_SCRIPT}`]: sizes ? {} : fitting(minWidth * WIDE_LABEL),
      }}
    >
      {children}
    </Box>
  );
}

/** A child of `FieldGrid` that takes a whole row. */
export function FullRow({ children }: { children: ReactNode }) {
  return <Box sx={{ gridColumn: '1 / -1', minWidth: 0 }}>{children}</Box>;
}
