/*
 * Checks the requests that save and list purchase orders, and types what is read back. Order lines
 * use the same `goodsLine` as purchases, which lets an order lead on to a goods receipt: the view
 * lists the purchases beside the order, and `ReceiveDraft` carries lines in the form that a
 * purchase line extends.
 */
import { z } from 'zod';
import { ORDER_FILTERS, type SizeQty } from '../purchasing.ts';
import { bookDate, id, optionalText } from './fields.ts';
import {
  type ArticleColourGroup,
  documentListQuery,
  type GoodsLine,
  goodsLine,
  type PurchaseHead,
} from './purchases.ts';
import type { Sent } from './sent.ts';
import type { SentSupplier } from './suppliers.ts';

/**
 * `expectedDate` and `locationId` may be null or left out, but `date` may only be left out. An
 * empty `lines` list passes.
 */
export const purchaseOrderRequest = z.object({
  id,
  supplierId: id,
  date: bookDate.optional(),
  expectedDate: bookDate.nullish(),
  locationId: id.nullish(),
  notes: optionalText(300).optional(),
  lines: z.array(goodsLine).max(500),
});
export type PurchaseOrderRequest = z.infer<typeof purchaseOrderRequest>;

/**
 * The key must be present, since `nullable` does not make it optional. Null states that there is
 * no date, so a forgotten field cannot be mistaken for that.
 */
export const expectedDateRequest = z.object({ expectedDate: bookDate.nullable() });

export const purchaseOrderListQuery = documentListQuery.extend({ status: z.enum(ORDER_FILTERS).optional() });
export type PurchaseOrderListQuery = z.output<typeof purchaseOrderListQuery>;

interface OrderFields {
  id: string;
  number: string;
  date: string;
  expectedDate?: string | null;
  supplierId: string;
  supplierName: string;
  /**
   * No status stands for an order closed early, so `shortClosed` has to be read beside this.
   */
  status: 'OPEN' | 'PARTLY_RECEIVED' | 'RECEIVED' | 'CANCELLED';
  /** Closed before all pairs came. */
  shortClosed: boolean;
  overdue: boolean;
  cancelReason?: string | null;
  pairs: number;
  receivedPairs: number;
  pendingPairs: number;
  /** The value of the pairs that have a rate; null when none has. */
  amount?: number | null;
  staffName: string;
  notes?: string | null;
}

export type PurchaseOrder = Sent<OrderFields, 'expectedDate' | 'cancelReason' | 'amount' | 'staffName' | 'notes'>;

export interface PurchaseOrderList {
  rows: PurchaseOrder[];
  total: number;
}

export interface OrderGroup extends ArticleColourGroup {
  pairs: number;
  rate?: number | null;
  amount?: number | null;
  received?: SizeQty | null;
  pending?: SizeQty | null;
}

export interface PurchaseOrderView {
  order: PurchaseOrder;
  supplier: SentSupplier;
  location?: { name: string } | null;
  groups: OrderGroup[];
  /**
   * Picked from `PurchaseHead`, which has no amounts, so the list shows pairs but no money.
   */
  purchases: Pick<PurchaseHead, 'id' | 'number' | 'date' | 'billNo' | 'status' | 'pairs'>[];
}

/** What is still due on an order, for a goods receipt to start from. */
export interface ReceiveDraft {
  supplierId: string;
  locationId?: string | null;
  lines: Sent<GoodsLine, 'rate' | 'sizeRates'>[];
}
