import { styled } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { FOCUS_RING, SCROLL_SHADE, TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { ColourDot } from './ColourDot.tsx';

const { alert, border, brown, muted, text, white } = THEME_COLOURS;

/** Wide enough for five bold digits. */
const CELL_WIDTH = 56;

/** The frame of both size grids: it scrolls sideways under a first column that stays in place. */
export const GridScroller = styled('div')({
  ...TABULAR,
  maxWidth: '100%',
  overflowX: 'auto',
  ...SCROLL_SHADE,
  // Keeps a cell reached by keyboard from hiding under the first column.
  scrollPaddingLeft: 150,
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
  '& .cell': {
    position: 'relative',
    display: 'grid',
    placeContent: 'center',
    boxSizing: 'border-box',
    width: CELL_WIDTH,
    minHeight: 44,
    margin: '0 auto',
    padding: 0,
    border: `1px solid ${border}`,
    borderRadius: 8,
    color: text,
    font: 'inherit',
    fontSize: 16,
    fontWeight: 700,
    textAlign: 'center',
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
  '& .total': { minWidth: 48, paddingInline: 4, fontSize: 15, fontWeight: 700 },
  '& tbody .total': { lineHeight: '44px' },
  '& tfoot > tr > *': { paddingTop: 4 },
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

export function TotalRow({ bySize, all }: { bySize: readonly number[]; all: number }) {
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
      </tr>
    </tfoot>
  );
}
