import { z } from 'zod';
import {
  CLAIM_CUSTOMER_STATUSES,
  CLAIM_DEFECTS,
  CLAIM_DISPOSALS,
  CLAIM_RESOLUTIONS,
  SUPPLIER_SETTLEMENTS,
  type ClaimCustomerStatus,
  type ClaimDefect,
  type ClaimDisposal,
  type ClaimResolution,
  type ClaimSupplierStatus,
  type ClaimWarranty,
  type SupplierSettlement,
} from '../claims.ts';
import {
  bookDate,
  id,
  isoDate,
  optionalText,
  orNull,
  paise,
  paperNumber,
  queryCount,
  requiredText,
  storedFile,
} from './fields.ts';
import { payment } from './payments.ts';
import { repairServiceRows } from './repair.ts';

/** A defective pair brought back. A pair that is not in the catalogue has only the texts that were typed for it. */
export interface Claim {
  id: string;
  number: string;
  date: string;
  ageDays: number;
  staffName: string | null;
  customerId: string | null;
  customerName: string | null;
  customerPhone: string | null;
  invoiceNo: string | null;
  billDate: string | null;
  variantId: string | null;
  articleId: string | null;
  articleNo: string | null;
  articleName: string | null;
  brand: string | null;
  colour: string | null;
  size: string | null;
  price: number | null;
  /** What the supplier is asked for; only for staff who may see cost. */
  cost?: number | null;
  defectType: ClaimDefect;
  description: string | null;
  photos: string[];
  warrantyUntil: string | null;
  /** On the day of the claim. */
  outOfWarranty: boolean;
  pairInStock: boolean;

  customerStatus: ClaimCustomerStatus;
  resolution: ClaimResolution | null;
  resolutionNote: string | null;
  resolvedDate: string | null;
  replacementLabel: string | null;
  settledAmount: number | null;
  repairJobId: string | null;
  repairJobNo: string | null;

  supplierStatus: ClaimSupplierStatus;
  supplierId: string | null;
  supplierName: string | null;
  batchId: string | null;
  batchNo: string | null;
  supplierSentDate: string | null;
  supplierDays: number | null;
  courier: string | null;
  lrNo: string | null;
  supplierSettlement: SupplierSettlement | null;
  /** Only for staff who may see cost. */
  supplierCreditAmount?: number | null;
  supplierCreditNoteNo: string | null;
  supplierNote: string | null;
  supplierSettledDate: string | null;
  disposal: ClaimDisposal | null;
}

export interface ClaimView {
  claim: Claim;
  /** The customer's mobile of today; the claim keeps the one that its slip was printed with. */
  phone?: string | null;
  warranty: ClaimWarranty;
}

export const claimListQuery = z.object({
  q: optionalText(200),
  customerStatus: z.enum(CLAIM_CUSTOMER_STATUSES).optional(),
  customerId: id.optional(),
  pageSize: queryCount(100, 500),
});
export type ClaimListFilter = z.input<typeof claimListQuery>;

export interface ClaimList {
  rows: Claim[];
  total: number;
}

export const claimWarrantyQuery = z.object({ variantId: id.optional(), billDate: isoDate.optional() });

/** A bill's number or its id. */
export const claimInvoiceQuery = z.object({ q: requiredText(200) });

export interface ClaimInvoiceLine {
  invoiceLineId: string;
  articleNo: string;
  name: string;
  colour: string;
  size: string;
  price: number;
  /** Pairs that the customer still has. */
  returnable?: number;
  warranty: ClaimWarranty;
}

export type SavedClaim = Pick<Claim, 'id' | 'number'>;

export interface ClaimInvoice extends Pick<Claim, 'id' | 'number' | 'date' | 'customerName' | 'customerPhone'> {
  lines: ClaimInvoiceLine[];
}

/** Names a line of a bill, or else a catalogue pair, or else describes the pair. */
export const newClaimRequest = z
  .object({
    id,
    invoiceId: orNull(id),
    invoiceLineId: orNull(id),
    customerId: orNull(id),
    billDate: orNull(bookDate),
    price: orNull(paise),
    variantId: orNull(id),
    articleName: optionalText(120),
    brand: optionalText(60),
    colour: optionalText(40),
    size: optionalText(10),
    defectType: z.enum(CLAIM_DEFECTS),
    description: optionalText(500),
    photos: z.array(storedFile).max(4).default([]),
    supplierId: orNull(id),
  })
  .refine((claim) => claim.invoiceId ?? claim.variantId ?? claim.articleName);
export type NewClaimRequest = z.input<typeof newClaimRequest>;
export type NewClaim = z.output<typeof newClaimRequest>;

export const resolveClaimRequest = z.object({
  resolution: z.enum(CLAIM_RESOLUTIONS),
  note: optionalText(300),
  takePair: z.boolean().default(true),
  /** The same pair again unless given. */
  replacementVariantId: orNull(id),
  amount: paise.default(0),
  refund: z.array(payment).max(10).default([]),
  /** A job that was opened for the claim already; otherwise one is opened with `services`. */
  repairJobId: orNull(id),
  services: repairServiceRows.default([]),
  promisedDate: orNull(bookDate),
});
export type ResolveClaimRequest = z.input<typeof resolveClaimRequest>;
export type ClaimDecision = z.output<typeof resolveClaimRequest>;

export const sendClaimRequest = z.object({
  supplierId: orNull(id),
  courier: optionalText(60),
  lrNo: paperNumber(40),
  note: optionalText(200),
});
export type SendClaimRequest = z.input<typeof sendClaimRequest>;
export const sendClaimsRequest = sendClaimRequest.extend({ claimIds: z.array(id).max(500) });

export const acceptClaimRequest = z.object({
  mode: z.enum(SUPPLIER_SETTLEMENTS),
  /** The claim's value unless given. */
  creditAmount: orNull(paise.min(1)),
  creditNoteNo: paperNumber(40),
  note: optionalText(200),
});
export type AcceptClaimRequest = z.input<typeof acceptClaimRequest>;

export const rejectClaimRequest = z.object({ reason: requiredText(200), disposal: z.enum(CLAIM_DISPOSALS) });
export type RejectClaimRequest = z.infer<typeof rejectClaimRequest>;

/** The claims that went to one supplier together. */
export interface ClaimBatch extends Pick<Claim, 'id' | 'number' | 'date'> {
  supplierName: string;
  pairs: number;
}

export const BATCH_CLAIM_MEMBERS = [
  'number',
  'articleNo',
  'articleName',
  'colour',
  'size',
  'defectType',
  'description',
  'invoiceNo',
  'billDate',
  'cost',
] as const;

/** The list as it is printed. */
export interface ClaimBatchView {
  batch: Pick<Claim, 'number' | 'date' | 'courier' | 'lrNo'> & {
    note: string | null;
    pairs: number;
    /** Only for staff who may see cost. */
    value?: number | null;
  };
  supplier: { name: string; phone?: string | null; gstin?: string | null; address?: string | null };
  claims: Pick<Claim, (typeof BATCH_CLAIM_MEMBERS)[number]>[];
}

export const supplierPendingQuery = z.object({ supplierId: id.optional() });

/** Every `value` here is only for staff who may see cost. */
export interface PendingWithSupplier extends Pick<Claim, 'supplierId' | 'supplierName'> {
  pairs: number;
  value?: number | null;
  oldestDays: number | null;
  sent: number;
  claims: Claim[];
}

export interface SupplierClaimsPending {
  pairs: number;
  value?: number | null;
  suppliers: PendingWithSupplier[];
}
