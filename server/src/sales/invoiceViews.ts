import { amountInWordsWholeRupees } from '@mirvo/domain/amountInWords.ts';
import type {
  Invoice,
  InvoiceList,
  invoiceListQuery,
  InvoicePrintView,
  InvoiceView,
} from '@mirvo/domain/api/invoices.ts';
import { billPrintLanguage } from '@mirvo/domain/print.ts';
import type { z } from 'zod';
import { pairByBarcode } from '#articles/pairs.ts';
import type { JournalSource } from '#core/journal.ts';
import type { Filter } from '#core/query.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { invoiceLines, invoices, type StoredInvoice, type StoredInvoiceLine } from './records.ts';

export const invoiceSource = ({ id, number }: Pick<Invoice, 'id' | 'number'>): JournalSource => ({
  refType: 'invoice',
  refId: id,
  refNo: number,
});

export function headerOf({
  payments,
  creditNotes,
  printed,
  customerName,
  customerPhone,
  ...invoice
}: StoredInvoice): Invoice {
  return invoice;
}

export function invoiceView(shop: ShopContext, id: string): InvoiceView {
  const stored = invoices.get(shop, id);
  const lines = invoiceLines.list(shop, { where: { invoiceId: id } });
  return { invoice: headerOf(stored), lines, payments: stored.payments, creditNotes: stored.creditNotes };
}

/** The first recorded print is the original, and whatever follows it a duplicate. */
export function invoicePrintView(shop: ShopContext, id: string, record: boolean): InvoicePrintView {
  const { invoice, lines, payments } = invoiceView(shop, id);
  const { printed } = invoices.get(shop, id);
  if (record && !printed) invoices.update(shop, id, { printed: true });
  const original = invoices.find(shop, invoice.originalInvoiceId);
  return {
    invoice,
    lines,
    payments,
    copy: printed ? 'DUPLICATE' : 'ORIGINAL',
    amountInWords: amountInWordsWholeRupees(invoice.total, billPrintLanguage(shop.settings.invoiceLanguage)),
    original: original ? { id: original.id, number: original.number } : null,
    shop: shop.profile,
    settings: shop.settings,
  };
}

export const DOCUMENT_SEARCH_FIELDS = ['number', 'customerName', 'customerPhone'] as const;

export function listInvoices(shop: ShopContext, query: z.output<typeof invoiceListQuery>): InvoiceList {
  const { from, to, q, article, mobile, salesmanId, customerId, status, kind, page, pageSize } = query;
  const date = { from, to };
  const variantId = article ? pairByBarcode(shop, article)?.variant.id : undefined;
  const articleNo = article && !variantId ? article : undefined;
  const ids =
    article || salesmanId
      ? invoiceLines.distinct(shop, 'invoiceId', {
          where: { date, salesmanId, variantId },
          search: { text: articleNo, in: ['articleNo', 'name'] },
        })
      : undefined;
  const filter: Filter<StoredInvoice> = {
    where: { date, customerId, customerPhone: mobile, status, kind, id: { in: ids } },
    search: { text: q ?? undefined, in: DOCUMENT_SEARCH_FIELDS },
  };
  const { rows, total } = invoices.page(shop, {
    ...filter,
    orderBy: '-date',
    newestFirst: true,
    page,
    limit: pageSize,
  });
  const activeSum = (field: 'pairs' | 'total') =>
    invoices.sumBy(shop, field, ['status'], filter).find((sum) => sum.status === 'ACTIVE');
  const active = activeSum('total');
  const totals = shop.special('seeTotals') ? { total: active?.total ?? 0, pairs: activeSum('pairs')?.total ?? 0 } : {};
  return { rows: rows.map(headerOf), total, sums: { activeCount: active?.count ?? 0, ...totals } };
}

/** The latest sales of the pair with this barcode: one line of each bill that still stands. */
export function salesOfPair(shop: ShopContext, code: string, limit: number): StoredInvoiceLine[] {
  const variantId = pairByBarcode(shop, code)?.variant.id;
  if (!variantId) return [];
  const lines = invoiceLines.list(shop, {
    where: { variantId, status: 'ACTIVE' },
    orderBy: '-date',
    newestFirst: true,
    limit,
  });
  return [...new Map(lines.map((line) => [line.invoiceId, line])).values()];
}
