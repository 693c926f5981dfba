/*
 * Shows the day book's entries as a table, or as list rows on narrow screens, with a category
 * filter and a total above. The category lives in the address rather than in local state. Heading,
 * details, time and dimming are small functions shared by both layouts, so a change to one reaches
 * both.
 */
import type { DayBookRow } from '@mirvo/domain/api/accounts.ts';
import Typography from '@mui/material/Typography';
import { useMemo } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useAddressFilter } from '#ui/address.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { formatDate, formatTime, joinParts } from '#ui/format.ts';
import { ListRow } from '#ui/ListRow.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { TABULAR } from '#ui/theme.ts';
import { ToneChip } from '#ui/ToneChip.tsx';
import { TwoLines } from '#ui/TwoLines.tsx';
import { categoryLabel, dayBookNarration, daybookRowLink, flowText, modeLabel } from './entries.ts';
import { flowColumns, SignedAmount } from './flowColumns.tsx';

const details = (entry: DayBookRow) =>
  joinParts(modeLabel(entry.mode), entry.refNo, dayBookNarration(entry), entry.txnRef);

export function DayBookEntries({ entries, oneDay }: { entries: readonly DayBookRow[]; oneDay: boolean }) {
  const t = useT();
  const { can } = useCurrentStaffRights();
  const [{ category }, setFilter] = useAddressFilter({ category: '' });
  // Holds the ids that reversals point at. Entries that reverse nothing add an empty value, which
  // does no harm because lookups use an entry's own id. It is built before the category filter, so
  // a reversal that is filtered out still marks its original.
  const cancelled = useMemo(() => new Set(entries.map((entry) => entry.reversalOf)), [entries]);
  // For entries in categories A, A and B with none chosen, the list below becomes A, B: the set
  // drops the repeat, and the filter drops the empty string that means all.
  const occurring = useMemo(() => entries.map((entry): string => entry.category), [entries]);
  // A category chosen for another range stays in the list, or the select would say "All" over an empty table.
  const categories = [...new Set([...occurring, category])].filter(Boolean);
  // The total in the bar is worked out from these rows, so it follows the category, and dimmed
  // entries are passed along too.
  const rows = category ? entries.filter((entry) => entry.category === category) : entries;

  // Dims both halves of a cancellation. If entry 9 reverses entry 7, then 9 is dimmed by its own
  // field and 7 because the set contains it.
  const isDimmed = (entry: DayBookRow) => Boolean(entry.reversalOf) || cancelled.has(entry.id);
  // The link depends on the staff member's rights, and there may be none; ListRow then gets
  // undefined in place of null.
  const linkOf = (entry: DayBookRow) => daybookRowLink(entry, can);
  // Within one day the date would repeat on each row, so the time of creation is shown instead.
  // The column header switches on the same flag.
  const when = (entry: DayBookRow) => (oneDay ? formatTime(entry.createdAt) : formatDate(entry.date));
  const heading = (entry: DayBookRow) => (
    <>
      <b>{categoryLabel(entry.category)}</b>{' '}
      {entry.reversalOf && <ToneChip tone="error" label={t('money.daybook.reversal')} />}
      {cancelled.has(entry.id) && <ToneChip tone="warning" label={t('money.daybook.cancelled')} />}
    </>
  );

  return (
    <>
      <FilterBar>
        <OptionSelect
          label={t('common.category')}
          value={category}
          onChange={(chosen) => setFilter({ category: chosen })}
          options={withEmpty(t('common.all'), toOptions(categories, categoryLabel))}
        />
        <Typography variant="body2" sx={{ ...TABULAR, ml: 'auto', fontWeight: 600 }}>
          {flowText(rows)}
        </Typography>
      </FilterBar>
      <DataTable
        label={t('money.daybook.title')}
        rows={rows}
        rowKey={(entry) => entry.id}
        rowLink={linkOf}
        rowTone={(entry) => isDimmed(entry) && 'muted'}
        empty={t('money.daybook.empty')}
        columns={[
          { header: t(oneDay ? 'common.time' : 'common.date'), width: 120, noWrap: true, cell: when },
          { header: t('common.details'), cell: (entry) => <TwoLines main={heading(entry)} sub={details(entry)} /> },
          ...flowColumns(isDimmed),
        ]}
        narrowRow={(entry) => (
          <ListRow
            to={linkOf(entry) ?? undefined}
            title={heading(entry)}
            sub={details(entry)}
            right={<SignedAmount entry={entry} dimmed={isDimmed(entry)} />}
            rightSub={when(entry)}
          />
        )}
      />
    </>
  );
}
