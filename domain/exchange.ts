export const RETURN_REASONS = ['SIZE', 'COLOUR', 'DEFECT', 'CHANGED_MIND', 'OTHER'] as const;
export type ReturnReason = (typeof RETURN_REASONS)[number];

export const RETURN_CONDITIONS = ['RESALEABLE', 'SECONDS', 'DAMAGED'] as const;
export type ReturnCondition = (typeof RETURN_CONDITIONS)[number];

/** What becomes of credit that the new pairs do not use up. */
export const SETTLE_CHOICES = ['CREDIT', 'REFUND'] as const;
export type SettleChoice = (typeof SETTLE_CHOICES)[number];

export const CREDIT_NOTE_KINDS = ['EXCHANGE', 'RETURN'] as const;
export type CreditNoteKind = (typeof CREDIT_NOTE_KINDS)[number];

/** Pairs by the reason that they came back for. */
export type ReturnReasons = Partial<Record<ReturnReason, number>>;

/** The reason with the most pairs; of two with as many, the one listed first. */
export function topReason(pairsByReason: ReturnReasons): ReturnReason {
  return RETURN_REASONS.reduce((top, reason) =>
    (pairsByReason[reason] ?? 0) > (pairsByReason[top] ?? 0) ? reason : top,
  );
}

export function countReasons(lines: readonly { reason: ReturnReason; qty: number }[]): ReturnReasons {
  const pairs: ReturnReasons = {};
  for (const { reason, qty } of lines) pairs[reason] = (pairs[reason] ?? 0) + qty;
  return pairs;
}
