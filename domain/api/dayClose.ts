/*
 * Describes the closing of a day's books: the cash count that a client sends and the figures that
 * come back. `closeDayRequest` checks the count at run time, while the answers are compile-time
 * shapes only. `CloseDayResult` pairs the count, as a `DayClose`, with a `DayCloseSummary` of the
 * day's money, bills and stock. Those two types refer to each other: a `DayClose` may carry a
 * summary, and a summary may carry a count under `closed`, with a summary of its own.
 */
import { z } from 'zod';
import type { ApprovalMeans } from '../approvals.ts';
import { CASH_NOTE_DENOMINATIONS, COINS, type OTHER_MONEY } from '../dayClose.ts';
import type { MoneyFlow } from './accounts.ts';
import type { ApprovalRequest } from './approvals.ts';
import { bookDate, optionalText, orNull, paise } from './fields.ts';
import type { StockMove } from './journals.ts';
import type { Shop } from './shop.ts';

/**
 * Rupees here, but `countedCash` is checked as paise: a denomination of 500 with a count of 3 is
 * 1,500 rupees, or 150000 there.
 */
export interface CashDenomination {
  /** In rupees. */
  denomination: number;
  count: number;
}

export interface CashCount {
  /** A count is made either note by note or as one total. */
  denominations: CashDenomination[] | null;
  countedCash: number | null;
  note: string | null;
}

/**
 * Accepts only the listed values, so a new note must be added to `CASH_NOTE_DENOMINATIONS` before
 * a client can count it.
 */
const denomination = z.object({
  denomination: z.literal([...CASH_NOTE_DENOMINATIONS, COINS]),
  count: z.int().min(0).max(999_999),
});

export const closeDayRequest = z.object({
  date: bookDate,
  denominations: orNull(z.array(denomination).max(20)),
  countedCash: orNull(paise),
  note: optionalText(300),
  reclose: z.boolean().optional(),
});

/**
 * Written by hand and not inferred from `closeDayRequest`, so a change to one needs the same
 * change in the other. It is stricter than the schema: a caller must write out null for whatever
 * the count lacks, where the schema also fills in null for a missing field.
 */
export interface CloseDayRequest extends CashCount {
  date: string;
  /** Replaces the count of a day that is closed already. */
  reclose?: boolean;
}

export interface ClosedCount {
  /**
   * With 500000 here and 480000 counted, `difference` is -20000.
   */
  systemCash: number;
  countedCash: number;
  /** Counted less the books: below 0 the drawer is short. */
  difference: number;
  note?: string | null;
  closedByName?: string | null;
  closedAt?: string | null;
}

export interface DayClose extends ClosedCount {
  date: string;
  /**
   * Unlike in `CashCount`, this cannot be null, so a reader may loop over it without a check.
   */
  denominations: CashDenomination[];
  summary?: DayCloseSummary | null;
}

export interface DayClosePrint extends DayClose {
  shop: Pick<Shop, 'name' | 'legalName' | 'address' | 'city' | 'state' | 'phone' | 'gstin'>;
}

export interface CloseDayResult {
  dayClose: DayClose;
  preview: DayCloseSummary;
  reclosed: boolean;
}

export interface ModeBalance extends MoneyFlow {
  opening: number;
  closing: number;
}

interface Tally {
  count: number;
  value: number;
}

export interface PairTally extends Tally {
  pairs: number;
}

/**
 * The inherited members come from `OTHER_MONEY`: a name added to that list becomes a required
 * number here, and whatever builds a summary must then supply it.
 */
export interface DayCloseSummary extends Record<(typeof OTHER_MONEY)[number], number> {
  date: string;
  /** In a preview: null while the day is open. */
  closed?: (ClosedCount & Pick<DayClose, 'summary'>) | null;
  /** In a closed day's summary: the first count was replaced. */
  reclosed?: boolean | null;
  cash: MoneyFlow & { opening: number; expected: number; byCategory: Record<string, MoneyFlow> };
  /**
   * Keyed by plain strings: a mode without an entry reads as undefined, though the type may not
   * warn of it.
   */
  byMode: Record<string, ModeBalance>;
  byCategory: Record<string, MoneyFlow & { net: number }>;
  bills: PairTally & {
    taxable: number;
    gst: number;
    moneyReceived: number;
    udhaarGiven: number;
    retail: Tally;
    wholesale: Tally;
  };
  salesByTender: { mode: string; bills: number; amount: number }[];
  cancelled: Tally & {
    rows: { id: string; number: string; total: number; cancelledByName: string | null; reason: string | null }[];
  };
  returns: {
    count: number;
    pairs: number;
    exchanges: PairTally;
    returnsOnly: PairTally;
    refunded: number;
    keptAsCredit: number;
  };
  discounts: { amount: number; bills: number; byHand: number; offers: number };
  expenses: { count: number; total: number; byHead: { head: string; count: number; amount: number }[] };
  topArticles: { articleId: string; articleNo: string; name: string; pairs: number; value: number }[];
  approvals: { count: number; rows: ApprovedRequest[] };
  stockAdjustments: { count: number; pairsIn: number; pairsOut: number; rows: StockCorrection[] };
}

interface ApprovedRequest extends Pick<ApprovalRequest, 'kind' | 'summary' | 'requestedByName'> {
  via?: ApprovalMeans | null;
}

export interface StockCorrection extends Pick<
  StockMove,
  'type' | 'articleNo' | 'colour' | 'size' | 'bucket' | 'qty' | 'staffName' | 'noteCode' | 'noteParams' | 'note'
> {
  name: string;
}

export interface ClosedDayList {
  rows?:
    | {
        id: string;
        date: string;
        bills: number;
        pairs: number;
        sales: number;
        difference: number;
        closedByName?: string | null;
      }[]
    | null;
}
