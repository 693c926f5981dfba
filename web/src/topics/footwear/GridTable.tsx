import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { NARROW_SCREEN } from '#ui/screen.ts';
import { FOCUS_RING, SCROLL_SHADE, TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { ColourDot } from './ColourDot.tsx';

const { alert, border, brown, muted, text, white } = THEME_COLOURS;

/** Wide enough for five bold digits, and for three where room is short: a cell grows with a longer figure. */
const CELL_WIDTH = 56;
const LEAST_WIDTH = 34;

/** The frame of both size grids: it scrolls sideways under a first column that stays in place. */
export const GridScroller = styled('div')({
  ...TABULAR,
  maxWidth: '100%',
  overflowX: 'auto',
  ...SCROLL_SHADE,
  // Keeps a cell reached by keyboard from hiding under the first column or the row's tools.
  scrollPaddingInline: '150px 52px',
  '& table': { borderCollapse: 'separate', borderSpacing: 4 },
  '& th, & td': { padding: 0, textAlign: 'center', verticalAlign: 'top', fontSize: 14 },
  '& thead th': { color: muted, fontSize: 13, whiteSpace: 'nowrap' },
  '& tr > th:first-of-type': {
    position: 'sticky',
    left: 0,
    zIndex: 1,
    paddingRight: 8,
    textAlign: 'left',
    backgroundColor: white,
    boxShadow: `-4px 0 0 ${white}, 0 4px 0 ${white}`,
  },
  '& .row-label': {
    display: 'flex',
    alignItems: 'center',
    gap: 8,
    width: 'max-content',
    maxWidth: 'min(200px, 28vw)',
    minHeight: 44,
    paddingLeft: 1,
    fontWeight: 600,
    lineHeight: 1.2,
  },
  '& .row-label > :last-child': {
    display: '-webkit-box',
    WebkitBoxOrient: 'vertical',
    WebkitLineClamp: 2,
    overflow: 'hidden',
    overflowWrap: 'anywhere',
  },
  '& td:has(> .cell)': { width: CELL_WIDTH },
  '& .cell': {
    position: 'relative',
    display: 'grid',
    placeContent: 'center',
    boxSizing: 'border-box',
    width: '100%',
    minWidth: LEAST_WIDTH,
    minHeight: 44,
    padding: 0,
    border: `1px solid ${border}`,
    borderRadius: 8,
    color: text,
    font: 'inherit',
    fontSize: 16,
    fontWeight: 700,
    textAlign: 'center',
    fieldSizing: 'content',
    '@media (pointer: coarse)': { minWidth: 44 },
  },
  '& .cell.absent': { borderStyle: 'dashed', backgroundColor: 'transparent', color: muted, fontWeight: 400 },
  '& .cell.zero, & .cell::placeholder': { color: '#B5A79A', fontWeight: 400 },
  '& input.cell': { backgroundColor: white, outline: 'none' },
  '& input.cell:not(:placeholder-shown)': { borderColor: '#A98B74', backgroundColor: '#FFFDF8' },
  '& input.cell.wrong': { borderColor: alert, color: alert },
  '& input.cell:focus': { borderColor: brown, boxShadow: `0 0 0 1.5px ${brown}` },
  '& button.cell': {
    cursor: 'pointer',
    '&:hover': { filter: 'brightness(0.95)' },
    '&:focus-visible': { ...FOCUS_RING, outlineOffset: 1 },
  },
  '& .hint': { color: muted, fontSize: 11, whiteSpace: 'nowrap' },
  '& .total': { paddingInline: 2, fontSize: 15, fontWeight: 700 },
  '& tbody .total': { minWidth: 44, lineHeight: '44px' },
  '& tfoot > tr > *': { paddingTop: 4 },
  '& .tools': {
    position: 'sticky',
    right: 0,
    zIndex: 1,
    backgroundColor: white,
    [NARROW_SCREEN]: { position: 'static' },
  },
});

export function RowHead({ label, hex, dot = true }: { label: ReactNode; hex?: string | null; dot?: boolean }) {
  return (
    <th scope="row">
      <div className="row-label">
        {dot && <ColourDot hex={hex} />}
        <span>{label}</span>
      </div>
    </th>
  );
}

interface TotalProps {
  bySize: readonly number[];
  all: number;
  hasTools?: boolean;
}

export function TotalRow({ bySize, all, hasTools }: TotalProps) {
  const t = useT();
  return (
    <tfoot>
      <tr>
        <th scope="row">{t('footwear.total')}</th>
        {bySize.map((pairs, column) => (
          <td key={column} className="total">
            {pairs}
          </td>
        ))}
        <td className="total" style={{ color: brown }}>
          {all}
        </td>
        {hasTools && <td className="tools" />}
      </tr>
    </tfoot>
  );
}
