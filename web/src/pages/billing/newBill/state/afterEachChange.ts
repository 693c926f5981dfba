import type { StoreApi } from 'zustand';

/**
 * Does the job a moment from now, and again a moment after each change of the store that counts. Unlike an effect on
 * the store's state, this draws nothing. Answers the function that stops it.
 */
export function afterEachChange<State>(
  store: StoreApi<State>,
  delayMs: number,
  job: () => void,
  counts: (now: State, before: State) => boolean = () => true,
): () => void {
  let timer = setTimeout(job, delayMs);
  const stop = store.subscribe((now, before) => {
    if (!counts(now, before)) return;
    clearTimeout(timer);
    timer = setTimeout(job, delayMs);
  });
  return () => {
    stop();
    clearTimeout(timer);
  };
}
