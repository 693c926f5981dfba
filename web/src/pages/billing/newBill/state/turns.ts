import { createStore } from 'zustand';
import { canHaveRead, tellDropped } from '#hands/unread.ts';

export type Turns = ReturnType<typeof createTurns>;

/**
 * Runs jobs one after the other, in the order the cashier asked for them. However slow the server is, a pair
 * scanned before F8 is on the held bill and one scanned after it on the next.
 */
export function createTurns() {
  /** Outside React, so that a scan's coming and going draws only the Pay button that watches it. */
  const unfinished = createStore(() => 0);
  const lookups = new Set<Promise<unknown>>();
  let last: Promise<unknown> = Promise.resolve();
  /** When a scan last found nothing, and whether it was the last one. */
  let missedAt = -Infinity;
  let isMissed = false;
  let stranded = 0;

  function count<T>(work: Promise<T>): Promise<T> {
    unfinished.setState((jobs) => jobs + 1);
    return work.finally(() => unfinished.setState((jobs) => jobs - 1));
  }

  /** `ifStranded` runs in place of a job that was meant for the next bill, when this one could not leave after all. */
  function inTurn(job: () => unknown, ifStranded?: () => unknown): Promise<unknown> {
    const before = stranded;
    const turn = count(last.then(() => (stranded === before ? job() : ifStranded?.())));
    last = turn.catch(() => undefined);
    return turn;
  }

  /** Whether all that was asked for is there, customers aside. */
  const isCaughtUp = () => unfinished.getState() === lookups.size;

  /** At once, unless something that was asked for before is still on its way. */
  function soon(change: () => void): void {
    if (isCaughtUp()) change();
    else void inTurn(change);
  }

  return {
    unfinished,
    isCaughtUp,
    inTurn,
    soon,

    /** Whoever presses a key means the pair scanned just before. If there is none after all, it was meant for nothing. */
    afterScan(change: () => void) {
      const pressedAt = performance.now();
      soon(() => (isMissed && !canHaveRead(missedAt, pressedAt) ? tellDropped() : change()));
    },
    /** `at`: when that was shown. Whoever has closed the choice of a size has read it. */
    noteScan(found: boolean, at = performance.now()) {
      isMissed = !found;
      if (isMissed) missedAt = at;
    },
    isMissUnread: (pressedAt: number) => !canHaveRead(missedAt, pressedAt),
    strandTheRest() {
      stranded++;
    },

    /** Finds the customer while scans go on. Only what ends the bill waits for it. */
    async lookUp(lookup: Promise<unknown>) {
      lookups.add(lookup);
      await count(lookup.finally(() => lookups.delete(lookup)));
    },
    lookedUp: () => Promise.allSettled(lookups),
  };
}
