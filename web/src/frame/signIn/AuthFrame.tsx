/*
 * Draws the shell around the screens that come before the application: a bar with the install
 * button and the language choice, the application's name and tagline, and a card that stacks
 * whatever the screen passes in. A screen puts its heading there, and its form if it has one.
 * Nothing here keeps state, and the form only hands a submit on, so checking and posting stay with
 * the caller.
 */
import AppBar from '@mui/material/AppBar';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { AppIcon } from '../AppIcon.tsx';
import { InstallButton } from '../InstallButton.tsx';
import { LanguageSelect } from './LanguageSelect.tsx';

/**
 * The ellipse is centred on the top edge, so only its lower half shows: 720 px to either side at
 * most and 360 px down.
 */
const GLOW = `radial-gradient(720px 360px at 50% 0, ${THEME_COLOURS.chipFill}, transparent)`;
/**
 * The select sits on the bar, so its text and arrow inherit the bar's colour. The doubled "&&"
 * makes the outline's rule specific enough to win over the input's own.
 */
const ON_BAR = {
  width: 132,
  '& .MuiInputBase-root, & .MuiSvgIcon-root': { color: 'inherit', bgcolor: 'transparent' },
  '&& .MuiOutlinedInput-notchedOutline': { borderColor: 'rgba(255, 255, 255, 0.45)' },
};

/** The frame of every screen that comes before the application. */
export function AuthFrame({ wide, children }: { wide?: boolean; children: ReactNode }) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  return (
    <Box sx={{ minHeight: '100dvh', display: 'flex', flexDirection: 'column' }}>
      <AppBar
        position="static"
        elevation={0}
        sx={{ flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: 1, height: 56, px: 2 }}
      >
        <InstallButton compact={narrow} />
        <LanguageSelect aria-label={t('common.language')} sx={ON_BAR} />
      </AppBar>
      <Stack
        component="main"
        sx={{ flexGrow: 1, alignItems: 'center', px: 2, py: { xs: 3, sm: 4 }, backgroundImage: GLOW }}
      >
        <Stack direction="row" spacing={1.5} sx={{ alignItems: 'center', mb: 3 }}>
          <AppIcon size={48} />
          <div>
            <Typography
              color="primary"
              sx={{ fontSize: 26, fontWeight: 800, lineHeight: 1.1, letterSpacing: '-0.02em' }}
            >
              {t('common.appName')}
            </Typography>
            <Typography variant="body2" color="textSecondary">
              {t('common.tagline')}
            </Typography>
          </div>
        </Stack>
        <Card
          sx={{
            width: '100%',
            maxWidth: wide ? 560 : 440,
            p: { xs: 2.5, sm: 3.5 },
            borderRadius: 1.6,
            boxShadow: '0 12px 32px -16px rgba(74, 42, 25, 0.25)',
          }}
        >
          <Stack useFlexGap spacing={2}>
            {children}
          </Stack>
        </Card>
      </Stack>
    </Box>
  );
}

/**
 * The title is the h1 of the screen, though it is drawn smaller. Without a sub no empty line is
 * left.
 */
export function AuthHeading({ title, sub }: { title: string; sub?: string }) {
  return (
    <Box sx={{ pb: 0.5 }}>
      <Typography variant="h5" component="h1" sx={{ fontSize: 22 }}>
        {title}
      </Typography>
      {sub && (
        <Typography color="textSecondary" sx={{ mt: 0.5 }}>
          {sub}
        </Typography>
      )}
    </Box>
  );
}

/** Fields under one another, where Enter presses the submit button. */
export function AuthForm({ onSubmit, children }: { onSubmit: () => unknown; children: ReactNode }) {
  // The browser's own check of required fields is off, so a submit reaches the caller even with
  // empty fields, and the caller shows its own messages.
  return (
    <Stack
      component="form"
      noValidate
      spacing={2}
      onSubmit={(event) => {
        // Otherwise the browser would send the form itself and load the page anew.
        event.preventDefault();
        onSubmit();
      }}
    >
      {children}
    </Stack>
  );
}
