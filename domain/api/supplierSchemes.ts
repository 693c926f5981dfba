import { z } from 'zod';
import { MAX_SCHEME_SLABS, SCHEME_SLAB_KINDS, SCHEME_STATUSES } from '../purchasing.ts';
import { bookDate, id, optionalText, paise, paperNumber, requiredText } from './fields.ts';

/** On reaching so many paise or pairs, the shop gets `value`: basis points, paise or pairs, by `kind`. */
const schemeSlab = z.object({ reach: paise.min(1), kind: z.enum(SCHEME_SLAB_KINDS), value: paise.min(1) });
export type SchemeSlab = z.infer<typeof schemeSlab>;

export const saveSchemeRequest = z.object({
  /** Names the scheme to change; without it one is added. */
  id: id.optional(),
  name: requiredText(120),
  supplierId: id,
  /** Null counts all brands of the supplier. */
  brandId: id.nullable(),
  basis: z.enum(['VALUE', 'PAIRS']),
  fromDate: bookDate,
  toDate: bookDate,
  slabs: z.array(schemeSlab).min(1).max(MAX_SCHEME_SLABS),
  notes: optionalText(300),
});
export type SaveSchemeRequest = z.output<typeof saveSchemeRequest>;

export interface SupplierScheme extends SaveSchemeRequest {
  id: string;
  status: (typeof SCHEME_STATUSES)[number];
}

export const schemeListQuery = z.object({ supplierId: id.optional(), status: z.enum(SCHEME_STATUSES).optional() });
export type SchemeListQuery = z.output<typeof schemeListQuery>;

/** `achieved`, `target` and `toNext` are paise or pairs, by the scheme's basis. */
export interface SchemeProgress {
  state: 'UPCOMING' | 'RUNNING' | 'ENDED';
  daysLeft: number;
  achieved: number;
  target: number;
  progressBp: number;
  toNext: number;
  nextSlab?: SchemeSlab | null;
  slabReached?: SchemeSlab | null;
  claimDue: number;
  claimFreePairs: number;
  received: number;
  receivedFreePairs: number;
  difference: number;
  freePairsDifference: number;
}

export interface SupplierSchemeView {
  scheme: SupplierScheme;
  progress: SchemeProgress;
  supplierName: string;
  brandName?: string | null;
}

export const schemeCredit = z.object({
  id,
  amount: paise.optional(),
  freePairs: z.int().min(0).max(10_000_000).optional(),
  date: bookDate,
  creditNoteNo: paperNumber(40),
  note: optionalText(200),
});
export type SchemeCredit = z.output<typeof schemeCredit>;
