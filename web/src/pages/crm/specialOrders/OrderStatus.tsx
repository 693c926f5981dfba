/*
 * Turns a special order's status into what the screens show: a toned chip, or a stepper with one
 * step per entry of SPECIAL_ORDER_STATUSES. Chip and stepper build their wording from the same
 * crm.orderStatus message keys, so a status reads alike in both.
 */
import type { SpecialOrder } from '@mirvo/domain/api/specialOrders.ts';
import { SPECIAL_ORDER_STATUSES, type SpecialOrderStatus } from '@mirvo/domain/crm.ts';
import { useT } from '#platform/messages.ts';
import { toOptions } from '#ui/options.ts';
import { StatusStepper } from '#ui/StatusStepper.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Tone } from '#ui/tones.ts';

const STATUS_TONES: Partial<Record<SpecialOrderStatus, Tone>> = {
  OPEN: 'accent',
  ORDERED: 'warning',
  ARRIVED: 'success',
  CANCELLED: 'error',
};

/**
 * A status without an entry in STATUS_TONES, such as DELIVERED, falls back to 'default', which is
 * why the record is Partial.
 */
const specialOrderStatusTone = (status: SpecialOrderStatus) => STATUS_TONES[status] ?? 'default';

/** The pair has not come yet. */
export const isAwaited = ({ status }: Pick<SpecialOrder, 'status'>) => status === 'OPEN' || status === 'ORDERED';

export function OrderStatusChip({ status, size }: { status: SpecialOrderStatus; size?: 'medium' }) {
  const t = useT();
  return <ToneChip label={t(`crm.orderStatus.${status}`)} tone={specialOrderStatusTone(status)} size={size} />;
}

export function SpecialOrderStepper({ status }: { status: (typeof SPECIAL_ORDER_STATUSES)[number] }) {
  const t = useT();
  const steps = toOptions(SPECIAL_ORDER_STATUSES, (step) => t(`crm.orderStatus.${step}`));
  return <StatusStepper steps={steps} status={status} sx={{ mb: 2 }} />;
}
