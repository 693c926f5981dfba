import type { DayClose } from '@mirvo/domain/api/dayClose.ts';
import { collection } from './collection.ts';

/** Under the date as their id. What the count differed by stands in the day book, where later entries explain it. */
export interface StoredDayClose extends Required<Omit<DayClose, 'systemCash' | 'difference' | 'summary'>> {
  id: string;
  /** The first count was replaced. */
  reclosed: boolean;
}

export const dayCloses = collection<StoredDayClose>('dayCloses', { what: 'dayClose' });
