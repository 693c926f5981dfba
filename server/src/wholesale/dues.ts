import type { CustomerLedgerEntry } from '@mirvo/domain/api/journals.ts';
import type { Ageing, OpenBill } from '@mirvo/domain/api/wholesale/parties.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { OPENING_BILL, shareInOrder, type AgeingBucket } from '@mirvo/domain/wholesale.ts';
import { totalOf } from '#core/dayBook.ts';
import { standing } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { partyReceipts } from './records.ts';

/** Every line of what a party owes, in the order of booking. */
export const udhaarLines = (shop: ShopContext, partyId: string) =>
  customerLedger.entries.list(shop, { where: { partyId, account: 'UDHAAR' } });

function billOf(today: string, lines: CustomerLedgerEntry[]): OpenBill[] {
  const last = lines.at(-1);
  const credit = totalOf(lines);
  if (!last || credit <= 0) return [];
  const opening = last.type === 'OPENING';
  const dueDate = last.dueDate ?? last.date;
  return [
    {
      invoiceId: opening ? OPENING_BILL : (last.refId ?? last.id),
      number: opening ? OPENING_BILL : (last.refNo ?? ''),
      opening,
      date: last.date,
      dueDate,
      daysOverdue: Math.max(0, daysBetween(dueDate, today)),
      credit,
      received: 0,
      adjusted: 0,
      outstanding: credit,
    },
  ];
}

function settle(bill: OpenBill | undefined, how: 'received' | 'adjusted', amount: number): void {
  if (!bill) return;
  const share = Math.min(amount, bill.outstanding);
  bill[how] += share;
  bill.outstanding -= share;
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

/**
 * A party's open bills, oldest due first, worked out afresh from its ledger: so they agree with its balance
 * whoever took money, goods or a bill back. A receipt goes to the bills it was taken against and a return to its
 * own bill; money that names no bill clears the oldest.
 */
export function duesOf(shop: ShopContext, partyId: string, asOf = shop.today): { bills: OpenBill[]; ageing: Ageing } {
  const lines = standing(udhaarLines(shop, partyId).filter(({ date }) => date <= asOf));
  const balance = totalOf(lines);
  const bills = [
    lines.filter((line) => line.type === 'OPENING'),
    ...lines.filter((line) => line.type === 'SALE_CREDIT').map((line) => [line]),
  ]
    .flatMap((billLines) => billOf(asOf, billLines))
    .sort((a, b) => a.dueDate.localeCompare(b.dueDate));

  const byId = new Map(bills.map((bill) => [bill.invoiceId, bill]));
  const receipts = new Map(partyReceipts.list(shop, { where: { customerId: partyId } }).map((one) => [one.id, one]));
  for (const { type, refId, noteParams, amount } of lines) {
    if (type === 'RETURN_ADJUST' && amount < 0) {
      const returnedOn = bills.find((bill) => bill.number === noteParams?.invoiceNo);
      settle(returnedOn, 'adjusted', -amount);
    }
    if (type !== 'RECEIPT') continue;
    for (const share of receipts.get(refId ?? '')?.allocations ?? [])
      settle(byId.get(share.invoiceId), 'received', share.amount);
  }

  const rooms = bills.map((bill) => bill.outstanding);
  const unnamed = sumOf(rooms, (room) => room) - balance;
  shareInOrder(unnamed, rooms).forEach((share, index) => settle(bills[index], 'received', share));

  const open = bills.filter((bill) => bill.outstanding > 0);
  return { bills: open, ageing: ageingOf(open, balance) };
}
