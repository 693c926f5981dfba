import { addDays, type DateRange, todayIst } from '@mirvo/domain/dates.ts';
import { useT } from '#platform/messages.ts';
import { DateField } from './DateField.tsx';

/**
 * What the ends of a period mean without their years: in March, 1/4 is last year's, and 31/3 is the first that follows the
 * day from which.
 */
export const yearsOfPeriod = (from: string) => ({
  from: { until: todayIst() },
  to: { until: from ? addDays(`${Number(from.slice(0, 4)) + 1}${from.slice(4)}`, -1) : todayIst() },
});

interface Props {
  value: DateRange;
  onChange: (change: Partial<DateRange>) => void;
}

/** The days from and until which a list goes, if it has such ends. */
export function PeriodFilter({ value: { from, to }, onChange }: Props) {
  const t = useT();
  const years = yearsOfPeriod(from);
  return (
    <>
      <DateField
        clearable
        label={t('common.from')}
        {...years.from}
        value={from}
        onChange={(date) => onChange({ from: date })}
      />
      <DateField
        clearable
        label={t('common.to')}
        {...years.to}
        value={to}
        onChange={(date) => onChange({ to: date })}
      />
    </>
  );
}
