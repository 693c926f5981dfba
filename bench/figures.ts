export interface Figure {
  what: string;
  value: number;
  /** The most that `value` may be. */
  aim: number;
  unit: 'ms' | 'KiB' | 'times';
  /** What stands behind the value. */
  detail?: string;
}

/** By nearest rank, so that the answer is always a sample that was taken. */
export function percentile(samples: number[], rank: number): number {
  return samples.toSorted((a, b) => a - b)[Math.ceil((samples.length * rank) / 100) - 1] ?? NaN;
}

/** The processor time, in milliseconds, of the server, which runs in this process. A busy machine hardly lengthens it. */
export async function serverTime(work: () => Promise<unknown>): Promise<number> {
  const start = process.cpuUsage();
  await work();
  const { user, system } = process.cpuUsage(start);
  return (user + system) / 1000;
}

export const median = (samples: number[]) => percentile(samples, 50);

export const rounded = (value: number) => value.toFixed(value < 10 ? 2 : 0);

export function medianFigure(what: string, samples: number[], aim: number): Figure {
  const detail = `median of ${samples.length}, slowest ${rounded(Math.max(...samples))}`;
  return { what, value: median(samples), aim, unit: 'ms', detail };
}

export function p95Figure(what: string, samples: number[], aim: number): Figure {
  const detail = `95th percentile of ${samples.length}, median ${rounded(median(samples))}`;
  return { what, value: percentile(samples, 95), aim, unit: 'ms', detail };
}

/** A cost that must not grow with the catalogue, or with the length of the day. */
export function growthFigure(what: string, large: number, small: number, unit: string): Figure {
  return {
    what,
    value: large / small,
    aim: 1.2,
    unit: 'times',
    detail: `${rounded(large)} and ${rounded(small)} ${unit}`,
  };
}

export function formatFigure({ what, value, aim, unit, detail = '' }: Figure): string {
  const columns = [what.padEnd(52), `${rounded(value)} ${unit}`.padStart(10), `aim ${aim}`.padEnd(8)];
  return [...columns, value <= aim ? 'met   ' : 'MISSED', detail].join('  ');
}
