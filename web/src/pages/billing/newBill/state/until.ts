import type { StoreApi } from 'zustand';

/** Waits for the store to be so, and answers what it holds then. */
export function until<State>(store: StoreApi<State>, isTrue: (state: State) => boolean): Promise<State> {
  return new Promise((resolve) => {
    if (isTrue(store.getState())) return resolve(store.getState());
    const stop = store.subscribe((state) => {
      if (!isTrue(state)) return;
      stop();
      resolve(state);
    });
  });
}
