import { todayIst, type DateRange } from '@mirvo/domain/dates.ts';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { DateField } from '#ui/DateField.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { toOptions } from '#ui/options.ts';
import { REPORT_DATE_PRESETS, reportPresetRange, type DatePreset } from './periods.ts';

interface Props {
  value: DateRange;
  onChange: (range: DateRange) => void;
  presets?: readonly DatePreset[];
  label?: string;
}

const FIELD = { flex: '1 1 140px', minWidth: 140, maxWidth: 180 };

export function DateRangePresetPicker({ value: { from, to }, onChange, presets = REPORT_DATE_PRESETS, label }: Props) {
  const t = useT();
  const [custom, setCustom] = useState(false);
  const today = todayIst();
  const matching = presets.find((preset) => {
    const range = reportPresetRange(preset, today);
    return range.from === from && range.to === to;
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
          <Box sx={{ display: 'flex', gap: 1, minWidth: 0 }}>
            <DateField
              label={t('common.from')}
              value={from}
              max={today}
              sx={FIELD}
              onChange={(date) => onChange({ from: date, to: date > to ? date : to })}
            />
            <DateField
              label={t('common.to')}
              value={to}
              max={today}
              sx={FIELD}
              onChange={(date) => onChange({ from: date < from ? date : from, to: date })}
            />
          </Box>
        )}
      </Box>
    </Box>
  );
}
