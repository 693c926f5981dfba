export const CUSTOMER_KINDS = ['RETAIL', 'WHOLESALE'] as const;
export type CustomerKind = (typeof CUSTOMER_KINDS)[number];

/** The price that a wholesale customer is billed from. */
export const RATE_BASES = ['MRP', 'WSP'] as const;

export const MONEY_VOUCHER_KINDS = ['RECEIPT', 'ADVANCE', 'REFUND'] as const;
export type MoneyVoucherKind = (typeof MONEY_VOUCHER_KINDS)[number];

/** The balances that are the customer's own money, and so can be paid back. */
export const REFUND_ACCOUNTS = ['ADVANCE', 'CREDIT_NOTE'] as const;
export type RefundAccount = (typeof REFUND_ACCOUNTS)[number];
