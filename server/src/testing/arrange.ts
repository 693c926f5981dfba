import { randomUUID } from 'node:crypto';
import type { ArticleSaveResult, CreateArticleRequest, VariantRecord } from '@mirvo/domain/api/articles.ts';
import type { CreateCustomerRequest, Customer } from '@mirvo/domain/api/customers.ts';
import type { InvoiceView, SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type {
  Coupon,
  GiftVoucher,
  IssueVoucherRequest,
  Offer,
  SaveCouponRequest,
  SaveOfferRequest,
} from '@mirvo/domain/api/offers.ts';
import type { SalePreview, SaveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { pricingSettingsOf } from '@mirvo/domain/salePricing.ts';
import type { ApiClient } from './apiClient.ts';

// What a test needs in its shop, made over the API as the screens would make it. Amounts are paise.

/** Unless told otherwise: a black shoe in sizes 7 to 9 at ₹1,000, costing ₹500, with `stock` (5) pairs of each. */
export async function addArticle(
  api: ApiClient,
  { stock = 5, ...fields }: Partial<CreateArticleRequest> & { stock?: number } = {},
) {
  const shoe = {
    name: 'Oxford',
    sizes: ['7', '8', '9'],
    colours: [{ name: 'Black' }],
    hsn: '6403',
    mrp: 1000_00,
    cost: Math.floor((fields.mrp ?? 1000_00) / 2),
  };
  const { article, variants } = await api.post<ArticleSaveResult>('/articles', { ...shoe, ...fields });
  if (stock > 0)
    await api.post('/stock/set', {
      reason: 'OPENING',
      cells: variants.map(({ variantId }) => ({ variantId, qty: stock })),
    });
  return {
    ...article,
    variants,
    /** The first variant of this size and colour; the very first without them. */
    pair(size?: string, colour?: string): VariantRecord & { barcode: string } {
      const variant = variants.find((one) => one.size === (size ?? one.size) && one.colour === (colour ?? one.colour));
      if (!variant?.barcode) throw new Error(`${article.name} has no size ${size} in ${colour ?? 'any colour'}`);
      return { ...variant, barcode: variant.barcode };
    },
  };
}

/** The good pairs of a variant, over all locations. */
export async function stockOf(api: ApiClient, { barcode }: { barcode: string }): Promise<number> {
  return (await api.get<{ variant: { stockQty: number } }>('/catalog/scan', { code: barcode })).variant.stockQty;
}

let nextPhone = 98_470_00001;

export function addCustomer(api: ApiClient, fields: Partial<CreateCustomerRequest> = {}): Promise<Customer> {
  return api.post('/customers', { name: 'Anita Menon', phone: String(nextPhone++), ...fields });
}

/** 10 % off everything, unless told otherwise. */
export function addOffer(api: ApiClient, fields: Partial<SaveOfferRequest> = {}): Promise<Offer> {
  return api.post('/offers', {
    name: 'Festival offer',
    kind: 'PERCENT_OFF',
    valueBp: fields.kind ? null : 1000,
    ...fields,
  });
}

export function addCoupon(api: ApiClient, fields: SaveCouponRequest): Promise<Coupon> {
  return api.post('/coupons', fields);
}

/** Given free, unless `payments` are named. */
export function addVoucher(api: ApiClient, fields: Partial<IssueVoucherRequest> = {}): Promise<GiftVoucher> {
  return api.post('/vouchers', { id: randomUUID(), amount: 500_00, ...fields });
}

type SaleLines = (Omit<SaveInvoiceRequest['lines'][number], 'qty' | 'oldMrp'> & { qty?: number; atOldMrp?: boolean })[];

/** The body of a bill. A line may be a variant as it stands; it is one pair unless it has a `qty`. */
export function saleOf(lines: SaleLines, fields: Partial<SaveInvoiceRequest> = {}): SaveInvoiceRequest {
  return {
    id: randomUUID(),
    lines: lines.map(({ qty = 1, atOldMrp, ...line }) => ({ ...line, qty, oldMrp: atOldMrp })),
    ...fields,
  };
}

/** The body of a device's first bill, made offline and paid in cash, with all that the device knows of it. */
export function offlineSaleOf(pairs: VariantRecord[], fields: Partial<SaveInvoiceRequest> = {}): SaveInvoiceRequest {
  const total = sumOf(pairs, (pair) => pair.mrp);
  return saleOf(pairs, {
    payments: [{ mode: 'CASH', amount: total }],
    expectTotal: total,
    proposedSerial: 1,
    asMade: { pairs, offers: [], settings: pricingSettingsOf(null) },
    ...fields,
  });
}

/** Saves a bill, paid in exact cash unless `payments` are named. Answers it as its page shows it. */
export async function sell(
  api: ApiClient,
  lines: SaleLines,
  fields: Partial<SaveInvoiceRequest> = {},
): Promise<InvoiceView> {
  const sale = saleOf(lines, fields);
  const { total } = (await api.post<SalePreview>('/sales/preview', sale)).totals;
  const payments = total > 0 ? [{ mode: 'CASH', amount: total }] : [];
  const { invoice } = await api.post<SavedInvoice>('/sales/invoices', { payments, ...sale });
  return api.get(`/sales/invoices/${invoice.id}`);
}

/** One good pair becomes seconds. */
export const markSeconds = (api: ApiClient, variantId: string) =>
  api.post('/stock/rebucket', {
    id: randomUUID(),
    variantId,
    qty: 1,
    from: 'GOOD',
    to: 'SECONDS',
    reason: 'DISPLAY_WORN',
  });
