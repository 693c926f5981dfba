import { z } from 'zod';
import { isValidGstin } from '../identifiers.ts';
import { SUPPLIER_GST_TYPES, SUPPLIER_KINDS, type SupplierDuesBucket } from '../suppliers.ts';
import { bookDate, id, optionalText, orNull, requiredText, signedPaise } from './fields.ts';
import type { SupplierLedgerEntry } from './journals.ts';
import { payment } from './payments.ts';
import type { Sent } from './sent.ts';

export const saveSupplierRequest = z.object({
  /** Names the supplier to change; without it one is added. */
  id: id.nullish(),
  name: requiredText(120),
  phone: orNull(z.string().regex(/^[\d+]{1,15}$/)),
  gstin: orNull(z.string().trim().toUpperCase().refine(isValidGstin)),
  address: optionalText(300),
  city: optionalText(80),
  stateCode: orNull(z.string().regex(/^\d{2}$/)),
  notes: optionalText(300),
  /** Counts only when adding: a supplier never changes its kind. */
  kind: z.enum(SUPPLIER_KINDS).default('SUPPLIER'),
  gstType: z.enum(SUPPLIER_GST_TYPES).default('REGULAR'),
  creditDays: z.int().min(0).max(365).default(0),
  brandIds: z.array(id).max(500).default([]),
});
export type SaveSupplierRequest = z.input<typeof saveSupplierRequest>;

export interface Supplier extends z.output<typeof saveSupplierRequest> {
  id: string;
}

/** Missing, the GST type is REGULAR, the credit days are 0 and there are no brands. */
export type SentSupplier = Sent<
  Supplier,
  'phone' | 'gstin' | 'address' | 'city' | 'stateCode' | 'notes' | 'gstType' | 'creditDays' | 'brandIds'
>;

/** What a paper for the supplier says of it. */
export type SupplierAddress = Pick<SentSupplier, 'name' | 'address' | 'city' | 'phone' | 'gstin'>;

export const supplierListQuery = z.object({ kind: z.enum(SUPPLIER_KINDS).optional() });
export const oneSupplierQuery = z.object({ supplierId: id.optional() });

export interface SupplierListEntry {
  supplier: SentSupplier;
  /** Above 0 the shop owes the supplier, below 0 the supplier holds an advance. Only for staff who may see cost. */
  balances?: { MONEY?: number | null } | null;
}

export type SupplierAccountEntry = Sent<
  Pick<
    SupplierLedgerEntry,
    'id' | 'type' | 'date' | 'refType' | 'refId' | 'refNo' | 'amount' | 'note' | 'noteCode' | 'noteParams'
  >,
  'refType' | 'refId' | 'refNo' | 'note' | 'noteCode' | 'noteParams'
>;

export interface SupplierLedgerView extends SupplierListEntry {
  /** Oldest first. */
  entries: SupplierAccountEntry[];
}

/** Replaces the earlier opening balance; below 0 is an advance. */
export const supplierOpeningRequest = z.object({ amount: signedPaise });

export const supplierPayment = z.object({
  id,
  payments: z.array(payment).min(1).max(20),
  date: bookDate.optional(),
  note: optionalText(200).optional(),
});
export type SupplierPayment = z.infer<typeof supplierPayment>;

export interface SupplierVoucher {
  number: string;
  total: number;
}

export interface DueBill extends Pick<
  SupplierAccountEntry,
  'refType' | 'refId' | 'refNo' | 'type' | 'date' | 'amount'
> {
  dueDate?: string | null;
  /** What is still to pay of `amount`. */
  open: number;
  overdueDays: number;
}

export interface SupplierDues extends Record<SupplierDuesBucket, number> {
  supplier: { id: string };
  overdue: number;
  oldestDueDate?: string | null;
  nextDueDate?: string | null;
  bills: DueBill[];
}

export interface SupplierDuesReport {
  /** Only the suppliers that are owed something. */
  rows: SupplierDues[];
  totals: { balance: number; overdue: number; notDue: number; advance: number };
}
