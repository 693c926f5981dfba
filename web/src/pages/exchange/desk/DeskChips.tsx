import type { ExchangeWindow, ReturnableLine } from '@mirvo/domain/api/exchange.ts';
import { useT } from '#platform/messages.ts';
import { formatDate } from '#ui/format.ts';
import { ToneChip } from '#ui/ToneChip.tsx';

export function ExchangeWindowChip({ window: { status, days, daysLeft } }: { window: ExchangeWindow }) {
  const t = useT();
  if (status !== 'WITHIN')
    return <ToneChip tone="error" label={t(days > 0 ? 'exchange.window.expired' : 'exchange.window.none')} />;
  return (
    <ToneChip
      tone="success"
      label={daysLeft > 0 ? t('exchange.window.left', { count: daysLeft }) : t('exchange.window.lastDay')}
    />
  );
}

export function LineWarrantyChip({ warranty: { status, till } }: Pick<ReturnableLine, 'warranty'>) {
  const t = useT();
  if (status === 'ACTIVE')
    return <ToneChip tone="info" label={t('exchange.warranty.active', { date: formatDate(till) })} />;
  return status !== 'NONE' && <ToneChip label={t('exchange.warranty.over')} />;
}
