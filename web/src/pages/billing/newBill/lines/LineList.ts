import { styled } from '@mui/material/styles';
import { APP_THEME, FOCUS_RING, TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { TONE_COLOURS } from '#ui/tones.ts';
import { KEEPS_SCAN_FIELD } from '../columns.ts';
import { iconImage } from '../iconImage.ts';

const { white, border, tan, brown, muted, text, chipFill } = THEME_COLOURS;

/** The columns that the header and every line share on a wide screen. An amount of a lakh takes more room. */
export const LINE_COLUMNS = 'minmax(0, 1fr) 84px 120px 92px minmax(100px, max-content) 40px';

/** Just past the widths at which the side column and then the drawer come in, the figures leave the name no room. */
const CRAMPED = '@media (min-width: 900px) and (max-width: 999.95px), (min-width: 1200px) and (max-width: 1299.95px)';

const CENTRED = { display: 'inline-flex', alignItems: 'center', justifyContent: 'center' } as const;

const TONES = Object.fromEntries(
  Object.entries(TONE_COLOURS).map(([tone, { bg, fg }]) => [
    `& .${tone}.${tone}`,
    { backgroundColor: bg, color: fg, borderColor: 'transparent' },
  ]),
);

/**
 * One style sheet for all the lines of a bill, which are plain elements. Other screens should use the kit's buttons
 * and chips; here those were most of the time between a scan and its line on a slow counter.
 */
export const LineList = styled('ul')({
  margin: 0,
  padding: 0,
  listStyle: 'none',
  '&[aria-busy="true"]': { opacity: 0.4 },

  '& > li': {
    contain: 'layout style',
    '& + li': { marginTop: 8 },
    border: `1px solid ${border}`,
    borderRadius: APP_THEME.shape.borderRadius,
    backgroundColor: white,
    '&[aria-current="true"]': { borderColor: tan, backgroundColor: '#FFFAF3', boxShadow: `inset 4px 0 0 ${tan}` },
  },
  '& .grid': {
    display: 'grid',
    gridTemplateColumns: 'auto minmax(0, 1fr) auto',
    gridTemplateAreas: '"item item amount" "qty discount remove" "chips chips chips"',
    alignItems: 'center',
    gap: '6px 8px',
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
    '& strong': { color: text },
  },
  '& .tag': { padding: '1px 6px', borderRadius: 6, fontSize: 11, fontWeight: 600, whiteSpace: 'nowrap' },
  '& .mrp': { gridArea: 'mrp', ...TABULAR, color: muted, fontSize: 14, textAlign: 'right' },
  '& .qty': { gridArea: 'qty', justifySelf: 'center', ...CENTRED, border: `1px solid ${border}`, borderRadius: 24 },
  '& output': { ...TABULAR, minWidth: 28, fontWeight: 700, textAlign: 'center' },
  '& .amount': { gridArea: 'amount', alignSelf: 'start', ...TABULAR, textAlign: 'right' },
  '& .chips': { gridArea: 'chips', display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 6 },
  '& .hint': {
    display: 'flex',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 8,
    '& button': { flexShrink: 0 },
    padding: '4px 8px 4px 14px',
    borderRadius: '0 0 9px 9px',
    fontSize: 13,
  },

  '& button': {
    ...CENTRED,
    minHeight: 32,
    padding: '0 8px',
    border: 0,
    borderRadius: 16,
    background: 'none',
    color: 'inherit',
    font: 'inherit',
    fontSize: 13,
    fontWeight: 600,
    cursor: 'pointer',
    '&:hover': { backgroundColor: chipFill },
    '&:focus-visible': FOCUS_RING,
  },
  '& .icon': { width: 32, padding: 0, backgroundPosition: 'center', backgroundSize: 20 },
  '& .less': iconImage('less', muted),
  '& .more': iconImage('more', muted),
  '& .remove': { gridArea: 'remove', justifySelf: 'end', ...iconImage('remove', muted) },
  '& .discount': { gridArea: 'discount', justifySelf: 'start', ...TABULAR, color: muted, fontWeight: 500 },
  '& .discount.given': { color: brown, fontWeight: 700, whiteSpace: 'nowrap' },
  '& .chip': {
    ...CENTRED,
    minHeight: 24,
    padding: '0 9px',
    border: `1px solid ${border}`,
    borderRadius: 16,
    fontSize: 12.5,
    fontWeight: 500,
    '&.offer, &.salesman': { paddingLeft: 26, backgroundPosition: '6px center', backgroundSize: 16 },
    '&.offer': iconImage('offer', TONE_COLOURS.success.fg),
    '&.salesman': iconImage('salesman', text),
    '&.filled': { borderColor: brown, backgroundColor: brown, color: white },
  },
  ...TONES,

  '@media (pointer: coarse)': {
    '& button': { minWidth: 44, minHeight: 44 },
    '& .qty .icon': { borderRadius: 22 },
    // A finger gets its 44 px around the chip, which keeps the line low enough for several to fit a phone.
    '& .chips': { gap: '12px 6px' },
    '& .chip': {
      position: 'relative',
      minHeight: 32,
      paddingInline: 12,
      '&.offer, &.salesman': { paddingLeft: 29, backgroundPositionX: 9 },
      '&::after': { content: '""', position: 'absolute', inset: '-7px 0' },
    },
  },

  // Scrolled into view, a line and its buttons stay clear of the scan field above them.
  [KEEPS_SCAN_FIELD]: { '& > li, & button': { scrollMarginTop: 76 } },

  [APP_THEME.breakpoints.up('md')]: {
    '& .grid': {
      gridTemplateColumns: LINE_COLUMNS,
      gridTemplateAreas: '"item mrp qty discount amount remove" "chips chips chips chips chips chips"',
      columnGap: 0,
      paddingRight: 4,
    },
    '& .discount': { justifySelf: 'end', marginRight: -8 },
    '& .amount': { alignSelf: 'center', paddingLeft: 10 },
  },
  [CRAMPED]: {
    '& .grid': {
      gridTemplateAreas:
        '"item item item item item item" ". mrp qty discount amount remove" "chips chips chips chips chips chips"',
    },
  },
});
