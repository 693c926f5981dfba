/** Apart from the other rules of production, which no counter needs. */
export const DEFAULT_PRODUCTION_STAGES = [
  { code: 'CUTTING', name: 'Cutting' },
  { code: 'STITCHING', name: 'Upper stitching' },
  { code: 'LASTING', name: 'Lasting' },
  { code: 'FINISHING', name: 'Finishing' },
  { code: 'PACKING', name: 'Packing' },
] as const;
