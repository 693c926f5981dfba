import { z } from 'zod';
import { LOST_SALE_REASONS, type LostSaleStatus } from '../lostSales.ts';
import type { PricedSale, PricedSaleLine } from '../salePricing.ts';
import type { ArticleScan, VariantRecord } from './articles.ts';
import type { CustomerBalances } from './customers.ts';
import { bookDate, id, optionalText, orNull, paise, queryFlag, requiredText, unreadRecord } from './fields.ts';
import { asMade } from './offline.ts';
import { tender } from './payments.ts';
import type { Sent } from './sent.ts';
import { invoicePrefix } from './shop.ts';

export type SaleLookup =
  | { kind: 'VARIANT'; variant: VariantRecord; stock: { qty: number; seconds?: number | null } }
  | ArticleScan;

const saleLine = z.object({
  variantId: id,
  qty: z.int().min(1).max(9999),
  oldMrp: z.boolean().default(false),
  bucket: z.enum(['GOOD', 'SECONDS']).default('GOOD'),
  /** The cashier's discount on the whole line. */
  discount: paise.default(0),
  salesmanId: orNull(id),
  familyMemberId: orNull(id),
});
export type SaleLine = z.output<typeof saleLine>;

/** A cart on its way to be priced or saved. It names pairs, never prices: those are the server's. */
export const saleRequest = z.object({
  id,
  customerId: orNull(id),
  /** Someone not yet on file, who is added with the bill. */
  customer: orNull(z.object({ name: requiredText(120), phone: optionalText(15) })),
  lines: z.array(saleLine).max(500),
  billDiscount: paise.default(0),
  couponCode: optionalText(30),
  notes: optionalText(500),
  estimateId: orNull(id),
});
export type SaleRequest = z.input<typeof saleRequest>;
/** A `SaleRequest` with its defaults filled in. */
export type Sale = z.output<typeof saleRequest>;

export const saveInvoiceRequest = saleRequest.extend({
  payments: z.array(tender).max(20).default([]),
  dueDate: orNull(bookDate),
  /** The total that the cashier was shown; a bill that comes to another is refused. */
  expectTotal: paise.optional(),
  /** Only a bill made offline brings its own date and number, as they were printed, and the moment of the sale. */
  date: bookDate.optional(),
  proposedSerial: z.int().min(1).optional(),
  prefix: invoicePrefix.optional(),
  soldAt: z.iso.datetime().optional(),
  /** Never a reason to refuse the bill. */
  asMade: asMade.optional().catch(undefined),
});
export type SaveInvoiceRequest = z.input<typeof saveInvoiceRequest>;
export type PaidSale = z.output<typeof saveInvoiceRequest>;

/** A bill that its device could not send before it was removed, or its server lost. Another device brings it. */
export const leftInvoiceRequest = saveInvoiceRequest.required({ date: true, proposedSerial: true }).extend({
  /** The shop and the series of that device. */
  shopId: id,
  series: z.string().regex(/^[A-Z]\d{1,4}$/),
  /** Somebody has seen that a bill with the same pairs is not this one, typed in by hand meanwhile. */
  isAnother: z.boolean().default(false),
});
export type LeftInvoiceRequest = z.input<typeof leftInvoiceRequest>;

export type SaleApprovalKind = 'DISCOUNT' | 'BELOW_COST' | 'PRICE_CHANGE';

export interface CouponOutcome {
  ok: boolean;
  code: string;
  error?: string | null;
  details?: Record<string, unknown>;
}

export interface Shortage {
  articleNo: string;
  size: string;
  available: number;
}
export interface PairShortage extends Shortage {
  variantId: string;
  colour: string;
}

export interface PreviewCustomer {
  id: string;
  balances: CustomerBalances;
  loyalty: { enabled: boolean; balance: number; maxRedeemable: number; redeemPaisePerPoint?: number | null };
}

export const PREVIEW_LINE_MEMBERS = [
  'qty',
  'mrp',
  'manualDiscount',
  'offerDiscount',
  'offerName',
  'billDiscountShare',
  'netPerPair',
  'gstRateBp',
  'gapEdge',
  'taxable',
  'total',
  'belowCost',
] as const;
export type SalePreviewLine = Pick<PricedSaleLine, (typeof PREVIEW_LINE_MEMBERS)[number]>;

export interface SalePreview extends Omit<PricedSale, 'lines' | 'undercut'> {
  date: string;
  lines: SalePreviewLine[];
  /** A refused coupon does not stop the bill: it is priced, and saved, without it. */
  coupon?: CouponOutcome | null;
  approvals: { kind: SaleApprovalKind }[];
  shortages: Shortage[];
  customer?: PreviewCustomer | null;
  loyaltyEarn: number;
}

export const holdRequest = z.object({
  id,
  /** The counter's own record, which the server keeps and hands back unread. */
  cart: unreadRecord(500_000),
  label: optionalText(60),
  customerId: orNull(id),
  customerName: optionalText(120),
  customerPhone: optionalText(20),
  pairs: z.int().min(0),
  total: paise,
});
export type HoldRequest<Cart> = Omit<z.input<typeof holdRequest>, 'cart'> & { cart: Cart };

export const holdListQuery = z.object({ mine: queryFlag });

export interface BillHold {
  id: string;
  label?: string | null;
  customerName?: string | null;
  createdAt: string;
  total: number;
}

export interface ResumedHold<Cart> {
  cart: Cart;
}

export const addOnQuery = z.object({ variantIds: z.string().default('') });

export interface AddOn {
  articleId: string;
  name: string;
  mrp: number;
  variants: { variantId: string; barcode?: string | null }[];
}

export const lostSaleRequest = z.object({
  id: id.optional(),
  reason: z.enum(LOST_SALE_REASONS),
  wantsAlert: z.boolean().default(false),
  variantId: orNull(id),
  articleId: orNull(id),
  articleText: optionalText(120),
  size: optionalText(10),
  colour: optionalText(40),
  brandId: orNull(id),
  categoryId: orNull(id),
  customerName: optionalText(120),
  customerPhone: optionalText(15),
  note: optionalText(200),
});
export type LostSaleRequest = z.input<typeof lostSaleRequest>;

export interface LostSale extends Sent<z.output<typeof lostSaleRequest>> {
  id: string;
  date: string;
  status: LostSaleStatus;
  articleNo?: string | null;
  staffName?: string | null;
}
