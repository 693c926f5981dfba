/** Shades of white on the drawer's dark brown. */
export const DRAWER_INK = {
  text: 'rgba(255, 255, 255, 0.88)',
  faint: 'rgba(255, 255, 255, 0.68)',
  line: 'rgba(255, 255, 255, 0.14)',
  hover: 'rgba(255, 255, 255, 0.08)',
} as const;

/** A row of the drawer that can be pressed. */
export const drawerRow = (minHeight: number) =>
  ({
    width: '100%',
    minHeight,
    px: 1.5,
    py: 0.5,
    gap: 1.5,
    borderRadius: 0.8,
    justifyContent: 'flex-start',
    textAlign: 'start',
    fontFamily: 'inherit',
    overflowWrap: 'anywhere',
    '&:hover': { bgcolor: DRAWER_INK.hover },
    '@media (pointer: coarse)': { minHeight: 44 },
  }) as const;
