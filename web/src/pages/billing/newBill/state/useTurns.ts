import { useCallback, useRef, useState } from 'react';

export type InTurn = (job: () => Promise<unknown>) => Promise<unknown>;

/**
 * Runs jobs one after the other, in the order the cashier asked for them. However slow the server is, a pair
 * scanned before F8 is on the held bill and one scanned after it on the next.
 */
export function useTurns(): { inTurn: InTurn; waiting: boolean } {
  const last = useRef<Promise<unknown>>(Promise.resolve());
  const [jobs, setJobs] = useState(0);

  const inTurn = useCallback<InTurn>((job) => {
    setJobs((count) => count + 1);
    const turn = last.current.then(job).finally(() => setJobs((count) => count - 1));
    last.current = turn.catch(() => undefined);
    return turn;
  }, []);

  return { inTurn, waiting: jobs > 0 };
}
