/*
 * Books money that passes between a customer and the shop outside a bill, and takes it back. One
 * voucher record stands behind entries in two books, the day book for the payments and the khata
 * for the customer's balance, tied together by the reference that sourceOf builds. Checks come
 * before any booking. Callers of bookMoneyVoucher skip the balance check that postMoneyVoucher
 * makes.
 */
import type { MoneyVoucherRequest, PostedMoneyVoucher } from '@mirvo/domain/api/customerMoney.ts';
import type { MoneyVoucherKind } from '@mirvo/domain/customers.ts';
import type { CustomerAccount } from '@mirvo/domain/journals.ts';
import { audit } from '#core/audit.ts';
import { bookPayments, cashOf, requireCashWithinLimit, reversePayments, totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { customerLedger } from '#core/ledgers.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { cheques } from '#wholesale/records.ts';
import { customers, isParty, moneyVouchers, type StoredMoneyVoucher } from './records.ts';

/**
 * `direction` is the way the money moves, `sign` what it does to the khata account. They differ: a
 * receipt comes in but lowers the udhaar, while an advance comes in and raises what the shop
 * holds.
 */
const KINDS = {
  RECEIPT: { series: 'RC', refType: 'receipt', type: 'RECEIPT', direction: 'IN', sign: -1 },
  ADVANCE: { series: 'AD', refType: 'receipt', type: 'ADVANCE_IN', direction: 'IN', sign: 1 },
  REFUND: { series: 'RF', refType: 'payment', type: 'REFUND', direction: 'OUT', sign: -1 },
} as const;

/** `noteCode` names a sentence of the khata, for a voucher that another document makes. */
type NewVoucher = MoneyVoucherRequest & Pick<JournalSource, 'noteCode' | 'noteParams'>;

/**
 * Booking and reversal both take their reference from here, so it must give the same result for a
 * voucher each time.
 */
function sourceOf({ id, kind, number }: StoredMoneyVoucher): JournalSource {
  return { refType: KINDS[kind].refType, refId: id, refNo: number };
}

/**
 * Only a refund may choose its account. For the other kinds an account in the request is ignored.
 */
function accountOf(kind: MoneyVoucherKind, request: NewVoucher): CustomerAccount {
  if (kind === 'REFUND') return request.account ?? 'ADVANCE';
  return kind === 'RECEIPT' ? 'UDHAAR' : 'ADVANCE';
}

/** Books an udhaar payment, an advance or a refund of what the balances allow. */
export function postMoneyVoucher(shop: ShopContext, kind: MoneyVoucherKind, request: NewVoucher): PostedMoneyVoucher {
  const balance = customerLedger.balances(shop, request.customerId)[accountOf(kind, request)];
  // An advance only adds to its balance, so it has no upper bound here. The exact balance is
  // allowed: of an udhaar of 1000_00 a receipt may take 1000_00 but not 1000_01.
  if (KINDS[kind].sign < 0 && totalOf(request.payments) > balance)
    throw refusal(kind === 'RECEIPT' ? 'RECEIPT_EXCEEDS_UDHAAR' : 'REFUND_EXCEEDS_BALANCE');
  return bookMoneyVoucher(shop, kind, request);
}

/** Numbers a voucher and books it in the khata and the day book. */
export function bookMoneyVoucher(shop: ShopContext, kind: MoneyVoucherKind, request: NewVoucher): PostedMoneyVoucher {
  const { id, customerId, payments, date = shop.today, note = null, noteCode = null, noteParams = null } = request;
  const { series, type, direction, sign } = KINDS[kind];
  // Name and phone are copied into the voucher, which goes on showing them as they were if the
  // customer is edited later.
  const { name, phone } = customers.get(shop, customerId);
  const account = accountOf(kind, request);
  const total = totalOf(payments);
  // Only the cash part of money coming in counts towards the limit. This stands before takeNumber,
  // so a refused voucher does not get as far as taking a number.
  if (direction === 'IN') requireCashWithinLimit(shop, date, customerId, cashOf(payments));

  const { number } = takeNumber(shop, series, { date });
  const notes = { note, noteCode, noteParams };
  const voucher = moneyVouchers.insert(shop, {
    id,
    kind,
    number,
    date,
    customerId,
    customer: { name, phone },
    account,
    payments,
    total,
    ...notes,
    staffName: shop.staff.name,
    status: 'ACTIVE',
  });
  // Both books get the voucher's own date, which may differ from today.
  const source = { ...sourceOf(voucher), ...notes, date };
  bookPayments(shop, source, { direction, category: kind, payments, partyName: name, customerId });
  // A receipt of 1200_00 posts -1200_00 to UDHAAR, an advance of 1500_00 posts +1500_00 to
  // ADVANCE.
  customerLedger.post(shop, source, { partyId: customerId, account, type, amount: sign * total });
  audit(shop, `CUSTOMER_${kind}`, { number, customer: name, amount: total }, { entityId: customerId });
  // The balances are read again after posting, so the answer includes this voucher.
  return { number, date, payments, total, balances: customerLedger.balances(shop, customerId) };
}

/** Reverses a voucher on the source's date. It keeps its number. */
export function reverseMoneyVoucher(
  shop: ShopContext,
  voucher: StoredMoneyVoucher,
  more: Partial<JournalSource>,
): void {
  // sourceOf gives no date. `more` comes last, so a caller can add one, or a note.
  const source = { ...sourceOf(voucher), ...more };
  reversePayments(shop, source);
  customerLedger.reverse(shop, source, 'VOUCHER_CANCEL');
  moneyVouchers.update(shop, voucher.id, { status: 'CANCELLED' });
}

/**
 * Serves all three kinds. Each refusal and the approval come before the first reversal, so a
 * cancel that is turned down changes nothing.
 */
export function cancelMoneyVoucher(shop: ShopContext, id: string, reason: string): void {
  const voucher = moneyVouchers.get(shop, id);
  const { kind, number, customerId, total: amount } = voucher;
  if (voucher.status === 'CANCELLED') throw refusal('ALREADY_CANCELLED');
  // A party that has spent the advance owes it from now on.
  const mustBeLeft = kind === 'ADVANCE' && !isParty(shop, customerId);
  // Of an advance of 1500_00 with 500_00 left, the reversal would take the account to -1000_00.
  if (mustBeLeft && customerLedger.balances(shop, customerId).ADVANCE < amount) throw refusal('RECEIPT_ALREADY_USED');
  if (!shop.special('cancelBill')) shop.requireApproval('DELETE', { amount, number, reason });

  reverseMoneyVoucher(shop, voucher, { note: reason });
  // A cheque is kept under the id of its voucher. Most of the time this finds whether there is one
  // to cancel along with it.
  if (cheques.find(shop, id)) cheques.update(shop, id, { status: 'CANCELLED', statusDate: shop.today });
  audit(shop, 'CUSTOMER_RECEIPT_CANCEL', { number, amount, reason }, { entityId: customerId });
}
