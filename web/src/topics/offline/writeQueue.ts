import { withWindowLock } from '#platform/windowLock.ts';
import type { OfflineScope } from './scope.ts';
import { adoptStranded } from './stranded.ts';

/** Jobs under one name run one at a time: in the order given within this page, and never beside another window's. */
export function exclusiveQueue(name: string) {
  let tail: Promise<unknown> = Promise.resolve();
  return <T>(job: () => Promise<T>): Promise<T> => {
    const outcome = tail.then(() => withWindowLock(name, job));
    tail = outcome.catch(() => undefined);
    return outcome;
  };
}

const enqueue = exclusiveQueue('offline-store');

/** Every change of the offline store is one such job, which reads what it changes itself. Jobs do not nest. */
export function queueOfflineWrite<T>(scope: OfflineScope, job: () => Promise<T>): Promise<T> {
  return enqueue(async () => {
    await adoptStranded(scope);
    return job();
  });
}

/**
 * Held from a bill's first attempt until it has its number. A bill whose answer is lost must draw the number that the
 * server booked it under, so no other window may take one meanwhile.
 */
export const withBillNumberTurn = exclusiveQueue('bill-number');
