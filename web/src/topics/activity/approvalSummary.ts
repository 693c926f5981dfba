import { APPROVAL_KINDS, needsOf, type GrantedNeed } from '@mirvo/domain/approvals.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { t } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';

function needText({ kind, amount, pairs, names }: GrantedNeed): string {
  const known = APPROVAL_KINDS.find((candidate) => candidate === kind);
  return joinParts(
    known ? t(`approvals.kinds.${known}`) : t('approvals.otherKind'),
    amount !== null && formatRupees(amount),
    pairs !== null && t('approvals.pairs', { count: pairs }),
    ...names,
  );
}

/** A line for each thing that an approver is asked: "Stock correction · ₹2.50 · 2 pairs · A12". */
export const approvalLines = (kind: string, details: Record<string, unknown>): string[] =>
  needsOf(kind, details).map(needText);

/** The same in one line, for the log. */
export const approvalSummary = (kind: string, details: Record<string, unknown>): string =>
  approvalLines(kind, details).join(' + ');
