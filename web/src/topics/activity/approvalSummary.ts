import { APPROVAL_KINDS } from '@mirvo/domain/approvals.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { t } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';

const asText = (value: unknown) => (typeof value === 'string' || typeof value === 'number') && String(value);

/** One line that tells an approver what is being asked: "Stock correction · ₹2.50 · 2 pairs · A12". */
export function approvalSummary(kind: string, details: Record<string, unknown>): string {
  const known = APPROVAL_KINDS.find((candidate) => candidate === kind);
  const amount = details.amount ?? details.discount;
  return joinParts(
    known ? t(`approvals.kinds.${known}`) : t('approvals.otherKind'),
    typeof amount === 'number' && formatRupees(amount),
    typeof details.pairs === 'number' && t('approvals.pairs', { count: Math.abs(details.pairs) }),
    asText(details.articleNo),
    asText(details.number),
  );
}
