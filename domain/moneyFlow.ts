/*
 * Totals the amounts of day book entries into money in and money out, from one mixed list.
 */
import type { MoneyFlow } from './api/accounts.ts';
import type { DayBookEntry } from './api/journals.ts';
import { sumOf } from './gst.ts';

export function flowOf(entries: readonly Pick<DayBookEntry, 'direction' | 'amount'>[]): MoneyFlow {
  // An entry of the other direction counts as 0, so the list need not be split first.
  const going = (direction: DayBookEntry['direction']) =>
    sumOf(entries, (entry) => (entry.direction === direction ? entry.amount : 0));
  return { in: going('IN'), out: going('OUT') };
}
