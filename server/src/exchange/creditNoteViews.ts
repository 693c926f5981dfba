/*
 * Shapes stored credit notes into what the list, the page of one note and its print show. A list
 * query becomes one filter, which feeds both the page of rows and the sums above it. The stored
 * lines of a note pass through wholeLines first, as the money of one pair may be split over
 * several of them by GST rate. Reading changes nothing, except that a recorded print marks its
 * note as printed.
 */
import {
  NOTE_PAGE_LINE_MEMBERS,
  NOTE_PAGE_MEMBERS,
  NOTE_PRINT_LINE_MEMBERS,
  NOTE_PRINT_MEMBERS,
  NOTE_ROW_MEMBERS,
  type CreditNoteList,
  type creditNoteListQuery,
  type CreditNotePrintView,
  type CreditNoteView,
} from '@mirvo/domain/api/creditNotes.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { z } from 'zod';
import { pick } from '#core/answers.ts';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { contactOf } from '#customers/records.ts';
import { invoices } from '#sales/records.ts';
import { balanceLeft } from './creditBalance.ts';
import { creditNoteLines, creditNotes, type StoredCreditNoteLine } from './records.ts';

export const CREDIT_NOTE_SEARCH_FIELDS = [
  'number',
  'invoiceNo',
  'exchangeInvoiceNo',
  'customerName',
  'customerPhone',
] as const;

export function listCreditNotes(shop: ShopContext, query: z.output<typeof creditNoteListQuery>): CreditNoteList {
  const { from, to, q, status, page, pageSize: limit } = query;
  // The page and the sums share this filter, so the sums cover every note that matches and not
  // just the rows of the current page.
  const filter = {
    where: { date: { from, to }, status },
    search: { text: q ?? undefined, in: CREDIT_NOTE_SEARCH_FIELDS },
  };
  // Cancelled notes stay out of the sums although the rows may show them. When no active note
  // matches, as with a filter on cancelled ones, the sums fall back to zero.
  const active = (field: 'total' | 'pairs' | 'usedOnExchange' | 'refundAmount' | 'balanceAmount') =>
    creditNotes.sumBy(shop, field, ['status'], filter).find((sum) => sum.status === 'ACTIVE') ?? { total: 0, count: 0 };
  const { count: activeCount, total } = active('total');
  const found = creditNotes.page(shop, { ...filter, orderBy: '-date', newestFirst: true, page, limit });
  return {
    rows: found.rows.map((note) => ({
      ...pick(note, NOTE_ROW_MEMBERS),
      customer: contactOf(note.customer),
      balanceLeft: balanceLeft(shop, note),
    })),
    total: found.total,
    sums: {
      activeCount,
      total,
      pairs: active('pairs').total,
      exchange: active('usedOnExchange').total,
      refund: active('refundAmount').total,
      balance: active('balanceAmount').total,
    },
  };
}

/** As people read them: one row for each bill's line, at the rate that most of its money bore. */
export function wholeLines(lines: readonly StoredCreditNoteLine[]): StoredCreditNoteLine[] {
  // A line without a bill's line is grouped under its own id, or unrelated pairs returned without
  // a bill would merge into one row.
  const parts = Map.groupBy(lines, ({ creditNoteId, invoiceLineId, id }) => `${creditNoteId} ${invoiceLineId ?? id}`);
  return [...parts.values()].flatMap((own) => {
    // The part that carries the quantity stands for the pair. A credit for a pair that stays with
    // its customer has quantity 0 throughout, so its first part serves instead.
    const pair = own.find(({ qty }) => qty > 0) ?? own[0];
    const [most] = own.toSorted((a, b) => b.total - a.total);
    if (!pair || !most) return [];
    const sum = (field: 'taxable' | 'cgst' | 'sgst' | 'igst' | 'gst' | 'total') => sumOf(own, (line) => line[field]);
    const amounts = { taxable: sum('taxable'), cgst: sum('cgst'), sgst: sum('sgst'), igst: sum('igst') };
    return { ...pair, gstRateBp: most.gstRateBp, ...amounts, gst: sum('gst'), total: sum('total') };
  });
}

const linesOf = (shop: ShopContext, creditNoteId: string) =>
  wholeLines(creditNoteLines.list(shop, { where: { creditNoteId } }));

/**
 * The customer's balance here is that of the whole credit account, which other notes and later
 * bills also move. It is not what is left of this note.
 */
export function creditNoteView(shop: ShopContext, id: string): CreditNoteView {
  const note = creditNotes.get(shop, id);
  const { customerId } = note;
  const invoice = invoices.find(shop, note.invoiceId);
  const exchangeInvoice = invoices.find(shop, note.exchangeInvoiceId);
  return {
    creditNote: { ...pick(note, NOTE_PAGE_MEMBERS), customer: contactOf(note.customer) },
    lines: linesOf(shop, id).map((line) => pick(line, NOTE_PAGE_LINE_MEMBERS)),
    invoice: invoice ? pick(invoice, ['id', 'number']) : null,
    exchangeInvoice: exchangeInvoice ? pick(exchangeInvoice, ['id', 'number', 'status']) : null,
    customerBalance: customerId ? customerLedger.balances(shop, customerId).CREDIT_NOTE : 0,
  };
}

/** The first recorded print is the original, and whatever follows it a duplicate. */
export function creditNotePrintView(shop: ShopContext, id: string, record: boolean): CreditNotePrintView {
  const note = creditNotes.get(shop, id);
  // Without `record` the flag stays as it is, so looking at the print does not use up the one that
  // says ORIGINAL.
  if (record && !note.printed) creditNotes.update(shop, id, { printed: true });
  const { customer } = note;
  return {
    creditNote: {
      ...pick(note, NOTE_PRINT_MEMBERS),
      customer: customer && pick(customer, ['name', 'phone', 'address', 'city', 'gstin']),
    },
    lines: linesOf(shop, id).map((line) => pick(line, NOTE_PRINT_LINE_MEMBERS)),
    shop: shop.profile,
    settings: shop.settings,
    copy: note.printed ? 'DUPLICATE' : 'ORIGINAL',
    amountInWords: null,
  };
}
