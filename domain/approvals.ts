export const APPROVAL_KINDS = [
  'DISCOUNT',
  'CANCEL_BILL',
  'DELETE',
  'RETURN',
  'BELOW_COST',
  'EXCHANGE_WINDOW',
  'STOCK_ADJUST',
  'PRICE_CHANGE',
  'CREDIT_LIMIT',
] as const;
export type ApprovalKind = (typeof APPROVAL_KINDS)[number];

export const APPROVAL_STATUSES = ['PENDING', 'APPROVED', 'REJECTED', 'USED', 'EXPIRED'] as const;
export type ApprovalStatus = (typeof APPROVAL_STATUSES)[number];

export const APPROVAL_SUMMARY_LENGTH = 290;
