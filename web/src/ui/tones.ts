import { THEME_COLOURS } from './theme.ts';

export const TONE_COLOURS = {
  success: THEME_COLOURS.sizeIn,
  error: { bg: '#FBE6E0', fg: THEME_COLOURS.alert },
  warning: THEME_COLOURS.sizeLow,
  accent: { bg: THEME_COLOURS.chipFill, fg: THEME_COLOURS.text },
  info: { bg: '#E6EEF8', fg: '#1F4E8C' },
  default: THEME_COLOURS.sizeOut,
} as const;

export type Tone = keyof typeof TONE_COLOURS;
