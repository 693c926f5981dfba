import Box from '@mui/material/Box';
import Paper from '@mui/material/Paper';
import { useEffect, useRef, useState } from 'react';
import type { StoreApi } from 'zustand';
import { useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';

/** A quicker answer shows the pair itself, and nothing is drawn for it before. */
const UNNOTICED_MS = 100;

/** Stands where the pairs will: a cashier who sees nothing happen scans the same pair again. */
export function CodesOnTheWay({ codes }: { codes: StoreApi<string[]> }) {
  const t = useT();
  const [shown, setShown] = useState<string[]>([]);
  useEffect(() => {
    let timer: number | undefined;
    const stop = codes.subscribe((waiting, before) => {
      if (waiting.length < before.length) setShown((now) => (now.length > 0 ? waiting : now));
      clearTimeout(timer);
      if (waiting.length > 0) timer = window.setTimeout(() => setShown(waiting), UNNOTICED_MS);
    });
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, [codes]);

  const list = useRef<HTMLDivElement>(null);
  useEffect(() => {
    list.current?.scrollIntoView({ block: 'nearest' });
  }, [shown]);

  if (shown.length === 0) return null;
  return (
    <Box ref={list} role="status" sx={{ scrollMarginBottom: { xs: 160, md: 0 } }}>
      {shown.map((code, index) => (
        <Paper key={index} variant="outlined" sx={{ mb: 1, px: 1.75, py: 1.25, color: 'text.secondary' }}>
          {joinParts(code, t('common.loading'))}
        </Paper>
      ))}
    </Box>
  );
}
