import BackspaceOutlinedIcon from '@mui/icons-material/BackspaceOutlined';
import CheckIcon from '@mui/icons-material/Check';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { unlessScanned, useTakeScans } from './scans.ts';

interface Props {
  /** The fewest digits that can be confirmed. */
  length?: number;
  maxLength?: number;
  /** The PIN's length when it is known: the pad then submits by itself. */
  exact?: number | null;
  onSubmit: (pin: string) => unknown;
  error?: string | null;
  busy?: boolean;
  title?: ReactNode;
}

/** The whole pad must show on a small phone, also in a dialog. */
const KEY = { width: 72, height: 60, fontSize: 24, '@media (max-height: 700px)': { height: 44 } };
const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;

export function PinPad({ length = 4, maxLength = 6, exact, onSubmit, error, busy = false, title }: Props) {
  const t = useT();
  const known = exact != null && exact >= 4 && exact <= 6 ? exact : null;
  const fewest = known ?? length;
  const [digits, setDigits] = useState('');
  const [shownError, setShownError] = useState(error);
  if (error !== shownError) {
    setShownError(error);
    if (error) setDigits('');
  }

  const most = known ?? maxLength;

  /** Answers the PIN when this digit completes it. */
  function append(digit: string): string | null {
    if (digits.length >= most) return null;
    const next = digits + digit;
    setDigits(next);
    return next.length === known ? next : null;
  }
  const removeLast = () => setDigits(digits.slice(0, -1));
  const canSubmit = digits.length >= fewest;

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // Ctrl+0 resets the page's zoom, and is no digit.
    if (busy || event.ctrlKey || event.metaKey || event.altKey || isTextField(event.target)) return;
    if (/^\d$/.test(event.key)) {
      const pin = append(event.key);
      if (pin) unlessScanned(() => onSubmit(pin));
    } else if (event.key === 'Backspace') removeLast();
    else if (event.key === 'Enter' && canSubmit) {
      // Enter would also press the keypad key that was clicked last.
      event.preventDefault();
      onSubmit(digits);
    }
  });
  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);

  // No attempt is spent on a pair's code, but a PIN typed as fast as one counts.
  const pad = useRef<HTMLDivElement>(null);
  useTakeScans(pad, (code) => {
    if (busy) return false;
    setDigits('');
    return /^\d+$/.test(code) && code.length >= fewest && code.length <= most && void onSubmit(code);
  });

  const digitKey = (digit: string) => (
    <Button
      key={digit}
      variant="outlined"
      disabled={busy}
      onClick={() => {
        const pin = append(digit);
        if (pin) onSubmit(pin);
      }}
      sx={{ ...KEY, borderColor: 'divider', color: 'text.primary' }}
    >
      {digit}
    </Button>
  );

  return (
    <Stack ref={pad} spacing={2} sx={{ alignItems: 'center' }}>
      {title && (
        <Typography component="div" sx={{ fontWeight: 600, textAlign: 'center' }}>
          {title}
        </Typography>
      )}
      <Box role="img" aria-label={t('common.pin')} sx={{ display: 'flex', gap: 1.5, py: 0.5 }}>
        {Array.from({ length: Math.max(fewest, digits.length) }, (_, index) => (
          <Box
            key={index}
            sx={{
              width: 16,
              height: 16,
              borderRadius: '50%',
              border: 2,
              borderColor: 'primary.main',
              bgcolor: index < digits.length ? 'primary.main' : 'transparent',
            }}
          />
        ))}
      </Box>
      {error && (
        <Typography role="alert" variant="body2" color="error" sx={{ textAlign: 'center' }}>
          {error}
        </Typography>
      )}
      <Box sx={{ display: 'grid', gridTemplateColumns: 'repeat(3, 72px)', gap: 1 }}>
        {Array.from('123456789', digitKey)}
        <Button aria-label={t('common.backspace')} disabled={busy} onClick={removeLast} sx={KEY}>
          <BackspaceOutlinedIcon />
        </Button>
        {digitKey('0')}
        <Button
          variant="contained"
          aria-label={t('common.confirm')}
          disabled={busy || !canSubmit}
          onClick={() => onSubmit(digits)}
          sx={KEY}
        >
          <CheckIcon />
        </Button>
      </Box>
    </Stack>
  );
}
