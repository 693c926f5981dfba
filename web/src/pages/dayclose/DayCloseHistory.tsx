/*
 * Lists the closed days of a chosen period, each linking to its own page, with a line of totals
 * above them. The period lives in component state and feeds the query, so picking another range
 * loads another list. The totals are worked out in the browser from the rows that arrived.
 */
import { sumOf } from '@mirvo/domain/gst.ts';
import { formatRupees } from '@mirvo/domain/money.ts';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { path } from '#platform/path.ts';
import { DateRangePresetPicker } from '#topics/reports/DateRangePresetPicker.tsx';
import { reportPresetRange } from '#topics/reports/periods.ts';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDate, joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { ListCard } from '#ui/ListCard.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { useDateRange } from '#ui/useDateRange.ts';
import { closedDaysQuery } from './api.ts';
import { CashDifferenceText } from './CountFigures.tsx';
import { billsText, pairsText } from './texts.ts';

/**
 * Differences of -50, 0 and 20 give a count of 3 with 1 short, as only negative differences count
 * as short. With no rows the totals line is dropped and the card's empty text remains.
 */
export function DayCloseHistory() {
  const t = useT();
  // The view starts on the current month. Later choices come from the picker through setPeriod.
  const [period, setPeriod] = useDateRange(() => reportPresetRange('thisMonth'));
  // The query turns a response without rows into an empty array, so the length and map calls below
  // need no guard.
  const days = useQuery(closedDaysQuery(period));
  return (
    <>
      <FilterBar>
        <DateRangePresetPicker
          value={period}
          onChange={setPeriod}
          presets={['thisWeek', 'thisMonth', 'lastMonth', 'thisFy']}
        />
      </FilterBar>
      <Loaded query={days}>
        {(rows) => (
          <>
            {rows.length > 0 && (
              <Hint sx={{ mb: 1 }}>
                {t('dayclose.historySummary', {
                  count: rows.length,
                  sales: formatRupees(
                    sumOf(rows, (day) => day.sales),
                    0,
                  ),
                  short: rows.filter((day) => day.difference < 0).length,
                })}
              </Hint>
            )}
            <ListCard empty={t('dayclose.noHistory')}>
              {rows.map((day) => (
                <ListRow
                  key={day.id}
                  to={path`/day-close/${day.date}`}
                  title={formatDate(day.date)}
                  sub={joinParts(billsText(day.bills), pairsText(day.pairs), day.closedByName)}
                  right={formatRupees(day.sales, 0)}
                  rightSub={<CashDifferenceText difference={day.difference} size={13} />}
                />
              ))}
            </ListCard>
          </>
        )}
      </Loaded>
    </>
  );
}
