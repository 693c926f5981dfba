/*
 * Checks the requests of a job work challan from issue to closing, and types the answers about it.
 * The requests grow out of the shared `posting` schema: a later issue adds material and pair
 * lists, and a new challan takes those lists over and adds the worker and the terms. In the
 * answers `JobWork` widens the list row, and the view sets the receipts beside it. The schemas
 * test one body at a time, so they cannot tell whether more comes back than went out.
 */
import { z } from 'zod';
import {
  JOB_WORK_STATUSES,
  type JobWorkStatus,
  type MaterialQty,
  type MaterialUnit,
  type PairCell,
} from '../../production.ts';
import { bookDate, id, optionalText, ownId, paise } from '../fields.ts';
import { cell, materialLines, pairCells, pairCount, posting, rate, stageCode, statusList } from './fields.ts';

export const jobIssueRequest = posting.extend({
  id: ownId,
  materials: materialLines.optional(),
  pairs: pairCells.optional(),
});
export type JobIssueRequest = z.infer<typeof jobIssueRequest>;

/**
 * `date` is dropped before the rest is added, so a parsed new challan carries none, while a later
 * issue keeps the field of `posting`. `id` is declared again because the one taken over is
 * `ownId`.
 */
export const newJobRequest = jobIssueRequest.omit({ date: true }).extend({
  id,
  workerId: id,
  orderId: id.optional(),
  articleId: id.optional(),
  process: stageCode.optional(),
  description: optionalText(300).optional(),
  ratePaise: rate.optional(),
  expectedDate: bookDate.optional(),
});
export type NewJobRequest = z.infer<typeof newJobRequest>;

export const jobWorkReceipt = posting.extend({
  pairs: z
    .array(cell.extend({ received: pairCount, rejected: pairCount }))
    .max(3600)
    .optional(),
  materialsReturned: materialLines.optional(),
  /** Left out, the good pairs at the challan's rate. */
  charges: paise.optional(),
});
export type JobWorkReceipt = z.infer<typeof jobWorkReceipt>;

/**
 * Without the `id` of `posting` the body does not say which challan it closes, so the caller has
 * to name it another way.
 */
export const closeJobRequest = posting
  .omit({ id: true })
  .extend({ deductPaise: paise.optional(), materialShort: materialLines.optional() });
export type CloseJobRequest = z.infer<typeof closeJobRequest>;

export const jobListQuery = z.object({ status: statusList(JOB_WORK_STATUSES) });

export interface JobWorkRow {
  id: string;
  number: string;
  date: string;
  status: JobWorkStatus;
  workerName: string;
  articleNo?: string | null;
  /** The code of a production stage. */
  process?: string | null;
  expectedDate?: string | null;
  overdue: boolean;
  sentPairs: number;
  receivedPairs: number;
  pairsOutside: number;
}

export interface JobMaterial {
  materialId: string;
  name: string;
  unit: MaterialUnit;
  issuedMilli: number;
  returnedMilli: number;
  outsideMilli: number;
  outsideValue?: number;
}

/** A challan: material and pairs sent to an outside worker. */
export interface JobWork extends Omit<JobWorkRow, 'overdue' | 'pairsOutside'> {
  workerId: string;
  orderId?: string | null;
  orderNo?: string | null;
  articleId?: string | null;
  description?: string | null;
  materials: JobMaterial[];
  /**
   * `outside` is kept per cell. The count for the whole job stands in `JobWorkView`, as this type
   * drops `pairsOutside`.
   */
  pairs: (PairCell & { outside: number })[];
  rejectedPairs: number;
  lostPairs: number;
  /** Material that was written off at closing. */
  shortage: (MaterialQty & { name: string })[];
  closedOn?: string | null;
  closeNote?: string | null;
  cancelReason?: string | null;
  note?: string | null;
  ratePaise?: number | null;
  charges?: number;
  deducted?: number;
}

export interface JobReceiptRow {
  id: string;
  date: string;
  receivedPairs: number;
  rejectedPairs: number;
  note?: string | null;
  charges?: number;
}

export interface JobWorkView {
  job: JobWork;
  pairsOutside: number;
  receipts: JobReceiptRow[];
  /** Of the worker's whole account. */
  balance?: number;
}

export interface WorkerHolding {
  worker: { id: string; name: string };
  pairsOutside: number;
  /**
   * Without `materialId` these rows can be shown, but not matched to a material by id.
   */
  materials: Pick<JobMaterial, 'name' | 'unit' | 'outsideMilli'>[];
  jobs: JobWorkRow[];
  materialValue?: number;
  balance?: number;
}
