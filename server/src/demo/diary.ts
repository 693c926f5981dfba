import { addDays, toIstTime } from '@mirvo/domain/dates.ts';
import type { ShopContext } from '#core/shopContext.ts';

/** The sample shop trades from this many days ago until now. */
export const MONTH = 30;
export const [OPENS, CLOSES] = [10, 21];

interface Entry {
  daysAgo: number;
  hour: number;
  work: (shop: ShopContext) => unknown;
}

/** From `from` days ago to `to` days ago, both included. */
export const daysAgoBetween = (from: number, to: number, step = 1) =>
  Array.from({ length: Math.floor((from - to) / step) + 1 }, (_, index) => from - index * step);

const clockOf = (minutes: number) => new Date(Math.floor(minutes) * 60_000).toISOString().slice(11, 16);

/** The modules each note what happens when, and it is then done in the order of time, so that numbers follow dates. */
export function openDiary(shop: ShopContext) {
  const entries: Entry[] = [];
  const [hours = 0, minutes = 0] = toIstTime(shop.now).split(':').map(Number);
  const minutesNow = hours * 60 + minutes;

  /** Today's trading is squeezed into the hours that have passed: nothing may lie in the future. */
  function minuteOf({ daysAgo, hour }: Entry): number {
    if (daysAgo > 0) return hour * 60;
    const start = Math.max(0, Math.min(OPENS * 60, minutesNow - 60));
    return start + ((Math.min(minutesNow, CLOSES * 60) - start) * (hour - OPENS)) / (CLOSES - OPENS);
  }

  const takeEarliest = () => entries.sort((a, b) => b.daysAgo - a.daysAgo || a.hour - b.hour).shift();

  return {
    /** Half past four is the hour 16.5. The work may note what follows from it. */
    on: (daysAgo: number, hour: number, work: Entry['work']) => void entries.push({ daysAgo, hour, work }),
    live: () => {
      for (let entry = takeEarliest(); entry; entry = takeEarliest())
        entry.work(shop.at(addDays(shop.today, -entry.daysAgo), clockOf(minuteOf(entry))));
    },
  };
}
