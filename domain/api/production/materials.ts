/*
 * Describes raw materials, from the fields that people fill in to the stock moves that they read.
 * `materialFields` is the base: a new material adds an optional opening stock to it, and
 * `RawMaterial` adds quantity and cost. Stock changes come through separate requests for opening,
 * adjustment and purchase, so `qtyMilli` stands in the answer but is not a field to save.
 */
import { z } from 'zod';
import {
  MATERIAL_ADJUST_REASONS,
  MATERIAL_KINDS,
  MATERIAL_UNITS,
  type MaterialMoveType,
  type MaterialUnit,
} from '../../production.ts';
import { basisPoints, bookDate, id, optionalText, orNull, ownId, paise, paperNumber, requiredText } from '../fields.ts';
import { payment } from '../payments.ts';
import { milli, posting, rate, signedMilli } from './fields.ts';

export const materialFields = z.object({
  name: requiredText(120),
  code: optionalText(30),
  kind: z.enum(MATERIAL_KINDS),
  unit: z.enum(MATERIAL_UNITS),
  lowQtyMilli: orNull(milli),
  supplierId: orNull(id),
  gstRateBp: basisPoints.default(0),
  hsn: orNull(z.string().regex(/^\d{1,8}$/)),
  notes: optionalText(300),
  active: z.boolean().default(true),
});
/**
 * The parsed side, where `gstRateBp` and `active` are filled in. `NewMaterialRequest` is the
 * sending side, where both may be left out and then become 0 and true.
 */
export type MaterialFields = z.output<typeof materialFields>;

export const newMaterialRequest = materialFields.extend({
  openingQtyMilli: milli.optional(),
  openingRate: rate.optional(),
});
export type NewMaterialRequest = z.input<typeof newMaterialRequest>;

export interface RawMaterial extends MaterialFields {
  id: string;
  qtyMilli: number;
  low: boolean;
  avgCost?: number;
  stockValue?: number;
}

/** "0" lists the materials that are not in use, in place of those that are. */
export const materialListQuery = z.object({ active: z.enum(['0', '1']).default('1') });

export interface MaterialMove {
  id: string;
  date: string;
  type: MaterialMoveType;
  /** Above 0 came into the store, and so does `value`. */
  qtyMilli: number;
  balanceMilli: number;
  refNo?: string | null;
  note?: string | null;
  unitCost?: number;
  value?: number;
}

export interface MaterialView {
  material: RawMaterial;
  /** The latest first. */
  moves: MaterialMove[];
}

/**
 * Here the quantity must be at least 1 and the rate must be given, while a new material may leave
 * out either of its opening fields.
 */
export const materialOpeningRequest = z.object({ qtyMilli: milli.min(1), rate });
export type MaterialOpeningRequest = z.infer<typeof materialOpeningRequest>;

/**
 * Exactly one of `countedMilli` and `diffMilli` must be given. With both, the test compares false
 * with false, and with neither, true with true, so either request is refused. It looks for
 * undefined and not for a falsy value, because a 0 is also an entry.
 */
export const materialAdjustRequest = posting
  .extend({
    id: ownId,
    countedMilli: milli.optional(),
    diffMilli: signedMilli.optional(),
    reason: z.enum(MATERIAL_ADJUST_REASONS),
  })
  .refine(({ countedMilli, diffMilli }) => (countedMilli === undefined) !== (diffMilli === undefined));
export type MaterialAdjustRequest = z.infer<typeof materialAdjustRequest>;

/**
 * A bill needs at least one line, and a line needs a quantity of 1 or more. `payments` may be
 * absent or empty, which is how a bill that is not paid yet comes in.
 */
export const materialPurchase = posting.extend({
  supplierId: id,
  billNo: paperNumber(40).optional(),
  billDate: bookDate.optional(),
  /** The same bill number was entered before, and the person has confirmed it. */
  allowDuplicateBill: z.boolean().optional(),
  lines: z
    .array(z.object({ materialId: id, qtyMilli: milli.min(1), rate, gstRateBp: basisPoints }))
    .min(1)
    .max(200),
  otherCharges: paise.optional(),
  payments: z.array(payment).max(20).optional(),
});
export type MaterialPurchase = z.infer<typeof materialPurchase>;

export interface MaterialPurchaseRow {
  id: string;
  number: string;
  status: 'ACTIVE' | 'CANCELLED';
  supplierName: string;
  date: string;
  billNo?: string | null;
  lines: { name: string; qtyMilli: number; unit: MaterialUnit }[];
  total: number;
  paid: number;
}

export interface SavedMaterialPurchase {
  purchase: MaterialPurchaseRow;
  supplierBalance: number;
}
