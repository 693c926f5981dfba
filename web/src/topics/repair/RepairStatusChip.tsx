/*
 * Draws a repair status as a chip, pairing its translated name with the tone that
 * `repairStatusTone` looks up.
 */
import type { RepairStatus } from '@mirvo/domain/repair.ts';
import { useT } from '#platform/messages.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { repairStatusTone } from './repairLabels.ts';

export function RepairStatusChip({ status }: { status: RepairStatus }) {
  const t = useT();
  return <ToneChip label={t(`repair.status.${status}`)} tone={repairStatusTone(status)} />;
}
