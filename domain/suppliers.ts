/** Production keeps its workers among the suppliers, since they too have an account with the shop. */
export const SUPPLIER_KINDS = ['SUPPLIER', 'KARIGAR', 'JOBWORKER'] as const;
export type SupplierKind = (typeof SUPPLIER_KINDS)[number];

export const SUPPLIER_GST_TYPES = ['REGULAR', 'COMPOSITION', 'UNREGISTERED'] as const;

export const SUPPLIER_LEDGER_TYPES = [
  'OPENING',
  'PURCHASE',
  'PAYMENT',
  'PURCHASE_RETURN',
  'PURCHASE_CANCEL',
  'CONSIGNMENT_SETTLE',
  'SCHEME_CREDIT',
] as const;

export const SUPPLIER_DUES_BUCKETS = ['notDue', 'd1_30', 'd31_60', 'd61_90', 'd90'] as const;
export type SupplierDuesBucket = (typeof SUPPLIER_DUES_BUCKETS)[number];

/** In the order in which suppliers are usually paid. */
export const PURCHASE_PAY_MODES = ['CASH', 'UPI', 'BANK', 'CHEQUE', 'CARD'] as const;
