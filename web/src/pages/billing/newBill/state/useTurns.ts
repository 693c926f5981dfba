import { useState } from 'react';
import { createStore } from 'zustand';

export type InTurn = (job: () => Promise<unknown>) => Promise<unknown>;
export type Turns = ReturnType<typeof createTurns>;

function createTurns() {
  /** Outside React, so that a scan's coming and going draws only the Pay button that watches it. */
  const unfinished = createStore(() => 0);
  let last: Promise<unknown> = Promise.resolve();

  const inTurn: InTurn = (job) => {
    unfinished.setState((count) => count + 1);
    const turn = last.then(job).finally(() => unfinished.setState((count) => count - 1));
    last = turn.catch(() => undefined);
    return turn;
  };
  return { inTurn, unfinished };
}

/**
 * Runs jobs one after the other, in the order the cashier asked for them. However slow the server is, a pair
 * scanned before F8 is on the held bill and one scanned after it on the next.
 */
export const useTurns = (): Turns => useState(createTurns)[0];
