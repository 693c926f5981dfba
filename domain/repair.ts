import { sumOf } from './gst.ts';

export const REPAIR_PAIR_TYPES = ['SHOE', 'SPORTS', 'SANDAL', 'CHAPPAL', 'BOOT', 'HEELS', 'SCHOOL', 'BAG'] as const;
export type RepairPairType = (typeof REPAIR_PAIR_TYPES)[number];

/** The way of a pair through the shop. A job can also be CANCELLED at any step before the last. */
export const REPAIR_STATUSES = ['RECEIVED', 'IN_WORK', 'READY', 'DELIVERED'] as const;
export type RepairStatus = (typeof REPAIR_STATUSES)[number] | 'CANCELLED';

export const isRepairOpen = (status: RepairStatus): boolean => status !== 'DELIVERED' && status !== 'CANCELLED';

/** The services that a shop starts with. One is translated only for as long as it keeps this name. */
export const REPAIR_PRESETS = [
  { code: 'SOLE_PASTE', name: 'Sole pasting', chargePaise: 80_00 },
  { code: 'STITCH', name: 'Stitching', chargePaise: 60_00 },
  { code: 'HEEL', name: 'Heel change', chargePaise: 120_00 },
  { code: 'SOLE_CHANGE', name: 'Sole change', chargePaise: 300_00 },
  { code: 'POLISH', name: 'Polish', chargePaise: 40_00 },
  { code: 'DEEP_CLEAN', name: 'Deep clean', chargePaise: 150_00 },
  { code: 'COLOUR', name: 'Re-colour', chargePaise: 200_00 },
  { code: 'ZIP', name: 'Zip / buckle', chargePaise: 100_00 },
] as const;

export function sumServiceCharges(rows: readonly { charge: number | null }[]): number {
  return sumOf(rows, (row) => row.charge ?? 0);
}
