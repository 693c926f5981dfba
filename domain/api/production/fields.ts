import { z } from 'zod';
import { bookDate, id, optionalText, requiredText } from '../fields.ts';

// In every answer of production, a member marked optional is money, which only staff who may see cost receive.

/** A million units and ten lakh rupees a unit: their product still counts exactly. */
export const signedMilli = z.int().min(-1_000_000_000).max(1_000_000_000);
export const milli = signedMilli.min(0);
export const rate = z.int().min(0).max(10_00_000_00);

export const pairCount = z.int().min(0).max(100_000);
export const stageCode = requiredText(40);

export const cell = z.object({ colour: requiredText(40), size: requiredText(10) });
export const pairCells = z.array(cell.extend({ qty: pairCount.min(1) })).max(3600);
export const materialLines = z.array(z.object({ materialId: id, qtyMilli: milli.min(1) })).max(200);

/** `id` books it once; the date is today unless given. */
export const posting = z.object({ id, date: bookDate.optional(), note: optionalText(300).optional() });

/** "PLANNED,IN_PROGRESS" in a query string. */
export const statusList = <const Status extends string>(statuses: readonly [Status, ...Status[]]) =>
  z
    .string()
    .transform((text) => text.split(','))
    .pipe(z.array(z.enum(statuses)))
    .optional();
