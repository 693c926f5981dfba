import { z } from 'zod';
import { PAID_STATUSES, type PaidStatus, type PricingWarning, type SizeQty } from '../purchasing.ts';
import {
  bookDate,
  id,
  isoDate,
  optionalText,
  paise,
  paperNumber,
  queryCount,
  requiredText,
  signedPaise,
} from './fields.ts';
import type { TaxRow } from './gst.ts';
import { type Payment, payment } from './payments.ts';
import type { Sent } from './sent.ts';
import type { SentSupplier } from './suppliers.ts';

const size = requiredText(10);
const sizeQty = z.record(size, z.int().min(0).max(99_999));
/** A crore a pair, so that the largest line still adds up exactly. */
const rate = paise.max(1_00_00_000_00);
const gstRate = z.int().min(0).max(2800);

/** The pairs of one article and colour, as ordered or sent back. */
export const goodsLine = z.object({
  articleId: id,
  colour: requiredText(40),
  sizes: sizeQty,
  rate: rate.optional(),
  /** For the sizes whose rate is not the line's. */
  sizeRates: z.record(size, rate).optional(),
});
export type GoodsLine = z.infer<typeof goodsLine>;

const newPurchaseArticle = z.object({
  id,
  name: requiredText(120),
  brandId: id.nullable(),
  categoryId: id.nullable(),
  sizeScaleId: id,
  sizes: z.array(size).min(1).max(60),
  /** 0 is not set yet. */
  mrp: paise,
  wsp: paise.optional(),
});
export type NewPurchaseArticle = z.infer<typeof newPurchaseArticle>;

const purchaseLine = goodsLine.partial({ articleId: true }).extend({
  /** In place of `articleId` on the first line of an article that this purchase creates. */
  article: newPurchaseArticle.optional(),
  free: sizeQty.optional(),
  discountBp: z.int().min(0).optional(),
  /** Left out, the rate follows the article and the price of the pair. */
  gstRateBp: gstRate.optional(),
  /** The maker's barcodes, by size. */
  barcodes: z.record(size, z.string().trim().min(3).max(40)).optional(),
});
export type PurchaseLine = z.infer<typeof purchaseLine>;

export const purchasePreviewRequest = z.object({
  supplierId: id,
  /** The day the goods came; today unless given. */
  date: bookDate.optional(),
  billNo: paperNumber(40).optional(),
  billDate: bookDate.nullish(),
  locationId: id.nullish(),
  billDiscount: paise.optional(),
  freight: paise.optional(),
  otherCharges: paise.optional(),
  chargesGstBp: gstRate.optional(),
  roundOff: signedPaise.optional(),
  /** Sale-or-return stock, which is paid for as it sells. */
  consignment: z.boolean().optional(),
  orderId: id.optional(),
  lines: z.array(purchaseLine).max(500),
});
export type PurchasePreviewRequest = z.infer<typeof purchasePreviewRequest>;

const priceChange = z.object({ articleId: id, mrp: paise.min(1).optional(), wsp: paise.optional() });
export type PriceChange = z.infer<typeof priceChange>;

export const purchasePricesRequest = z.object({ prices: z.array(priceChange).max(500) });

export const savePurchaseRequest = purchasePreviewRequest.extend({
  id,
  notes: optionalText(300).optional(),
  payments: z.array(payment).max(20).optional(),
  dueDate: bookDate.optional(),
  prices: purchasePricesRequest.shape.prices.optional(),
  allowDuplicateBill: z.boolean().optional(),
});
export type SavePurchaseRequest = z.infer<typeof savePurchaseRequest>;

export interface GstSlab {
  rateBp: number;
  taxable: number;
  gst: number;
}

/** The taxable value and its three taxes are those of the pairs; the charges stand beside them. */
export interface BillAmounts extends TaxRow {
  gross: number;
  discount: number;
  freight: number;
  otherCharges: number;
  chargesGst: number;
  roundOff: number;
  total: number;
  slabs: GstSlab[];
}

/** Staff who may not see cost get none of the amounts, which shows in the missing `total`. */
export type CostOnly<Amounts> = Amounts | { total?: null };

