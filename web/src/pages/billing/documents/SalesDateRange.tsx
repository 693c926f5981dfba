/*
 * Lets the user pick the dates of a sales list, by hand or by a preset chip. It keeps no state:
 * both ways report a whole range to the caller, and the lit chip is worked out from the dates that
 * come back.
 */
import { daysAgoIst, todayIst } from '@mirvo/domain/dates.ts';
import { useT } from '#platform/messages.ts';
import { DateRangeFields } from '#ui/DateRangeFields.tsx';
import { FilterBar } from '#ui/FilterBar.tsx';
import { FilterChips } from '#ui/FilterChips.tsx';
import { toOptions } from '#ui/options.ts';

const PRESETS = ['today', 'd7', 'd30', 'd365'] as const;
type Preset = (typeof PRESETS)[number];
const DAYS: Record<Preset, number> = { today: 1, d7: 7, d30: 30, d365: 365 };

interface Range {
  from: string;
  to: string;
}

/** Each preset ends today, and counts today as one of its days. */
export const presetRange = (preset: Preset): Range => ({ from: daysAgoIst(DAYS[preset] - 1), to: todayIst() });

export function SalesDateRange({ from, to, onChange }: Range & { onChange: (range: Range) => void }) {
  const t = useT();
  // Stays undefined when the dates fit no preset. With d7, `from` must be 6 days ago and `to`
  // today, so a range picked yesterday no longer lights its chip.
  const lit = PRESETS.find((preset) => presetRange(preset).from === from && presetRange(preset).to === to);
  return (
    <FilterBar>
      <DateRangeFields value={{ from, to }} onChange={onChange} />
      <FilterChips
        dense
        options={toOptions(PRESETS, (preset) => t(`billing.range.${preset}`))}
        value={lit}
        onChange={(preset) => onChange(presetRange(preset))}
      />
    </FilterBar>
  );
}
