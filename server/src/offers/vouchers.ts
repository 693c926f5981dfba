/*
 * Issues gift vouchers, takes payments out of them, cancels them and refills them when a bill is
 * cancelled. Each of these ends in `post`, which records a transaction and stores the new balance
 * in one go. Money paid for a voucher goes through the day book under the voucher's own source,
 * while redemptions and refills carry the source of the document they belong to. Whether a voucher
 * has expired is worked out at each reading and not stored.
 */
import type {
  GiftVoucher,
  GiftVoucherTxn,
  GiftVoucherView,
  issueVoucherRequest,
  voucherListQuery,
} from '@mirvo/domain/api/offers.ts';
import { addDays } from '@mirvo/domain/dates.ts';
import { overDiscountLimit } from '@mirvo/domain/discountLimit.ts';
import type { z } from 'zod';
import { audit } from '#core/audit.ts';
import { bookPayments, cashOf, requireCashWithinLimit, reversePayments, totalOf } from '#core/dayBook.ts';
import type { JournalSource } from '#core/journal.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import { randomCode } from '#core/secrets.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customerByPhone } from '#customers/saveCustomer.ts';
import { DAYS_TO_SPEND_AGAIN, vouchers, voucherTxns, type StoredVoucher } from './records.ts';

/** Without the letters and digits that are mistaken for each other. */
const CODE_CHARACTERS = 'ABCDEFGHJKMNPQRSTUVWXYZ23456789';

/**
 * Codes are stored in capitals, so a code typed in small letters is found too.
 */
const byCode = (shop: ShopContext, code: string) => vouchers.first(shop, { where: { code: code.toUpperCase() } });

/**
 * Issuing and cancelling use the same reference, which ties the reversed payments to those booked
 * at the start.
 */
const sourceOf = (voucher: StoredVoucher): JournalSource => ({
  refType: 'voucher',
  refId: voucher.id,
  refNo: voucher.number,
});

/**
 * The last valid day still counts, and a null `validTill` never expires.
 */
function view(shop: ShopContext, voucher: StoredVoucher): GiftVoucher {
  return { ...voucher, expired: voucher.validTill !== null && voucher.validTill < shop.today };
}

/** The one way a balance changes, so that it always agrees with the voucher's history. */
function post(
  shop: ShopContext,
  source: JournalSource,
  voucher: StoredVoucher,
  type: GiftVoucherTxn['type'],
  amount: number,
): GiftVoucher {
  // Amounts are recorded without a sign as they come in; the type tells the direction.
  voucherTxns.add(shop, {
    voucherId: voucher.id,
    date: shop.today,
    type,
    amount,
    refId: source.refId,
    refNo: source.refNo ?? null,
  });
  shop.emit('voucher.changed');
  // REDEEM and CANCEL take away. A voucher issued at 500_00 that pays 100_00 goes 0, 500_00,
  // 400_00.
  const change = type === 'ISSUE' || type === 'REVERSAL' ? amount : -amount;
  // Stores the whole voucher as passed in, so callers can change its status or validity in the
  // same write. It must be freshly read, since the new balance builds on the one it carries.
  return view(shop, vouchers.put(shop, { ...voucher, balance: voucher.balance + change }));
}

export function listVouchers(shop: ShopContext, { q, open }: z.output<typeof voucherListQuery>): GiftVoucher[] {
  const search = { text: q ?? undefined, in: ['code', 'number', 'customerName', 'customerPhone'] } as const;
  // An open voucher is one with a balance left, even if it has expired. At most the 200 newest
  // matches come back.
  return vouchers
    .list(shop, { where: open ? { balance: { above: 0 } } : {}, search, newestFirst: true, limit: 200 })
    .map((voucher) => view(shop, voucher));
}

/** The loyalty page asks by id, the payment dialog by the code that the customer shows. */
export function voucherView(shop: ShopContext, idOrCode: string): GiftVoucherView {
  const voucher = byCode(shop, idOrCode) ?? vouchers.get(shop, idOrCode);
  const txns = voucherTxns.list(shop, { where: { voucherId: voucher.id } });
  return { voucher: view(shop, voucher), txns: txns.map(({ voucherId, refId, ...txn }) => txn) };
}

