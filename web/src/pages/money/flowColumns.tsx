import type { DayBookRow } from '@mirvo/domain/api/accounts.ts';
import { t } from '#platform/messages.ts';
import type { Column } from '#ui/columns.ts';
import { MoneyText } from '#ui/MoneyText.tsx';

export const FLOW_COLOURS = { IN: 'success.main', OUT: 'error.main' } as const;

/** The In and Out columns of day-book rows. */
export function flowColumns(isDimmed?: (entry: DayBookRow) => boolean): Column<DayBookRow>[] {
  return (['IN', 'OUT'] as const).map((direction) => ({
    header: t(direction === 'IN' ? 'money.daybook.in' : 'money.daybook.out'),
    align: 'right',
    width: '14%',
    cell: (entry) =>
      entry.direction === direction && (
        <MoneyText bold value={entry.amount} color={isDimmed?.(entry) ? undefined : FLOW_COLOURS[direction]} />
      ),
  }));
}

/** A phone has room for one column of figures, where money going out takes a minus. */
export function SignedAmount({ entry: { direction, amount }, dimmed }: { entry: DayBookRow; dimmed?: boolean }) {
  return (
    <MoneyText
      bold
      value={direction === 'IN' ? amount : -amount}
      color={dimmed ? 'text.secondary' : FLOW_COLOURS[direction]}
    />
  );
}
