import type { SpecialOrder } from '@mirvo/domain/api/specialOrders.ts';
import { SPECIAL_ORDER_STATUSES, type SpecialOrderStatus } from '@mirvo/domain/crm.ts';
import CheckIcon from '@mui/icons-material/Check';
import Box from '@mui/material/Box';
import { STOCK_TONES } from '#footwear/stockTones.ts';
import { useT } from '#platform/messages.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Tone } from '#ui/tones.ts';

const STATUS_TONES: Partial<Record<SpecialOrderStatus, Tone>> = {
  OPEN: 'accent',
  ORDERED: 'warning',
  ARRIVED: 'success',
  CANCELLED: 'error',
};

const specialOrderStatusTone = (status: SpecialOrderStatus) => STATUS_TONES[status] ?? 'default';

/** The pair has not come yet. */
export const isAwaited = ({ status }: SpecialOrder) => status === 'OPEN' || status === 'ORDERED';

export function OrderStatusChip({ status, size }: { status: SpecialOrderStatus; size?: 'medium' }) {
  const t = useT();
  return <ToneChip label={t(`crm.orderStatus.${status}`)} tone={specialOrderStatusTone(status)} size={size} />;
}

const STEP = {
  display: 'flex',
  alignItems: 'center',
  justifyContent: 'center',
  gap: 0.5,
  p: 1,
  borderRadius: 1,
  typography: 'body2',
  fontWeight: 600,
  textAlign: 'center',
};
const CURRENT_STEP = { bgcolor: 'primary.main', color: 'primary.contrastText' };

export function SpecialOrderStepper({ status }: { status: (typeof SPECIAL_ORDER_STATUSES)[number] }) {
  const t = useT();
  const current = SPECIAL_ORDER_STATUSES.indexOf(status);
  return (
    <Box
      component="ol"
      aria-label={t('common.status')}
      sx={{ display: 'grid', gridTemplateColumns: { xs: '1fr 1fr', sm: 'repeat(4, 1fr)' }, gap: 1, m: 0, mb: 2, p: 0 }}
    >
      {SPECIAL_ORDER_STATUSES.map((step, place) => (
        <Box
          component="li"
          key={step}
          aria-current={step === status ? 'step' : undefined}
          sx={[STEP, step === status ? CURRENT_STEP : STOCK_TONES[place < current ? 'IN' : 'OUT']]}
        >
          {place < current && <CheckIcon fontSize="small" />}
          {t(`crm.orderStatus.${step}`)}
        </Box>
      ))}
    </Box>
  );
}
