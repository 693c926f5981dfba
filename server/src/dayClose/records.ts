/*
 * Keeps a shop's closed days, one record per date, and drops the storage id when a day is shown.
 */
import type { DayClose } from '@mirvo/domain/api/dayClose.ts';
import { collection } from '#core/collection.ts';

/** Under the date as their id. */
type StoredDayClose = Required<DayClose> & { id: string };

export const dayCloses = collection<StoredDayClose>('dayCloses', { what: 'dayClose' });

export const dayCloseView = ({ id, ...close }: StoredDayClose): DayClose => close;
