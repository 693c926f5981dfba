import { todayIst } from '@mirvo/domain/dates.ts';
import { useSyncExternalStore } from 'react';

const LOOK_EVERY_MS = 2000;

function watchClock(look: () => void) {
  const timer = setInterval(look, LOOK_EVERY_MS);
  return () => clearInterval(timer);
}

/** Today in India, also on a page that stays open past midnight. */
export const useToday = (): string => useSyncExternalStore(watchClock, todayIst);
