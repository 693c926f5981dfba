import { z } from 'zod';
import { toLatinDigits } from '../text.ts';

/** The page takes only types from here, so this runs on a server alone. */
declare const crypto: { randomUUID(): string };

export const id = z.string().min(1).max(64);
/** For an entry that a client may post without an id. Whoever gives one may repeat the request: it is booked once. */
export const ownId = id.default(() => crypto.randomUUID());

export const isoDate = z.iso.date();

/** A day on which something happened or will happen. One from before any shop's books is a slip of the finger. */
export const bookDate = isoDate.refine((date) => date >= '2000-01-01');

/** A thousand crore: above any real amount, and low enough that sums stay exact. */
const MAX_PAISE = 1_000_000_000_000;
export const signedPaise = z.int().min(-MAX_PAISE).max(MAX_PAISE);
export const paise = signedPaise.min(0);
export const basisPoints = z.int().min(0).max(10_000);

export const requiredText = (max: number) => z.string().trim().min(1).max(max);

/** Missing, null and blank all arrive as null. */
export const optionalText = (max: number) =>
  z
    .string()
    .trim()
    .max(max)
    .nullish()
    .transform((text) => text || null);

/** Of somebody's bill or slip: it is one number, whatever keyboard its digits were typed on. */
export const paperNumber = (max: number) => optionalText(max).transform((text) => text && toLatinDigits(text));

/** Missing and null both arrive as null. */
export const orNull = <T extends z.ZodType>(schema: T) => schema.nullable().default(null);

export const allDifferent = (values: readonly string[]) =>
  new Set(values.map((value) => value.toLowerCase())).size === values.length;

/** The name that an upload was stored under. */
export const storedFile = z.string().regex(/^[\w-]{1,80}\.[a-z]{3,4}$/);

export const clockTime = z.string().regex(/^([01]\d|2[0-3]):[0-5]\d$/);

/** A record that the server keeps unread, up to this many characters of JSON. */
export const unreadRecord = (max: number) =>
  z.record(z.string(), z.unknown()).refine((record) => JSON.stringify(record).length <= max);

/** A whole number in a query string. */
export const queryCount = (fallback: number, max: number) => z.coerce.number().int().min(1).max(max).default(fallback);

/** A switch in a query string: on when it is "1". */
export const queryFlag = z
  .string()
  .optional()
  .transform((text) => text === '1');

export const reasonRequest = z.object({ reason: requiredText(500) });

export const dateRange = z.object({ from: isoDate, to: isoDate });
