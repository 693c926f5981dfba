/*
 * Holds what the cashier has picked as an immutable value and turns it into the request for the
 * server and an ExchangeNote. An exchange starts from withBill or WITHOUT_BILL, and the editing
 * functions return a new PendingExchange, so a changed identity tells React and memoised values
 * that something moved. Items and taken pairs are found by string keys, and forKey ties a swap to
 * the item it replaces. Whether there is a bill decides how a returned pair is identified: by its
 * invoice line, or by variant and price.
 */
import type { BillPrintCustomer } from '@mirvo/domain/api/billPrint.ts';
import type {
  CommitExchangeRequest,
  ExchangeRequest,
  ReturnableBill,
  ReturnableLine,
} from '@mirvo/domain/api/exchange.ts';
import type { ReturnCondition, ReturnReason, SettleChoice } from '@mirvo/domain/exchange.ts';
import type { ExchangeNote } from '#topics/offline/outboxEntry.ts';

export type DeskPair = Pick<
  ReturnableLine,
  'variantId' | 'articleId' | 'articleNo' | 'name' | 'colour' | 'size' | 'mrp'
>;

/** One pair coming back, or several of one kind. */
export interface ReturnItem extends DeskPair {
  key: string;
  lineId?: string;
  /**
   * The returnable count of the bill line, or 99 without a bill. changeItem writes a count as
   * given, so the caller keeps qty within this.
   */
  max: number;
  qty: number;
  /** Typed by the cashier when there is no bill, and only then sent. */
  price: number | null;
  reason: ReturnReason;
  condition: ReturnCondition;
}
export type ReturnChange = Partial<Pick<ReturnItem, 'qty' | 'price' | 'reason' | 'condition'>>;

export interface StockedPair extends DeskPair {
  /** How many could leave when the pair was picked. */
  stock: number;
}

export interface TakenPair extends StockedPair {
  key: string;
  /** The key of the item that this pair is swapped for. */
  forKey?: string;
  qty: number;
}

/** The pairs of an exchange, as far as the cashier has chosen them. */
export interface PendingExchange {
  bill: ReturnableBill | null;
  items: ReturnItem[];
  taken: TakenPair[];
}

export const WITHOUT_BILL: PendingExchange = { bill: null, items: [], taken: [] };
const MOST_WITHOUT_BILL = 99;
const NEW_ITEM = { qty: 1, reason: 'SIZE', condition: 'RESALEABLE' } as const;

function itemOf(line: ReturnableLine): ReturnItem {
  // NEW_ITEM has to follow the line, whose own qty is the number sold: a line with 3 sold and 2
  // returnable becomes an item with qty 1 and max 2.
  return { ...line, ...NEW_ITEM, key: line.lineId, max: line.returnable, price: line.paidPerPair };
}

/** Starts with the pair that was scanned, or with the only one that can come back. */
export function withBill(bill: ReturnableBill): PendingExchange {
  const returnable = bill.lines.filter((line) => line.returnable > 0);
  const matched = returnable.filter((line) => line.matched);
  return { bill, items: (returnable.length === 1 ? returnable : matched).map(itemOf), taken: [] };
}

/**
 * Loose taken pairs have no forKey, so they stay; only the swap made for this item goes with it.
 */
export function removeItem(pending: PendingExchange, key: string): PendingExchange {
  return {
    ...pending,
    items: pending.items.filter((item) => item.key !== key),
    taken: pending.taken.filter((pair) => pair.forKey !== key),
  };
}

export function toggleLine(pending: PendingExchange, line: ReturnableLine): PendingExchange {
  if (pending.items.some((item) => item.key === line.lineId)) return removeItem(pending, line.lineId);
  return { ...pending, items: [...pending.items, itemOf(line)] };
}

