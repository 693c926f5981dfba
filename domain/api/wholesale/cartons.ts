/*
 * Describes sealed cartons, lots of odd sizes and the list of cut sizes that shows where sets have
 * broken up. Cartons and cut sizes both build on a set ratio, the sizes of a set with the pairs of
 * each. A carton or a lot made here can later be a line of a wholesale bill, named by its id
 * alone.
 */
import { z } from 'zod';
import { CARTON_STATUSES, LOT_STATUSES, type CartonStatus, type LotStatus } from '../../wholesale.ts';
import { id, optionalText, ownId, paise, queryFlag, requiredText } from '../fields.ts';

interface ArticleColour {
  articleId: string;
  articleNo: string;
  name: string;
  colour: string;
}

/**
 * Two lists read side by side: the pairs at an index belong to the size at that index, so never
 * sort or filter one alone. Sizes 6, 7, 8, 9 with 1, 2, 2, 1 make a set of 6 pairs.
 */
interface SetSizes {
  sizes: string[];
  pairs: number[];
}

export const cartonRequest = z.object({
  id: ownId,
  articleId: id,
  colour: requiredText(40),
  setRatioId: id,
  sets: z.int().min(1).max(1000),
  count: z.int().min(1).max(500),
});
export type CartonRequest = z.infer<typeof cartonRequest>;

export const cartonListQuery = z.object({ status: z.enum(CARTON_STATUSES).optional(), q: optionalText(200) });

/** A code on pairs that are in stock already: making or opening a carton moves nothing. */
export interface WholesaleCarton extends Omit<ArticleColour, 'articleId'> {
  id: string;
  barcode: string;
  ratio: SetSizes;
  sets: number;
  pairs: number;
  status: CartonStatus;
  invoiceNo?: string | null;
  closedOn?: string | null;
}

/**
 * The customer is needed because rates depend on the party.
 */
export const cartonScanQuery = z.object({ code: requiredText(200), customerId: id });

export interface CartonScan {
  carton: Pick<WholesaleCarton, 'id' | 'barcode' | 'status' | 'colour'>;
  article: { articleNo: string; name: string };
  pairs: number;
  /** Null when the sizes in the carton differ in rate. */
  rate?: number | null;
  amount?: number | null;
}

/**
 * Unlike on a bill line, the rate must be given, and 0 is refused. The upper bound is 10,00,000
 * rupees, written in paise.
 */
export const lotRequest = z.object({ articleId: id, colour: requiredText(40), rate: paise.min(1).max(10_00_000_00) });
export type LotRequest = z.infer<typeof lotRequest>;

export const lotListQuery = z.object({ status: z.enum(LOT_STATUSES).optional() });

/** The pairs that no longer make a set, sold together at a clearance rate. */
export interface OddSizeLot extends ArticleColour {
  id: string;
  date: string;
  sizes: Record<string, number>;
  pairs: number;
  rate: number;
  status: LotStatus;
}

export const cutSizesQuery = z.object({ all: queryFlag });

/**
 * With a ratio of 1, 2, 2, 1 and loose stock of 3, 5, 4, 2, the third size allows just 2 whole
 * sets. These use 12 of the 14 pairs and leave one each of the first two sizes.
 */
export interface CutSizeRow extends ArticleColour {
  ratioName?: string | null;
  ratio: SetSizes;
  sizes: string[];
  /** The pairs outside sealed cartons. */
  stock: Record<string, number>;
  totalPairs: number;
  looseSets: number;
  cartons: number;
  cut: Record<string, number>;
  cutPairs: number;
  cutValue: number;
  wsp: number;
  lot?: Pick<OddSizeLot, 'id' | 'pairs' | 'rate'> | null;
}

export interface CutSizes {
  rows: CutSizeRow[];
  totals: { looseSets: number; cutPairs: number };
}
