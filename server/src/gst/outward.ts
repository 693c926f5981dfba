import type { TaxRow } from '@mirvo/domain/api/gst.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { splitInclusiveGst, sumOf } from '@mirvo/domain/gst.ts';
import { articles } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { REPAIR_SAC, repairJobs } from '#repair/records.ts';
import { billsOf, creditNotesOf, returnedLinesOf, soldLinesOf } from '#sales/figures.ts';
import { invoices, type StoredInvoice } from '#sales/records.ts';
import { wholesaleBills } from '#wholesale/records.ts';

/** Above this, a bill to a buyer without a GSTIN in another state is reported by itself. */
const LARGE_BILL = 1_00_000_00;

type RatedTax = TaxRow & { rateBp: number };

interface Item extends RatedTax {
  hsn: string | null;
  qty: number;
  articleId?: string;
  articleNo?: string;
}

/** Anything that the shop charged or credited to a customer. Its amounts are never negative; `sign` says which. */
export interface OutwardDocument extends Pick<
  StoredInvoice,
  'id' | 'number' | 'date' | 'total' | 'roundOff' | 'customerId' | 'interState' | 'placeOfSupply'
> {
  sign: 1 | -1;
  /** The bill that it is, or that it was made against. */
  invoiceId: string | null;
  taxed: boolean;
  large: boolean;
  gstin: string | null;
  receiver: string | null;
  paid?: StoredInvoice['paid'];
  /** What the shop was to the tax office when its bill was made, where that is known. */
  gstMode?: StoredInvoice['gstMode'];
  /** The same tax twice over: as the document states it, and line by line. */
  slabs: readonly RatedTax[];
  items: readonly Item[];
}

/** Adds up tax, taking off the rows whose `sign` is -1. */
export function addTax(rows: readonly (TaxRow & { sign?: number })[]): TaxRow {
  const sum = (part: keyof TaxRow) => sumOf(rows, (row) => row[part] * (row.sign ?? 1));
  return { taxable: sum('taxable'), igst: sum('igst'), cgst: sum('cgst'), sgst: sum('sgst') };
}

const isLarge = (bill: StoredInvoice | undefined) =>
  bill !== undefined && bill.interState && !bill.customer?.gstin && bill.total > LARGE_BILL;

const partyOf = ({ customer, taxMode }: Pick<StoredInvoice, 'customer' | 'taxMode'>) => ({
  gstin: customer?.gstin ?? null,
  receiver: customer?.name ?? null,
  taxed: taxMode === 'GST',
});

/** A line that was sold without an HSN code takes the article's, so that filling it in there mends the return. */
function itemReader(shop: ShopContext) {
  const all = articles.byId(shop);
  return (line: Omit<Item, 'rateBp'> & { gstRateBp: number; articleId: string }): Item => {
    const current = all.get(line.articleId)?.hsn ?? '';
    const hsn = current.startsWith(line.hsn ?? '') ? current : line.hsn;
    return { ...line, hsn, rateBp: line.gstRateBp };
  };
}

function bills(shop: ShopContext, period: DateRange): OutwardDocument[] {
  const lines = Map.groupBy(soldLinesOf(shop, period), ({ invoiceId }) => invoiceId);
  const itemOf = itemReader(shop);
  return billsOf(shop, period).map((bill) => {
    const freight =
      bill.charges > 0 ? (wholesaleBills.find(shop, bill.id)?.hsn.filter(({ qty }) => qty === 0) ?? []) : [];
    const items = [...(lines.get(bill.id) ?? []).map(itemOf), ...freight];
    return { ...bill, ...partyOf(bill), sign: 1, invoiceId: bill.id, large: isLarge(bill), items };
  });
}

function returns(shop: ShopContext, period: DateRange): OutwardDocument[] {
  const lines = Map.groupBy(returnedLinesOf(shop, period), ({ creditNoteId }) => creditNoteId);
  const itemOf = itemReader(shop);
  return creditNotesOf(shop, period).map((note) => {
    // A note is reported where its bill was, whoever the customer has become since.
    const bill = invoices.find(shop, note.invoiceId);
    const items = (lines.get(note.id) ?? []).map(itemOf);
    return {
      ...note,
      ...partyOf(note),
      gstin: partyOf(bill ?? note).gstin,
      gstMode: note.gstMode ?? bill?.gstMode,
      sign: -1,
      large: isLarge(bill),
      items,
    };
  });
}

/** A repair earns its charges on the day that it is delivered or cancelled; `date` is that day. */
export function closedRepairs(shop: ShopContext, period: DateRange) {
  return (['deliveredDate', 'cancelledDate'] as const).flatMap((closedOn) =>
    repairJobs.list(shop, { where: { [closedOn]: period, total: { above: 0 } } }).map((job) => ({
      ...job,
      date: job[closedOn] ?? job.date,
      ...splitInclusiveGst(job.total, job.gstRateBp, false),
    })),
  );
}

function repairs(shop: ShopContext, period: DateRange): OutwardDocument[] {
  return closedRepairs(shop, period).map((job) => {
    const work = [{ ...addTax([job]), rateBp: job.gstRateBp, hsn: REPAIR_SAC, qty: 0 }];
    const atTheCounter = { interState: false, placeOfSupply: shop.profile.stateCode, gstin: null, large: false };
    return {
      ...job,
      ...atTheCounter,
      roundOff: 0,
      sign: 1,
      invoiceId: null,
      taxed: job.taxMode !== 'NONE',
      receiver: job.customerName,
      slabs: work,
      items: work,
    };
  });
}

export function outwardDocuments(shop: ShopContext, period: DateRange): OutwardDocument[] {
  return [bills, returns, repairs]
    .flatMap((read) => read(shop, period))
    .toSorted((a, b) => a.date.localeCompare(b.date));
}

/** A shop that has left the regular scheme since has still to report what it charged until then. */
export const wasRegular = (shop: ShopContext, date?: DateRange): boolean =>
  shop.settings.gstMode === 'REGULAR' || invoices.first(shop, { where: { date, taxMode: 'GST' } }) !== undefined;

/** What belongs in a return: nothing that was sold before the shop charged GST. */
export const taxedDocuments = (shop: ShopContext, period: DateRange) =>
  outwardDocuments(shop, period).filter(({ taxed }) => taxed);