/** A swap follows its item's count as far as the stock goes. */
export function changeItem(pending: PendingExchange, key: string, change: ReturnChange): PendingExchange {
  // Undefined when only the price, reason or condition changes, and then the swap keeps its count.
  // Otherwise it gets min(qty, max(stock, 1)): qty 3 with stock 0 gives 1, so the stock never cuts
  // a swap to zero.
  const { qty } = change;
  return {
    ...pending,
    items: pending.items.map((item) => (item.key === key ? { ...item, ...change } : item)),
    taken: pending.taken.map((pair) =>
      qty && pair.forKey === key ? { ...pair, qty: Math.min(qty, Math.max(pair.stock, 1)) } : pair,
    ),
  };
}

export function addUnbilledPair(pending: PendingExchange, pair: DeskPair): PendingExchange {
  const key = `ret-${pair.variantId}`;
  const listed = pending.items.find((item) => item.key === key);
  if (listed) return changeItem(pending, key, { qty: Math.min(listed.qty + 1, listed.max) });
  return {
    ...pending,
    items: [...pending.items, { ...pair, ...NEW_ITEM, key, max: MOST_WITHOUT_BILL, price: pair.mrp }],
  };
}

export function setSwap(pending: PendingExchange, { key, qty }: ReturnItem, swap: StockedPair | null): PendingExchange {
  // Dropping the earlier swap first leaves at most one per item; a null swap just removes it.
  const others = pending.taken.filter((pair) => pair.forKey !== key);
  return { ...pending, taken: swap ? [...others, { ...swap, key: `swap-${key}`, forKey: key, qty }] : others };
}

export function setTakenQty(pending: PendingExchange, key: string, qty: number): PendingExchange {
  return { ...pending, taken: pending.taken.map((pair) => (pair.key === key ? { ...pair, qty } : pair)) };
}

export function addTakenPair(pending: PendingExchange, pair: StockedPair): PendingExchange {
  // The new- prefix keeps a loose pair apart from a swap- entry of the same variant, so both can
  // be in the list with their own counts.
  const key = `new-${pair.variantId}`;
  const listed = pending.taken.find((other) => other.key === key);
  return listed
    ? setTakenQty(pending, key, listed.qty + 1)
    : { ...pending, taken: [...pending.taken, { ...pair, key, qty: 1 }] };
}

export function removeTakenPair(pending: PendingExchange, key: string): PendingExchange {
  return { ...pending, taken: pending.taken.filter((pair) => pair.key !== key) };
}

export const hasValidPrice = ({ price, mrp }: ReturnItem): boolean => price !== null && price > 0 && price <= mrp;

/** Pairs of a wholesale bill can only be returned. */
export const isExchangeAllowed = ({ bill }: PendingExchange): boolean => !bill || bill.invoice.kind === 'RETAIL';

/** Nothing while there is nothing valid to take back. */
export function exchangeRequestOf(
  { bill, items, taken }: PendingExchange,
  settle: SettleChoice,
  customerId?: string,
): ExchangeRequest | null {
  // An empty list would pass every(), so it is tested by itself. With a bill the prices go
  // unchecked, as the line ids are sent instead.
  if (items.length === 0 || (!bill && !items.every(hasValidPrice))) return null;
  return {
    invoiceId: bill?.invoice.id,
    returns: items.map(({ lineId, variantId, price, qty, condition, reason }) => ({
      ...(bill ? { invoiceLineId: lineId } : { variantId, unitPrice: price ?? 0 }),
      qty,
      condition,
      reason,
    })),
    customerId: bill?.invoice.customer ? undefined : customerId,
    newLines: taken.map(({ variantId, qty }) => ({ variantId, qty })),
    settle,
  };
}

/**
 * Refunds join the payments with the sign turned: ₹500.00 given back in cash becomes an amount of
 * -500_00. The bill's own customer comes before the one chosen at the desk.
 */
export function exchangeNoteOf(
  { bill, items, taken }: PendingExchange,
  customer: BillPrintCustomer | null,
  { payments = [], refund = [] }: Pick<CommitExchangeRequest, 'payments' | 'refund'>,
): ExchangeNote {
  return {
    billNumber: bill?.invoice.number,
    customer: bill?.invoice.customer ?? customer,
    back: items,
    taken,
    payments: [...payments, ...refund.map((given) => ({ ...given, amount: -given.amount }))],
  };
}
