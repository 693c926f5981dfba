/*
 * Draws returned pairs by reason as one coloured bar, with a separate legend. Both walk
 * RETURN_REASONS in the same order and take the same colours, so bar and legend agree.
 */
import { RETURN_REASONS, type ReturnReasons } from '@mirvo/domain/exchange.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import Box from '@mui/material/Box';
import { useT } from '#platform/messages.ts';
import { RETURN_REASON_COLOURS } from './reasons.ts';
import { LegendLabel, ShareBar } from './ShareBar.tsx';

const NUMBERED_FROM_PERCENT = 12;

export function ReturnReasonBar({ reasons, height = 22 }: { reasons: ReturnReasons; height?: number }) {
  const t = useT();
  const total = sumOf(RETURN_REASONS, (reason) => reasons[reason] ?? 0);
  const shares = RETURN_REASONS.map((reason) => {
    const pairs = reasons[reason] ?? 0;
    // Small shares carry no number inside, as it would not fit; the label still has it. Of 25
    // pairs, 3 are numbered (300 >= 300), 2 are not (200 < 300).
    const text = pairs * 100 >= total * NUMBERED_FROM_PERCENT && String(pairs);
    return {
      weight: pairs,
      fill: RETURN_REASON_COLOURS[reason],
      label: `${t(`exchange.reason.${reason}`)} ${pairs}`,
      text,
    };
  });
  return <ShareBar shares={shares} height={height} />;
}

export function ReturnReasonLegend() {
  const t = useT();
  return (
    <Box sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 2, rowGap: 0.5, mt: 1 }}>
      {RETURN_REASONS.map((reason) => (
        <LegendLabel key={reason} fill={RETURN_REASON_COLOURS[reason]} label={t(`exchange.reason.${reason}`)} />
      ))}
    </Box>
  );
}
