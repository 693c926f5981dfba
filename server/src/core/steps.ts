import { setImmediate as nextTurn } from 'node:timers/promises';

/** Long work that can pause at each `yield`. */
export type Steps<T> = Generator<unknown, T>;

export function atOnce<T>(work: Steps<T>): T {
  for (;;) {
    const step = work.next();
    if (step.done) return step.value;
  }
}

/** Between two steps the server answers everybody else. */
export async function inSteps<T>(work: Steps<T>): Promise<T> {
  for (;;) {
    const step = work.next();
    if (step.done) return step.value;
    await nextTurn();
  }
}
