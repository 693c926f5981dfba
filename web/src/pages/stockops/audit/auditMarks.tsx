/*
 * Small pieces shared by the audit screens: a chip for the status and a bar for the pairs counted.
 */
import type { StockAudit } from '@mirvo/domain/api/stockAudits.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import type { ReactNode } from 'react';
import { useT } from '#platform/messages.ts';
import { LabelledProgressBar } from '#ui/LabelledProgressBar.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';

/**
 * Needs an entry for each status, since the chip looks its tone up without a fallback.
 */
const TONES = { OPEN: 'warning', FINISHED: 'success', CANCELLED: 'default' } as const;

export function AuditStatusChip({ status }: Pick<StockAudit, 'status'>) {
  const t = useT();
  return <ToneChip tone={TONES[status]} label={t(`stockops.audit.status.${status}`)} />;
}

/**
 * The text at the right gives both numbers as well, so a count above the expected one can still be
 * read.
 */
export function CountedBar({ counted, expected, label }: { counted: number; expected: number; label?: ReactNode }) {
  const t = useT();
  const right = t('stockops.audit.ofPairs', { counted: formatCount(counted), expected: formatCount(expected) });
  return <LabelledProgressBar value={counted} total={expected} label={label} right={right} />;
}
