import type { Variant } from '@mirvo/domain/api/articles.ts';
import type { BillPrintCustomer } from '@mirvo/domain/api/billPrint.ts';
import { areAtOldMrp } from '@mirvo/domain/footwear.ts';
import { applyBp, BP_SCALE, isValidBp, sumOf } from '@mirvo/domain/gst.ts';
import { salePrice } from '@mirvo/domain/salePricing.ts';
import { randomUuid } from '#platform/uuid.ts';

export type DiscountMode = 'PCT' | 'AMT';

export type BillCartItem = {
  /** Identifies the line on screen only. */
  key: string;
  v: Variant;
  qty: number;
  discMode: DiscountMode;
  /** Basis points for `PCT`; paise off the whole line for `AMT`. */
  discValue: number | null;
  oldMrp: boolean;
  seconds: boolean;
  salesmanId: string | null;
  familyMemberId: string | null;
  /** Came with the estimate that the cart was made from. */
  ofEstimate?: boolean;
};

export type LineChange = Partial<Omit<BillCartItem, 'key' | 'v'>>;

/** Somebody not yet on file. The server makes the customer with the bill, provided there is a name. */
export type NewCustomer = {
  name: string;
  phone: string;
  /** The server did not say whose number it is. */
  unanswered?: boolean;
};

export type CartCustomer = BillPrintCustomer & { id: string; name: string };

export type BillCart = {
  /** Goes with every attempt to save this cart, online or offline, so that it is booked once. */
  id: string;
  items: BillCartItem[];
  customer: CartCustomer | null;
  /** Never set together with `customer`. */
  newCustomer: NewCustomer | null;
  billDiscount: number;
  couponCode: string;
  /** Save as an estimate instead of a bill. */
  estimate: boolean;
  /** The estimate that this cart was made from. */
  estimateId: string | null;
  notes: string;
};

export function newCart(): BillCart {
  return {
    id: randomUuid(),
    items: [],
    customer: null,
    newCustomer: null,
    billDiscount: 0,
    couponCode: '',
    estimate: false,
    estimateId: null,
    notes: '',
  };
}

/** Carts come back from the page's storage and from the server's holds exactly as a counter wrote them. */
export function isStoredCart(value: unknown): value is Partial<BillCart> & Pick<BillCart, 'items'> {
  return typeof value === 'object' && value !== null && 'items' in value && Array.isArray(value.items);
}

export function newCartItem(variant: Variant, salesmanId: string | null): BillCartItem {
  return {
    key: randomUuid(),
    v: variant,
    qty: 1,
    discMode: 'PCT',
    discValue: null,
    oldMrp: false,
    seconds: (variant.stock ?? 1) <= 0 && (variant.seconds ?? 0) > 0,
    salesmanId,
    familyMemberId: null,
  };
}

/** Makes the bill somebody else's. Whom a pair is for is one of the former customer's family. */
export function serve(cart: BillCart, { customer, newCustomer }: Pick<BillCart, 'customer' | 'newCustomer'>): BillCart {
  const isSame = cart.customer?.id === customer?.id;
  const items = isSame ? cart.items : cart.items.map((item) => ({ ...item, familyMemberId: null }));
  return { ...cart, customer, newCustomer, items };
}

export function changeLine(cart: BillCart, index: number, change: LineChange): BillCart {
  return { ...cart, items: cart.items.map((item, at) => (at === index ? { ...item, ...change } : item)) };
}

/**
 * One more pair. Seconds and old-MRP pairs are priced differently, so a scan joins no line of seconds, and one at the old
 * MRP only while that is what the pair must bear.
 */
export function addVariantToCart(cart: BillCart, variant: Variant, staffId: string | null) {
  const isOfPair = (item: BillCartItem) => item.v.variantId === variant.variantId && !item.seconds;
  const listed = sumOf(cart.items, (item) => (isOfPair(item) && item.oldMrp ? item.qty : 0));
  const oldMrp = areAtOldMrp(listed + 1, variant, variant.stock);
  const index = cart.items.findIndex((item) => isOfPair(item) && (!item.oldMrp || oldMrp));
  const line = cart.items[index];
  if (line) return { cart: changeLine(cart, index, { qty: line.qty + 1 }), index };
  const item = { ...newCartItem(variant, staffId), oldMrp };
  return { cart: { ...cart, items: [...cart.items, item] }, index: cart.items.length };
}

type PricedPair = Pick<BillCartItem, 'oldMrp' | 'seconds'> & { v: Pick<Variant, 'mrp' | 'oldMrp'> };

export function unitPriceOf(item: PricedPair, secondsDiscountBp: number): number {
  return salePrice(item.v, item, secondsDiscountBp);
}

export function lineManualDiscount(item: BillCartItem, secondsDiscountBp: number): number {
  const gross = item.qty * unitPriceOf(item, secondsDiscountBp);
  const value = item.discValue ?? 0;
  return Math.min(gross, Math.max(0, item.discMode === 'PCT' ? applyBp(gross, value) : value));
}

/**
 * A line's discount that is known only as a sum. As a percentage, where one gives exactly that sum, it is also right for
 * fewer of the pairs, or at another price. Off a small price several do, and a whole one was meant most likely.
 */
export function discountOfSum(gross: number, sum: number): Pick<BillCartItem, 'discMode' | 'discValue'> {
  const rates = [100, 1].map((step) => Math.round((sum * BP_SCALE) / gross / step) * step);
  const rate = rates.find((bp) => isValidBp(bp) && applyBp(gross, bp) === sum);
  return rate === undefined ? { discMode: 'AMT', discValue: sum } : { discMode: 'PCT', discValue: rate || null };
}

/** Only then does the server hear of a new customer, whom a coupon may ask for. */
export const isNamed = (customer: NewCustomer | null): customer is NewCustomer => Boolean(customer?.name.trim());

/** Everything that the price depends on: two carts with the same signature are priced alike. */
export function cartSignature(cart: BillCart): string {
  return JSON.stringify([
    cart.items.map(({ v, qty, discMode, discValue, oldMrp, seconds }) => {
      const { variantId, mrp, oldMrp: sticker } = v;
      return [variantId, mrp, sticker, qty, discMode, discValue, oldMrp, seconds];
    }),
    cart.customer?.id ?? (isNamed(cart.newCustomer) ? cart.newCustomer.phone : null),
    cart.billDiscount,
    cart.couponCode.trim(),
  ]);
}

/** Whom the bill is for, whether on file or just typed. */
export function cartContact({ customer, newCustomer }: Pick<BillCart, 'customer' | 'newCustomer'>) {
  return {
    customerId: customer?.id ?? null,
    customerName: customer?.name ?? (newCustomer?.name.trim() || null),
    phone: customer?.phone ?? newCustomer?.phone ?? null,
  };
}

/** Udhaar needs somebody to owe it. */
export function canTakeCredit(cart: BillCart): boolean {
  return cart.customer !== null || isNamed(cart.newCustomer);
}
