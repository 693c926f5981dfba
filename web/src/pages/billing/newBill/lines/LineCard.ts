import { styled } from '@mui/material/styles';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';

const { white, border, tan, brown, muted } = THEME_COLOURS;

/** The columns that the header and every line share on a wide screen. */
export const LINE_COLUMNS = 'minmax(0, 1fr) 84px 120px 92px 100px 40px';

/** One style sheet for a whole line: with `sx` on each cell a scan would spend most of its time making styles. */
export const LineCard = styled('li')(({ theme }) => ({
  listStyle: 'none',
  minWidth: 0,
  overflow: 'hidden',
  border: `1px solid ${border}`,
  borderRadius: theme.shape.borderRadius,
  backgroundColor: white,
  // Scrolled into view, a line clears the phone's pay bar, or the scan row of a wide screen.
  scrollMargin: '0 0 16px',
  '&[aria-current="true"]': { borderColor: tan, backgroundColor: '#FFFAF3', boxShadow: `inset 4px 0 0 ${tan}` },

  '& .grid': {
    display: 'grid',
    gridTemplateColumns: 'auto minmax(0, 1fr) auto',
    gridTemplateAreas: '"item item amount" "qty discount remove" "chips chips chips"',
    alignItems: 'center',
    gap: '4px 8px',
    padding: '10px 12px 10px 14px',
  },
  '& .item': { gridArea: 'item', overflowWrap: 'anywhere', lineHeight: 1.35 },
  '& .detail': {
    display: 'flex',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: '2px 6px',
    marginTop: 2,
    color: muted,
    fontSize: 13,
    '& strong': { color: theme.palette.text.primary },
  },
  '& .tag': { padding: '1px 6px', borderRadius: 6, fontSize: 11, fontWeight: 600, whiteSpace: 'nowrap' },
  '& .mrp': { gridArea: 'mrp', ...TABULAR, color: muted, fontSize: 14, textAlign: 'right' },
  '& .qty': {
    gridArea: 'qty',
    justifySelf: 'center',
    display: 'flex',
    alignItems: 'center',
    border: `1px solid ${border}`,
    borderRadius: 24,
    backgroundColor: white,
    '& output': { ...TABULAR, minWidth: 28, fontWeight: 700, textAlign: 'center' },
  },
  '& .discount': { gridArea: 'discount', justifySelf: 'start', ...TABULAR, color: muted, fontWeight: 500 },
  '& .discount.given': { color: brown, fontWeight: 700, whiteSpace: 'nowrap' },
  '& .amount': { gridArea: 'amount', alignSelf: 'start', ...TABULAR, textAlign: 'right' },
  '& .remove': { gridArea: 'remove', justifySelf: 'end' },
  '& .chips': { gridArea: 'chips', display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
  // A finger gets its 44 px around the chip, which keeps the line low enough for several to fit a phone.
  '@media (pointer: coarse)': {
    '& .chips': { gap: '12px 6px', paddingTop: 4 },
    '& .MuiChip-clickable': { minHeight: 32, paddingInline: 4, '&::after': { content: '""', position: 'absolute', inset: '-6px 0' } },
  },

  [theme.breakpoints.up('md')]: {
    scrollMargin: '80px 0 16px',
    '& .grid': {
      gridTemplateColumns: LINE_COLUMNS,
      gridTemplateAreas: '"item mrp qty discount amount remove" "chips chips chips chips chips chips"',
      gap: '6px 0',
      paddingRight: 4,
    },
    '& .discount': { justifySelf: 'end', marginRight: -5 },
    '& .amount': { alignSelf: 'center' },
  },
}));
