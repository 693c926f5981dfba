import type { DayClose } from '@mirvo/domain/api/dayClose.ts';
import { collection } from '#core/collection.ts';

/** Under the date as their id. */
export const dayCloses = collection<DayClose & { id: string }>('dayCloses', { what: 'dayClose' });
