import { styled } from '@mui/material/styles';
import { APP_THEME } from '#ui/theme.ts';

// What every scan draws is styled by plain objects. A function of the theme would be run and serialised each time.

export const Columns = styled('div')({
  // Room for the pay bar, which lies over the foot of a phone's screen.
  paddingBottom: 96,
  [APP_THEME.breakpoints.up('md')]: {
    display: 'flex',
    alignItems: 'flex-start',
    gap: 16,
    paddingBottom: 0,
    // Saves work in each frame. A phone needs the anchor: its fields stand below lines that may grow.
    overflowAnchor: 'none',
  },
});

/** Plain flow, since the browser takes twice as long to paint a long bill that stands in a grid. */
export const MainColumn = styled('div')({ flex: 1, minWidth: 0, '& > * + *': { marginTop: 12 } });

const Stacked = styled('div')({
  display: 'grid',
  gridTemplateColumns: 'minmax(0, 1fr)',
  gap: 12,
  '& > .MuiAlert-root': { margin: 0 },
});

/** As long as the bill, and at least down to the foot of the window, where Pay keeps its place whatever comes above it. */
export const SideColumn = styled(Stacked)({
  marginTop: 12,
  [APP_THEME.breakpoints.up('md')]: {
    flex: '0 0 360px',
    alignSelf: 'stretch',
    gridTemplateRows: '1fr auto',
    // With the page's heading, it just fits into the window.
    minHeight: 'calc(100vh - 164px)',
    marginTop: 0,
  },
  [APP_THEME.breakpoints.up('lg')]: { flexBasis: 400 },
});

/** Customer and totals stay in view however long the bill grows, and scroll by themselves where Pay leaves them no room. */
export const SideCards = styled(Stacked)({
  [APP_THEME.breakpoints.up('md')]: {
    position: 'sticky',
    top: 76,
    maxHeight: 'calc(100vh - 174px)',
    overflowY: 'auto',
    scrollbarWidth: 'thin',
  },
});

/** Wherever there is a mouse, and so a keyboard. A phone has no room for it. */
export const KEEPS_SCAN_FIELD = '@media (min-width: 900px), (pointer: fine)';

/** So does the scan field: the browser would otherwise scroll up to it for every scan of a long bill. */
export const ScanArea = styled('div')({
  '& > .MuiAlert-root': { marginTop: 12 },
  [KEEPS_SCAN_FIELD]: {
    position: 'sticky',
    top: 60,
    zIndex: 1,
    margin: '-16px 0 -8px',
    padding: '16px 0 8px',
    backgroundColor: APP_THEME.palette.background.default,
  },
});

/** In a low window, Pay and what stands in its way lie over the totals rather than below the fold. */
export const SideFoot = styled(Stacked)({
  [APP_THEME.breakpoints.up('md')]: {
    position: 'sticky',
    bottom: 0,
    zIndex: 1,
    gap: 8,
    // Down to the edge of the page, past its padding.
    marginBlock: '-8px -24px',
    paddingBlock: 8,
    backgroundColor: APP_THEME.palette.background.default,
  },
});
