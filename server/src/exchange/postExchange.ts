/*
 * Turns a quoted exchange or return into booked records. The quote fixes every amount first, and a
 * credit note is then built from it in memory. The returned pairs are taken back, the new pairs go
 * onto a bill of their own, and the surplus is paid out or credited. The note is stored only near
 * the end, once the new bill's id and number are known. Refusals are thrown along the way, so the
 * order of the steps decides which one the caller sees.
 */
import { BOOKED_NOTE_MEMBERS, type ExchangeCommit, type ExchangeResult } from '@mirvo/domain/api/exchange.ts';
import { countReasons, topReason } from '@mirvo/domain/exchange.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { bookPayments, requireOpenDay, totalOf } from '#core/dayBook.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import { requireRight } from '#core/rights.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { contactOf, documentCustomer } from '#customers/records.ts';
import { lapsedPoints, pointsBalance, postPoints } from '#offers/loyalty.ts';
import { postSale } from '#sales/postSale.ts';
import { invoiceLines, invoices } from '#sales/records.ts';
import { bookCredit } from './creditBalance.ts';
import { quoteExchange, type ExchangeQuote } from './quoteExchange.ts';
import { creditNoteLines, creditNotes, creditNoteSource, type StoredCreditNote } from './records.ts';
import { takePairsBack } from './returnedPairs.ts';
import { slabsOf, supplyTo, type Credit } from './valueReturns.ts';

/** The bill's points go back in step with its money, as far as they have not lapsed and the customer still has them. */
function pointsToReverse(shop: ShopContext, { invoice, credit }: ExchangeQuote): number {
  // Only a bill with a customer can have points to take back, so a return without a bill gives 0.
  if (!invoice?.customerId || invoice.loyaltyEarned === 0) return 0;
  const { id, customerId, loyaltyEarned, total } = invoice;
  // A bill of 2000 that earned 20 points and gets 500 credited gives floor(20 * 500 / 2000) = 5.
  const share = Math.floor((loyaltyEarned * credit.total) / total);
  const balance = pointsBalance(shop, customerId);
  // Counts the earlier active notes of the bill. The note being built is not stored yet, so it
  // does not count itself.
  const reversed = creditNotes.sum(shop, 'loyaltyReversed', { where: { invoiceId: id, status: 'ACTIVE' } });
  // The smallest limit wins: with a share of 5, a balance of 3 and 10 points not yet lapsed or
  // reversed, 3 go back. A limit below zero gives 0.
  return Math.max(0, Math.min(share, balance, loyaltyEarned - lapsedPoints(shop, id, customerId) - reversed));
}

type NoteRequest = Pick<ExchangeCommit, 'id' | 'refund' | 'notes'>;

/**
 * Builds the note without storing it, though it does take the next number of the CN series. Where
 * there is a bill, its tax terms apply; otherwise they come from the customer and the shop's
 * settings.
 */
export function creditNoteOf(shop: ShopContext, quote: ExchangeQuote, request: NoteRequest): StoredCreditNote {
  const { invoice, customer, credit, settlement } = quote;
  const { interState, placeOfSupply } = invoice ?? supplyTo(shop, customer);
  const sum = (field: 'qty' | 'taxable' | 'cgst' | 'sgst' | 'igst' | 'gst' | 'total') =>
    sumOf(credit.lines, (line) => line[field]);
  // With a credit of 1500 and new pairs for 1200, `usedOnExchange` is 1200; with new pairs for
  // 1800 it is 1500. `roundOff` is what the credit differs by from the sum of its lines. The two
  // exchange invoice fields stay null until `postExchange` has posted the bill.
  return {
    id: request.id,
    number: takeNumber(shop, 'CN', { prefix: shop.profile.invoicePrefix }).number,
    date: shop.today,
    createdAt: shop.now,
    status: 'ACTIVE',
    kind: quote.newBill ? 'EXCHANGE' : 'RETURN',
    reason: topReason(countReasons(credit.lines)),
    locationId: quote.locationId,
    customerId: customer?.id ?? null,
    // For GST the note belongs to the buyer as the bill named them.
    customer: invoice?.customer ?? (customer && documentCustomer(customer)),
    customerName: customer?.name ?? null,
    customerPhone: customer?.mobile ?? null,
    noBill: !invoice,
    invoiceId: invoice?.id ?? null,
    invoiceNo: invoice?.number ?? null,
    invoiceDate: invoice?.date ?? null,
    withinWindow: quote.withinWindow,
    exchangeInvoiceId: null,
    exchangeInvoiceNo: null,
    taxMode: quote.taxMode,
    gstMode: (invoice ?? shop.settings).gstMode,
    interState,
    priceInclusive: invoice?.priceInclusive ?? true,
    placeOfSupply: placeOfSupply ?? shop.profile.stateCode,
    pairs: sum('qty'),
    taxable: sum('taxable'),
    cgst: sum('cgst'),
    sgst: sum('sgst'),
    igst: sum('igst'),
    gst: sum('gst'),
    slabs: slabsOf(credit),
    roundOff: credit.total - sum('total'),
    total: credit.total,
    usedOnExchange: Math.min(credit.total, settlement.newTotal),
    moneyOnExchange: quote.moneyOnExchange,
    udhaarAdjusted: settlement.udhaarAdjusted,
    refundAmount: settlement.refund,
    balanceAmount: settlement.balance,
    unsettled: 0,
    refunds: request.refund.map(({ mode, amount }) => ({ mode, amount })),
    loyaltyReversed: pointsToReverse(shop, quote),
    staffId: shop.staff.id,
    staffName: shop.staff.name,
    notes: request.notes,
    printed: false,
    cancelledAt: null,
    cancelledByName: null,
    cancelReason: null,
  };
}

