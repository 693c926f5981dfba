/*
 * Offers to install the application, and shows nothing while the install state is 'NONE'. In the
 * state 'IOS' a press opens a dialog with written steps, and otherwise it calls promptInstall. The
 * button pulses until a key is pressed anywhere in the window: that sets data-typing, which a
 * selector in ACCENT answers by stopping the animation.
 */
import InstallMobileIcon from '@mui/icons-material/InstallMobile';
import IosShareIcon from '@mui/icons-material/IosShare';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import { useEffect, useState } from 'react';
import { promptInstall, useInstallState } from '#platform/install.ts';
import { useT } from '#platform/messages.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { IconAction } from '#ui/IconAction.tsx';

/**
 * The pulse is a shape behind the button that reaches 8 pixels beyond it. It grows from 0.75 to
 * full size and has faded out at 70% of the 2 seconds, so it moves for 1.4 seconds and stays
 * unseen for 0.6.
 */
const ACCENT = {
  flexShrink: 0,
  mx: 0.5,
  bgcolor: 'secondary.main',
  color: 'secondary.contrastText',
  '&:hover': { bgcolor: 'secondary.dark' },
  // Only scale and opacity move. An animated shadow would have the page painted sixty times a second, all day.
  '@keyframes mirvoInstallPulse': { '0%': { scale: '0.75', opacity: 0.8 }, '70%, 100%': { scale: '1', opacity: 0 } },
  '&::before': {
    content: '""',
    position: 'absolute',
    inset: -8,
    zIndex: -1,
    borderRadius: 'inherit',
    bgcolor: 'secondary.main',
    pointerEvents: 'none',
    opacity: 0,
    animation: 'mirvoInstallPulse 2s ease-out infinite',
    '@media (prefers-reduced-motion: reduce)': { animation: 'none' },
  },
  '&[data-typing="true"]::before': { animation: 'none' },
};

/**
 * Counted from the last key: with keys at 0, 0.5 and 1.5 seconds, the pulse comes back at 3.5.
 */
const TYPING_PAUSE_MS = 2000;

/** Any running animation adds to the work of each frame, so the pulse rests while a cashier scans. */
function useIsTyping(watched: boolean): boolean {
  const [typing, setTyping] = useState(false);
  useEffect(() => {
    // While there is no button to show, the window gets no listener.
    if (!watched) return;
    let timer = 0;
    function onKey() {
      // Setting true again changes nothing; what each further key does is to put off the timer's
      // end.
      setTyping(true);
      clearTimeout(timer);
      timer = window.setTimeout(() => setTyping(false), TYPING_PAUSE_MS);
    }
    window.addEventListener('keydown', onKey);
    return () => window.removeEventListener('keydown', onKey);
  }, [watched]);
  return typing;
}

/** Safari has no install prompt, so the person is told the steps. */
function IosInstallHelp({ onClose }: { onClose: () => void }) {
  const t = useT();
  return (
    <AppDialog title={t('nav.installTitle')} maxWidth="xs" compact onClose={onClose}>
      <Box component="ol" sx={{ m: 0, pl: 3, display: 'grid', gap: 1.5 }}>
        <li>
          {t('nav.installIos1')} <IosShareIcon fontSize="small" sx={{ verticalAlign: 'text-bottom' }} />
        </li>
        <li>{t('nav.installIos2')}</li>
        <li>{t('nav.installIos3')}</li>
      </Box>
    </AppDialog>
  );
}

export function InstallButton({ compact }: { compact: boolean }) {
  const t = useT();
  const state = useInstallState();
  const [helpOpen, setHelpOpen] = useState(false);
  // Stands above the early return because React needs the same hooks in the same order at every
  // render.
  const typing = useIsTyping(state !== 'NONE');
  if (state === 'NONE') return null;

  const install = () => (state === 'IOS' ? setHelpOpen(true) : void promptInstall());
  return (
    <>
      {compact ? (
        <IconAction
          label={t('nav.installApp')}
          icon={InstallMobileIcon}
          data-typing={typing}
          onClick={install}
          sx={ACCENT}
        />
      ) : (
        <Button startIcon={<InstallMobileIcon />} data-typing={typing} onClick={install} sx={{ ...ACCENT, px: 1.75 }}>
          {t('nav.installApp')}
        </Button>
      )}
      {helpOpen && <IosInstallHelp onClose={() => setHelpOpen(false)} />}
    </>
  );
}
