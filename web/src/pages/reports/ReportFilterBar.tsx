/*
 * Draws the filters that a report's definition asks for, with the picked values coming in through
 * `state`. The bar holds no state of its own: a change goes out through `set`, and the new value
 * comes back as a prop. What is shown depends on `has` and on the selects that `useFilterSelects`
 * builds. For the grouping, the order, the selects and the as-of date, picking the default writes
 * the empty text, so the address names just what differs from it.
 */
import type { ReportColumn, ReportDefinition } from '@mirvo/domain/api/reports.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import Box from '@mui/material/Box';
import { useT } from '#platform/messages.ts';
import { DateRangePresetPicker } from '#topics/reports/DateRangePresetPicker.tsx';
import { translateCodeOrWords } from '#ui/codeLabels.ts';
import { DateField } from '#ui/DateField.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { Hint } from '#ui/Hint.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { ToggleChoice } from '#ui/ToggleChoice.tsx';
import { useFilterSelects } from './filterSelects.ts';
import type { ReportFilterState } from './filterState.ts';

interface Props {
  definition: ReportDefinition;
  state: ReportFilterState;
  columns: readonly ReportColumn[];
}

/**
 * A box whose filters are all absent still renders as an empty element. Hiding it stops the grid
 * from leaving a gap in its place.
 */
const HIDE_EMPTY = { '&:empty': { display: 'none' } };
const ROW = { display: 'flex', flexWrap: 'wrap', alignItems: 'center', columnGap: 1, rowGap: 1.5, ...HIDE_EMPTY };
const FIELD = { flex: { xs: '1 1 170px', lg: '1 1 140px' }, maxWidth: { sm: 200 } };

export function ReportFilterBar({ definition, state: { address, set, params, period, period2, has }, columns }: Props) {
  const t = useT();
  // A select shows `address[key] || usual`, and picking the usual value clears the key. With
  // `usual` at CASH, choosing CASH writes the empty text, and the select still reads CASH.
  const selects = useFilterSelects(definition, columns, address);
  // A single grouping is no choice, so the chips need at least two. The first one is the default
  // and is stored as the empty text.
  const groupings = has('groupBy') ? definition.groupBy : [];
  // Serves as both the latest date allowed and the value shown when the address has no `asOf`.
  // Picking today clears the key, so the same link opened tomorrow shows tomorrow's date.
  const today = todayIst();
  return (
    <Box sx={{ display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)', gap: 1.75, mb: 2, ...HIDE_EMPTY }}>
      {has('from') && (
        <DateRangePresetPicker
          label={has('from2') ? t('reports.season.periodA') : undefined}
          value={period}
          onChange={set}
        />
      )}
      {has('from2') && (
        <DateRangePresetPicker
          label={t('reports.season.periodB')}
          presets={[]}
          value={period2}
          onChange={({ from, to }) => set({ from2: from, to2: to })}
        />
      )}
      {groupings.length > 1 && (
        <Box sx={ROW}>
          <Hint>{t('reports.groupByLabel')}</Hint>
          <FilterChips
            dense
            value={params.groupBy}
            options={toOptions(groupings, (grouping) => translateCodeOrWords('reports.groupBy', grouping))}
            onChange={(grouping) => set({ groupBy: grouping === groupings[0] ? '' : grouping })}
          />
        </Box>
      )}
      {has('order') && (
        <ToggleChoice
          aria-label={t('reports.order.label')}
          value={address.order === 'worst' ? 'worst' : 'best'}
          options={toOptions(['best', 'worst'] as const, (order) => t(`reports.order.${order}`))}
          onChange={(order) => set({ order: order === 'best' ? '' : order })}
        />
      )}
      <Box sx={ROW}>
        {selects.map(({ key, usual, ...select }) => (
          <OptionSelect
            key={key}
            {...select}
            value={address[key] || usual}
            onChange={(value) => set({ [key]: value === usual ? '' : value })}
            sx={FIELD}
          />
        ))}
        {has('asOf') && (
          <DateField
            look="back"
            label={t('reports.filter.asOf')}
            max={today}
            value={address.asOf || today}
            onChange={(date) => set({ asOf: date === today ? '' : date })}
            sx={FIELD}
          />
        )}
      </Box>
    </Box>
  );
}
