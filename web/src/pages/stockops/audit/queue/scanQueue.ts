import type { AuditCounted, AuditScanResult, SentScan } from '@mirvo/domain/api/stockAudits.ts';
import type { AuditScanOutcome } from '@mirvo/domain/stockops.ts';
import { createStore } from 'zustand';
import { ApiError } from '#platform/apiError.ts';
import { onStoredElsewhere } from '#platform/storage.ts';
import { randomUuid } from '#platform/uuid.ts';
import { deleteScan, sendScans } from '../api.ts';
import { playScanBeep } from './scanBeep.ts';
import {
  auditScanQueueKey,
  isSettled,
  readAuditScanQueue,
  withoutOldScans,
  writeAuditScanQueue,
  type AuditScan,
  type NewScan,
} from './storedScans.ts';

const BATCH_SIZE = 200;
const FOLLOW_UP_MS = 50;
const OFFLINE_RETRY_MS = 4000;

const isOfflineError = (error: unknown) => error instanceof ApiError && (error.status === 0 || error.status >= 502);

interface QueueState {
  scans: AuditScan[];
  offline: boolean;
  error: unknown;
  /** False while the device's storage refuses the list, which then lives only as long as the page. */
  stored: boolean;
}

const toRequest = ({ id, variantId, barcode, outcome, boxFine = false, at }: AuditScan): SentScan => ({
  id,
  ...(variantId ? { variantId } : { barcode }),
  outcome,
  boxFine,
  at,
});

/** What the answer does not say of the pair stays as the scan has it. */
function withResult(scan: AuditScan, result: AuditScanResult | undefined): AuditScan {
  if (!result) return scan;
  const { articleId, colour, size } = scan;
  return {
    ...scan,
    ...result,
    articleId: result.articleId ?? articleId,
    colour: result.colour ?? colour,
    size: result.size ?? size,
    sent: true,
  };
}

function createScanQueue(auditId: string) {
  const store = createStore<QueueState>(() => ({
    scans: readAuditScanQueue(auditId),
    offline: false,
    error: null,
    stored: true,
  }));
  // Two tabs may show the same count, and neither may write over the other's scans.
  onStoredElsewhere(
    auditScanQueueKey(auditId),
    () => store.getState().stored && store.setState({ scans: readAuditScanQueue(auditId) }),
  );
  /** Set while a screen runs the queue. */
  let onCounted: ((countedPairs: number) => void) | null = null;
  let underWay = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  /** Every change starts from the list as it is now, so an answer that comes late overwrites and revives nothing. */
  function update(change: (scans: AuditScan[]) => AuditScan[]): void {
    const scans = withoutOldScans(change(store.getState().scans));
    store.setState({ scans, stored: writeAuditScanQueue(auditId, scans) });
  }

  const replace = (id: string, ...others: AuditScan[]) =>
    update((scans) => scans.flatMap((scan) => (scan.id === id ? others : scan)));
  const find = (id: string) => store.getState().scans.find((scan) => scan.id === id && !scan.undone);

  /** A scan that the server does not know is as good as taken back. */
  const takeBack = (id: string): Promise<AuditCounted | null> =>
    deleteScan(auditId, id).catch((error: unknown) => {
      if (error instanceof ApiError && error.status === 404) return null;
      throw error;
    });

  async function sendBatch(batch: AuditScan[]): Promise<AuditCounted> {
    const fresh = new Set(batch.filter((scan) => !scan.posted));
    if (fresh.size > 0) update((scans) => scans.map((scan) => (fresh.has(scan) ? { ...scan, posted: true } : scan)));
    const answer = await sendScans(auditId, batch.map(toRequest));
    if (answer.results.some((result) => result.status === 'UNKNOWN')) playScanBeep('bad');
    const results = new Map(answer.results.map((result) => [result.id, result]));
    update((scans) => scans.map((scan) => withResult(scan, results.get(scan.id))));
    return answer;
  }

  async function sendUndo({ id }: AuditScan): Promise<AuditCounted | null> {
    const answer = await takeBack(id);
    replace(id);
    return answer;
  }

  function sendIn(delayMs: number): void {
    clearTimeout(timer);
    if (onCounted) timer = setTimeout(() => void send(), delayMs);
  }

  /** One request at a time, which is also why an undo cannot overtake the batch that carries its scan. */
  async function send(): Promise<void> {
    const waiting = store.getState().scans.filter((scan) => !isSettled(scan));
    if (underWay || !onCounted || waiting.length === 0) return;
    clearTimeout(timer);
    underWay = true;
    try {
      const undone = waiting.find((scan) => scan.undone);
      const answer = await (undone ? sendUndo(undone) : sendBatch(waiting.slice(0, BATCH_SIZE)));
      store.setState({ offline: false, error: null });
      if (answer) onCounted?.(answer.countedPairs);
      sendIn(FOLLOW_UP_MS);
    } catch (error) {
      store.setState(isOfflineError(error) ? { offline: true } : { error });
      if (isOfflineError(error)) sendIn(OFFLINE_RETRY_MS);
    } finally {
      underWay = false;
    }
  }

  /**
   * Takes a scan off the count and puts `others` in its place. Both wait their turn in the list: an undo whose answer was
   * lost must neither be forgotten nor part the pair from what was found about it.
   */
  function withdraw(scan: AuditScan, ...others: AuditScan[]): void {
    replace(scan.id, ...(scan.posted || scan.sent ? [{ ...scan, undone: true }] : []), ...others);
    void send();
  }

  const retry = () => void send();

  return {
    store,
    update,
    retry,

    /** Sends what waits and goes on sending, until the function that it answers is called. */
    start(listener: (countedPairs: number) => void): () => void {
      onCounted = listener;
      window.addEventListener('online', retry);
      retry();
      return () => {
        onCounted = null;
        window.removeEventListener('online', retry);
        clearTimeout(timer);
      };
    },

    add({ outcome = 'OK', ...scan }: NewScan): string {
      const id = randomUuid();
      playScanBeep('ok');
      update((scans) => [...scans, { ...scan, id, outcome, at: new Date().toISOString(), sent: false }]);
      retry();
      return id;
    },

    remove(id: string): void {
      const scan = find(id);
      if (scan) withdraw(scan);
    },

    /** Answers the id of the scan that now stands for the pair. To the server a change is an undo and a new scan. */
    change(id: string, outcome: AuditScanOutcome, boxFine = false): string {
      const scan = find(id);
      if (!scan || (scan.outcome === outcome && (scan.boxFine ?? false) === boxFine)) return id;
      const changed = {
        ...scan,
        outcome,
        boxFine,
        id: scan.sent || scan.posted ? randomUuid() : id,
        sent: false,
        posted: false,
        status: undefined,
      };
      withdraw(scan, changed);
      return changed.id;
    },
  };
}

export type ScanQueue = ReturnType<typeof createScanQueue>;

const queues = new Map<string, ScanQueue>();

/** A count has one queue for as long as the page lives, whichever of its screens come and go. */
export function auditScanQueue(auditId: string): ScanQueue {
  const queue = queues.get(auditId) ?? createScanQueue(auditId);
  queues.set(auditId, queue);
  return queue;
}

export const clearAuditScanQueue = (auditId: string): void => auditScanQueue(auditId).update(() => []);

export const dropUnknownScans = (auditId: string, barcode: string): void =>
  auditScanQueue(auditId).update((scans) =>
    scans.filter((scan) => scan.status !== 'UNKNOWN' || scan.barcode?.toUpperCase() !== barcode.toUpperCase()),
  );
