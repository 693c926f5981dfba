import type { ClosedCount } from '@mirvo/domain/api/dayClose.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import { t } from '#platform/messages.ts';
import { formatDateTime } from '#ui/format.ts';

export const pairsText = (count: number) => t('dayclose.pairsN', { count, n: formatCount(count) });
export const billsText = (count: number) => t('dayclose.billsN', { count });

export const closedByText = ({ closedByName, closedAt }: ClosedCount) =>
  t('dayclose.closedLine', { name: closedByName ?? '—', time: formatDateTime(closedAt) });
