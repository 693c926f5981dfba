import type { Payment } from '@mirvo/domain/api/payments.ts';
import type { ReceiptRow, SavedVoucher, WholesaleReceipt } from '@mirvo/domain/api/wholesale/money.ts';
import { shareInOrder } from '@mirvo/domain/wholesale.ts';
import { audit } from '#core/audit.ts';
import { bookPayments, cashOf, requireCashWithinLimit, totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { udhaarLines } from '#customers/udhaar.ts';
import { duesOf } from './dues.ts';
import { getParty, type Party } from './parties.ts';
import { cheques, partyReceipts, type StoredAllocation } from './records.ts';

type Chosen = NonNullable<WholesaleReceipt['allocations']>;

/** The chosen amounts, and what they leave of the total on the oldest due bills. */
function allocate(shop: ShopContext, partyId: string, total: number, chosen: Chosen): StoredAllocation[] {
  if (totalOf(chosen) > total) throw refusal('ALLOCATION_EXCEEDS_RECEIPT');
  const bills = duesOf(shop, partyId).bills.map((bill) => ({
    ...bill,
    amount: totalOf(chosen.filter((share) => share.invoiceId === bill.invoiceId)),
  }));
  if (totalOf(bills) !== totalOf(chosen) || bills.some((bill) => bill.amount > bill.outstanding))
    throw refusal('ALLOCATION_INVALID');
  const rest = shareInOrder(
    total - totalOf(chosen),
    bills.map((bill) => bill.outstanding - bill.amount),
  );
  return bills
    .map(({ invoiceId, number, amount }, index) => ({
      invoiceId,
      invoiceNo: number ?? '',
      amount: amount + (rest[index] ?? 0),
    }))
    .filter((share) => share.amount > 0);
}

/** Numbers a receipt and books it in the day book and the party's ledger, under the source's id. */
export function bookReceipt(
  shop: ShopContext,
  party: Party,
  unnumbered: JournalSource & { date: string },
  payments: Payment[],
  chosen: Chosen = [],
): SavedVoucher {
  const total = totalOf(payments);
  const { number } = takeNumber(shop, 'WR', { date: unnumbered.date });
  const source = { ...unnumbered, refNo: number };
  const { id: customerId, name } = party;
  partyReceipts.insert(shop, { id: source.refId, customerId, allocations: allocate(shop, customerId, total, chosen) });
  bookPayments(shop, source, { direction: 'IN', category: 'RECEIPT', payments, customerId, partyName: name });
  customerLedger.post(shop, source, { partyId: customerId, account: 'UDHAAR', type: 'RECEIPT', amount: -total });
  audit(shop, 'WS_RECEIPT', { number, customer: name, amount: total }, { entity: 'receipt', entityId: source.refId });
  return { number, total };
}

export function postReceipt(shop: ShopContext, request: WholesaleReceipt): SavedVoucher {
  const { id, customerId, payments, date, note, allocations } = request;
  const party = getParty(shop, customerId);
  if (totalOf(payments) > customerLedger.balances(shop, customerId).UDHAAR)
    throw refusal('RECEIPT_EXCEEDS_OUTSTANDING');
  requireCashWithinLimit(shop, date, customerId, cashOf(payments));
  const source = { refType: 'partyReceipt', refId: id, date, note: note || null };
  return bookReceipt(shop, party, source, payments, allocations);
}

/** Read from the ledger, so that money taken on the customer page is listed too. Newest first. */
export function listReceipts(shop: ShopContext, customerId: string): ReceiptRow[] {
  const lines = udhaarLines(shop, customerId);
  const reversed = new Set(lines.map((line) => line.reversalOf));
  return lines
    .filter((line) => line.type === 'RECEIPT' && line.reversalOf === null)
    .map(({ id, refId, refNo, date, amount, note, noteCode, noteParams }) => {
      const cheque = cheques.find(shop, refId);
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
