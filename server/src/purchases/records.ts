import type { ConsignmentDocument } from '@mirvo/domain/api/consignment.ts';
import type { DebitNoteHead } from '@mirvo/domain/api/debitNotes.ts';
import type { TaxRow } from '@mirvo/domain/api/gst.ts';
import type { StockItem } from '@mirvo/domain/api/journals.ts';
import type { PurchaseOrder } from '@mirvo/domain/api/purchaseOrders.ts';
import type { GstSlab, PurchaseAmounts, PurchaseHead } from '@mirvo/domain/api/purchases.ts';
import type { SchemeCredit, SupplierScheme } from '@mirvo/domain/api/supplierSchemes.ts';
import type { StockBucket } from '@mirvo/domain/journals.ts';
import { collection } from '#core/collection.ts';
import type { TaxedPaper } from '#gst/returnsDue.ts';

/** The pairs of one colour and size on a purchasing document. */
export interface SizeLine {
  articleId: string;
  articleNo: string;
  name: string;
  brandId: string | null;
  colour: string;
  size: string;
  qty: number;
  rate: number | null;
}

export interface TaxedLine extends SizeLine, TaxRow {
  variantId: string;
  hsn: string | null;
  gstRateBp: number;
}

/** `qty` is the billed pairs; the free ones come on top. */
export interface ReceivedLine extends TaxedLine {
  free: number;
  returned: number;
  landingCost: number;
}

export interface StoredPurchase extends PurchaseHead, PurchaseAmounts, TaxedPaper {
  locationId: string;
  orderId: string | null;
  slabs: GstSlab[];
  articleIds: string[];
  lines: ReceivedLine[];
  gstInCost: boolean;
  /** What each article had cost on its last purchase, or as somebody typed it since, by id. */
  previousCosts: Record<string, number>;
  /** Only on older purchases. */
  averages?: Record<string, number>;
  /** The articles that had no usual supplier before. */
  firstOf?: string[];
}

export interface StoredDebitNote extends DebitNoteHead, TaxRow, TaxedPaper {
  roundOff?: number;
  total: number;
  gstInCost: boolean;
  /** Only on older notes: what the pairs had cost more than their supplier gave for them. */
  belowCost?: number;
  locationId: string;
  bucket: StockBucket;
  lines: TaxedLine[];
}

export interface OrderLine extends SizeLine {
  received: number;
}

export interface StoredOrder extends Omit<PurchaseOrder, 'overdue'> {
  locationId: string | null;
  lines: OrderLine[];
}

/** Sales are not kept here: they follow from the stock journal. */
export interface StoredLot extends StockItem {
  id: string;
  name: string;
  supplierId: string;
  purchaseId: string;
  purchaseNumber: string;
  date: string;
  locationId: string;
  /** Before GST, with discounts and free pairs worked in. */
  rate: number;
  gstRateBp: number;
  received: number;
  returned: number;
  settled: number;
}

/** A return has no value, so its amounts are 0. */
export interface StoredConsignmentDocument extends ConsignmentDocument, TaxRow, TaxedPaper {
  total: number;
  supplierId: string;
  gstInCost?: boolean;
}

export interface StoredScheme extends SupplierScheme {
  credits: SchemeCredit[];
}

export const purchases = collection<StoredPurchase>('purchases', {
  what: 'purchase',
  indexes: ['date', 'supplierId', 'orderId'],
});
export const debitNotes = collection<StoredDebitNote>('debitNotes', {
  what: 'debitNote',
  indexes: ['date', 'supplierId', 'purchaseId'],
});
export const purchaseOrders = collection<StoredOrder>('purchaseOrders', {
  what: 'order',
  indexes: ['status', 'supplierId'],
});
export const consignmentLots = collection<StoredLot>('consignmentLots', {
  what: 'lot',
  indexes: ['supplierId', 'variantId'],
});
export const consignmentDocuments = collection<StoredConsignmentDocument>('consignmentDocuments', {
  indexes: ['supplierId'],
});
export const supplierSchemes = collection<StoredScheme>('supplierSchemes', { what: 'scheme' });
