import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import type { CSSProperties, ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { MARK_COLOUR, MARK_FILL, STOCK_MARKS, STOCK_TONES } from './stockTones.ts';

const LEVELS = ['IN', 'LOW', 'OUT'] as const;
const SWATCH = {
  display: 'grid',
  placeItems: 'center',
  width: 16,
  height: 16,
  borderRadius: '4px',
  border: '1px solid rgba(0, 0, 0, 0.12)',
  fontSize: 11,
  fontWeight: 700,
  lineHeight: 1,
};

function LegendItem({ label, swatch, glyph }: { label: string; swatch: CSSProperties; glyph?: ReactNode }) {
  return (
    <Box sx={{ display: 'flex', alignItems: 'center', gap: 0.75 }}>
      <Box aria-hidden sx={SWATCH} style={swatch}>
        {glyph}
      </Box>
      <Typography variant="caption" color="textSecondary">
        {label}
      </Typography>
    </Box>
  );
}

export function StockLegend({ marks }: { marks?: boolean }) {
  const t = useT();
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 2, rowGap: 0.5 }}>
      {LEVELS.map((level) => (
        <LegendItem key={level} label={t(`footwear.status.${level}`)} swatch={STOCK_TONES[level]} />
      ))}
      {marks && (
        <>
          {STOCK_MARKS.map(({ key, Icon, color }) => (
            <LegendItem
              key={key}
              label={t(`footwear.marks.${key}`)}
              swatch={{ color }}
              glyph={<Icon fontSize="inherit" />}
            />
          ))}
          <LegendItem
            label={t('footwear.marks.oldMrp')}
            swatch={{ color: MARK_COLOUR, backgroundColor: MARK_FILL }}
            glyph="₹"
          />
        </>
      )}
    </Box>
  );
}
