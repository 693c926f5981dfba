export const CUSTOMER_KINDS = ['RETAIL', 'WHOLESALE'] as const;
export type CustomerKind = (typeof CUSTOMER_KINDS)[number];

/** The price that a wholesale customer is billed from. */
export const RATE_BASES = ['MRP', 'WSP'] as const;
