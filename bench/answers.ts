/*
 * Measures the server's processor time for requests that follow a sale, in a shop with 50,000
 * variants and 20,000 bills and in one with 500 and 20. The large shop's median is held against
 * the aim; the small shop's is added to the detail for comparison.
 */
import { sell } from '../server/src/testing/arrange.ts';
import { median, medianFigure, rounded, serverTime, type Figure } from './figures.ts';
import type { BenchShop, BenchShops } from './shops.ts';

/**
 * With five samples the median is the third smallest: 5 × 50 / 100 rounds up to rank 3.
 */
const ROUNDS = 5;

/** What open screens ask for after each bill. The server answers one request at a time, so a scan waits for them. */
const ANSWERS = [
  { what: 'Dashboard after a bill', path: '/dashboard', aim: 300 },
  { what: 'Reorder list after a bill', path: '/stockops/reorder', aim: 1000 },
  { what: 'Dead stock after a bill', path: '/stockops/dead-stock', aim: 500 },
  { what: 'Special orders after a bill', path: '/special-orders', aim: 100 },
];

async function timeAnswer({ owner, barcode }: BenchShop, path: string): Promise<number[]> {
  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round++) {
    const { variant } = await owner.get<{ variant: { variantId: string } }>('/catalog/scan', { code: barcode(round) });
    // A sale before each sample makes every answer follow a change. The scan and the sale stay
    // outside the timing.
    await sell(owner, [variant]);
    times.push(await serverTime(() => owner.get(path)));
  }
  return times;
}

export async function measureAnswers(shops: BenchShops): Promise<Figure[]> {
  const large = await shops.withVariants(50_000, { bills: 20_000 });
  const small = await shops.withVariants(500, { bills: 20 });
  const figures: Figure[] = [];
  for (const { what, path, aim } of ANSWERS) {
    const figure = medianFigure(`${what}, a year's shop`, await timeAnswer(large, path), aim);
    const ofSmall = median(await timeAnswer(small, path));
    figures.push({ ...figure, detail: `${figure.detail}; a small shop ${rounded(ofSmall)}` });
  }
  return figures;
}
