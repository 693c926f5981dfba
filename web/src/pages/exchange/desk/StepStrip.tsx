/*
 * Shows the progress through the desk's steps as numbered badges joined by lines, and gives a step
 * its heading. The strip follows from the step it is passed and the width of the screen, while the
 * heading acts once, on mounting, to give the keyboard a starting point.
 */
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { Fragment, useEffect, useRef } from 'react';
import { useT } from '#platform/messages.ts';
import { useIsWideScreen } from '#ui/screen.ts';
import { THEME_COLOURS } from '#ui/theme.ts';

/**
 * The order carries meaning: it gives each badge its number and decides which steps count as past.
 * On a wide screen the last entry is cut off, so settling has to stay at the end.
 */
const STEPS = ['find', 'return', 'take', 'pay'] as const;
export type DeskStep = (typeof STEPS)[number];

export const NUMBER_BADGE = {
  display: 'grid',
  placeItems: 'center',
  flex: 'none',
  width: 30,
  height: 30,
  borderRadius: '50%',
  border: 1,
  borderColor: 'divider',
  fontSize: 14,
  fontWeight: 700,
} as const;
export const FILLED_BADGE = { bgcolor: 'primary.main', borderColor: 'primary.main', color: 'primary.contrastText' };

/** A wide screen has no step for settling: its summary stands beside the others. */
export function StepStrip({ step }: { step: DeskStep }) {
  const t = useT();
  const wide = useIsWideScreen();
  const steps = wide ? STEPS.slice(0, -1) : STEPS;
  // For the return step this is 1, announced as step 2 of 3 on a wide screen and 2 of 4 on others.
  // Badges before it get the chip fill.
  const at = steps.indexOf(step);
  return (
    <Box
      role="group"
      aria-label={t('exchange.stepOf', { n: at + 1, total: steps.length })}
      sx={{ display: 'flex', alignItems: 'center', gap: 1, mb: 2 }}
    >
      {steps.map((name, index) => (
        <Fragment key={name}>
          {index > 0 && <Box sx={{ flex: '0 1 28px', borderTop: 1, borderColor: 'divider' }} />}
          <Box sx={[NUMBER_BADGE, index === at && FILLED_BADGE, index < at && { bgcolor: THEME_COLOURS.chipFill }]}>
            {index + 1}
          </Box>
          {(wide || index === at) && (
            <Typography variant="body2" color={index === at ? undefined : 'textSecondary'} sx={{ fontWeight: 600 }}>
              {t(`exchange.step.${name}`)}
            </Typography>
          )}
        </Fragment>
      ))}
    </Box>
  );
}

/** Where a step has no field, Tab begins here, and not somewhere in the menu. */
export function StepTitle({ children }: { children: string }) {
  const title = useRef<HTMLHeadingElement>(null);
  useEffect(() => {
    // Focus moves only if it rests on the body, so a field that took it on mounting keeps it. The
    // tabIndex of -1 lets code focus the heading without making it a Tab stop.
    if (document.activeElement === document.body) title.current?.focus({ preventScroll: true });
  }, []);
  return (
    <Typography ref={title} variant="h6" component="h2" tabIndex={-1} sx={{ outline: 0 }}>
      {children}
    </Typography>
  );
}
