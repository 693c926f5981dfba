import { ApiError } from '#platform/apiError.ts';
import { packAnswer, type PackedCatalogue } from './packedCatalogue.ts';
// Built into the script, because a page from file:// may load no worker from beside it.
// oxlint-disable-next-line import/default -- the bundler makes it of the whole file
import PackingWorker from './packing.worker.ts?worker&inline';

/** On a thread of its own: a refresh comes every few minutes, whatever the cashier is in the middle of. */
export async function packInBackground(answer: Blob): Promise<PackedCatalogue> {
  if (typeof Worker === 'undefined') return packAnswer(answer);
  const worker = new PackingWorker();
  try {
    return await new Promise((resolve, reject) => {
      const fail = () => reject(new ApiError('NETWORK', 0));
      worker.addEventListener('error', fail);
      worker.addEventListener('message', ({ data }: MessageEvent<PackedCatalogue | null>) =>
        data ? resolve(data) : fail(),
      );
      worker.postMessage(answer);
    });
  } finally {
    worker.terminate();
  }
}
