import { priceBill, type BillLineInput, type BillTotals, type PricedBillLine, type TaxMode } from './billCalculator.ts';
import { applyBp, DEFAULT_FOOTWEAR_GST_RULES, sumOf, type FootwearGstRule, type TaxKind } from './gst.ts';
import { applyOffers, type AppliedOffer } from './offers.ts';
import type { OfferLineInput, OfferTerms } from './offerTerms.ts';

export interface PricingSettings {
  retailPriceInclusive: boolean;
  footwearGstRules: readonly FootwearGstRule[];
  gstMode: 'REGULAR' | 'COMPOSITION' | 'UNREGISTERED';
  roundingStepRupees: number;
  secondsDiscountBp: number;
  shopStateCode: string | null;
}

interface PricedShop {
  stateCode?: string | null;
  settings?: Partial<Omit<PricingSettings, 'shopStateCode'>>;
}

export function pricingSettingsOf(shop: PricedShop | null | undefined): PricingSettings {
  const settings = shop?.settings;
  return {
    retailPriceInclusive: settings?.retailPriceInclusive ?? true,
    footwearGstRules: settings?.footwearGstRules?.length ? settings.footwearGstRules : DEFAULT_FOOTWEAR_GST_RULES,
    gstMode: settings?.gstMode ?? 'REGULAR',
    roundingStepRupees: settings?.roundingStepRupees ?? 0,
    secondsDiscountBp: settings?.secondsDiscountBp ?? 0,
    shopStateCode: shop?.stateCode ?? null,
  };
}

const taxModeOf = ({ gstMode }: PricingSettings): TaxMode => (gstMode === 'REGULAR' ? 'GST' : 'NONE');

/** The price of one pair: its MRP or old MRP, marked down when it is sold as seconds. */
export function salePrice(
  variant: { mrp: number; oldMrp?: number | null },
  sold: { oldMrp: boolean; seconds: boolean },
  secondsDiscountBp: number,
): number {
  const base = (sold.oldMrp && variant.oldMrp) || variant.mrp;
  return sold.seconds ? Math.max(0, base - applyBp(base, secondsDiscountBp)) : base;
}

/** What a bill for these pairs alone comes to. */
export function totalOfPairs(
  { qty, price }: { qty: number; price: number },
  { taxKind, gstRateBp }: Pick<BillLineInput, 'taxKind' | 'gstRateBp'>,
  settings: PricingSettings,
  date: string,
): number {
  return priceBill({
    date,
    rules: settings.footwearGstRules,
    taxMode: taxModeOf(settings),
    inclusive: settings.retailPriceInclusive,
    roundingStepRupees: settings.roundingStepRupees,
    lines: [{ qty, unitPrice: price, taxKind, gstRateBp }],
  }).total;
}

interface Buyer {
  gstin?: string | null;
  stateCode?: string | null;
}

/** Unless one of the two states isn't known. */
export const isOtherState = (stateCode: string | null | undefined, shopStateCode: string | null | undefined): boolean =>
  !!stateCode && !!shopStateCode && stateCode !== shopStateCode;

/** A buyer without a GSTIN takes the goods over the counter, so the supply stays within the state. */
export const isInterState = (buyer: Buyer | null | undefined, shopStateCode: string | null | undefined): boolean =>
  !!buyer?.gstin && isOtherState(buyer.stateCode, shopStateCode);

export interface SaleLineInput {
  variant: Omit<OfferLineInput, 'qty' | 'unitPrice' | 'manualDiscount' | 'noOffer'> & {
    taxKind: TaxKind;
    gstRateBp?: number | null;
    hsn?: string | null;
    cost?: number | null;
  };
  qty: number;
  unitPrice: number;
  manualDiscount: number;
  seconds: boolean;
  /** What the customer pays for the line, whatever today's prices and offers are. */
  agreedTotal?: number | undefined;
}

export interface SaleInput {
  lines: readonly SaleLineInput[];
  billDiscount: number;
  customer?: Buyer | null;
  settings: PricingSettings;
  offers: readonly OfferTerms[];
  couponOffer?: OfferTerms | null;
  date: string;
  time?: string | null;
}

export interface PricedSaleLine extends PricedBillLine {
  /** The unit price used. */
  mrp: number;
  manualDiscount: number;
  offerDiscount: number;
  offerId: string | null;
  offerName: string | null;
  /** The same for lines that an offer priced together, such as a free pair and the one that was paid for. */
  bundle: number;
}

export interface PricedSale {
  taxMode: TaxMode;
  interState: boolean;
  priceInclusive: boolean;
  lines: PricedSaleLine[];
  /** `profit` is null unless every line has a cost. */
  totals: BillTotals & { profit: number | null };
  offers: AppliedOffer[];
  /** The cashier's line discounts plus the bill discount. */
  manualDiscount: number;
  offerDiscount: number;
  /** The lines that are below cost only by the cashier's discount. Offers, clearance and seconds are the owner's own prices. */
  undercut: number[];
}

/** A retail sale from cart to total. The counter and the server both call this, so they agree to the paisa. */
export function priceSale(sale: SaleInput): PricedSale {
  const { settings } = sale;
  const offered = applyOffers(
    sale.lines.map(({ variant, qty, unitPrice, manualDiscount, seconds, agreedTotal }) => {
      const { articleId, brandId, categoryId, season, status, kind } = variant;
      const noOffer = seconds || agreedTotal !== undefined;
      return { articleId, brandId, categoryId, season, status, kind, qty, unitPrice, manualDiscount, noOffer };
    }),
    sale.offers,
    sale,
  );
  const taxMode = taxModeOf(settings);
  const interState = isInterState(sale.customer, settings.shopStateCode);
  const priceAt = (isDiscounted: boolean) =>
    priceBill({
      date: sale.date,
      rules: settings.footwearGstRules,
      taxMode,
      interState,
      inclusive: settings.retailPriceInclusive,
      roundingStepRupees: settings.roundingStepRupees,
      billDiscount: (isDiscounted ? sale.billDiscount : 0) + offered.billDiscount,
      lines: sale.lines.map(({ variant, qty, unitPrice, manualDiscount, agreedTotal }, index) => ({
        qty,
        unitPrice,
        agreedTotal,
        discount: (isDiscounted ? manualDiscount : 0) + (offered.lines[index]?.discount ?? 0),
        taxKind: variant.taxKind,
        gstRateBp: variant.gstRateBp,
        hsn: variant.hsn,
        unitCost: variant.cost,
      })),
    });
  const { lines, cost: _cost, hsn: _hsn, profit, ...totals } = priceAt(true);
  const priced = lines.map((line, index) => {
    const {
      discount: offerDiscount = 0,
      offerId = null,
      offerName = null,
      bundle = index,
    } = offered.lines[index] ?? {};
    const manualDiscount = line.lineDiscount - offerDiscount;
    return Object.assign(line, { mrp: line.unitPrice, manualDiscount, offerDiscount, offerId, offerName, bundle });
  });
  const manualDiscount = sumOf(priced, (line) => line.manualDiscount) + sale.billDiscount;
  const losses = manualDiscount > 0 ? lines.flatMap(({ belowCost }, index) => (belowCost ? index : [])) : [];
  const undiscounted = losses.length > 0 ? priceAt(false).lines : [];
  return {
    taxMode,
    interState,
    priceInclusive: settings.retailPriceInclusive,
    lines: priced,
    totals: { ...totals, profit: sale.lines.every((line) => line.variant.cost) ? profit : null },
    offers: offered.applied,
    manualDiscount,
    offerDiscount: offered.total,
    undercut: losses.filter((index) => !undiscounted[index]?.belowCost),
  };
}
