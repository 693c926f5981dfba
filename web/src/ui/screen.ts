import useMediaQuery from '@mui/material/useMediaQuery';

/** The phone layout: below 600 px. */
export const NARROW_SCREEN = '@media (max-width: 599.95px)';

export const useIsNarrowScreen = () => useMediaQuery(NARROW_SCREEN, { noSsr: true });

/** Room for two panes: from 900 px. */
export const useIsWideScreen = () => useMediaQuery('(min-width: 900px)', { noSsr: true });
