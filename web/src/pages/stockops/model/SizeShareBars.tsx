/*
 * Draws one bar per size, child sizes first, with its share above and the size below. Heights are
 * relative to the largest share, not to the whole.
 */
import { compareSizesChildFirst } from '@mirvo/domain/reports.ts';
import Box from '@mui/material/Box';
import { pairsText, sizeLabel } from '#topics/footwear/labels.ts';
import { TABULAR, THEME_COLOURS } from '#ui/theme.ts';
import { formatBpOneDecimal } from '../kit/texts.ts';

/**
 * Bar height in pixels for the largest share; the rest of the 120 pixel column is room for the two
 * texts.
 */
const TALLEST_PX = 70;

export function SizeShareBars({ shares, sold }: { shares: Record<string, number>; sold?: Record<string, number> }) {
  // The 1 prevents a division by zero when all shares are 0. With a largest share of 2000, a share
  // of 1000 is drawn 35 pixels high, and one of 20 would get 0.7 but is raised to 3 so that it
  // stays visible.
  const largest = Math.max(1, ...Object.values(shares));
  // The row scrolls sideways when there are many sizes, and the tab index lets the keyboard reach
  // it to scroll. Where sold pairs are passed, a bar's tooltip gives them, with 0 for a size
  // missing there.
  return (
    <Box tabIndex={0} sx={{ ...TABULAR, display: 'flex', gap: '6px', overflowX: 'auto' }}>
      {Object.entries(shares)
        .toSorted(([a], [b]) => compareSizesChildFirst(a, b))
        .map(([size, share]) => (
          <Box
            key={size}
            sx={{
              display: 'grid',
              justifyItems: 'center',
              alignContent: 'end',
              flexShrink: 0,
              minWidth: 34,
              height: 120,
            }}
          >
            <span style={{ fontSize: 11 }}>{formatBpOneDecimal(share)}</span>
            <div
              title={sold && pairsText(sold[size] ?? 0)}
              style={{
                width: 26,
                height: Math.max(3, (share / largest) * TALLEST_PX),
                borderRadius: '4px 4px 0 0',
                background: THEME_COLOURS.tan,
              }}
            />
            <b>{sizeLabel(size)}</b>
          </Box>
        ))}
    </Box>
  );
}
