/*
 * Shows the outcome of a tax check as a chip. It has no third state, so callers pass ok === true
 * and a missing check reads as failed.
 */
import CheckCircleIcon from '@mui/icons-material/CheckCircle';
import ErrorIcon from '@mui/icons-material/Error';
import Box from '@mui/material/Box';
import { useT } from '#platform/messages.ts';
import { ToneChip } from '#ui/ToneChip.tsx';

export function TaxCheckChip({ ok }: { ok: boolean }) {
  const t = useT();
  return (
    <Box sx={{ mb: 2 }}>
      <ToneChip
        size="medium"
        tone={ok ? 'success' : 'error'}
        icon={ok ? <CheckCircleIcon /> : <ErrorIcon />}
        label={t(ok ? 'reports.gst.checkOk' : 'reports.gst.checkBad')}
      />
    </Box>
  );
}
