import { z } from 'zod';
import { SPECIAL_ORDER_STATUSES, type SpecialOrderStatus } from '../crm.ts';
import { bookDate, id, optionalText, orNull, paise, paperNumber, queryCount, requiredText } from './fields.ts';
import type { MessageSendRequest } from './messages.ts';
import { payment } from './payments.ts';
import type { Sent } from './sent.ts';

/** What an edit leaves out is cleared. */
export const editSpecialOrderRequest = z.object({
  qty: z.int().min(1).max(999).default(1),
  price: paise.default(0),
  expectedDate: orNull(bookDate),
  supplierId: orNull(id),
  note: optionalText(200),
});
export type EditSpecialOrderRequest = z.input<typeof editSpecialOrderRequest>;
export type SpecialOrderTerms = z.output<typeof editSpecialOrderRequest>;

export const newSpecialOrderRequest = editSpecialOrderRequest.extend({
  id,
  customerId: id,
  variantId: orNull(id),
  articleText: optionalText(120),
  colour: optionalText(40),
  size: optionalText(10),
  advance: z.array(payment).max(10).default([]),
});
export type NewSpecialOrderRequest = z.input<typeof newSpecialOrderRequest>;
export type NewSpecialOrder = z.output<typeof newSpecialOrderRequest>;

export const markOrderedRequest = editSpecialOrderRequest.pick({ supplierId: true, expectedDate: true });

export const deliverOrderRequest = z.object({ invoiceNo: paperNumber(40) });

/** Cancels a special order or a school booking. What is not refunded stays as the customer's advance. */
export const cancelWithRefundRequest = z.object({
  reason: requiredText(200),
  refund: z.array(payment).max(10).default([]),
});
export type CancelWithRefundRequest = z.input<typeof cancelWithRefundRequest>;
export type CancelWithRefund = z.output<typeof cancelWithRefundRequest>;

export const specialOrderListQuery = z.object({
  /** Without one, the orders that are still open. */
  status: z.enum([...SPECIAL_ORDER_STATUSES, 'CANCELLED', 'ALL']).optional(),
  q: optionalText(200),
  pageSize: queryCount(100, 500),
});

export interface SpecialOrder extends Sent<Omit<NewSpecialOrder, 'advance'>> {
  number: string;
  date: string;
  customerName: string;
  customerPhone?: string | null;
  /** The pair in one line. */
  item: string;
  total: number;
  advanceTotal: number;
  /** Below 0 when the advance is more than the total. */
  balance: number;
  supplierName?: string | null;
  staffName: string;
  status: SpecialOrderStatus;
  inStockNow: boolean;
  stockQty: number;
  stockVariants: { colour: string; size: string; qty: number }[];
  arrivedOn?: string | null;
  informedOn?: string | null;
  deliveredOn?: string | null;
  cancelledOn?: string | null;
  invoiceNo?: string | null;
  cancelReason?: string | null;
}

/** An order on its customer's page. */
export type CustomerOrder = Pick<
  SpecialOrder,
  'id' | 'number' | 'item' | 'total' | 'balance' | 'expectedDate' | 'status' | 'inStockNow'
>;

export interface SpecialOrderRow
  extends CustomerOrder, Pick<SpecialOrder, 'customerName' | 'qty' | 'deliveredOn' | 'cancelledOn'> {}

export interface SpecialOrderList {
  rows: SpecialOrderRow[];
  total: number;
}

export interface SpecialOrderView {
  order: SpecialOrder;
  customerAdvanceBalance: number;
  /** The message that tells the customer of the arrival. */
  messageParams?: MessageSendRequest | null;
  /** Of a cancelled order: what was left of its advance, and not refunded. */
  advanceKept?: number | null;
}
