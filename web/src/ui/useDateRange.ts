import type { DateRange } from '@mirvo/domain/dates.ts';
import { useState } from 'react';
import { useToday } from '#platform/today.ts';

/** The dates of a list. Until others are chosen they follow the day, so that what is booked after midnight is in it. */
export function useDateRange(usual: () => DateRange) {
  useToday();
  const [chosen, choose] = useState<DateRange | null>(null);
  return [chosen ?? usual(), choose] as const;
}
