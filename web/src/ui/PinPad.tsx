import { toLatinDigits } from '@mirvo/domain/text.ts';
import BackspaceOutlinedIcon from '@mui/icons-material/BackspaceOutlined';
import CheckIcon from '@mui/icons-material/Check';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useTakeScans } from '#hands/codeTakers.ts';
import { unlessScanned } from '#hands/scans.ts';
import { stopTypist, useTypeAhead } from '#hands/typeAhead.ts';
import { useT } from '#platform/messages.ts';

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

/** The whole pad must fit a small phone, also in a dialog. */
const KEY = { width: 72, height: 60, fontSize: 24, '@media (max-height: 700px)': { height: 44 } };
const isTextField = (target: EventTarget | null) =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;

export function PinPad({ length = 4, maxLength = 6, exact, onSubmit, error, busy = false, title }: Props) {
  const t = useT();
  const known = exact != null && exact >= 4 && exact <= 6 ? exact : null;
  const fewest = known ?? length;
  const [digits, setDigits] = useState('');
  const [scanned, setScanned] = useState(false);
  const [shownError, setShownError] = useState(error);
  if (error !== shownError) {
    setShownError(error);
    if (error) setDigits('');
  }

  const most = known ?? maxLength;

  function append(digit: string, onceSure = (submit: () => void) => submit()) {
    if (digits.length >= most) return;
    const next = digits + digit;
    setDigits(next);
    setScanned(false);
    if (next.length === known) onceSure(() => onSubmit(next));
  }
  const removeLast = () => setDigits(digits.slice(0, -1));
  const canSubmit = digits.length >= fewest;

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    // Ctrl+0 resets the page's zoom, and is no digit.
    if (busy || event.ctrlKey || event.metaKey || event.altKey || isTextField(event.target)) return;
    const key = toLatinDigits(event.key);
    if (/^\d$/.test(key)) {
      event.preventDefault();
      append(key, unlessScanned);
    } else if (event.key === 'Backspace') {
      event.preventDefault();
      removeLast();
    } else if (event.key === 'Enter' && canSubmit) {
      // Enter would also press the keypad key that was clicked last.
      event.preventDefault();
      onSubmit(digits);
    } else if (digits && /^\S$/.test(key)) {
      // A slip of the finger, and the digits go on.
      event.preventDefault();
    }
  });
  // The first digit may come with the pad.
  useLayoutEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listener);
    return () => window.removeEventListener('keydown', listener);
  }, []);

  // No attempt is spent on a pair's code, but a PIN typed as fast as one counts. The lock shows no toasts.
  const pad = useRef<HTMLDivElement>(null);
  useTakeScans(pad, (code) => {
    const isPin = /^\d+$/.test(code) && code.length >= fewest && code.length <= most;
    setDigits('');
    setScanned(!isPin);
    if (isPin && !busy) onSubmit(code);
  });
  const problem = scanned ? t('common.scanNotTaken') : error;
  // What is typed after the PIN is for what that opens.
  useTypeAhead(busy ? 'save' : digits.length === known && 'answer', pad);
  // Under a long explanation in a dialog on a small phone, the last row of keys would lie out of sight.
  useEffect(() => {
    pad.current?.scrollIntoView({ block: 'nearest' });
  }, [problem]);
  useLayoutEffect(() => {
    if (error) stopTypist();
  }, [error]);

  const digitKey = (digit: string) => (
    <Button
      key={digit}
      variant="outlined"
      disabled={busy}
      onClick={() => append(digit)}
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
      {/* The keys stay where the next finger comes down. */}
      <Box sx={{ minHeight: 20 }}>
        {problem && (
          <Typography role="alert" variant="body2" color="error" sx={{ textAlign: 'center' }}>
            {problem}
          </Typography>
        )}
      </Box>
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
