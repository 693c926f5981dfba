/*
 * Lets the user pick a period from preset chips or enter one in date fields. The parent owns the
 * range: the lit chip is worked out on each render by comparing `value` with what the presets give
 * today. Changes go back through `onChange`.
 */
import { todayIst, type DateRange } from '@mirvo/domain/dates.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { DateRangeFields } from '#ui/DateRangeFields.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { toOptions } from '#ui/options.ts';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { REPORT_DATE_PRESETS, reportPresetRange, type DatePreset } from './periods.ts';

interface Props {
  value: DateRange;
  onChange: (range: DateRange) => void;
  presets?: readonly DatePreset[];
  label?: string;
}

export function DateRangePresetPicker({ value, onChange, presets = REPORT_DATE_PRESETS, label }: Props) {
  const t = useT();
  const narrow = useIsNarrowScreen();
  // Picking custom leaves the range alone, so it may still equal a preset's. Without this flag
  // that preset would stay lit and the date fields hidden.
  const [custom, setCustom] = useState(false);
  const today = todayIst();
  // The first match wins: on the first of a month, `today` and `thisMonth` give the same range,
  // and `today` is lit.
  const matching = presets.find((preset) => {
    const range = reportPresetRange(preset, today);
    return range.from === value.from && range.to === value.to;
  });
  const chosen = custom || !matching ? 'custom' : matching;

  function choose(choice: DatePreset | 'custom') {
    setCustom(choice === 'custom');
    if (choice !== 'custom') onChange(reportPresetRange(choice, today));
  }

  return (
    <Box role="group" aria-label={label}>
      {label && (
        <Typography variant="body2" color="textSecondary" sx={{ mb: 0.75 }}>
          {label}
        </Typography>
      )}
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1.5, minHeight: 40 }}>
        <FilterChips
          dense
          value={chosen}
          onChange={choose}
          options={toOptions([...presets, 'custom' as const], (choice) => t(`reports.preset.${choice}`))}
        />
        {chosen === 'custom' && (
          <DateRangeFields autoFocus={custom && !narrow} value={value} onChange={onChange} max={today} />
        )}
      </Box>
    </Box>
  );
}
