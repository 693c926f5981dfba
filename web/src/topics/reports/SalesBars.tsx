/*
 * Draws one bar for each point as an SVG that scales to the width of its place, with heights
 * relative to the largest value. Points must come oldest first, since the last one is highlighted
 * as the latest, and their dates must have the day from the ninth character on.
 */
import { formatDayMonth } from '#ui/format.ts';
import { THEME_COLOURS } from '#ui/theme.ts';

interface Props {
  points: readonly { date: string; value: number; label: string }[];
  /** Of the bars, in the drawing's units; it is as wide as its place. */
  height?: number;
}

const WIDTH = 420;
const GAP = 4;
const DAY_NUMBERS_HEIGHT = 14;

const { brown, tan, border, text, muted } = THEME_COLOURS;

export function SalesBars({ points, height = 72 }: Props) {
  if (points.length === 0) return null;
  // The floor of 1 avoids a division by zero when all values are 0.
  const largest = Math.max(1, ...points.map(({ value }) => value));
  // There is one gap fewer than bars: 7 points give (420 − 24) / 7, about 56.6 units each.
  const barWidth = (WIDTH - GAP * (points.length - 1)) / points.length;
  const fullHeight = height + DAY_NUMBERS_HEIGHT;
  return (
    <svg
      role="img"
      aria-label={points.map(({ date, label }) => `${date}: ${label}`).join(', ')}
      viewBox={`0 0 ${WIDTH} ${fullHeight}`}
      style={{ display: 'block', width: '100%' }}
    >
      {points.map(({ date, value, label }, index) => {
        // Counted from the end, so that the latest day has its number and then every second day
        // before it.
        const daysBack = points.length - 1 - index;
        const latest = daysBack === 0;
        const x = index * (barWidth + GAP);
        // At the default height the largest bar is 68 high. Small values are raised to 3 to stay
        // visible, and a day without sales gets a stub of 2.
        const barHeight = value > 0 ? Math.max(3, (value / largest) * (height - 4)) : 2;
        const earlierFill = value > 0 ? tan : border;
        return (
          <g key={date}>
            <rect
              x={x}
              y={height - barHeight}
              width={barWidth}
              height={barHeight}
              rx={3}
              fill={latest ? brown : earlierFill}
              opacity={latest ? 1 : 0.75}
            >
              <title>{`${formatDayMonth(date)}: ${label}`}</title>
            </rect>
            {daysBack % 2 === 0 && (
              <text
                x={x + barWidth / 2}
                y={fullHeight - 2}
                textAnchor="middle"
                fontSize={10}
                fontWeight={latest ? 700 : 400}
                fill={latest ? text : muted}
              >
                {Number(date.slice(8))}
              </text>
            )}
          </g>
        );
      })}
    </svg>
  );
}
