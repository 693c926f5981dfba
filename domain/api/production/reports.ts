/*
 * Gives the shapes of the production reports, mostly as `rows` with `totals` beside them. Columns
 * that an order or a material already has are picked from `ProductionOrder` and `RawMaterial`, so
 * a change of type there reaches the reports.
 */
import type { RawMaterial } from './materials.ts';
import type { ProductionOrder } from './orders.ts';

/**
 * Turns a union of names into required number fields: `Figures<'goodPairs' | 'actualCost'>` is `{
 * goodPairs: number; actualCost: number }`. A figure that may be missing has to be added outside
 * it, as `value` and `actualCost` are below.
 */
type Figures<Name extends string> = Record<Name, number>;
type MaterialFacts = Pick<RawMaterial, 'name' | 'kind' | 'unit'>;

/** Cancelled orders are listed, but not counted in the totals. */
export interface RegisterReport {
  rows: Pick<
    ProductionOrder,
    | 'number'
    | 'date'
    | 'articleNo'
    | 'articleName'
    | 'status'
    | 'totalPairs'
    | 'goodPairs'
    | 'secondsPairs'
    | 'rejectedPairs'
    | 'finishedOn'
    | 'estCostPerPair'
    | 'costPerPair'
  >[];
  totals: Figures<'orders' | 'totalPairs' | 'goodPairs' | 'secondsPairs' | 'rejectedPairs'> & { actualCost?: number };
}

export interface ConsumptionReport {
  rows: (MaterialFacts & Figures<'floorMilli' | 'jobMilli' | 'returnedMilli' | 'consumedMilli'> & { value?: number })[];
  totals: { value?: number };
}

/**
 * Rows and totals share this type, so a figure added here is required in both.
 */
export type WageFigures = Figures<'pairs' | 'wages' | 'jobCharges' | 'advances' | 'paid' | 'balance'>;

export interface WagesReport {
  rows: (WageFigures & { name: string })[];
  totals: WageFigures;
}

interface ArticleCost
  extends
    Pick<ProductionOrder, 'articleNo' | 'articleName' | 'goodPairs'>,
    Figures<'materialPerPair' | 'labourPerPair' | 'overheadPerPair' | 'costPerPair' | 'rejectBp'> {
  estCostPerPair?: number | null;
  marginWsp?: number | null;
  marginWspBp?: number | null;
}

export interface CostReport {
  rows: ArticleCost[];
  totals: Figures<'goodPairs' | 'actualCost'>;
}

export interface LowMaterial extends MaterialFacts, Pick<RawMaterial, 'qtyMilli' | 'lowQtyMilli'> {
  shortMilli: number;
  supplierName?: string | null;
}
