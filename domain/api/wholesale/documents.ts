/*
 * Describes what is sent and shown for sales orders and challans. Both start from the same party
 * lines as a bill and share one base for the request and one for the stored document. Later steps
 * name the document by id and pick numbered lines of it, or leave the lines out to take all that
 * is open. Bills made this way are listed on the document, while its lines keep count of what is
 * done and what remains. Views add grouped lines for showing and printing.
 */
import { z } from 'zod';
import {
  CHALLAN_KINDS,
  CHALLAN_STATUSES,
  WHOLESALE_ORDER_STATUSES,
  type ChallanKind,
  type ChallanStatus,
  type OrderStatus,
} from '../../wholesale.ts';
import { bookDate, id, optionalText, ownId, paise, queryFlag } from '../fields.ts';
import type { LineItem } from '../journals.ts';
import { payment } from '../payments.ts';
import type { Shop } from '../shop.ts';
import { partyLines, transportDetails, type DocumentParty, type GroupedLines, type TransportDetails } from './bills.ts';

// Sales orders and challans: the documents whose pairs are billed later, at once or in parts.

const listOf = <const Values extends readonly [string, ...string[]]>(values: Values) =>
  z
    .string()
    .transform((text) => text.split(','))
    .pipe(z.array(z.enum(values)))
    .optional();

const newDocument = partyLines.extend({
  id,
  notes: z.string().trim().max(300).optional(),
  expectTotal: paise.optional(),
});

/**
 * `lineNo` is the number a SizeLine carries, counted from 1, not an index into a list. A quantity
 * of 0 fails, so leave out a line of which nothing is picked.
 */
const pickedLine = z.object({ lineNo: z.int().min(1), qty: z.int().min(1) });
export type PickedLine = z.infer<typeof pickedLine>;

/** Without `lines`, everything that is still open. */
export const pickRequest = z.object({ id, lines: z.array(pickedLine).min(1).max(5000).optional() });
export type PickRequest = z.infer<typeof pickRequest>;
/**
 * Extending with a key that exists replaces it, so the id follows another rule here while `lines`
 * stays the same.
 */
export const takeBackRequest = pickRequest.extend({ id: ownId });

/** One size of one article and colour at one rate. */
export interface SizeLine extends Omit<LineItem, 'variantId'> {
  lineNo: number;
  rate: number;
  qty: number;
}

export interface BillMade {
  id: string;
  number: string;
  date: string;
  pairs: number;
}

export interface TradeDocument {
  id: string;
  number: string;
  date: string;
  customerId: string;
  customer: DocumentParty;
  staffName: string;
  notes?: string | null;
  cancelReason?: string | null;
  /** A cancelled bill leaves this list, and its pairs are open again. */
  invoices: BillMade[];
}

export const orderRequest = newDocument.extend({
  expectedDate: bookDate.optional(),
  advance: z.array(payment).max(10).optional(),
});
export type OrderRequest = z.infer<typeof orderRequest>;

/**
 * Lines work as in any pick: without them, all that is pending goes out.
 */
export const dispatchRequest = pickRequest.extend({ transport: transportDetails.optional() });
export type DispatchRequest = z.infer<typeof dispatchRequest>;

/**
 * `status` is one text with commas, split into a list before it is checked. The pieces are not
 * trimmed, so a space after a comma fails, and one unknown status fails the whole query.
 */
export const orderListQuery = z.object({
  customerId: id.optional(),
  status: listOf(WHOLESALE_ORDER_STATUSES),
  q: optionalText(200),
});

export interface WholesaleOrder extends TradeDocument {
  status: OrderStatus;
  expectedDate?: string | null;
}

/**
 * Lists carry just the name and city of the party; the rest of it comes with the single document.
 */
type RowParty = { customer: Pick<DocumentParty, 'name' | 'city'> };

export interface OrderRow extends Pick<WholesaleOrder, 'id' | 'number' | 'status' | 'date' | 'expectedDate'>, RowParty {
  late: boolean;
  pairs: number;
  dispatchedPairs: number;
  pendingPairs?: number | null;
  value: number;
}

/**
 * Of 12 pairs ordered and 5 dispatched, 7 are pending. `available` speaks of the stock and not of
 * the order, so it can be above or below that. Cancelling a bill opens its pairs again, so the
 * dispatched count can also fall.
 */
export interface OrderLine extends SizeLine {
  dispatchedQty: number;
  pending: number;
  available: number;
  shortfall: number;
}

/**
 * The grouped lines are for reading; a dispatch needs the `lineNo` found in `lines`.
 */
export interface OrderView extends GroupedLines {
  order: WholesaleOrder;
  lines: OrderLine[];
  totals: { pairs: number; value: number; dispatched: number; pending: number; shortfall: number; canDispatch: number };
  advance: { taken: number; used: number };
  overdue: boolean;
}

export interface PickItem {
  articleNo: string;
  colour: string;
  name: string;
  pairs: number;
  sizes: { size: string; qty: number; available: number }[];
}

/**
 * Pairs are counted for the list, the rack and the item, so add up one level alone or they count
 * twice.
 */
export interface PickList {
  order: Pick<WholesaleOrder, 'number' | 'date' | 'expectedDate' | 'customer' | 'notes'>;
  pairs: number;
  racks: { rack: string; pairs: number; items: PickItem[] }[];
}

export const challanRequest = newDocument.extend({
  kind: z.enum(CHALLAN_KINDS),
  transport: transportDetails.optional(),
});
export type ChallanRequest = z.infer<typeof challanRequest>;

export const outsideQuery = z.object({ kind: z.enum(CHALLAN_KINDS).optional() });

/**
 * Built on the query for goods outside, so a change to `kind` there changes this one too.
 */
export const challanListQuery = outsideQuery.extend({
  customerId: id.optional(),
  open: queryFlag,
  status: listOf(CHALLAN_STATUSES),
});

export interface WholesaleChallan extends TradeDocument {
  kind: ChallanKind;
  status: ChallanStatus;
  transport?: TransportDetails | null;
  /** The challan took its pairs out of stock, so they can come back on it. */
  movedStock: boolean;
}

export interface ChallanRow extends Pick<WholesaleChallan, 'id' | 'number' | 'status' | 'kind' | 'date'>, RowParty {
  pairs: number;
  /**
   * May be missing although `openValue` may not, so do not read a missing count as nothing open.
   */
  openPairs?: number | null;
  openValue: number;
  ageDays: number;
}

/**
 * What was sent splits into three: of 12 pairs, 5 billed and 3 returned leave 4 open.
 */
export interface ChallanLine extends SizeLine {
  billedQty: number;
  returnedQty: number;
  open: number;
}

export interface ChallanView extends GroupedLines {
  challan: WholesaleChallan;
  ageDays: number;
  lines: ChallanLine[];
  totals: { pairs: number; value: number; billed: number; returned: number; open: number; openValue: number };
  shop: Shop;
  language: string;
}

export interface OutsideParty {
  customerId: string;
  party: string;
  city?: string | null;
  pairs: number;
  value: number;
  challans: number;
  oldestDays: number;
}

/** The pairs that lie with parties on open challans. */
export interface OutsideGoods {
  parties: OutsideParty[];
  /**
   * The same pairs as under `parties`, arranged by article and colour; adding both lists together
   * would double them.
   */
  articles: {
    articleId: string;
    articleNo: string;
    name: string;
    colour: string;
    pairs: number;
    value: number;
    sizes: Record<string, number>;
  }[];
  totals: { pairs: number; value: number; challans: number };
}
