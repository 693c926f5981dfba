import { useEffect, useState } from 'react';
import { typedEntries } from '#platform/typedEntries.ts';

export interface TypedCount {
  mode: 'notes' | 'total';
  notes: Record<number, string>;
  total: number | null;
  note: string;
}

export const NOTHING_TYPED: TypedCount = { mode: 'notes', notes: {}, total: null, note: '' };

export const isBegun = ({ notes, total, note } = NOTHING_TYPED): boolean =>
  total !== null || note !== '' || Object.values(notes).some(Boolean);

interface DayCount extends TypedCount {
  /** The day. */
  id: string;
  /** Whether that was closed already. */
  recounting: boolean;
  typedAt: number;
}

const dayCounts = typedEntries<DayCount>('dayclose');

const HOUR_MS = 60 * 60_000;
/** What was counted earlier is no longer what lies in the drawer. */
const recentCounts = () => dayCounts.read().filter(({ typedAt }) => Date.now() - typedAt < HOUR_MS);

/** Each day keeps what was typed for it while another day or page is looked at, if only because a scan hit the date. */
export function useTypedCounts() {
  const [key] = useState(dayCounts.ownKey);
  const [counts, setCounts] = useState(recentCounts);
  useEffect(() => void dayCounts.write(counts, key), [key, counts]);
  const of = (day: string) => counts.find(({ id }) => id === day);
  const others = (day: string) => counts.filter(({ id }) => id !== day);
  return {
    of,
    last: counts.at(-1),
    type: (day: string, recounting: boolean, change: Partial<TypedCount>) =>
      setCounts([
        ...others(day),
        { ...(of(day) ?? NOTHING_TYPED), ...change, id: day, recounting, typedAt: Date.now() },
      ]),
    forget: (day: string) => setCounts(others(day)),
    /** For a save that may end after its page was left. */
    forgetStored: (day: string) => dayCounts.change((count) => (count.id === day ? [] : count), key),
  };
}
