import { roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import { dayBook, totalOf } from '#core/dayBook.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { vouchers } from '#offers/records.ts';
import type { StoredInvoice, StoredPayment } from '#sales/records.ts';
import { creditNotes, type StoredCreditNote } from './records.ts';

/** How much of the credit that paid for the new pairs of an exchange had been money once. */
const moneyExchanged = ({ usedOnExchange, moneyOnExchange = usedOnExchange }: StoredCreditNote) => moneyOnExchange;

function giftIn(shop: ShopContext, { mode, amount, voucherCode }: StoredPayment): number {
  if (mode === 'LOYALTY') return amount;
  const voucher = voucherCode && vouchers.first(shop, { where: { code: voucherCode } });
  if (!voucher) return 0;
  const paid = totalOf(dayBook.list(shop, { where: { refId: voucher.id } }));
  return amount - roundHalfAway((amount * paid) / voucher.amount);
}

/** What the shop itself gave towards a bill: points, and as much of a gift voucher as nobody paid for. */
export const giftsIn = (shop: ShopContext, { payments }: Pick<StoredInvoice, 'payments'>): number =>
  sumOf(payments, (payment) => giftIn(shop, payment));

/** The money that the bill brought in, or is still to bring, less what its returns have taken back of it. */
export function moneyLeftIn(shop: ShopContext, invoice: StoredInvoice): number {
  const { id: invoiceId, total, paid } = invoice;
  const exchanged = creditNotes.list(shop, { where: { exchangeInvoiceId: invoiceId } });
  const takenBack = creditNotes.list(shop, { where: { invoiceId, status: 'ACTIVE' } });
  return (
    total -
    giftsIn(shop, invoice) -
    (paid.CREDIT_NOTE ?? 0) +
    sumOf(exchanged, moneyExchanged) -
    sumOf(takenBack, (note) => note.refundAmount + note.udhaarAdjusted + moneyExchanged(note))
  );
}