export type PurchasePricingRow = Sent<
  {
    articleId: string;
    articleNo: string;
    name: string;
    landingCost: number;
    /** 0 is not set, as in the other prices. */
    mrp: number;
    wsp: number;
    suggestedMrp: number;
    suggestedWsp: number;
    marginBp: number;
    warnings: PricingWarning[];
    costChangeBp: number;
    previousCost: number;
  },
  'mrp' | 'wsp' | 'suggestedMrp' | 'suggestedWsp' | 'costChangeBp' | 'previousCost'
>;

export interface PurchasePreview {
  totals: CostOnly<Sent<BillAmounts, 'slabs'>> & { freePairs?: number | null };
  lines: {
    articleId: string;
    colour: string;
    pairs: number;
    landingCost?: number | null;
    taxable?: number | null;
    gstRateBp: number;
  }[];
  pricing?: PurchasePricingRow[] | null;
  taxMode: 'GST' | 'NONE';
  /** The shop gets no input credit, so the GST is part of the landing cost. */
  gstInCost: boolean;
  dueDate?: string | null;
}

interface PurchaseFields {
  id: string;
  number: string;
  status: 'ACTIVE' | 'CANCELLED';
  cancelReason?: string | null;
  consignment: boolean;
  supplierId: string;
  supplierName: string;
  date: string;
  billNo?: string | null;
  billDate?: string | null;
  dueDate?: string | null;
  staffName: string;
  notes?: string | null;
  /** Billed and free. */
  pairs: number;
  returnedPairs: number;
}

export type PurchaseHead = Sent<
  PurchaseFields,
  'cancelReason' | 'billNo' | 'billDate' | 'dueDate' | 'staffName' | 'notes'
>;

export interface PurchaseAmounts extends Omit<BillAmounts, 'slabs'> {
  returnedAmount: number;
  /** What was paid as the bill was entered. */
  payments: Payment[];
}

export type Purchase = PurchaseHead & CostOnly<Sent<PurchaseAmounts, 'returnedAmount' | 'payments'>>;

/** The pairs of one article and colour on a document. */
export interface ArticleColourGroup {
  articleNo: string;
  name: string;
  brand?: string | null;
  colour: string;
  /** All sizes of the article, in order. */
  sizes: string[];
  qty: SizeQty;
}

export interface PurchaseGroup extends ArticleColourGroup {
  /** Names the article when its pairs go back. */
  articleId: string;
  free?: SizeQty | null;
  returned?: SizeQty | null;
  /** Null when it differs by size. */
  rate?: number | null;
  taxable?: number | null;
  landingCost?: number | null;
}

export interface PurchaseDetailView {
  purchase: Purchase;
  supplier: SentSupplier;
  location?: { name: string } | null;
  order?: { id: string; number: string } | null;
  groups: PurchaseGroup[];
  inputGst?: {
    gst: number;
    slabs: GstSlab[];
    creditAvailable: boolean;
    /** It can be claimed as soon as the supplier's GSTIN is known. */
    needsGstin?: boolean | null;
  } | null;
  /** Still owed on this bill; null where nothing can be. */
  balance?: number | null;
  returns: { id: string; number: string; date: string; pairs: number; total?: number | null }[];
  pricing?: PurchasePricingRow[] | null;
}

export const documentListQuery = z.object({
  q: z.string().trim().max(200).optional(),
  supplierId: id.optional(),
  page: queryCount(1, 100_000),
  limit: queryCount(50, 200),
});

export const purchaseListQuery = documentListQuery.extend({
  from: isoDate.optional(),
  to: isoDate.optional(),
  articleId: id.optional(),
  paid: z.enum(PAID_STATUSES).optional(),
  consignment: z.enum(['0', '1']).optional(),
  status: z.enum(['ACTIVE', 'CANCELLED']).optional(),
});
export type PurchaseListQuery = z.output<typeof purchaseListQuery>;

export interface PurchaseListRow extends Pick<
  PurchaseHead,
  'id' | 'number' | 'date' | 'supplierName' | 'billNo' | 'pairs' | 'status' | 'consignment' | 'returnedPairs'
> {
  total?: number | null;
  paidStatus?: PaidStatus | null;
}

export interface PurchaseList {
  rows: PurchaseListRow[];
  total: number;
}

/** One tag to print. */
export interface PurchaseLabelRow {
  variantId: string;
  articleNo: string;
  name: string;
  brand?: string | null;
  colour: string;
  size: string;
  mrp: number;
  barcode: string;
  cost?: number | null;
}
