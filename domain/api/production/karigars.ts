import { z } from 'zod';
import { WORKER_KINDS } from '../../production.ts';
import { id, optionalText, orNull, ownId, requiredText } from '../fields.ts';
import type { SupplierLedgerEntry } from '../journals.ts';
import { payment } from '../payments.ts';
import type { Sent } from '../sent.ts';
import { saveSupplierRequest, type Supplier } from '../suppliers.ts';
import { type StageRate, stageRates } from './boms.ts';
import { pairCells, pairCount, posting, rate, stageCode } from './fields.ts';
import type { JobWorkRow } from './jobWork.ts';

export const saveKarigarRequest = z.object({
  /** Names the worker to change; without it one is added. */
  id: id.optional(),
  name: requiredText(120),
  kind: z.enum(WORKER_KINDS).default('KARIGAR'),
  phone: saveSupplierRequest.shape.phone,
  address: optionalText(300),
  notes: optionalText(300),
  /** Replaces the rate card; left out, the card stays. */
  rates: orNull(stageRates),
});
export type SaveKarigarRequest = z.input<typeof saveKarigarRequest>;

export type Karigar = Pick<Supplier, 'id' | 'name' | 'kind' | 'phone' | 'address' | 'notes'>;

export interface KarigarListRow {
  karigar: Karigar;
  weekPairs: number;
  pairsOutside: number;
  /** Above 0 the shop owes the worker, below 0 the worker holds an advance. */
  balance?: number | null;
}

export interface KarigarDetail extends Pick<KarigarListRow, 'karigar' | 'balance'> {
  work: WorkEntry[];
  jobs: JobWorkRow[];
  rates?: StageRate[] | null;
}

export const karigarWorkEntry = posting.omit({ note: true }).extend({
  id: ownId,
  karigarId: id,
  orderId: id.optional(),
  stage: stageCode,
  pairs: pairCount.optional(),
  /** Pairs by size also move the order's pairs on to this stage. */
  sizes: pairCells.optional(),
  /** Left out, it is the karigar's own rate for the stage, else the shop's. */
  ratePaise: rate.optional(),
});
export type KarigarWorkEntry = z.infer<typeof karigarWorkEntry>;

export interface WorkEntry {
  id: string;
  date: string;
  status: 'ACTIVE' | 'CANCELLED';
  karigarName: string;
  stage: string;
  orderNo?: string | null;
  pairs: number;
  ratePaise?: number;
  amount?: number;
}

export const karigarPayment = posting.extend({
  kind: z.enum(['ADVANCE', 'PAYMENT']),
  payments: z.array(payment).min(1).max(20),
});
export type KarigarPayment = z.infer<typeof karigarPayment>;

export interface StatementEntry extends Pick<
  SupplierLedgerEntry,
  'id' | 'date' | 'type' | 'refNo' | 'amount' | 'note' | 'noteCode' | 'noteParams'
> {
  balance: number;
  paymentId?: string | null;
  cancelled: boolean;
}

export interface StageWork {
  stage: string;
  pairs: number;
  amount: number;
}

/** opening + earned − advances − paid − recovered = closing. Work is daily work and job work alike. */
export interface KarigarStatement {
  karigar: Karigar;
  from: string;
  to: string;
  opening: number;
  earned: number;
  pairs: number;
  advances: number;
  paid: number;
  recovered: number;
  closing: number;
  byStage: StageWork[];
  work: (Sent<StageWork, 'amount'> & Pick<WorkEntry, 'date' | 'orderNo'>)[];
  entries: StatementEntry[];
}
