import '@fontsource-variable/inter/index.css';
import '@fontsource-variable/noto-sans-bengali/index.css';
import '@fontsource-variable/noto-sans-devanagari/index.css';
import '@fontsource-variable/noto-sans-malayalam/index.css';
import '@fontsource-variable/noto-sans-tamil/index.css';
import { createTheme } from '@mui/material/styles';
import { isPartOf } from './names.ts';
import { NARROW_SCREEN } from './screen.ts';

export const THEME_COLOURS = {
  brown: '#6B3E26',
  brownDark: '#4A2A19',
  tan: '#D9893F',
  tanHover: '#C97B33',
  bg: '#FAF6F1',
  white: '#FFFFFF',
  text: '#2B1D14',
  muted: '#6E5A4C',
  border: '#E2D6CA',
  chipFill: '#F3E3D3',
  tableHead: '#F6EEE6',
  sizeIn: { bg: '#E3F1E4', fg: '#1B5E20' },
  sizeLow: { bg: '#FFE9B3', fg: '#5C3D00' },
  sizeOut: { bg: '#EEEEEE', fg: '#616161' },
  alert: '#8A2E1F',
  success: '#1B5E20',
  error: '#B3261E',
} as const;

/** Digits of equal width, so that figures line up under one another. */
export const TABULAR = { fontVariantNumeric: 'tabular-nums' } as const;

export const FOCUS_RING = { outline: `2px solid ${THEME_COLOURS.brown}`, outlineOffset: 2 } as const;

const { brown, brownDark, tan, tanHover, bg, white, text, muted, border, tableHead, success, error } = THEME_COLOURS;

/**
 * A phone draws no scroll bar, so a shade at the right edge tells that more columns lie beyond it.
 * The white layer moves with the content and covers the shade once the last column shows.
 */
export const SCROLL_SHADE = {
  [NARROW_SCREEN]: {
    background: [
      `linear-gradient(to left, ${white} 50%, transparent) right / 40px 100% no-repeat local`,
      'linear-gradient(to left, rgba(43, 29, 20, 0.24), transparent) right / 16px 100% no-repeat',
      white,
    ].join(', '),
  },
};

/** Columns stand closer on a phone, so that one more of them fits; the first and the last keep their margin. */
export const CELL_PADDING = {
  padding: '8px 12px',
  [NARROW_SCREEN]: {
    paddingInline: '6px',
    '&:not(* + *)': { paddingLeft: '12px' },
    '&:last-child': { paddingRight: '12px' },
  },
};

const GOES_AT_ONCE = { enter: 200, exit: 0 };

const TOUCH = '@media (pointer: coarse)';
/** Tamil and Malayalam run much wider than the other scripts: a field's hint is set smaller, and a choice wraps. */
export const WIDE_SCRIPT = ':is(:lang(ta), :lang(ml))';

/** For a chip whose text, perhaps an amount, must show to its end. */
export const WRAPPING_CHIP = { height: 'auto', minHeight: 24, '& .MuiChip-label': { whiteSpace: 'normal' } } as const;

const TOUCH_HEIGHT = { [TOUCH]: { minHeight: 44 } };

// The bundled fonts carry "Variable" in their names; an installed copy serves until they have loaded.
const FONTS = ['Inter', 'Noto Sans Devanagari', 'Noto Sans Bengali', 'Noto Sans Tamil', 'Noto Sans Malayalam']
  .map((name) => `"${name} Variable", "${name}"`)
  .join(', ');

