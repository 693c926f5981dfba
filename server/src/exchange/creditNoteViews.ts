import type {
  CreditNoteList,
  creditNoteListQuery,
  CreditNotePrintView,
  CreditNoteView,
} from '@mirvo/domain/api/creditNotes.ts';
import type { z } from 'zod';
import { customerLedger } from '#core/ledgers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { invoices } from '#sales/records.ts';
import { balanceLeft } from './creditBalance.ts';
import { creditNoteLines, creditNotes } from './records.ts';

export const CREDIT_NOTE_SEARCH_FIELDS = [
  'number',
  'invoiceNo',
  'exchangeInvoiceNo',
  'customerName',
  'customerPhone',
] as const;

export function listCreditNotes(shop: ShopContext, query: z.output<typeof creditNoteListQuery>): CreditNoteList {
  const { from, to, q, status, page, pageSize: limit } = query;
  const filter = {
    where: { date: { from, to }, status },
    search: { text: q ?? undefined, in: CREDIT_NOTE_SEARCH_FIELDS },
  };
  const active = (field: 'total' | 'pairs' | 'usedOnExchange' | 'refundAmount' | 'balanceAmount') =>
    creditNotes.sumBy(shop, field, ['status'], filter).find((sum) => sum.status === 'ACTIVE') ?? { total: 0, count: 0 };
  const { count: activeCount, total } = active('total');
  const found = creditNotes.page(shop, { ...filter, orderBy: '-date', newestFirst: true, page, limit });
  return {
    rows: found.rows.map((note) => ({ ...note, balanceLeft: balanceLeft(shop, note) })),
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

function billReference(shop: ShopContext, id: string | null): CreditNoteView['invoice'] {
  const bill = invoices.find(shop, id);
  return bill ? { id: bill.id, number: bill.number, status: bill.status } : null;
}

const linesOf = (shop: ShopContext, creditNoteId: string) => creditNoteLines.list(shop, { where: { creditNoteId } });

export function creditNoteView(shop: ShopContext, id: string): CreditNoteView {
  const creditNote = creditNotes.get(shop, id);
  const { invoiceId, exchangeInvoiceId, customerId } = creditNote;
  return {
    creditNote,
    lines: linesOf(shop, id),
    invoice: billReference(shop, invoiceId),
    exchangeInvoice: billReference(shop, exchangeInvoiceId),
    customerBalance: customerId ? customerLedger.balances(shop, customerId).CREDIT_NOTE : 0,
  };
}

/** The first recorded print is the original, and whatever follows it a duplicate. */
export function creditNotePrintView(shop: ShopContext, id: string, record: boolean): CreditNotePrintView {
  const { printed, ...creditNote } = creditNotes.get(shop, id);
  if (record && !printed) creditNotes.update(shop, id, { printed: true });
  const copy = printed ? 'DUPLICATE' : 'ORIGINAL';
  return { creditNote, lines: linesOf(shop, id), shop: shop.profile, settings: shop.settings, copy };
}
