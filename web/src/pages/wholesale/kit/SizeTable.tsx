/*
 * Draws the head and the scrolling card of a table that has one column for each size, between an
 * article column and the caller's own closing columns. The caller passes the body and foot as
 * children, and the styles here reach into them by tag and by the class names `size`, `none` and
 * `marked`.
 */
import Card from '@mui/material/Card';
import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { sizeLabel } from '#topics/footwear/labels.ts';
import { NARROW_SCREEN } from '#ui/screen.ts';
import { SCROLL_SHADE, TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { TONE_COLOURS } from '#ui/tones.ts';

const { border, muted, tableHead, white } = THEME_COLOURS;

/**
 * The first `th` of a row sticks to the left edge while the rest scrolls under it, so it needs an
 * opaque background of its own. Body rows have a more specific rule that makes theirs white in
 * place of the head's colour.
 */
const Grid = styled('table')({
  ...TABULAR,
  width: '100%',
  borderSpacing: 0,
  fontSize: 14,
  '& th, & td': { padding: '8px 12px', borderTop: `1px solid ${border}`, textAlign: 'right', whiteSpace: 'nowrap' },
  '& th': { fontWeight: 'inherit' },
  '& tr > th:first-of-type': {
    position: 'sticky',
    left: 0,
    minWidth: 120,
    backgroundColor: tableHead,
    textAlign: 'left',
    whiteSpace: 'normal',
  },
  '& tbody tr > th:first-of-type': { backgroundColor: white },
  '& thead th': { borderTop: 0, color: muted, fontSize: 13 },
  '& thead tr, & tfoot tr': { backgroundColor: tableHead, fontWeight: 700 },
  '& .size': { minWidth: 34, width: 48, paddingInline: 4, textAlign: 'center' },
  '& .none, & small': { color: muted, fontWeight: 400 },
  '& .marked': { color: TONE_COLOURS.error.fg, backgroundColor: TONE_COLOURS.error.bg, fontWeight: 700 },
  [NARROW_SCREEN]: {
    '& th, & td': { paddingInline: 8 },
    '& thead th': { fontSize: 12 },
    '& .size': { minWidth: 28, paddingInline: 2 },
  },
});

interface Props {
  /**
   * Each size serves as a React key, so none may come twice.
   */
  sizes: readonly string[];
  /** The heads of the columns after the sizes. */
  after: readonly string[];
  /**
   * These sit directly inside the `table`, so they must be sections such as `tbody` and `tfoot`.
   * Their cells must follow the order of the head: article, sizes, then `after`.
   */
  children: ReactNode;
}

/** The frame of a table with a column for each size. It scrolls sideways under its first column. */
export function SizeTable({ sizes, after, children }: Props) {
  const t = useT();
  return (
    <Card tabIndex={0} sx={{ mb: 2, overflowX: 'auto', ...SCROLL_SHADE }}>
      <Grid>
        <thead>
          <tr>
            <th>{t('wholesale.col.article')}</th>
            {sizes.map((size) => (
              <th key={size} className="size">
                {sizeLabel(size)}
              </th>
            ))}
            {after.map((head) => (
              <th key={head}>{head}</th>
            ))}
          </tr>
        </thead>
        {children}
      </Grid>
    </Card>
  );
}
