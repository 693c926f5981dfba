import { z } from 'zod';
import { type MaterialUnit, PRODUCTION_ORDER_STATUSES, type ProductionOrderStatus } from '../../production.ts';
import { bookDate, id, optionalText, ownId, paise } from '../fields.ts';
import type { Bom } from './boms.ts';
import { cell, materialLines, pairCount, posting, stageCode, statusList } from './fields.ts';
import type { JobWorkRow } from './jobWork.ts';
import type { WorkEntry } from './karigars.ts';

const orderLine = z.object({ colour: cell.shape.colour, sizes: z.record(cell.shape.size, pairCount) });
export type ProductionOrderLine = z.infer<typeof orderLine>;

export const newOrderRequest = posting.omit({ date: true }).extend({
  articleId: id,
  grid: z.array(orderLine).max(60),
  plannedStart: bookDate.optional(),
  plannedEnd: bookDate.optional(),
  locationId: id.optional(),
});
export type NewOrderRequest = z.infer<typeof newOrderRequest>;

export const orderListQuery = z.object({ status: statusList(PRODUCTION_ORDER_STATUSES), q: optionalText(200) });

/** Pairs below 0 take a wrong entry back. */
export const stageProgressRequest = z.object({
  id: ownId,
  stage: stageCode,
  cells: z
    .array(cell.extend({ qty: z.int().min(-100_000).max(100_000) }))
    .min(1)
    .max(3600),
});
export type StageProgressRequest = z.infer<typeof stageProgressRequest>;

export const orderMaterialRequest = posting.extend({ id: ownId, lines: materialLines.min(1) });
export type OrderMaterialRequest = z.infer<typeof orderMaterialRequest>;

const finishCount = cell.extend({ good: pairCount, seconds: pairCount, rejected: pairCount });
export type FinishCount = z.infer<typeof finishCount>;

export const finishOrderRequest = posting
  .omit({ id: true })
  .extend({ lines: z.array(finishCount).max(3600), overheadPaise: paise.optional() });
export type FinishOrderRequest = z.infer<typeof finishOrderRequest>;

export interface Stage {
  code: string;
  name: string;
}

export interface ProductionOrder {
  id: string;
  number: string;
  date: string;
  status: ProductionOrderStatus;
  articleId: string;
  articleNo: string;
  articleName: string;
  grid: ProductionOrderLine[];
  totalPairs: number;
  plannedStart?: string | null;
  plannedEnd?: string | null;
  note?: string | null;
  /** The shop's stages and the article's bill of materials as they were on the order's day. */
  stages: Stage[];
  bom?: Bom | null;
  startedOn?: string | null;
  finishedOn?: string | null;
  cancelReason?: string | null;
  result: FinishCount[];
  goodPairs: number;
  secondsPairs: number;
  rejectedPairs: number;
  estCostPerPair?: number | null;
  costPerPair?: number | null;
}

export interface MaterialRequirement {
  materialId: string;
  name: string;
  unit: MaterialUnit;
  /** For the pairs ordered, and for the pairs counted once the order is finished. */
  requiredMilli: number;
  standardMilli: number;
  /** Given to the floor or to job workers, less what came back. */
  consumedMilli: number;
  pendingMilli: number;
  stockMilli: number;
  shortMilli: number;
  wasteMilli: number;
  wastageBp?: number | null;
  value?: number;
}

export type ProductionOrderRow = Pick<
  ProductionOrder,
  | 'id'
  | 'number'
  | 'date'
  | 'status'
  | 'articleId'
  | 'articleNo'
  | 'articleName'
  | 'stages'
  | 'plannedEnd'
  | 'totalPairs'
  | 'goodPairs'
>;

/** An order without a bill of materials has no estimate, and an open order no final figures. */
export type ProductionCost = {
  [
    Figure in
      | 'estMaterial'
      | 'estLabour'
      | 'estOverhead'
      | 'estTotal'
      | 'estCostPerPair'
      | 'materialCost'
      | 'labourCost'
      | 'overheadCost'
      | 'actualCost'
      | 'costPerPair'
      | 'variancePerPair'
  ]?: number | null;
};

/** `done` pairs were entered at a stage; `at` pairs lie after it, waiting for the next. */
export interface OrderWip {
  notStarted: number;
  stages: (Stage & { at: number; done: number })[];
  cells: { colour: string; size: string; at: Record<string, number>; done: Record<string, number> }[];
}

export interface ProductionOrderView {
  order: ProductionOrder;
  sizes: string[];
  requirement: MaterialRequirement[];
  shortage: MaterialRequirement[];
  wip: OrderWip;
  work: WorkEntry[];
  jobs: JobWorkRow[];
  cost?: ProductionCost | null;
}

export interface WipOrder extends Pick<
  ProductionOrder,
  'number' | 'articleNo' | 'articleName' | 'plannedEnd' | 'totalPairs'
> {
  orderId: string;
  late: boolean;
  notStarted: number;
  stages: { code: string; at: number }[];
}

/** All running orders, by the shop's present stages. */
export interface Wip {
  totalPairs: number;
  notStarted: number;
  stages: (Stage & { at: number })[];
  orders: WipOrder[];
}
