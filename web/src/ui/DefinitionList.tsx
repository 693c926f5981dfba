import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { Fragment, type ReactNode } from 'react';

/** A row that does not apply may be left in the list as `condition && [label, value]`. */
export type DefinitionRow = readonly [label: ReactNode, value: ReactNode] | false | '' | null | undefined;

interface Props {
  rows: readonly DefinitionRow[];
  /** Sets the values against the right edge, as under a bill. */
  figures?: boolean;
}

export function DefinitionList({ rows, figures }: Props) {
  const gridTemplateColumns = figures ? 'minmax(110px, 1fr) auto' : 'fit-content(45%) minmax(0, 1fr)';
  return (
    <Box
      component="dl"
      sx={{ display: 'grid', gridTemplateColumns, alignItems: 'baseline', columnGap: 2, rowGap: 1, m: 0 }}
    >
      {rows.map(
        (row, index) =>
          row && (
            <Fragment key={index}>
              <Typography component="dt" variant="body2" color="textSecondary" sx={{ minWidth: 110 }}>
                {row[0]}
              </Typography>
              <Typography
                component="dd"
                variant="body2"
                sx={{ fontWeight: 600, overflowWrap: 'anywhere', textAlign: figures ? 'right' : undefined }}
              >
                {row[1] ?? '—'}
              </Typography>
            </Fragment>
          ),
      )}
    </Box>
  );
}
