import type { DateRange } from '@mirvo/domain/dates.ts';
import { useAddressFilter } from './address.ts';

/** The dates of a list. Until others are chosen they follow the day, so that what is booked after midnight is in it. */
export function useDateRange(usual: () => DateRange) {
  const [chosen, choose] = useAddressFilter<DateRange>({ from: '', to: '' });
  return [chosen.from && chosen.to ? chosen : usual(), choose] as const;
}
