/*
 * Finds the slowest of thirty online scans made while the counter fetches its catalogue again, in
 * a large shop and a small one. A manager on another device adds an offer to set this off.
 */
import { addOffer } from '../server/src/testing/arrange.ts';
import { medianFigure, rounded, type Figure } from './figures.ts';
import { timeScan } from './scan.ts';
import type { BenchShop, BenchShops } from './shops.ts';
import { openTill } from './till.ts';

const SCANS = 30;

async function worstScan(shop: BenchShop): Promise<number> {
  const office = await shop.owner.addStaff('MANAGER', { device: await shop.owner.pairDevice() });
  await using till = await openTill(shop);
  const page = await till.openCounter({ online: true });
  // The wait starts before the offer is added, since a response that came earlier would be missed.
  // Awaiting it after the scans makes the run fail if no refresh came.
  const refreshed = page.waitForResponse('**/sales/next-number');
  await addOffer(office);
  const times: number[] = [];
  for (let line = 1; line <= SCANS; line++) times.push(await timeScan(page, shop.barcode(line), line));
  await refreshed;
  return Math.max(...times);
}

/** Online scans while the counter fetches the catalogue anew, as it does after each offer that is added elsewhere. The CPU is not slowed. */
export async function measureRefresh(shops: BenchShops): Promise<Figure[]> {
  const large = await worstScan(await shops.withVariants(50_000));
  const small = await worstScan(await shops.withVariants(500));
  const figure = medianFigure('Slowest scan during a refresh, 50,000 variants', [large], 150);
  return [{ ...figure, detail: `with 500 variants ${rounded(small)}` }];
}
