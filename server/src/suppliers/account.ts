import type { SupplierLedgerEntry } from '@mirvo/domain/api/journals.ts';
import type { Payment } from '@mirvo/domain/api/payments.ts';
import type { Supplier, SupplierPayment, SupplierVoucher } from '@mirvo/domain/api/suppliers.ts';
import { addDays, toIstDate } from '@mirvo/domain/dates.ts';
import type { DayBookCategory } from '@mirvo/domain/journals.ts';
import type { SupplierKind } from '@mirvo/domain/suppliers.ts';
import { audit } from '#core/audit.ts';
import { bookPayments, totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { takeNumber } from '#core/numbering.ts';
import { requireRight } from '#core/rights.ts';
import { ShopContext } from '#core/shopContext.ts';
import { suppliers } from './records.ts';

const PAYMENT_CATEGORIES: Record<SupplierKind, DayBookCategory> = {
  SUPPLIER: 'PURCHASE_PAY',
  KARIGAR: 'WAGES',
  JOBWORKER: 'JOB_WORK',
};

export const supplierBalance = (shop: ShopContext, supplierId: string): number =>
  supplierLedger.balances(shop, supplierId).MONEY;

export const dueDateFor = (supplier: Supplier, billDate: string): string => addDays(billDate, supplier.creditDays);

/** The opening balance, then every other entry by date. */
export function supplierStatement(shop: ShopContext, supplierId: string): SupplierLedgerEntry[] {
  const entries = supplierLedger.statement(shop, supplierId);
  const isOpening = (entry: SupplierLedgerEntry) => entry.type === 'OPENING';
  return [...entries.filter(isOpening), ...entries.filter((entry) => !isOpening(entry))];
}

export function setSupplierOpening(shop: ShopContext, supplierId: string, amount: number): void {
  const { name, createdAt } = suppliers.get(shop, supplierId);
  const entries = supplierStatement(shop, supplierId);
  const openings = entries.filter((entry) => entry.type === 'OPENING');
  const change = amount - totalOf(openings);
  if (change === 0) return;
  // Whoever adds a supplier may say what is owed; correcting an account in use is an edit.
  if (entries.length > 0) requireRight(shop, ['purchases', 'edit']);

  const was = { partyId: supplierId, type: 'OPENING', reversalOf: null } as const;
  const dueDate = supplierLedger.entries.list(shop, { where: was }).at(-1)?.dueDate;
  const [date] = [toIstDate(createdAt), ...entries.map((entry) => entry.date)].toSorted();
  const source = { refType: 'supplier', refId: supplierId, date };
  supplierLedger.setOpening(shop, source, { partyId: supplierId, account: 'MONEY', type: 'OPENING', amount, dueDate });
  audit(shop, 'SUPPLIER_OPENING', { name, amount }, { entityId: supplierId });
}

/** Takes the money out of the day book and off the account. Paid under a bill's own source, it settles that bill first. */
export function bookSupplierPayments(
  shop: ShopContext,
  source: JournalSource,
  supplier: Supplier,
  payments: readonly Payment[],
): void {
  bookPayments(shop, source, {
    direction: 'OUT',
    category: PAYMENT_CATEGORIES[supplier.kind],
    payments,
    partyName: supplier.name,
  });
  supplierLedger.post(shop, source, {
    partyId: supplier.id,
    account: 'MONEY',
    type: 'PAYMENT',
    amount: -totalOf(payments),
  });
}

/** What is paid beyond the balance lies with the supplier as an advance. */
export function paySupplier(
  shop: ShopContext,
  supplierId: string,
  { id, payments, date = shop.today, note }: SupplierPayment,
): SupplierVoucher {
  const supplier = suppliers.get(shop, supplierId);
  const { number } = takeNumber(shop, 'SP', { date });
  const total = totalOf(payments);
  bookSupplierPayments(shop, { refType: 'supplier_payment', refId: id, refNo: number, date, note }, supplier, payments);
  audit(shop, 'SUPPLIER_PAYMENT', { number, supplier: supplier.name, amount: total }, { entityId: supplierId });
  return { number, total };
}
