import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { TABULAR } from './theme.ts';

export interface FigureRow {
  label: string;
  figure: ReactNode;
  color?: string;
  /** False leaves the row out. */
  show?: boolean;
}

const LIST = {
  m: 0,
  fontSize: 14,
  '& > div': { display: 'flex', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 1, py: 0.4 },
  '& dt': { color: 'text.secondary', overflowWrap: 'anywhere' },
  '& dd': { ...TABULAR, ml: 'auto', fontWeight: 600, whiteSpace: 'nowrap' },
};

/** Labelled figures for a small card, where a `DefinitionList` has no room. */
export function FigureList({ rows }: { rows: readonly FigureRow[] }) {
  return (
    <Box component="dl" sx={LIST}>
      {rows.map(
        ({ label, figure, color, show = true }, index) =>
          show && (
            <div key={index}>
              <dt>{label}</dt>
              <Box component="dd" sx={{ color }}>
                {figure}
              </Box>
            </div>
          ),
      )}
    </Box>
  );
}
