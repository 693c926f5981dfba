import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useState } from 'react';
import { useStore } from 'zustand';
import { AUDITS } from '../api.ts';
import { auditScanQueue } from './scanQueue.ts';

export type RunningQueue = ReturnType<typeof useScanQueue>;

/** Runs the count's queue while the screen shows. `heard` is the count's total as the server last told it to this screen. */
export function useScanQueue(auditId: string) {
  const queryClient = useQueryClient();
  const queue = auditScanQueue(auditId);
  const { scans, ...marks } = useStore(queue.store);
  const [heard, setHeard] = useState(0);

  function hear(countedPairs: number) {
    setHeard(countedPairs);
    void queryClient.invalidateQueries({ queryKey: AUDITS });
  }

  const onCounted = useEffectEvent(hear);
  useEffect(() => queue.start((countedPairs) => onCounted(countedPairs)), [queue]);

  const items = scans.filter((scan) => !scan.undone);
  const pending = items.filter((scan) => !scan.sent).length;
  return { ...queue, ...marks, items, pending, waiting: pending + scans.length - items.length, heard, hear };
}
