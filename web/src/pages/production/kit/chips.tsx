import { formatRupees } from '@mirvo/domain/money.ts';
import type { JobWorkStatus, ProductionOrderStatus } from '@mirvo/domain/production.ts';
import Box from '@mui/material/Box';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { translateCodeOrRaw } from '#ui/codeLabels.ts';
import { THEME_COLOURS } from '#ui/theme.ts';
import { ToneChip } from '#ui/ToneChip.tsx';

const ORDER_TONES = { PLANNED: 'info', IN_PROGRESS: 'warning', DONE: 'success', CANCELLED: 'default' } as const;
const JOB_TONES = { OPEN: 'info', PARTLY_RECEIVED: 'warning', CLOSED: 'success', CANCELLED: 'default' } as const;

export function OrderStatusChip({ status }: { status: ProductionOrderStatus }) {
  return <ToneChip label={translateCodeOrRaw('production.orderStatus', status)} tone={ORDER_TONES[status]} />;
}

export function JobStatusChip({ status }: { status: JobWorkStatus }) {
  return <ToneChip label={translateCodeOrRaw('production.jobStatus', status)} tone={JOB_TONES[status]} />;
}

/** Bold, in the colour of bad or of good news. */
export function Verdict({ bad, children }: { bad: boolean; children: ReactNode }) {
  return (
    <Box component="span" sx={{ fontWeight: 700, color: bad ? THEME_COLOURS.alert : THEME_COLOURS.success }}>
      {children}
    </Box>
  );
}

export function KarigarBalanceChip({ balance }: { balance: number | undefined }) {
  const t = useT();
  if (balance === undefined) return null;
  if (balance === 0)
    return (
      <Box component="span" sx={{ color: 'text.secondary', fontWeight: 400 }}>
        {t('production.karigars.settled')}
      </Box>
    );
  const amount = formatRupees(Math.abs(balance), 0);
  return (
    <Verdict bad={balance > 0}>
      {t(balance > 0 ? 'production.karigars.toPay' : 'production.karigars.advance', { amount })}
    </Verdict>
  );
}
