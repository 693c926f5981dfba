/*
 * Describes the moving of pairs between two locations, from the request through receiving to the
 * lists, details and suggestions shown for it. A transfer is entered by article and colour with
 * its sizes together, but is kept as lines of one size each, and receiving names those lines by
 * id. Received and lost pairs are then told apart on the transfer and in its groups. The colour
 * line is shared with reorders, so a change to it reaches them as well.
 */
import { z } from 'zod';
import { TRANSFER_STATUSES, type TransferStatus } from '../stockops.ts';
import { bookDate, id, optionalText, queryCount, requiredText } from './fields.ts';
import type { Sent } from './sent.ts';
import type { ArticleTitle } from './stock.ts';

/**
 * Zero is allowed, which lets a receiver state that nothing of a line arrived.
 */
const pairs = z.int().min(0).max(99_999);

/** Pairs, or labels, of one article and colour by size. */
export const colourLine = z.object({
  articleId: id,
  colour: requiredText(40),
  sizes: z.record(requiredText(10), pairs),
});
export type ColourLine = z.infer<typeof colourLine>;

export const transferRequest = z.object({
  id,
  fromLocationId: id,
  toLocationId: id,
  date: bookDate.optional(),
  cartons: z.int().min(0).max(9999).nullish(),
  carrier: optionalText(80),
  notes: optionalText(300),
  lines: z.array(colourLine).max(2000),
});
/**
 * The input type is what a sender writes, before the field helpers have changed or filled in
 * anything; the parsed value can differ from it.
 */
export type TransferRequest = z.input<typeof transferRequest>;

/**
 * Leaving a line out and sending it with 0 are opposites. Of lines with 6 and 4 pairs, naming just
 * the second with 3 means that 9 arrived and 1 did not.
 */
export const receiveTransferRequest = z.object({
  date: bookDate.optional(),
  note: optionalText(300),
  /** A line that is not named came in full. */
  lines: z
    .array(z.object({ lineId: id, qty: pairs }))
    .max(20_000)
    .optional(),
});
export type ReceiveTransferRequest = z.input<typeof receiveTransferRequest>;

export const transferListQuery = z.object({
  status: z.enum(TRANSFER_STATUSES).optional(),
  limit: queryCount(100, 500),
});

/**
 * Not exported: other modules use StockTransfer, which passes these fields through Sent.
 */
interface TransferFields {
  id: string;
  number: string;
  date: string;
  fromLocationId: string;
  toLocationId: string;
  fromName: string;
  toName: string;
  status: TransferStatus;
  pairs: number;
  value?: number | null;
  cartons?: number | null;
  carrier?: string | null;
  notes?: string | null;
  staffName: string;
  receivedOn?: string | null;
  receivedByName?: string | null;
  receivedPairs: number;
  lossPairs: number;
  receiveNote?: string | null;
  cancelReason?: string | null;
}

export type StockTransfer = Sent<
  TransferFields,
  | 'value'
  | 'cartons'
  | 'carrier'
  | 'notes'
  | 'staffName'
  | 'receivedOn'
  | 'receivedByName'
  | 'receivedPairs'
  | 'lossPairs'
  | 'receiveNote'
  | 'cancelReason'
>;

/**
 * Picked from StockTransfer and not from the raw fields, so `lossPairs` keeps the form that Sent
 * gives it.
 */
export type TransferListRow = Pick<
  StockTransfer,
  'id' | 'number' | 'fromName' | 'toName' | 'date' | 'pairs' | 'status' | 'lossPairs'
>;

export interface TransferLine {
  id: string;
  articleId: string;
  colour: string;
  size: string;
  qty: number;
}

export interface TransferGroup extends ArticleTitle {
  brand?: string | null;
  colour: string;
  sizes: string[];
  qty: Record<string, number>;
  pairs: number;
  value?: number | null;
  received?: Record<string, number> | null;
  loss?: Record<string, number> | null;
}

/**
 * The same pairs twice: `groups` to show them by size, `lines` to act on them. Groups have no line
 * id, so receiving has to take its ids from `lines`.
 */
export interface TransferDetail {
  transfer: StockTransfer;
  from: { name: string; address?: string | null };
  to: { name: string; address?: string | null };
  groups: TransferGroup[];
  lines: TransferLine[];
}

export interface InTransitPair {
  variantId: string;
  articleNo: string;
  colour: string;
  size: string;
  toName: string;
  qty: number;
  transfers: { id: string; number: string }[];
}

export interface TransferSuggestion extends ArticleTitle {
  fromLocationId: string;
  toLocationId: string;
  fromName: string;
  toName: string;
  colour: string;
  pairs: number;
  sizes: Record<string, number>;
  /**
   * Order by `sizeSort`, not by the size itself: as text, 10 would come before 7.
   */
  detail: { size: string; sizeSort: number; qty: number; fromQty: number; toQty: number }[];
}

export interface TransferSuggestions {
  suggestions: TransferSuggestion[];
  /** 30 when missing. */
  days?: number | null;
}
