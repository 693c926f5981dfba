import Box from '@mui/material/Box';
import { joinParts } from '#ui/format.ts';
import { THEME_COLOURS } from '#ui/theme.ts';

export interface Fill {
  bgcolor: string;
  color: string;
}

interface Share {
  weight: number;
  fill: Fill;
  /** Names the share and its figure, for whoever cannot tell it by its colour. */
  label: string;
  /** Written inside the share, where there is room. */
  text: string | false;
}

/** A whole, split into its shares. Those of no weight are left out. */
export function ShareBar({ shares, height }: { shares: readonly Share[]; height: number }) {
  const shown = shares.filter(({ weight }) => weight > 0);
  const label = joinParts(...shown.map((share) => share.label));
  const bar = {
    display: 'flex',
    gap: '2px',
    height,
    minWidth: 140,
    borderRadius: `${height / 2}px`,
    overflow: 'hidden',
  };
  if (shown.length === 0) return <Box sx={{ ...bar, bgcolor: THEME_COLOURS.sizeOut.bg }} />;
  return (
    <Box role="img" aria-label={label} title={label} sx={bar}>
      {shown.map(({ weight, fill, text }) => (
        <Box
          key={fill.bgcolor}
          style={{ flex: `${weight} 0 6px` }}
          sx={{ ...fill, display: 'grid', placeItems: 'center', fontSize: 12, fontWeight: 700 }}
        >
          {text}
        </Box>
      ))}
    </Box>
  );
}

export function LegendLabel({ fill, label }: { fill: Fill; label: string }) {
  return (
    <Box component="span" sx={{ display: 'inline-flex', alignItems: 'center', gap: 0.75, fontSize: 14 }}>
      <Box component="span" sx={{ flex: 'none', width: 14, height: 14, borderRadius: '3px', bgcolor: fill.bgcolor }} />
      {label}
    </Box>
  );
}
