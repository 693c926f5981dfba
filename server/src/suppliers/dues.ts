import type { SupplierLedgerEntry } from '@mirvo/domain/api/journals.ts';
import type { DueBill, Supplier, SupplierDues } from '@mirvo/domain/api/suppliers.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { SUPPLIER_DUES_BUCKETS, type SupplierDuesBucket } from '@mirvo/domain/suppliers.ts';
import { accountItems, payBy } from '#core/accountItems.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { ShopContext } from '#core/shopContext.ts';
import { suppliers } from './records.ts';

/** The bills not yet paid in full, the first due first. A payment or debit note made for a bill goes to that one. */
function openBills(shop: ShopContext, supplierId: string): DueBill[] {
  const entries = supplierLedger.entries.list(shop, { where: { partyId: supplierId } });
  return accountItems<SupplierLedgerEntry>(entries, (payment, bill) => {
    const { noteCode, noteParams, refType, refId } = payment;
    const isOwn =
      noteCode === 'AGAINST_PURCHASE'
        ? noteParams?.number === bill.refNo
        : refId === bill.refId && refType === bill.refType;
    return isOwn ? Infinity : 0;
  })
    .filter(({ open }) => open > 0)
    .map(({ entry: { refType, refId, refNo, type, date, dueDate }, amount, open }): DueBill => {
      const overdueDays = Math.max(0, daysBetween(dueDate ?? date, shop.today));
      return { refType, refId, refNo, type, date, dueDate, amount, open, overdueDays };
    })
    .toSorted((a, b) => payBy(a).localeCompare(payBy(b)));
}

/** Tells what is still open on a bill of any kind, reading each supplier's account only once. */
export function openReader(shop: ShopContext): (bill: { id: string; supplierId: string }) => number {
  const billsBySupplier = new Map<string, DueBill[]>();
  return ({ id, supplierId }) => {
    const bills = billsBySupplier.get(supplierId) ?? openBills(shop, supplierId);
    billsBySupplier.set(supplierId, bills);
    return bills.find((bill) => bill.refId === id)?.open ?? 0;
  };
}

function bucketOf(overdueDays: number): SupplierDuesBucket {
  return SUPPLIER_DUES_BUCKETS[Math.ceil(overdueDays / 30)] ?? 'd90';
}

interface NamedDues extends SupplierDues {
  supplier: Pick<Supplier, 'id' | 'name'>;
  balance: number;
}

function duesOf(shop: ShopContext, { id, name }: Supplier): NamedDues {
  const bills = openBills(shop, id);
  const buckets = { notDue: 0, d1_30: 0, d31_60: 0, d61_90: 0, d90: 0 };
  for (const bill of bills) buckets[bucketOf(bill.overdueDays)] += bill.open;
  const balance = sumOf(bills, (bill) => bill.open);
  const dates = bills.map(payBy);
  return {
    supplier: { id, name },
    ...buckets,
    balance,
    overdue: balance - buckets.notDue,
    oldestDueDate: dates.find((date) => date < shop.today) ?? null,
    nextDueDate: dates.find((date) => date >= shop.today) ?? null,
    bills,
  };
}

/** Of one supplier, or of all suppliers of goods. */
export function supplierDues(shop: ShopContext, supplierId?: string) {
  const parties = supplierId
    ? [suppliers.get(shop, supplierId)]
    : suppliers.list(shop, { where: { kind: 'SUPPLIER' }, orderBy: 'name' });
  const balances = supplierLedger.balancesByParty(
    shop,
    parties.map((party) => party.id),
  );
  const balanceOf = (party: Supplier) => balances.get(party.id)?.MONEY ?? 0;
  const rows = parties.filter((party) => balanceOf(party) > 0).map((party) => duesOf(shop, party));
  return {
    rows,
    totals: {
      balance: sumOf(rows, (row) => row.balance),
      overdue: sumOf(rows, (row) => row.overdue),
      notDue: sumOf(rows, (row) => row.notDue),
      advance: sumOf(parties, (party) => Math.max(0, -balanceOf(party))),
    },
  };
}
