/*
 * Draws a cell's sizes as a row of chips, coloured by whether the count is above zero. Sizes at 0
 * stay visible here, while the text from `formatReportCell` leaves them out.
 */
import Box from '@mui/material/Box';
import { THEME_COLOURS } from '#ui/theme.ts';
import { sizeCounts } from './cells.ts';
import { reportSizeLabel } from './labels.ts';

const CHIPS = {
  display: 'flex',
  gap: 0.5,
  '& > span': {
    display: 'grid',
    minWidth: 30,
    px: 0.5,
    py: 0.25,
    borderRadius: 0.6,
    textAlign: 'center',
    fontSize: 12,
    lineHeight: 1.25,
  },
};

export function SizeCountChips({ sizes }: { sizes: unknown }) {
  const counts = sizeCounts(sizes);
  // A value that is no record also ends here, as `sizeCounts` gives an empty list for it.
  if (counts.length === 0) return '—';
  return (
    <Box sx={CHIPS}>
      {counts.map(([size, count]) => {
        const { bg, fg } = count > 0 ? THEME_COLOURS.sizeIn : THEME_COLOURS.sizeOut;
        return (
          <span key={size} style={{ background: bg, color: fg }}>
            <b>{reportSizeLabel(size)}</b> {count}
          </span>
        );
      })}
    </Box>
  );
}
