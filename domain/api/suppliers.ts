import { z } from 'zod';
import { isValidGstin } from '../identifiers.ts';
import { SUPPLIER_GST_TYPES, SUPPLIER_KINDS, type SupplierDuesBucket } from '../suppliers.ts';
import { id, isoDate, optionalText, orNull, requiredText, signedPaise } from './fields.ts';
import type { SupplierLedgerEntry } from './journals.ts';
import { payment } from './payments.ts';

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
  createdAt: string;
}

export const supplierListQuery = z.object({ kind: z.enum(SUPPLIER_KINDS).optional() });
export const oneSupplierQuery = z.object({ supplierId: id.optional() });

export interface SupplierListEntry {
  supplier: Supplier;
  /** Above 0 the shop owes the supplier, below 0 the supplier holds an advance. Only for staff who may see cost. */
  balances: { MONEY?: number };
}

export interface SupplierLedgerView extends SupplierListEntry {
  /** Oldest first. */
  entries: SupplierLedgerEntry[];
}

/** Replaces the earlier opening balance; below 0 is an advance. */
export const supplierOpeningRequest = z.object({ amount: signedPaise });

export const supplierPayment = z.object({
  id,
  payments: z.array(payment).min(1).max(20),
  date: isoDate.optional(),
  note: optionalText(200).optional(),
});
export type SupplierPayment = z.infer<typeof supplierPayment>;

export interface SupplierVoucher {
  number: string;
  total: number;
}

export interface DueBill extends Pick<
  SupplierLedgerEntry,
  'refType' | 'refId' | 'refNo' | 'type' | 'date' | 'dueDate' | 'amount'
> {
  /** What is still to pay of `amount`. */
  open: number;
  overdueDays: number;
}

export interface SupplierDues extends Record<SupplierDuesBucket, number> {
  supplier: Pick<Supplier, 'id' | 'name'>;
  balance: number;
  overdue: number;
  oldestDueDate: string | null;
  nextDueDate: string | null;
  bills: DueBill[];
}

export interface SupplierDuesReport {
  /** Only the suppliers that are owed something. */
  rows: SupplierDues[];
  totals: { balance: number; overdue: number; notDue: number; advance: number };
}
