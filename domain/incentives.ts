export const INCENTIVE_SCOPES = ['ALL', 'BRAND', 'CATEGORY', 'ARTICLE', 'CLEARANCE', 'AGED', 'ODD_SIZE'] as const;

/** A rule's value is paise for each pair, or basis points of the sale before tax. */
export const INCENTIVE_KINDS = ['PER_PAIR', 'PERCENT'] as const;
export type IncentiveKind = (typeof INCENTIVE_KINDS)[number];

/** A step of a target is reached by paise of sales, or by pairs. */
export const TARGET_BASES = ['VALUE', 'PAIRS'] as const;
export type TargetBasis = (typeof TARGET_BASES)[number];

export const MAX_AGED_DAYS = 3650;
export const MAX_RULE_PRIORITY = 1000;

export const INCENTIVE_PAY_MODES = ['CASH', 'UPI', 'BANK', 'CHEQUE', 'CARD'] as const;
