import type { SupplierLedgerEntry } from '@mirvo/domain/api/journals.ts';
import type { DueBill, Supplier, SupplierDues } from '@mirvo/domain/api/suppliers.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { SUPPLIER_DUES_BUCKETS, type SupplierDuesBucket } from '@mirvo/domain/suppliers.ts';
import { standing } from '#core/journal.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { ShopContext } from '#core/shopContext.ts';
import { supplierStatement } from './account.ts';
import { suppliers } from './records.ts';

const payBy = (bill: Pick<DueBill, 'date' | 'dueDate'>) => bill.dueDate ?? bill.date;

/** A payment, cancellation or debit note that was made for this very bill. */
function belongsTo(credit: SupplierLedgerEntry, bill: DueBill): boolean {
  if (credit.noteCode === 'AGAINST_PURCHASE') return credit.noteParams?.number === bill.refNo;
  return credit.refId === bill.refId && credit.refType === bill.refType;
}

/** The bills not yet paid in full. Money that belongs to no bill pays those that fall due first. */
export function openBills(shop: ShopContext, supplierId: string): DueBill[] {
  const entries = standing(supplierStatement(shop, supplierId));
  const bills = entries
    .filter((entry) => entry.amount > 0)
    .map(({ refType, refId, refNo, type, date, dueDate, amount }): DueBill => {
      const overdueDays = Math.max(0, daysBetween(dueDate ?? date, shop.today));
      return { refType, refId, refNo, type, date, dueDate, amount, open: amount, overdueDays };
    })
    .toSorted((a, b) => daysBetween(payBy(b), payBy(a)));

  /** Answers what is left of the money. */
  function settle(bill: DueBill | undefined, money: number): number {
    if (!bill) return money;
    const used = Math.min(bill.open, money);
    bill.open -= used;
    return money - used;
  }

  const credits = entries.filter((entry) => entry.amount < 0);
  let onAccount = sumOf(credits, (credit) =>
    settle(
      bills.find((bill) => belongsTo(credit, bill)),
      -credit.amount,
    ),
  );
  for (const bill of bills) onAccount = settle(bill, onAccount);
  return bills.filter((bill) => bill.open > 0);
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
