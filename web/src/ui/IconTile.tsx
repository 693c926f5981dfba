import Box from '@mui/material/Box';
import type SvgIcon from '@mui/material/SvgIcon';
import { THEME_COLOURS } from './theme.ts';

const TILE = { display: 'grid', placeItems: 'center', flexShrink: 0, borderRadius: 1, bgcolor: THEME_COLOURS.chipFill };

/** An icon on a small tinted square, to lead a row or a card. */
export function IconTile({
  icon: Icon,
  size = 36,
  color = 'primary.main',
}: {
  icon: typeof SvgIcon;
  size?: number;
  color?: string;
}) {
  return (
    <Box component="span" sx={{ ...TILE, width: size, height: size, color }}>
      <Icon sx={{ fontSize: size * 0.58 }} />
    </Box>
  );
}
