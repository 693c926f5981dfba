import { addDays, monthStartIst, todayIst, weekStartIst, type DateRange } from '@mirvo/domain/dates.ts';
import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { useT } from '#platform/messages.ts';
import { DateRangeFields } from './DateRangeFields.tsx';

interface Props {
  value: DateRange;
  onChange: (range: DateRange) => void;
  /** In place of the usual chips. */
  ranges?: readonly (DateRange & { label: string })[];
}

export function DateRangeChips({ value, onChange, ranges }: Props) {
  const t = useT();
  const today = todayIst();
  const yesterday = addDays(today, -1);
  const quickRanges = [
    { label: t('common.today'), from: today, to: today },
    { label: t('common.yesterday'), from: yesterday, to: yesterday },
    { label: t('common.thisWeek'), from: weekStartIst(today), to: today },
    { label: t('common.thisMonth'), from: monthStartIst(today), to: today },
  ];

  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', columnGap: 1, rowGap: 1.5 }}>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.75 }}>
        {(ranges ?? quickRanges).map(({ label, ...range }) => {
          const lit = range.from === value.from && range.to === value.to;
          return (
            <Chip
              key={label}
              label={label}
              aria-pressed={lit}
              color={lit ? 'primary' : 'default'}
              variant={lit ? 'filled' : 'outlined'}
              onClick={() => onChange(range)}
              sx={lit ? undefined : { bgcolor: 'background.paper' }}
            />
          );
        })}
      </Box>
      <DateRangeFields value={value} onChange={onChange} />
    </Box>
  );
}
