import type { KarigarWorkEntry } from '@mirvo/domain/api/production/karigars.ts';
import type { PairCell } from '@mirvo/domain/production.ts';
import { isApiErrorCode } from '#platform/apiError.ts';
import { sendAs } from '#platform/attempts.ts';
import { randomUuid } from '#platform/uuid.ts';

export interface WorkEntryRow {
  /** Goes with every attempt to save the row, so that a lost answer cannot double its wages. */
  id: string;
  karigarId: string | null;
  orderId: string | null;
  /** Empty stands for the first stage. */
  stage: string;
  pairs: number | null;
  ratePaise: number | null;
  sizes: PairCell[] | null;
  isTyped: boolean;
  /** Why the last attempt failed. */
  error: unknown;
}

/** Whose work is to be entered, or for which order. */
export type AskedWork = Pick<WorkEntryRow, 'karigarId' | 'orderId'>;

/** A new row keeps the order and stage of the row before it. */
export function newWorkRow({ karigarId, orderId }: AskedWork, before?: WorkEntryRow): WorkEntryRow {
  return {
    id: randomUuid(),
    karigarId,
    orderId: before?.orderId ?? orderId,
    stage: before?.stage ?? '',
    pairs: null,
    ratePaise: null,
    sizes: null,
    isTyped: false,
    error: null,
  };
}

/** Null for a row that is not complete. */
export function workRequest({
  id,
  karigarId,
  orderId,
  stage,
  pairs,
  ratePaise,
  sizes,
}: WorkEntryRow): KarigarWorkEntry | null {
  if (!karigarId || !stage || !pairs) return null;
  return {
    id,
    karigarId,
    orderId: orderId ?? undefined,
    stage,
    ...(sizes ? { sizes } : { pairs }),
    ratePaise: ratePaise ?? undefined,
  };
}

/** Sends the complete rows one by one. Those that failed, and those that were begun, are left. */
export async function saveWorkRows(
  rows: readonly WorkEntryRow[],
  send: (request: KarigarWorkEntry) => Promise<unknown>,
) {
  const outcome: { saved: number; failed: number; left: WorkEntryRow[] } = { saved: 0, failed: 0, left: [] };
  for (const row of rows) {
    const request = workRequest(row);
    if (!request) {
      if (row.isTyped) outcome.left.push(row);
      continue;
    }
    try {
      await sendAs(row.id, () => send(request));
      outcome.saved++;
    } catch (error) {
      outcome.failed++;
      // An earlier attempt was booked after all, so whatever is sent next is a new entry.
      const id = isApiErrorCode(error, 'ID_CONFLICT') ? randomUuid() : row.id;
      outcome.left.push({ ...row, id, error });
    }
  }
  return outcome;
}
