/*
 * Measures how long a sale can take while the server is busy with backups. It starts a real server
 * on a temporary folder, fills a shop with photos, and sells without pause, first while a backup
 * is made and then while a folder of copies is listed. The slowest sale is the figure, since that
 * is the wait a customer would notice.
 */
import { randomBytes, randomUUID } from 'node:crypto';
import { linkSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { startServer } from '../server/src/core/startServer.ts';
import { addArticle, sell } from '../server/src/testing/arrange.ts';
import { openShop } from '../server/src/testing/testShop.ts';
import { storeUpload } from '../server/src/uploads/uploads.ts';
import type { Figure } from './figures.ts';

const PHOTOS = 1000;
/**
 * 1,000 photos of 300,000 bytes come to about 300 MB, and random bytes hardly compress.
 */
const PHOTO_BYTES = 300_000;
const COPIES = 30;
const JPEG_START = Buffer.from('ffd8ffe0', 'hex');

/** Bills of a shop with a year's photos, while its owner takes a backup, and then while the server checks a month's copies. */
export async function measureBackups(): Promise<Figure[]> {
  const dataFolder = mkdtempSync(join(tmpdir(), 'mirvo-bench-'));
  const reviewCode = randomUUID();
  const { server, url, close } = await startServer({
    host: '127.0.0.1',
    port: 0,
    reviewCode,
    dataFolder,
    pageFolder: null,
  });
  try {
    const shop = await openShop(url, reviewCode);
    const pair = (await addArticle(shop, { stock: 50_000 })).pair();
    for (let photo = 0; photo < PHOTOS; photo++)
      server.db.transaction(() =>
        storeUpload({ db: server.db, id: shop.id }, 'bill', Buffer.concat([JPEG_START, randomBytes(PHOTO_BYTES)])),
      );

    // `work` is already running when it is passed in, and sales follow one another until it is
    // done.
    const slowestBill = async (what: string, work: Promise<unknown>): Promise<Figure> => {
      const start = performance.now();
      // Notes the time when the work itself ends, so the sale still under way does not lengthen
      // the reported duration.
      const end = work.then(() => performance.now());
      let isDone = false;
      void end.then(() => (isDone = true));
      const times: number[] = [];
      // The flag cannot change before the first `await`, so at least one sale is timed and
      // `Math.max` has a sample.
      while (!isDone) {
        const before = performance.now();
        await sell(shop, [pair]);
        times.push(performance.now() - before);
      }
      const detail = `slowest of ${times.length} in ${(((await end) - start) / 1000).toFixed(1)} s`;
      return { what, value: Math.max(...times), aim: 1000, unit: 'ms', detail };
    };

    const making = await slowestBill('Bill while a backup with 1,000 photos is made', shop.post('/backup/run'));
    const { backups } = await shop.get<{ backups: { fileName: string }[] }>('/backup');
    const folder = join(dataFolder, 'backups', shop.id);
    // Hard links give one backup 30 more names without using its space 30 times over. This needs
    // the backup made by the step before.
    for (let day = 0; day < COPIES; day++)
      linkSync(join(folder, backups[0]?.fileName ?? ''), join(folder, `2026-01-${10 + day}-000000000-nightly.mirvo`));
    return [making, await slowestBill('Bill while 30 such backups are checked', shop.get('/backup'))];
  } finally {
    // The server is closed first, because its database lies in the folder that is then deleted.
    await close();
    rmSync(dataFolder, { recursive: true });
  }
}
