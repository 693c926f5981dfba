import { useEffect, useEffectEvent, useState } from 'react';
import { useStore } from 'zustand';
import { queryClient } from '#platform/queryClient.ts';
import { refreshInTime } from '#platform/refreshing.ts';
import { AUDITS, auditQuery } from '../api.ts';
import { auditScanQueue } from './scanQueue.ts';

export type RunningQueue = ReturnType<typeof useScanQueue>;

/** Runs the count's queue while the screen shows. `heard` is the count's total as the server last told it to this screen. */
export function useScanQueue(auditId: string) {
  const queue = auditScanQueue(auditId);
  const { scans, ...marks } = useStore(queue.store);
  const [heard, setHeard] = useState(0);

  function hear(countedPairs: number) {
    setHeard(countedPairs);
    // An undo lowers the total at once, and not only when the whole count has been read again.
    queryClient.setQueryData(auditQuery(auditId).queryKey, (detail) =>
      detail ? { ...detail, audit: { ...detail.audit, countedPairs } } : undefined,
    );
    refreshInTime(AUDITS);
  }

  const onCounted = useEffectEvent(hear);
  useEffect(() => queue.start((countedPairs) => onCounted(countedPairs)), [queue]);

  const items = scans.filter((scan) => !scan.undone);
  const pending = items.filter((scan) => !scan.sent).length;
  return { ...queue, ...marks, items, pending, waiting: pending + scans.length - items.length, heard, hear };
}
