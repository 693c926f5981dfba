import type { ReturnReportRange } from '@mirvo/domain/api/creditNotes.ts';
import { daysAgoIst, monthStartIst, todayIst } from '@mirvo/domain/dates.ts';
import { useT } from '#platform/messages.ts';
import { DateRangeChips } from '#ui/DateRangeChips.tsx';

export function ExchangeDateRange(props: { value: ReturnReportRange; onChange: (range: ReturnReportRange) => void }) {
  const t = useT();
  const to = todayIst();
  const ranges = [
    { label: t('exchange.range.today'), from: to, to },
    { label: t('exchange.range.d7'), from: daysAgoIst(6), to },
    { label: t('exchange.range.month'), from: monthStartIst(), to },
    { label: t('exchange.range.d90'), from: daysAgoIst(89), to },
  ];
  return <DateRangeChips {...props} ranges={ranges} />;
}
