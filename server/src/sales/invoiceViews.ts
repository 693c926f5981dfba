import { amountInWordsWholeRupees } from '@mirvo/domain/amountInWords.ts';
import {
  INVOICE_LINE_MEMBERS,
  INVOICE_PAGE_MEMBERS,
  INVOICE_PRINT_MEMBERS,
  INVOICE_ROW_MEMBERS,
  PRINTED_INVOICE_LINE_MEMBERS,
  SAVED_INVOICE_MEMBERS,
  type InvoiceList,
  type invoiceListQuery,
  type InvoicePrintView,
  type InvoiceView,
  type SavedInvoice,
} from '@mirvo/domain/api/invoices.ts';
import { billPrintLanguage } from '@mirvo/domain/print.ts';
import type { z } from 'zod';
import { pairByBarcode } from '#articles/pairs.ts';
import { claims } from '#claims/records.ts';
import { pick } from '#core/answers.ts';
import type { JournalSource } from '#core/journal.ts';
import type { Filter } from '#core/query.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { contactOf } from '#customers/records.ts';
import { invoiceLines, invoices, type StoredInvoice, type StoredInvoiceLine } from './records.ts';

export const invoiceSource = ({ id, number }: Pick<StoredInvoice, 'id' | 'number'>): JournalSource => ({
  refType: 'invoice',
  refId: id,
  refNo: number,
});

export const savedInvoice = (shop: ShopContext, id: string): SavedInvoice => ({
  invoice: pick(invoices.get(shop, id), SAVED_INVOICE_MEMBERS),
});

const linesOf = (shop: ShopContext, invoiceId: string) => invoiceLines.list(shop, { where: { invoiceId } });

export function invoiceView(shop: ShopContext, id: string): InvoiceView {
  const invoice = invoices.get(shop, id);
  const { customer, slabs, offers, payments, creditNotes } = invoice;
  return {
    invoice: {
      ...pick(invoice, INVOICE_PAGE_MEMBERS),
      customer: customer && pick(customer, ['name', 'phone', 'gstin']),
      slabs: slabs.map((slab) => pick(slab, ['rateBp', 'gst'])),
      offers: offers.map((offer) => pick(offer, ['id', 'name', 'amount'])),
    },
    lines: linesOf(shop, id).map((line) => pick(line, INVOICE_LINE_MEMBERS)),
    payments: payments.map(({ bankAccountId, ...payment }) => payment),
    creditNotes,
  };
}

/** What a paper says of the shop's tax follows its bill, not today's setting. */
const gstModeOf = ({ settings }: ShopContext, { gstMode, taxMode }: StoredInvoice) =>
  gstMode ?? (taxMode === 'GST' ? 'REGULAR' : settings.gstMode);

/** The first recorded print is the original, and whatever follows it a duplicate. */
export function invoicePrintView(shop: ShopContext, id: string, record: boolean): InvoicePrintView {
  const invoice = invoices.get(shop, id);
  const { customer, offers, payments, printed } = invoice;
  if (record && !printed) invoices.update(shop, id, { printed: true });
  const original = invoices.find(shop, invoice.originalInvoiceId);
  return {
    invoice: {
      ...pick(invoice, INVOICE_PRINT_MEMBERS),
      customer: customer && pick(customer, ['name', 'phone', 'gstin', 'stateCode', 'address', 'city']),
      offers: offers.map((offer) => pick(offer, ['name', 'amount'])),
    },
    lines: linesOf(shop, id).map((line) => pick(line, PRINTED_INVOICE_LINE_MEMBERS)),
    payments: payments.map((payment) => pick(payment, ['mode', 'amount', 'txnRef', 'voucherCode'])),
    copy: printed ? 'DUPLICATE' : 'ORIGINAL',
    amountInWords: amountInWordsWholeRupees(invoice.total, billPrintLanguage(shop.settings.invoiceLanguage)),
    original: original ? { number: original.number } : null,
    shop: shop.profile,
    settings: { ...shop.settings, gstMode: gstModeOf(shop, invoice) },
  };
}

export const DOCUMENT_SEARCH_FIELDS = ['number', 'customerName', 'customerPhone'] as const;

/** A page of the bills that match, with their sums as far as the caller may see them. */
export function findInvoices(shop: ShopContext, query: z.output<typeof invoiceListQuery>) {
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
    where: { date, customerId, status, kind, id: { in: ids } },
    search: { text: [q, mobile].filter(Boolean).join(' '), in: DOCUMENT_SEARCH_FIELDS },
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
  return { rows, total, sums: { activeCount: active?.count ?? 0, ...totals } };
}

export function listInvoices(shop: ShopContext, query: z.output<typeof invoiceListQuery>): InvoiceList {
  const { rows, ...counts } = findInvoices(shop, query);
  const rowOf = (bill: StoredInvoice) => ({
    ...pick(bill, INVOICE_ROW_MEMBERS),
    customer: contactOf(bill.customer),
  });
  return { rows: rows.map(rowOf), ...counts };
}

/** The latest sales of the pair with this barcode, or of one that it replaced: one line of each bill that still stands. */
export function salesOfPair(shop: ShopContext, code: string, limit: number): StoredInvoiceLine[] {
  const variantId = pairByBarcode(shop, code)?.variant.id;
  if (!variantId) return [];
  const given = claims.list(shop, { where: { replacementVariantId: variantId }, newestFirst: true, limit });
  const replaced = given.flatMap((claim) => invoiceLines.find(shop, claim.invoiceLineId) ?? []);
  const lines = invoiceLines.list(shop, {
    where: { variantId, status: 'ACTIVE' },
    orderBy: '-date',
    newestFirst: true,
    limit,
  });
  const isHeld = ({ status, qty, returnedQty }: StoredInvoiceLine) => status === 'ACTIVE' && returnedQty < qty;
  const found = [...replaced.filter((line) => isHeld(line) && line.variantId !== variantId), ...lines];
  const latest = found.toSorted((a, b) => b.date.localeCompare(a.date)).slice(0, limit);
  return [...new Map(latest.map((line) => [line.invoiceId, line])).values()];
}
