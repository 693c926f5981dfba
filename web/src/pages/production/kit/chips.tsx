/*
 * Turns status codes and a worker's balance into small coloured labels. The order and job chips
 * look up a tone by status and translate the code, while the balance chip chooses its wording and
 * tone from the sign of the figure.
 */
import { formatRupees } from '@mirvo/domain/money.ts';
import type { JobWorkStatus, ProductionOrderStatus } from '@mirvo/domain/production.ts';
import Box from '@mui/material/Box';
import { useT } from '#platform/messages.ts';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { Verdict } from '#ui/Verdict.tsx';

/**
 * Indexed by the status type, so a status added there needs a tone here too.
 */
const ORDER_TONES = { PLANNED: 'info', IN_PROGRESS: 'warning', DONE: 'success', CANCELLED: 'default' } as const;
const JOB_TONES = { OPEN: 'info', PARTLY_RECEIVED: 'warning', CLOSED: 'success', CANCELLED: 'default' } as const;

export function OrderStatusChip({ status }: { status: ProductionOrderStatus }) {
  return <ToneChip label={translateCodeOrWords('production.orderStatus', status)} tone={ORDER_TONES[status]} />;
}

export function JobStatusChip({ status }: { status: JobWorkStatus }) {
  return <ToneChip label={translateCodeOrWords('production.jobStatus', status)} tone={JOB_TONES[status]} />;
}

export function KarigarBalanceChip({ balance }: { balance: number | null | undefined }) {
  const t = useT();
  // `== null` also catches undefined. Without this line a null balance would fall through and show
  // as an advance of 0.
  if (balance == null) return null;
  if (balance === 0)
    return (
      <Box component="span" sx={{ color: 'text.secondary', fontWeight: 400 }}>
        {t('production.karigars.settled')}
      </Box>
    );
  // The sign goes into the wording, so the amount is shown without it: -500 takes the advance
  // text, 500 the to-pay text and the bad tone.
  const amount = formatRupees(Math.abs(balance), 0);
  return (
    <Verdict bad={balance > 0}>
      {t(balance > 0 ? 'production.karigars.toPay' : 'production.karigars.advance', { amount })}
    </Verdict>
  );
}
