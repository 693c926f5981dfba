/*
 * Measures the extra work that a screen left open on another device causes the server for each
 * bill or scan. The same ten pieces of work are timed first alone and then beside the open screen,
 * and the difference of the two means is the figure. This is done in a large shop, which gives the
 * value, and in a small one, which goes into the detail.
 */
import { randomUUID } from 'node:crypto';
import { setTimeout as pause } from 'node:timers/promises';
import { daysAgoIst, todayIst } from '@mirvo/domain/dates.ts';
import { sell } from '../server/src/testing/arrange.ts';
import { rounded, serverTime, type Figure } from './figures.ts';
import { withScreen } from './screen.ts';
import type { BenchShop, BenchShops } from './shops.ts';

const TIMES = 10;
const BETWEEN_MS = 500;

type Work = (shop: BenchShop, n: number) => Promise<unknown>;

async function sellPair({ owner, barcode }: BenchShop, n: number): Promise<void> {
  // The lookup is timed along with the bill, but it occurs both alone and beside the screen, so it
  // largely cancels out.
  const { variant } = await owner.get<{ variant: { variantId: string } }>('/catalog/scan', { code: barcode(n) });
  await sell(owner, [variant]);
}

/** What the server does on average for each piece of work, and for all that the screens ask for because of it. */
async function timeWork(shop: BenchShop, work: Work): Promise<number> {
  const time = await serverTime(async () => {
    for (let n = 0; n < TIMES; n++) {
      await work(shop, n);
      // The pause is inside the timed function, so that what an open screen requests in response
      // still falls within the measured span.
      await pause(BETWEEN_MS);
    }
  });
  return time / TIMES;
}

async function timeBesideScreen(shop: BenchShop, path: string, work: Work): Promise<number> {
  const alone = await timeWork(shop, work);
  const beside = await withScreen(shop, path, () => timeWork(shop, work));
  // Noise can make the run beside the screen the quicker one: 42 ms against 45 ms gives 0, not -3.
  return Math.max(0, beside - alone);
}

/** How much longer the server works on a bill, or on a scan of a count, because another device has a long list open. */
export async function measureOpenScreens(shops: BenchShops): Promise<Figure[]> {
  const year = `from=${daysAgoIst(364)}&to=${todayIst()}`;
  const besideReport = (shop: BenchShop) => timeBesideScreen(shop, `/reports/sales-by-article?${year}`, sellPair);
  async function besideCount(shop: BenchShop) {
    // Each shop gets a count of its own, whose id both the screen's path and the scans use. It
    // receives twenty scans, ten from each timing.
    const count = { id: randomUUID(), scope: { kind: 'ALL' } };
    await shop.owner.post('/stock-audits', count);
    return timeBesideScreen(shop, `/stock/audit/${count.id}`, ({ owner, barcode }, n) => {
      const scan = { id: randomUUID(), barcode: barcode(n), outcome: 'OK', at: new Date().toISOString() };
      return owner.post(`/stock-audits/${count.id}/scans`, { scans: [scan] });
    });
  }

  const large = await shops.withVariants(50_000, { bills: 20_000 });
  const small = await shops.withVariants(500, { bills: 20 });
  const figures: Figure[] = [];
  for (const { what, time, aim } of [
    { what: 'A bill, for a report of the year left open', time: besideReport, aim: 100 },
    { what: 'A scan, for a count of the shop left open', time: besideCount, aim: 30 },
  ])
    figures.push({
      what,
      value: await time(large),
      aim,
      unit: 'ms',
      detail: `mean of ${TIMES}; a small shop ${rounded(await time(small))}`,
    });
  return figures;
}