export function issueVoucher(
  shop: ShopContext,
  { payments, code: ownCode, ...fields }: z.output<typeof issueVoucherRequest>,
): GiftVoucher {
  const { amount, validTill, customerName } = fields;
  // Raised to capitals before the pattern and the search for a duplicate, so 'gift1' and 'GIFT1'
  // are the same code.
  const code = ownCode?.toUpperCase() ?? `GV${randomCode(CODE_CHARACTERS, 8)}`;
  if (!/^[A-Z0-9-]{4,30}$/.test(code)) throw refusal('VOUCHER_CODE_INVALID');
  if (byCode(shop, code)) throw refusal('VOUCHER_CODE_TAKEN');
  if (validTill && validTill < shop.today) throw refusal('VOUCHER_VALIDITY_INVALID');
  // A voucher of 500_00 with 300_00 paid has 200_00 free. Paying less than the amount is allowed,
  // paying more is not.
  const free = amount - totalOf(payments);
  if (free < 0) throw refusal('VOUCHER_PAYMENT_EXCEEDS');
  // It pays for a bill later, so what nobody paid for is a discount given now.
  if (overDiscountLimit(shop.staff.permissions, free, amount))
    shop.requireApproval('DISCOUNT', { amount: free, customer: customerName });

  const customerId = customerByPhone(shop, fields.customerPhone)?.id;
  requireCashWithinLimit(shop, shop.today, customerId, cashOf(payments));

  const { number } = takeNumber(shop, 'GV');
  // Starts at 0 because the ISSUE posting below adds the amount; starting at the full amount would
  // double it.
  const voucher = vouchers.insert(shop, { ...fields, number, code, date: shop.today, balance: 0, status: 'ACTIVE' });
  const paidBy = { partyName: customerName, customerId };
  bookPayments(shop, sourceOf(voucher), { direction: 'IN', category: 'VOUCHER', payments, ...paidBy });
  audit(
    shop,
    'VOUCHER_ISSUE',
    { number, amount, free: payments.length === 0, customer: customerName },
    { entityId: voucher.id },
  );
  return post(shop, sourceOf(voucher), voucher, 'ISSUE', amount);
}

export function cancelVoucher(shop: ShopContext, id: string, reason: string): GiftVoucher {
  const voucher = vouchers.get(shop, id);
  if (voucher.status === 'CANCELLED') throw refusal('ALREADY_CANCELLED');
  // Compares balances and not history, so a voucher whose redemptions were all refilled can be
  // cancelled again.
  if (voucher.balance !== voucher.amount) throw refusal('VOUCHER_ALREADY_USED');
  // The sum paid back is known only from the reversal, so the question of approval has to follow
  // it. A voucher that nobody paid for gives 0 and skips that question.
  const paidBack = totalOf(reversePayments(shop, { ...sourceOf(voucher), note: reason }));
  if (paidBack > 0 && !shop.special('cancelBill'))
    shop.requireApproval('DELETE', { amount: paidBack, number: voucher.number, reason });
  audit(shop, 'VOUCHER_CANCEL', { number: voucher.number, reason }, { entityId: id });
  // Takes off the full balance and stores the new status with it, which leaves a cancelled voucher
  // at 0.
  return post(shop, sourceOf(voucher), { ...voucher, status: 'CANCELLED' }, 'CANCEL', voucher.balance);
}

/** Pays `amount` out of a voucher, and answers its code as stored. */
export function redeemVoucher(
  shop: ShopContext,
  source: JournalSource,
  typed: string | null | undefined,
  amount: number,
): string {
  if (!typed) throw refusal('VOUCHER_CODE_REQUIRED');
  const voucher = byCode(shop, typed);
  if (!voucher) throw refusal('VOUCHER_INVALID', { code: typed });
  const { code, status, expired, balance } = view(shop, voucher);
  // Comes before the balance check, because a cancelled voucher has 0 left and would otherwise be
  // reported as too low.
  if (status === 'CANCELLED') throw refusal('VOUCHER_CANCELLED', { code });
  if (expired) throw refusal('VOUCHER_EXPIRED', { code });
  // An amount equal to the balance is fine and empties the voucher.
  if (amount > balance) throw refusal('VOUCHER_BALANCE_LOW', { code, balance });
  return post(shop, source, voucher, 'REDEEM', amount).code;
}

/** Gives back what a cancelled document took out of vouchers. */
export function refillVouchers(shop: ShopContext, source: JournalSource): void {
  for (const { voucherId, amount } of voucherTxns.list(shop, { where: { refId: source.refId, type: 'REDEEM' } })) {
    // Read anew for each transaction, so that two redemptions from one voucher are both added
    // back, the second on top of the first.
    const voucher = vouchers.get(shop, voucherId);
    const spendableTill = addDays(shop.today, DAYS_TO_SPEND_AGAIN);
    // Only ever extends: a voucher with 3 days left gets 15, while one with 40 days left or no end
    // date keeps what it has.
    const validTill = voucher.validTill && voucher.validTill < spendableTill ? spendableTill : voucher.validTill;
    post(shop, source, { ...voucher, validTill }, 'REVERSAL', amount);
  }
}
