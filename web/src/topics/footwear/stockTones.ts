import type { StockLevel } from '@mirvo/domain/footwear.ts';
import HeartBrokenOutlinedIcon from '@mui/icons-material/HeartBrokenOutlined';
import LocalOfferOutlinedIcon from '@mui/icons-material/LocalOfferOutlined';
import StorefrontOutlinedIcon from '@mui/icons-material/StorefrontOutlined';
import { THEME_COLOURS } from '#ui/theme.ts';
import { TONE_COLOURS } from '#ui/tones.ts';

/** Every stock quantity on screen is coloured from this one table. Each entry can be spread into `sx`. */
export const STOCK_TONES = {
  IN: { backgroundColor: THEME_COLOURS.sizeIn.bg, color: THEME_COLOURS.sizeIn.fg },
  LOW: { backgroundColor: THEME_COLOURS.sizeLow.bg, color: THEME_COLOURS.sizeLow.fg },
  OUT: { backgroundColor: THEME_COLOURS.sizeOut.bg, color: THEME_COLOURS.sizeOut.fg },
} satisfies Record<StockLevel, object>;

/** What asks for attention: damaged pairs, an old MRP, a broken size run. */
export const MARK_COLOUR = TONE_COLOURS.error.fg;
export const MARK_FILL = TONE_COLOURS.error.bg;

export const STOCK_MARKS = [
  { key: 'damaged', Icon: HeartBrokenOutlinedIcon, color: MARK_COLOUR },
  { key: 'seconds', Icon: LocalOfferOutlinedIcon, color: TONE_COLOURS.warning.fg },
  { key: 'display', Icon: StorefrontOutlinedIcon, color: TONE_COLOURS.info.fg },
] as const;
