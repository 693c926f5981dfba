/*
 * Runs the real queue and its device storage against a mocked api. `booked` plays the server's
 * list, and `answer` decides when a batch is answered and whether the answer arrives. Fake timers
 * drive the follow-ups and retries, so a test moves time on and then compares the server's list
 * with the stored one. Each test takes a new audit id, because a queue lives as long as the page
 * and would carry its scans over.
 */
import type { SentScan } from '@mirvo/domain/api/stockAudits.ts';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ApiError } from '#platform/apiError.ts';
import { deviceStorage } from '#platform/storage.ts';
import { randomUuid } from '#platform/uuid.ts';
import { deleteScan, sendScans } from '../api.ts';
import { auditScanQueue, clearAuditScanQueue } from './scanQueue.ts';
import { readAuditScanQueue, writeAuditScanQueue } from './storedScans.ts';

vi.mock('../api.ts');

let auditId: string;
let stop: () => void;
/** The scans that the server holds, and what becomes of the next answers. */
let booked: Map<string, SentScan>;
/**
 * A rejection still books the batch, as booking sits in `finally`: the server has the scans
 * although the device hears only an error.
 */
let answer: () => Promise<void>;

/**
 * Status 0 counts as offline, so the queue tries again after 4000 ms.
 */
const lost = () => Promise.reject(new ApiError('NETWORK', 0));
const slow = () => new Promise<void>((resolve) => setTimeout(resolve, 1000));

function startQueue() {
  const queue = auditScanQueue(auditId);
  stop = queue.start(() => {});
  return queue;
}

beforeEach(() => {
  vi.useFakeTimers();
  [auditId, booked, answer] = [randomUuid(), new Map(), async () => {}];
  vi.mocked(sendScans)
    .mockReset()
    .mockImplementation(async (_, scans) => {
      // Booking comes last, so that an undo that did not wait would overtake it.
      await answer().finally(() => scans.forEach((scan) => booked.set(scan.id, scan)));
      return { results: scans.map(({ id }) => ({ id, status: 'COUNTED' })), countedPairs: booked.size };
    });
  vi.mocked(deleteScan).mockImplementation(async (_, id) => {
    booked.delete(id);
    return { countedPairs: booked.size };
  });
});

afterEach(() => {
  stop();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('a stored backlog goes out in batches, and only the last sent scans are kept', async () => {
  writeAuditScanQueue(
    auditId,
    Array.from({ length: 450 }, (_, n) => ({ id: `s${n}`, barcode: '1', outcome: 'OK', at: '', sent: false })),
  );
  // The backlog must be stored before this call, because the queue reads storage when it is
  // created. The batches then leave at 0, 50 and 100 ms.
  startQueue();
  await vi.advanceTimersByTimeAsync(200);
  expect(vi.mocked(sendScans).mock.calls.map(([, scans]) => scans.length)).toEqual([200, 200, 50]);
  expect(readAuditScanQueue(auditId)).toHaveLength(12);
});

test.for([
  [503, 1],
  [500, 0],
] as const)('after HTTP %i the queue sends %i scans by itself', async ([status, sent]) => {
  // 503 is treated as offline and retried at 4000 ms, just within the time given. 500 is kept as
  // an error and sets no timer.
  vi.mocked(sendScans).mockRejectedValueOnce(new ApiError('FAILED', status));
  startQueue().add({ barcode: '1' });
  await vi.advanceTimersByTimeAsync(4000);
  expect(booked.size).toBe(sent);
});

test.for([
  ['still under way', slow],
  ['without an answer', lost],
] as const)('an undo and a change reach the server when the batch is %s', async ([, fate]) => {
  answer = fate;
  const queue = startQueue();
  // The batch leaves inside `add`, so the scan is already posted when it is removed. It has to be
  // deleted on the server and cannot just be dropped from the list.
  queue.remove(queue.add({ barcode: '1' }));
  await vi.advanceTimersByTimeAsync(5000);
  queue.change(queue.add({ barcode: '2' }), 'SINGLE_SHOE');
  // `answer` is read when a batch is sent. The first request for '2' keeps its fate, and only the
  // changed scan's request gets this one.
  answer = slow;
  await vi.advanceTimersByTimeAsync(10_000);
  expect([...booked.values()]).toMatchObject([{ barcode: '2', outcome: 'SINGLE_SHOE' }]);
  expect(readAuditScanQueue(auditId)).toMatchObject([{ barcode: '2', sent: true }]);
});

test('a pair found damaged after it was sent is counted, though the answer to the change is lost', async () => {
  const queue = startQueue();
  const id = queue.add({ barcode: '1' });
  await vi.advanceTimersByTimeAsync(100);
  vi.mocked(deleteScan).mockImplementationOnce(async (_, scan) => {
    booked.delete(scan);
    return lost();
  });
  // The first delete works but its answer is lost, so the undone scan stays listed. It is deleted
  // again 4000 ms later, and the replacement follows after another 50 ms.
  queue.change(id, 'BOX_DAMAGED');
  await vi.advanceTimersByTimeAsync(5000);
  expect([...booked.values()]).toMatchObject([{ barcode: '1', outcome: 'BOX_DAMAGED' }]);
});

test.for([true, false])('a scan that the server does not know counts as taken back (sent: %s)', async (sent) => {
  // Without an answer the scan is posted but not sent, and its undo still has to ask the server.
  if (!sent) answer = lost;
  vi.mocked(deleteScan).mockRejectedValue(new ApiError('NOT_FOUND', 404));
  const queue = startQueue();
  const scan = queue.add({ barcode: '1' });
  await vi.advanceTimersByTimeAsync(100);
  queue.remove(scan);
  answer = async () => {};
  queue.add({ barcode: '2' });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(readAuditScanQueue(auditId)).toMatchObject([{ barcode: '2', sent: true }]);
});

test('a request that outlives its screen keeps newer scans and revives no cleared list', async () => {
  answer = slow;
  startQueue().add({ barcode: '1' });
  stop();
  // The same queue is started again while the first request is open, so '2' waits for that answer
  // at 1000 ms and leaves at 1050.
  startQueue().add({ barcode: '2' });
  await vi.advanceTimersByTimeAsync(1100);
  expect(readAuditScanQueue(auditId).map((scan) => scan.sent)).toEqual([true, false]);
  // The request for '2' is still open here. Its answer finds an empty list, and storing an empty
  // list removes the key.
  clearAuditScanQueue(auditId);
  await vi.advanceTimersByTimeAsync(2000);
  expect(localStorage.getItem(`mirvo.audit.scans.${auditId}`)).toBeNull();
});

test('a scan waits on beside those that another tab has stored', () => {
  answer = lost;
  const queue = startQueue();
  writeAuditScanQueue(auditId, [{ id: 'other', barcode: '1', outcome: 'OK', at: '', sent: false }]);
  // A browser raises this event only in the other tabs, so the test raises it by hand to make the
  // queue read the list again.
  window.dispatchEvent(new StorageEvent('storage', { key: `mirvo.audit.scans.${auditId}` }));
  queue.add({ barcode: '2' });
  expect(readAuditScanQueue(auditId)).toMatchObject([{ barcode: '1' }, { barcode: '2' }]);
});

test('scans that cannot be stored are marked so, and still sent', async () => {
  vi.spyOn(deviceStorage, 'setJson').mockReturnValue(false);
  const queue = startQueue();
  queue.add({ barcode: '1' });
  expect(queue.store.getState().stored).toBe(false);
  // No time needs to pass, only the pending promises have to settle.
  await vi.advanceTimersByTimeAsync(0);
  expect(booked.size).toBe(1);
});
