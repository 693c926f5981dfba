import Box from '@mui/material/Box';
import type { ReactNode } from 'react';

interface Props {
  /** The most fields in one row; fewer stand there when they would be narrower than `minWidth`. */
  columns?: number;
  minWidth?: number;
  children: ReactNode;
}

const GAP_PX = 16;

/** Lays fields out by the room that its container has, so the same form suits a page, a dialog and a phone. */
export function FieldGrid({ columns = 2, minWidth = 200, children }: Props) {
  const share = `(100% - ${(columns - 1) * GAP_PX + 1}px) / ${columns}`;
  const gridTemplateColumns = `repeat(auto-fill, minmax(min(100%, max(${minWidth}px, ${share})), 1fr))`;
  return <Box sx={{ display: 'grid', gridTemplateColumns, gap: `${GAP_PX}px`, alignItems: 'start' }}>{children}</Box>;
}

/** A child of `FieldGrid` that takes a whole row. */
export function FullRow({ children }: { children: ReactNode }) {
  return <Box sx={{ gridColumn: '1 / -1', minWidth: 0 }}>{children}</Box>;
}
