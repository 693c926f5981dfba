export const REPAIR_PAIR_TYPES = ['SHOE', 'SPORTS', 'SANDAL', 'CHAPPAL', 'BOOT', 'HEELS', 'SCHOOL', 'BAG'] as const;
export type RepairPairType = (typeof REPAIR_PAIR_TYPES)[number];
