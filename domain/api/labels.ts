/*
 * Checks what a client sends to prepare and print labels, and types what it gets back. A job of
 * one of three kinds is answered with entries, and `tsplRequest` takes entries of that same
 * schema, so an answer can go on to printing without being reshaped. The request for a printed job
 * names its items by ids and copies alone, and the history takes its kinds from that request.
 */
import { z } from 'zod';
import { LABEL_JOB_KINDS } from '../labelModel.ts';
import { LABEL_SIZE_CODES } from '../shopSettings.ts';
import { id, paise, queryCount, requiredText } from './fields.ts';
import { colourLine } from './transfers.ts';

/**
 * Also bounds the pairs in a carton, so a new limit here changes both. Zero passes.
 */
const copies = z.int().min(0).max(99_999);

/**
 * `kind` picks the one schema that is tried, and members foreign to it are dropped: a RELABEL job
 * sent with `items` passes without them.
 */
export const labelJob = z.discriminatedUnion('kind', [
  z.object({ kind: z.literal('ARTICLE'), items: z.array(colourLine).max(2000) }),
  z.object({ kind: z.literal('RELABEL'), brandId: id.optional(), categoryId: id.optional() }),
  z.object({
    kind: z.literal('CARTON'),
    items: z.array(z.object({ articleId: id, colour: requiredText(40).optional(), setRatioId: id, copies })).max(500),
  }),
]);
export type LabelJob = z.infer<typeof labelJob>;

const jobEntry = z.object({
  articleId: id,
  variantId: id.optional(),
  articleNo: z.string().max(30),
  name: z.string().max(120),
  brand: z.string().max(80).nullable(),
  colour: z.string().max(40),
  size: z.string().max(10),
  mrp: paise,
  barcode: z.string().max(64),
  copies,
  /** The cost, spelt in the shop's secret word. */
  priceCode: z.string().max(20).nullish(),
  oldMrp: paise.nullish(),
  carton: z
    .object({ sizes: z.array(z.string().max(10)).max(60), pairs: z.array(copies).max(60), totalPairs: copies })
    .optional(),
});
export type LabelJobEntry = z.infer<typeof jobEntry>;

export interface LabelJobAnswer {
  kind: LabelJob['kind'];
  count: number;
  entries: LabelJobEntry[];
}

const up = z.literal([1, 2]);

/**
 * `priceCode` is a switch here, whereas in an entry it is the text itself.
 */
export const tsplRequest = z.object({
  entries: z.array(jobEntry).max(50_000),
  size: z.enum(['50x25', '38x25']),
  up,
  showMrp: z.boolean(),
  showShop: z.boolean(),
  showColour: z.boolean(),
  priceCode: z.boolean(),
});
export type TsplRequest = z.infer<typeof tsplRequest>;

/**
 * A job without items fails, though an item may have 0 copies.
 */
export const printedJobRequest = z.object({
  id,
  kind: z.enum(LABEL_JOB_KINDS),
  labels: z.int().min(1),
  size: z.enum(LABEL_SIZE_CODES),
  up,
  mode: z.enum(['A4', 'TSPL', 'HTML']),
  items: z
    .array(z.object({ articleId: id, variantId: id.optional(), copies }))
    .min(1)
    .max(50_000),
});
export type PrintedJobRequest = z.infer<typeof printedJobRequest>;

export const labelHistoryQuery = z.object({ limit: queryCount(100, 500) });

export interface LabelHistoryEntry {
  id: string;
  kind: PrintedJobRequest['kind'];
  /** The document that the job came from. */
  refNo?: string | null;
  items: { articleNo: string }[];
  createdAt: string;
  staffName: string;
  labels: number;
}
