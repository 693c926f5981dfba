import type { CustomerLedgerLine } from '@mirvo/domain/api/journals.ts';
import type { Ageing, OpenBill } from '@mirvo/domain/api/wholesale/parties.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { OPENING_BILL, type AgeingBucket } from '@mirvo/domain/wholesale.ts';
import type { AccountItem } from '#core/accountItems.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { udhaarItems } from '#customers/udhaar.ts';

/** What a party owes on a bill, or on one that was cancelled after the money for it had come and gone again. */
const ON_BILL: readonly CustomerLedgerLine['type'][] = ['OPENING', 'SALE_CREDIT', 'CANCEL_UDHAAR_PAID'];

function billOf(today: string, { entry, amount, open, shares }: AccountItem<CustomerLedgerLine>): OpenBill {
  const { id, type, date, dueDate, refId, refNo } = entry;
  const opening = type === 'OPENING';
  const adjusted = sumOf([...shares], ([payment, share]) => (payment.entry.type === 'RETURN_ADJUST' ? share : 0));
  return {
    invoiceId: opening ? OPENING_BILL : (refId ?? id),
    number: opening ? OPENING_BILL : (refNo ?? ''),
    opening,
    date,
    dueDate: dueDate ?? date,
    daysOverdue: Math.max(0, daysBetween(dueDate ?? date, today)),
    credit: amount,
    received: amount - open - adjusted,
    adjusted,
    outstanding: open,
  };
}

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

/** A party's open bills, the first due first. They and the other dues add up to its balance. */
export function duesOf(shop: ShopContext, partyId: string, asOf = shop.today): { bills: OpenBill[]; ageing: Ageing } {
  const items = udhaarItems(shop, partyId, asOf);
  const bills = items
    .filter(({ open, entry }) => open > 0 && ON_BILL.includes(entry.type))
    .map((item) => billOf(asOf, item))
    .sort((a, b) => a.dueDate.localeCompare(b.dueDate));
  return {
    bills,
    ageing: ageingOf(
      bills,
      sumOf(items, ({ open }) => open),
    ),
  };
}
