/*
 * Shows a transfer's status as a coloured chip with a translated label.
 */
import type { TransferStatus } from '@mirvo/domain/stockops.ts';
import { useT } from '#platform/messages.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import type { Tone } from '#ui/tones.ts';

/**
 * `Record` demands a tone for every status, so adding one to `TransferStatus` fails the type check
 * until it is listed here.
 */
const transferStatusTone: Record<TransferStatus, Tone> = {
  IN_TRANSIT: 'warning',
  RECEIVED: 'success',
  CANCELLED: 'default',
};

export function TransferStatusChip({ status }: { status: TransferStatus }) {
  const t = useT();
  return <ToneChip tone={transferStatusTone[status]} label={t(`stockops.transfer.status.${status}`)} />;
}
