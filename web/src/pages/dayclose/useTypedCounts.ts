import { useEffect, useState } from 'react';
import { isRecord } from '#platform/record.ts';
import { sessionStore } from '#platform/session.ts';
import { tabStorage } from '#platform/storage.ts';
import type { TypedCount } from './CashCountForm.tsx';

interface TypedCounts {
  byDay: Partial<Record<string, TypedCount>>;
  /** When and for which day something was last typed, and which day was then being counted again. */
  last?: { at: number; date: string; recounted: string | null };
}

export const NO_COUNTS: TypedCounts = { byDay: {} };

const HOUR_MS = 60 * 60_000;

/** What was counted earlier is no longer what lies in the drawer. */
const isRecent = (stored: unknown): stored is TypedCounts =>
  isRecord(stored) && isRecord(stored.last) && Date.now() - Number(stored.last.at) < HOUR_MS;

/** Each day keeps what this person has typed for it while another day or page is looked at, if only because a scan hit the date. */
export function useTypedCounts() {
  const [key] = useState(() => `mirvo.dayclose.${sessionStore.getState().staff?.id}`);
  const [counts, setCounts] = useState(() => {
    const stored = tabStorage.getJson(key);
    return isRecent(stored) ? stored : NO_COUNTS;
  });
  useEffect(() => void tabStorage.setJson(key, counts), [key, counts]);
  /** For a save that may end after its page was left. */
  const forgetStored = () => tabStorage.remove(key);
  return { counts, setCounts, forgetStored };
}
