import type { DayClose } from '@mirvo/domain/api/dayClose.ts';
import { collection } from './collection.ts';

/** Under the date as their id. */
export type StoredDayClose = Required<DayClose> & { id: string };

export const dayCloses = collection<StoredDayClose>('dayCloses', { what: 'dayClose' });
