import type { CustomerLedgerLine } from '@mirvo/domain/api/journals.ts';
import type { Ageing, OpenBill } from '@mirvo/domain/api/wholesale/parties.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { OPENING_BILL, type AgeingBucket } from '@mirvo/domain/wholesale.ts';
import type { AccountItem } from '#core/accountItems.ts';
import { groupsOf } from '#core/groups.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { udhaarItems } from '#customers/udhaar.ts';
import { invoices } from '#sales/records.ts';

/** What a party owes on a bill, be it that the money for it had come and gone again. */
const isOnBill = ({ type, refType }: CustomerLedgerLine) => type === 'OPENING' || refType === 'invoice';

function together([first, parts]: [OpenBill, OpenBill[]]): OpenBill {
  const sum = (field: 'credit' | 'received' | 'adjusted' | 'outstanding') => sumOf(parts, (part) => part[field]);
  const sums = { credit: sum('credit'), received: sum('received'), adjusted: sum('adjusted') };
  return { ...first, ...sums, outstanding: sum('outstanding') };
}

function billOf(
  shop: ShopContext,
  today: string,
  { entry, amount, open, shares }: AccountItem<CustomerLedgerLine>,
): OpenBill {
  const { id, type, dueDate, refId, refNo } = entry;
  const { date } = invoices.find(shop, refId) ?? entry;
  const opening = type === 'OPENING';
  const adjusted = sumOf([...shares], ([payment, share]) => (payment.entry.type === 'RETURN_ADJUST' ? share : 0));
  return {
    invoiceId: opening ? OPENING_BILL : (refId ?? id),
    number: opening ? OPENING_BILL : (refNo ?? ''),
    opening,
    date,
    dueDate: dueDate ?? entry.date,
    daysOverdue: Math.max(0, daysBetween(dueDate ?? entry.date, today)),
    credit: amount,
    received: amount - open - adjusted,
    adjusted,
    outstanding: open,
  };
}

const byDueDate = (a: OpenBill, b: OpenBill) => a.dueDate.localeCompare(b.dueDate);

function bucketOf(daysOverdue: number): AgeingBucket {
  if (daysOverdue === 0) return 'notDue';
  if (daysOverdue <= 30) return 'd0_30';
  if (daysOverdue <= 60) return 'd31_60';
  return daysOverdue <= 90 ? 'd61_90' : 'd90plus';
}

function ageingOf(bills: OpenBill[], total: number): Ageing {
  const buckets = { notDue: 0, d0_30: 0, d31_60: 0, d61_90: 0, d90plus: 0 };
  for (const bill of bills) buckets[bucketOf(bill.daysOverdue)] += bill.outstanding;
  const onBills = sumOf(bills, (bill) => bill.outstanding);
  const daysOverdue = bills[0]?.daysOverdue ?? 0;
  return { ...buckets, total, onAccount: total - onBills, overdue: onBills - buckets.notDue, daysOverdue };
}

/**
 * A party's open bills at the end of a day, the first due first. They and the other dues add up to its balance. Nothing is
 * late before its time, so a day to come counts as today. A bill of which a part is due earlier, as when a cheque for it
 * has bounced, stands there twice.
 */
export function duesOf(shop: ShopContext, partyId: string, day = shop.today): { bills: OpenBill[]; ageing: Ageing } {
  const asOf = day < shop.today ? day : shop.today;
  const items = udhaarItems(shop, partyId, asOf);
  const owed = items.filter(({ open, entry }) => open > 0 && isOnBill(entry)).map((item) => billOf(shop, asOf, item));
  const bills = groupsOf(owed.toSorted(byDueDate), (bill) => `${bill.invoiceId} ${bill.dueDate}`).map(together);
  return {
    bills,
    ageing: ageingOf(
      bills,
      sumOf(items, ({ open }) => Math.max(0, open)),
    ),
  };
}
