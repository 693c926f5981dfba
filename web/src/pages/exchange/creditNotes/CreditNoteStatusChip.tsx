import type { CreditNoteRow } from '@mirvo/domain/api/creditNotes.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import Box from '@mui/material/Box';
import { useT } from '#platform/messages.ts';
import { ToneChip } from '#ui/ToneChip.tsx';

const USES = [
  { field: 'usedOnExchange', text: 'exchange.cn.usedChip', tone: 'default' },
  { field: 'udhaarAdjusted', text: 'exchange.cn.udhaarChip', tone: 'default' },
  { field: 'refundAmount', text: 'exchange.cn.refundChip', tone: 'warning' },
  { field: 'balanceAmount', text: 'exchange.cn.balanceChip', tone: 'success' },
] as const;

/** Where the credit went. */
export function CreditNoteStatusChip({ note }: { note: CreditNoteRow }) {
  const t = useT();
  if (note.status === 'CANCELLED') return <ToneChip tone="error" label={t('exchange.cn.cancelled')} />;
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.5 }}>
      {USES.filter(({ field }) => note[field] > 0).map(({ field, text, tone }) => (
        <ToneChip key={field} tone={tone} label={t(text, { amount: formatRupees(note[field], 0) })} />
      ))}
    </Box>
  );
}
