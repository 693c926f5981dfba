/*
 * Shows a document's status as a coloured chip, worded by group and status together but coloured
 * by status alone.
 */
import { tOr, useT } from '#platform/messages.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Tone } from '#ui/tones.ts';

export type StatusGroup = 'bill' | 'order' | 'challan' | 'cheque' | 'carton' | 'lot';

/**
 * Shared by all groups, so a new status here takes one tone everywhere; one not listed passes an
 * undefined tone.
 */
const WHOLESALE_STATUS_TONES: Partial<Record<string, Tone>> = {
  OPEN: 'info',
  PDC: 'info',
  RECEIVED: 'accent',
  PARTLY_DISPATCHED: 'warning',
  PARTLY_CLOSED: 'warning',
  DEPOSITED: 'warning',
  BROKEN: 'warning',
  ACTIVE: 'success',
  DISPATCHED: 'success',
  CLOSED: 'success',
  CLEARED: 'success',
  IN_STOCK: 'success',
  CANCELLED: 'error',
  BOUNCED: 'error',
};

export function WholesaleStatusChip({ group, status }: { group: StatusGroup; status: string }) {
  const t = useT();
  const label = tOr(`wholesale.status.${group}.${status}`, t('wholesale.status.other'));
  return <ToneChip label={label} tone={WHOLESALE_STATUS_TONES[status]} />;
}
