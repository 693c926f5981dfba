import type { DayClose, DayCloseSummary } from '@mirvo/domain/api/dayClose.ts';
import { collection } from './collection.ts';

/** Under the date as their id, with the figures of the moment. What is entered for the day later changes only the books. */
export interface StoredDayClose extends Omit<DayClose, 'systemCash' | 'difference'> {
  id: string;
  summary: DayCloseSummary;
  closedAt: string;
}

export const dayCloses = collection<StoredDayClose>('dayCloses', { what: 'dayClose' });
