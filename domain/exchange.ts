export const RETURN_REASONS = ['SIZE', 'COLOUR', 'DEFECT', 'CHANGED_MIND', 'OTHER'] as const;
export type ReturnReason = (typeof RETURN_REASONS)[number];

export const RETURN_CONDITIONS = ['RESALEABLE', 'SECONDS', 'DAMAGED'] as const;
export type ReturnCondition = (typeof RETURN_CONDITIONS)[number];

/** What becomes of credit that the new pairs do not use up. */
export const SETTLE_CHOICES = ['CREDIT', 'REFUND'] as const;
export type SettleChoice = (typeof SETTLE_CHOICES)[number];

export const CREDIT_NOTE_KINDS = ['EXCHANGE', 'RETURN'] as const;
export type CreditNoteKind = (typeof CREDIT_NOTE_KINDS)[number];
