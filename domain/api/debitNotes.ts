/*
 * Defines how goods going back to a supplier are entered, previewed, saved and shown as a debit
 * note. The preview and save requests share one schema, so the lines that were previewed can be
 * saved unchanged with an id added. In the answers, the money totals sit inside `CostOnly`, apart
 * from the number, supplier and pairs in `DebitNoteHead`, which can therefore be used without
 * them.
 */
import { z } from 'zod';
import type { StockBucket } from '../journals.ts';
import { RETURN_BUCKETS } from '../purchasing.ts';
import { bookDate, id, optionalText } from './fields.ts';
import type { TaxRow } from './gst.ts';
import { type ArticleColourGroup, type CostOnly, goodsLine } from './purchases.ts';
import type { Sent } from './sent.ts';
import type { SupplierAddress } from './suppliers.ts';

/** Against a bill it names the purchase; without one, the supplier and the location. */
export const debitNotePreviewRequest = z.object({
  purchaseId: id.optional(),
  supplierId: id.optional(),
  locationId: id.nullish(),
  date: bookDate.optional(),
  bucket: z.enum(RETURN_BUCKETS).optional(),
  reason: optionalText(200).optional(),
  lines: z.array(goodsLine).max(500),
});
export type DebitNotePreviewRequest = z.infer<typeof debitNotePreviewRequest>;

/**
 * The id is required and gets no default, unlike `ownId`, so the client has to supply one before
 * it saves.
 */
export const saveDebitNoteRequest = debitNotePreviewRequest.extend({ id });
export type SaveDebitNoteRequest = z.infer<typeof saveDebitNoteRequest>;

export type DebitNotePreview = CostOnly<{
  taxable: number;
  gst: number;
  roundOff?: number | null;
  total: number;
  ledger?: { balanceBefore: number; balanceAfter: number } | null;
}>;

interface DebitNoteFields {
  id: string;
  number: string;
  date: string;
  purchaseId?: string | null;
  purchaseNumber?: string | null;
  billNo?: string | null;
  supplierId: string;
  supplierName: string;
  reason?: string | null;
  pairs: number;
  staffName: string;
}

export type DebitNoteHead = Sent<DebitNoteFields, 'purchaseId' | 'purchaseNumber' | 'billNo' | 'reason' | 'staffName'>;

export type DebitNote = DebitNoteHead & CostOnly<TaxRow & { roundOff?: number | null; total: number }>;

export interface DebitNoteDetailView {
  /**
   * `return` is a reserved word: it works as a property, but destructuring must rename it, as in
   * `{ return: note }`.
   */
  return: DebitNote;
  groups: (ArticleColourGroup & { pairs: number; taxable?: number | null })[];
  lines: { bucket: StockBucket; qty: number }[];
  supplier: SupplierAddress;
  /** Null where the shop took no input credit. */
  gstReversal?: { gst: number } | null;
}
