/*
 * Checks a bill of materials as it is saved and types the answers for its editor, its cost
 * estimate and the list. A save must state labour and overhead, while the answers mark such money
 * optional, because staff who may not see cost do not receive it.
 */
import { z } from 'zod';
import type { BomLine } from '../../production.ts';
import type { Article } from '../articles.ts';
import { basisPoints, id, optionalText, requiredText } from '../fields.ts';
import { milli, rate, stageCode } from './fields.ts';

export const stageRates = z.array(z.object({ stage: stageCode, ratePaise: rate })).max(30);
export type StageRate = z.infer<typeof stageRates>[number];

/**
 * A quantity of 0 passes here, though the line that it overrides needs at least 1.
 */
const sizeGroup = z.object({
  sizes: z.array(requiredText(10)).max(60).optional(),
  colours: z.array(requiredText(40)).max(60).optional(),
  materialId: id.optional(),
  qtyMilli: milli.optional(),
});

/**
 * Quantities are in thousandths of a unit and wastage in hundredths of a percent: 250 is a quarter
 * of a unit, and 500 is 5%.
 */
const bomLine = z.object({
  materialId: id,
  qtyMilli: milli.min(1),
  wastageBp: basisPoints.optional(),
  overrides: z.array(sizeGroup).max(30).optional(),
});

/**
 * `labour` must be sent, but may be empty.
 */
export const saveBomRequest = z.object({
  lines: z.array(bomLine).min(1).max(100),
  labour: stageRates,
  overheadPaise: rate,
  notes: optionalText(300).optional(),
});
export type SaveBomRequest = z.infer<typeof saveBomRequest>;

/** The bill of materials: what one pair of an article needs. */
export interface Bom {
  articleId: string;
  lines: BomLine[];
  notes?: string | null;
  labour?: StageRate[];
  overheadPaise?: number;
}

export type PairCost = Record<'material' | 'labour' | 'overhead' | 'costPerPair', number>;

/** There is no margin while the article has no such price. */
export interface BomEstimate extends Partial<PairCost> {
  wsp?: number | null;
  mrp?: number | null;
  marginWsp?: number | null;
  marginWspBp?: number | null;
  marginMrp?: number | null;
  marginMrpBp?: number | null;
  bySize?: (Partial<PairCost> & { size: string })[] | null;
}

export interface BomEditorRecord {
  article: Pick<Article, 'articleNo' | 'name' | 'sizes'>;
  bom?: Bom | null;
  stages: { code: string; name: string; ratePaise?: number }[];
  estimate?: BomEstimate | null;
}

export interface BomListRow extends Pick<Article, 'articleNo' | 'name'> {
  articleId: string;
  materials: number;
  costPerPair?: number;
  /**
   * Missing and null differ: missing is withheld from staff who may not see cost, null means that
   * there is no margin to show.
   */
  marginWspBp?: number | null;
}
