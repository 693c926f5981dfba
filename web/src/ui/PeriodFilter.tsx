import type { DateRange } from '@mirvo/domain/dates.ts';
import { useT } from '#platform/messages.ts';
import { DateField } from './DateField.tsx';

interface Props {
  value: DateRange;
  onChange: (change: Partial<DateRange>) => void;
}

/** The days from and until which a list goes, if it has such ends. */
export function PeriodFilter({ value: { from, to }, onChange }: Props) {
  const t = useT();
  return (
    <>
      <DateField
        clearable
        label={t('common.from')}
        look="back"
        value={from}
        onChange={(date) => onChange({ from: date })}
      />
      <DateField
        clearable
        label={t('common.to')}
        look="back"
        start={from}
        value={to}
        onChange={(date) => onChange({ to: date })}
      />
    </>
  );
}
