/*
 * Books money received from a party and records which bills it clears. A receipt is first spread
 * over the due bills, then stored with those shares, and then booked as a money voucher under the
 * same id. The list goes the other way: it starts from the lines of the customer's account and
 * looks up the cheque and the shares by the line's reference, so a receipt without shares still
 * appears.
 */
import type { ReceiptRow, SavedVoucher, WholesaleReceipt } from '@mirvo/domain/api/wholesale/money.ts';
import { shareInOrder } from '@mirvo/domain/wholesale.ts';
import { pick } from '#core/answers.ts';
import { totalOf } from '#core/dayBook.ts';
import { groupsOf } from '#core/groups.ts';
import { customerLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { bookMoneyVoucher } from '#customers/money.ts';
import { runningAccount } from '#customers/udhaar.ts';
import { duesOf } from './dues.ts';
import { getParty } from './parties.ts';
import { cheques, partyReceipts, type StoredAllocation } from './records.ts';
import { kindOf } from './statement.ts';

type Chosen = NonNullable<WholesaleReceipt['allocations']>;

/** The chosen amounts, and what they leave of the total on the oldest due bills. */
function allocate(shop: ShopContext, partyId: string, total: number, chosen: Chosen): StoredAllocation[] {
  if (totalOf(chosen) > total) throw refusal('ALLOCATION_EXCEEDS_RECEIPT');
  // Several amounts chosen for the same bill are added up first.
  const meant = new Map(
    groupsOf(chosen, (share) => share.invoiceId).map(([{ invoiceId }, same]) => [invoiceId, totalOf(same)]),
  );
  // Of a bill that stands there in parts, the one due first gets it.
  const parts = duesOf(shop, partyId).bills.map(({ invoiceId, number, outstanding }) => {
    // `meant` holds what is still to be placed on a bill. With 4000 chosen for a bill in parts of
    // 3000 and 2000, the first part gets 3000 and the second 1000, which leaves room for 1000.
    const left = meant.get(invoiceId) ?? 0;
    const amount = Math.min(left, outstanding);
    meant.set(invoiceId, left - amount);
    return { invoiceId, invoiceNo: number ?? '', amount, room: outstanding - amount };
  });
  // The sums differ when a chosen bill is not among the dues or gets more than it owes: 6000
  // chosen for those two parts places only 5000.
  if (totalOf(parts) !== totalOf(chosen)) throw refusal('ALLOCATION_INVALID');
  // If 6000 was received in that example, the other 2000 first fills the 1000 of room in the
  // second part and then goes to the next due bill.
  const rest = shareInOrder(
    total - totalOf(chosen),
    parts.map((part) => part.room),
  );
  const paid = parts.map((part, index) => ({ ...part, amount: part.amount + (rest[index] ?? 0) }));
  // Parts of one bill become a single share again, and bills that got nothing are dropped.
  return groupsOf(paid, (part) => part.invoiceId)
    .map(([{ invoiceId, invoiceNo }, same]) => ({ invoiceId, invoiceNo, amount: totalOf(same) }))
    .filter((share) => share.amount > 0);
}

type NewReceipt = Parameters<typeof bookMoneyVoucher>[2] & { allocations?: Chosen };

/** Books a receipt as the customer page does, so that it can be printed again and cancelled there. */
export function bookReceipt(shop: ShopContext, request: NewReceipt): SavedVoucher {
  const { id, customerId, payments, allocations: chosen = [] } = request;
  // The shares are worked out before the voucher is booked, while the dues do not yet contain this
  // receipt.
  const allocations = allocate(shop, customerId, totalOf(payments), chosen);
  partyReceipts.insert(shop, { id, customerId, allocations });
  return pick(bookMoneyVoucher(shop, 'RECEIPT', request), ['number', 'total']);
}

export function postReceipt(shop: ShopContext, request: WholesaleReceipt): SavedVoucher {
  const { id } = getParty(shop, request.customerId);
  // The ceiling is what the party owes on UDHAAR. It is checked only here, so a direct call of
  // `bookReceipt` is not held to it.
  if (totalOf(request.payments) > customerLedger.balances(shop, id).UDHAAR)
    throw refusal('RECEIPT_EXCEEDS_OUTSTANDING');
  return bookReceipt(shop, { ...request, note: request.note || null });
}

/** Read from the party's account, so that advances and money taken on the customer page are listed too. Newest first. */
export function listReceipts(shop: ShopContext, customerId: string): ReceiptRow[] {
  // The lines are reversed before the sort by date. The sort is stable, so among receipts of one
  // day the later line stays on top.
  const lines = runningAccount(shop, customerId);
  // A reversal is not listed itself; its original is marked through this set.
  const reversed = new Set(lines.map((line) => line.reversalOf));
  return lines
    .filter((line) => kindOf(line) === 'RECEIPT' && line.reversalOf === null)
    .map(({ id, refId, refNo, date, amount, note, noteCode, noteParams }) => {
      // A cheque's money is booked under the cheque's id, so the line's reference finds it. Other
      // receipts find none.
      const cheque = cheques.find(shop, refId);
      // A bounced cheque is shown as bounced and not also as cancelled, even when its line was
      // reversed.
      const bounced = cheque?.status === 'BOUNCED';
      return {
        id: refId ?? id,
        number: refNo ?? '',
        date,
        amount: -amount,
        chequeNo: cheque?.chequeNo ?? null,
        bounced,
        cancelled: reversed.has(id) && !bounced,
        allocations: (partyReceipts.find(shop, refId)?.allocations ?? []).map(({ invoiceNo, amount }) => ({
          invoiceNo,
          amount,
        })),
        note,
        noteCode,
        noteParams,
      };
    })
    .reverse()
    .sort((a, b) => b.date.localeCompare(a.date));
}