export const APP_THEME = createTheme({
  palette: {
    primary: { main: brown, dark: brownDark, contrastText: white },
    secondary: { main: tan, dark: tanHover, contrastText: text },
    success: { main: success },
    error: { main: error },
    warning: { main: '#8A5300' },
    info: { main: '#1F4E8C' },
    background: { default: bg, paper: white },
    text: { primary: text, secondary: muted },
    action: { hover: 'rgba(107, 62, 38, 0.05)' },
    divider: border,
  },
  shape: { borderRadius: 10 },
  typography: {
    fontFamily: `${FONTS}, system-ui, -apple-system, "Segoe UI", Roboto, sans-serif`,
    h5: { fontWeight: 700 },
    h6: { fontWeight: 700 },
    subtitle2: { fontWeight: 600 },
    button: { textTransform: 'none', fontWeight: 600 },
  },
  components: {
    MuiAutocomplete: {
      defaultProps: {
        filterOptions: (options, { inputValue, getOptionLabel }) =>
          options.filter((option) => isPartOf(inputValue, [getOptionLabel(option)])),
      },
      styleOverrides: {
        paper: { border: `1px solid ${border}`, boxShadow: '0 4px 16px rgba(43, 29, 20, 0.16)' },
        // A list with nothing to press lies over the very field that a person goes to next.
        popper: { '&:not(:has([role=option]))': { pointerEvents: 'none' } },
      },
    },
    // The kit would pale the dark amber of the palette to a grey that warns nobody.
    MuiAlert: {
      styleOverrides: {
        root: {
          variants: [{ props: { severity: 'warning', variant: 'standard' }, style: { backgroundColor: '#FFF1CC' } }],
        },
      },
    },
    MuiAppBar: { styleOverrides: { root: { backgroundColor: brown } } },
    MuiButtonBase: {
      styleOverrides: { root: { '&.Mui-focusVisible': { outline: `2px solid ${tanHover}`, outlineOffset: 1 } } },
    },
    MuiButton: {
      defaultProps: { disableElevation: true },
      styleOverrides: { root: { minHeight: 40, lineHeight: 1.3, ...TOUCH_HEIGHT } },
    },
    MuiIconButton: { styleOverrides: { root: { [TOUCH]: { minHeight: 44, minWidth: 44 } } } },
    MuiToggleButton: { styleOverrides: { root: TOUCH_HEIGHT } },
    MuiTabs: { styleOverrides: { root: { minHeight: 44 } } },
    MuiTab: { styleOverrides: { root: { minHeight: 44, '&.Mui-focusVisible': { outlineOffset: -2 } } } },
    MuiChip: { styleOverrides: { root: { fontWeight: 500 }, clickable: TOUCH_HEIGHT } },
    MuiTextField: { defaultProps: { size: 'small', fullWidth: true } },
    MuiSelect: {
      defaultProps: { size: 'small' },
      styleOverrides: { select: { [`&${WIDE_SCRIPT}`]: { whiteSpace: 'normal' } } },
    },
    // A hint too long for its field ends in an ellipsis, not in half a letter.
    MuiInputBase: {
      styleOverrides: {
        input: {
          '&:placeholder-shown': { textOverflow: 'ellipsis' },
          [`&${WIDE_SCRIPT}::placeholder`]: { fontSize: 13.5 },
        },
      },
    },
    MuiInputLabel: {
      styleOverrides: {
        // All the other scripts run wider than English.
        root: { '&:not(:lang(en), .MuiInputLabel-shrink)': { fontSize: 14, lineHeight: '23px' } },
      },
    },
    MuiOutlinedInput: { styleOverrides: { root: { backgroundColor: white } } },
    MuiCard: { defaultProps: { variant: 'outlined' }, styleOverrides: { root: { borderColor: border } } },
    // What fades away would take the next key.
    MuiDialog: { defaultProps: { transitionDuration: GOES_AT_ONCE } },
    MuiPopover: { defaultProps: { transitionDuration: GOES_AT_ONCE } },
    MuiMenu: { defaultProps: { transitionDuration: GOES_AT_ONCE } },
    MuiDialogTitle: { styleOverrides: { root: { lineHeight: 1.3, overflowWrap: 'anywhere' } } },
    MuiDialogActions: { styleOverrides: { root: { padding: '12px 24px 16px', flexWrap: 'wrap', rowGap: 8 } } },
    MuiTableContainer: { styleOverrides: { root: SCROLL_SHADE } },
    MuiTableCell: {
      styleOverrides: {
        root: { borderColor: border },
        head: {
          fontWeight: 700,
          color: muted,
          backgroundColor: tableHead,
          [NARROW_SCREEN]: { fontSize: 12, lineHeight: 1.3 },
        },
        footer: { fontWeight: 700, fontSize: '0.875rem', color: text, backgroundColor: tableHead },
        sizeSmall: CELL_PADDING,
      },
    },
    MuiTypography: { defaultProps: { variantMapping: { subtitle1: 'p', subtitle2: 'p' } } },
  },
});

/** In place of the kit's baseline, whose inherited box sizing has the browser work out each element's style anew. */
export const PAGE_STYLES = {
  html: {
    WebkitFontSmoothing: 'antialiased',
    MozOsxFontSmoothing: 'grayscale',
    WebkitTextSizeAdjust: '100%',
    // A scroll bar that came and went with each dialog would wrap long lines anew, and lose the place at a page's end.
    overflowY: 'scroll',
    // A field reached by keyboard scrolls clear of the bars at the top and the foot of the page.
    scrollPadding: '72px 0 calc(var(--mirvo-tabbar, 0px) + 100px)',
  },
  '*': { boxSizing: 'border-box' },
  'strong, b': { fontWeight: 700 },
  // High contrast paints over the backgrounds that tell a button, where a dialog ends and what is chosen.
  '@media (forced-colors: active)': {
    '.MuiButton-root.MuiButton-contained, .MuiDialog-root .MuiDialog-paper': {
      outline: '1px solid',
      outlineOffset: -1,
    },
    ':is([aria-selected="true"], [aria-pressed="true"], [aria-current]:not([aria-current="false"]))': {
      outline: '2px solid Highlight',
      outlineOffset: -2,
    },
  },
  body: {
    margin: 0,
    ...APP_THEME.typography.body1,
    color: text,
    backgroundColor: bg,
    '@media print': { backgroundColor: white },
  },
} as const;