/** Without a `series`, numbered like any other bill of this device, which must be a billing counter for it. */
function postNewBill(
  shop: ShopContext,
  { newBill }: ExchangeQuote,
  { invoiceId, usedOnExchange: credit, total, loyaltyReversed }: StoredCreditNote,
  request: ExchangeCommit,
  series?: string,
): ReturnType<typeof postSale> | null {
  const { newInvoiceId: id, payments, dueDate, expectTotal } = request;
  if (!newBill) {
    // With no new pairs there is nothing to pay for, so any payment sent along is refused.
    if (payments.length > 0) throw refusal('PAYMENT_MISMATCH', { total: 0, paid: totalOf(payments) });
    return null;
  }
  requireRight(shop, ['billing', 'create']);
  if (!id) throw refusal('VALIDATION');
  // The part of the reversed points that belongs to the credit spent on this bill: 5 points, with
  // 1200 of 1500 used, give 4. A credit of 0 would otherwise divide by zero.
  const points = total > 0 ? Math.floor((loyaltyReversed * credit) / total) : 0;
  const posted = postSale(
    shop,
    { ...newBill.sale, id, payments, dueDate, expectTotal },
    { quote: newBill.quote, series, exchange: { invoiceId, credit, points } },
  );
  // Whoever swaps them once more pays as under that offer.
  posted.lines.forEach((line, index) => {
    // Lines are matched by position, which relies on the posted lines keeping the order of
    // `taken`.
    invoiceLines.update(shop, line.id, { swappedUnder: newBill.taken[index]?.swappedUnder });
  });
  return posted;
}

/** Books the part of the credit that the new pairs did not use. */
export function settleSurplus(shop: ShopContext, note: StoredCreditNote, { refund }: NoteRequest): void {
  const { customerId, customer, refundAmount, udhaarAdjusted, balanceAmount: balance } = note;
  const source = creditNoteSource(note);
  // The refund must match to the unit in both directions, so a note without a refund accepts no
  // amount either.
  if (totalOf(refund) !== refundAmount)
    throw refusal('REFUND_MISMATCH', { refund: refundAmount, given: totalOf(refund) });
  bookPayments(shop, source, {
    direction: 'OUT',
    category: 'REFUND',
    payments: refund,
    partyName: customer?.name,
    customerId,
  });
  // A refund can go to someone unknown, but dues, kept credit and points need a customer's
  // account.
  if (!customerId) return;
  bookCredit(shop, note, customerId, { udhaarAdjusted, balance });
  postPoints(shop, source, customerId, 'REVERSAL', -note.loyaltyReversed);
}

export function storeNote(shop: ShopContext, note: StoredCreditNote, { lines }: Credit): StoredCreditNote {
  const { id: creditNoteId, number, date, status, total, invoiceId, customerId } = note;
  // Each line carries copies of the note's date and status, so a change to either on the note has
  // to reach its lines too.
  for (const line of lines) creditNoteLines.add(shop, { ...line, creditNoteId, date, status, invoiceId, customerId });
  // A return without a bill has no invoice to list the note on.
  const invoice = invoices.find(shop, invoiceId);
  const creditNote = { id: creditNoteId, number, date, total };
  if (invoice) invoices.put(shop, { ...invoice, creditNotes: [...invoice.creditNotes, creditNote] });
  shop.emit('creditNote.created', { id: creditNoteId });
  return creditNotes.insert(shop, note);
}

/** Books an exchange or a return: one credit note, and a bill for any new pairs. `cancelCreditNote` undoes the note. */
export function postExchange(shop: ShopContext, request: ExchangeCommit, series?: string): ExchangeResult {
  const quote = quoteExchange(shop, request);
  const { credit, settlement } = quote;
  // Checked before `creditNoteOf` takes a number or anything is booked.
  requireOpenDay(shop, shop.today);
  const note = creditNoteOf(shop, quote, request);
  const { id, number, total, pairs, invoiceNo } = note;

  takePairsBack(shop, note, credit.lines);
  // First, so that a changed price is told as such and not by the refund that no longer fits.
  const exchange = postNewBill(shop, quote, note, request, series);
  // Must come before `settleSurplus`, which returns early without a customer and would leave the
  // balance unbooked.
  if (settlement.needsCustomer) throw refusal('CUSTOMER_REQUIRED');
  settleSurplus(shop, note, request);
  for (const kind of quote.approvals) shop.requireApproval(kind, { amount: total, pairs, number: invoiceNo });

  const exchangeInvoiceNo = exchange?.invoice.number ?? null;
  // `moneyLeftIn` finds the credit spent on a bill through `exchangeInvoiceId`, so the linked copy
  // has to be stored, not `note`.
  const linked = { ...note, exchangeInvoiceId: exchange?.invoice.id ?? null, exchangeInvoiceNo };
  const creditNote = storeNote(shop, linked, credit);

  const told = { number, invoiceNo, credit: total, exchangeInvoiceNo, refund: settlement.refund || null };
  audit(shop, exchange ? 'EXCHANGE_CREATE' : 'RETURN_CREATE', told, { entity: 'creditNote', entityId: id });
  return {
    creditNote: { ...pick(creditNote, BOOKED_NOTE_MEMBERS), customer: contactOf(creditNote.customer) },
    exchange: exchange && {
      invoice: {
        ...pick(exchange.invoice, ['id', 'number', 'moneyPaid']),
        customer: contactOf(exchange.invoice.customer),
      },
      lines: exchange.lines.map((line) => pick(line, ['name', 'colour', 'size'])),
    },
  };
}
