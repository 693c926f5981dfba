import { tOr, useT } from '#platform/messages.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Tone } from '#ui/tones.ts';

const BILLING_STATUS_TONES: Record<string, Tone> = {
  ACTIVE: 'success',
  CANCELLED: 'error',
  OPEN: 'info',
  CONVERTED: 'success',
  RUNNING: 'success',
  UPCOMING: 'info',
  EXPIRED: 'warning',
};

/** The status of a bill, an estimate, an offer or a voucher. */
export function BillingStatusChip({ status }: { status: string }) {
  const t = useT();
  const label = tOr(`billing.status.${status}`, t('billing.status.OTHER'));
  return <ToneChip label={label} tone={BILLING_STATUS_TONES[status] ?? 'default'} />;
}
