import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createOfflineStores } from '../app/src/stores/offline.ts';
import { median, medianFigure, rounded, type Figure } from './figures.ts';

const BILLS = 21;
/** The outbox, the counter and the count of sold pairs. */
const PUTS = ['outbox', 'serial', 'sold'];
/** What the packed catalogue holds for each article of ten variants. */
const ARTICLE_BYTES = 2000;

function timeSaves(variants: number): number[] {
  const folder = mkdtempSync(join(tmpdir(), 'mirvo-bench-'));
  try {
    const stores = createOfflineStores(folder);
    stores.put(
      'mirvo',
      'catalogue',
      Array.from({ length: variants / 10 }, () => '"'.padEnd(ARTICLE_BYTES, 'x')),
    );
    return Array.from({ length: BILLS }, () => {
      const start = performance.now();
      for (const key of PUTS) stores.put('mirvo', key, { key });
      return performance.now() - start;
    });
  } finally {
    rmSync(folder, { recursive: true });
  }
}

/** How long the shell's main process, which serves every window, is busy with one offline bill. The CPU is not slowed. */
export function measureDesktopSave(): Figure[] {
  const figure = medianFigure('Desktop shell busy with a saved bill, 50,000 variants', timeSaves(50_000), 50);
  return [{ ...figure, detail: `${figure.detail}; with 500 variants ${rounded(median(timeSaves(500)))}` }];
}
