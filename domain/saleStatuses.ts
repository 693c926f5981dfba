export const INVOICE_STATUSES = ['ACTIVE', 'CANCELLED'] as const;

/** An estimate that has become a bill is CONVERTED. */
export const ESTIMATE_STATUSES = ['OPEN', 'CONVERTED', 'CANCELLED'] as const;
