/*
 * Times how long a scanned pair takes to appear on the bill. Offline, it times forty scans that
 * fill a bill and then forty more as its 40th line, with a large catalogue and a small one.
 * Online, it times the 40th line only and subtracts the time until the server's answer arrived.
 * The repeated scans need a bill that already has forty lines.
 */
import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import { growthFigure, p95Figure, percentile, type Figure } from './figures.ts';
import type { BenchShop, BenchShops } from './shops.ts';
import { BILL_LINE, openTill, PAY_READY, shown, slowDown, timeEnter } from './till.ts';

const LONG_BILL = 40;
const SCANS = 40;
/** Quicker than any hand reaches for the next box. */
const BETWEEN_SCANS_MS = 150;
const AIM_MS = 100;

const nthLine = (line: number) => `${BILL_LINE}:nth-child(${line})`;

/** From a scanner's Enter until its pair stands on that line of the bill. */
export async function timeScan(page: Page, code: string, line: number): Promise<number> {
  await pause(BETWEEN_SCANS_MS);
  return timeEnter(page, nthLine(line), code);
}

/** Scans one pair after another as the last line of a long bill, taking each off again. */
async function onLongBill(page: Page, shop: BenchShop, time: (code: string) => Promise<number>): Promise<number[]> {
  const times: number[] = [];
  for (let n = 1; n <= SCANS; n++) {
    await page.keyboard.press('Delete');
    // The old 40th line must be gone before the next scan, or the wait for a 40th line would find
    // it at once and give a time near zero.
    await shown(page, `${nthLine(LONG_BILL - 1)}:last-child`);
    times.push(await time(shop.barcode(LONG_BILL + n)));
  }
  return times;
}

export async function measureOfflineScan(shops: BenchShops): Promise<Figure[]> {
  async function fillBill(page: Page, shop: BenchShop): Promise<number[]> {
    // The CPU is slowed before the filling, as these scans are timed too. The online measurement
    // fills its bill untimed and slows the CPU afterwards.
    await slowDown(page);
    const times: number[] = [];
    for (let line = 1; line <= LONG_BILL; line++) times.push(await timeScan(page, shop.barcode(line), line));
    return times;
  }

  async function scanWith(variants: number) {
    await using till = await openTill(await shops.withVariants(variants));
    const page = await till.openCounter({ online: false });
    const filling = await fillBill(page, till.shop);
    const long = await onLongBill(page, till.shop, (code) => timeScan(page, code, LONG_BILL));
    return { all: [...filling, ...long], filling, long };
  }

  const large = await scanWith(50_000);
  const small = await scanWith(500);
  return [
    p95Figure('Offline scan, lines 1 to 40, 50,000 variants', large.filling, AIM_MS),
    p95Figure('Offline scan, 40th line, 50,000 variants', large.long, AIM_MS),
    growthFigure('  both against 500 variants', percentile(large.all, 95), percentile(small.all, 95), 'ms'),
  ];
}

/** In the page: how long after the Enter the server's answer had arrived. */
function waitForLookup(): number {
  const lookup = performance.getEntriesByType('resource').findLast(({ name }) => name.includes('/sales/lookup'));
  performance.clearResourceTimings();
  // Both times are on the page's own clock. With Enter at 1,000 ms and a lookup that starts at
  // 1,005 and lasts 40, the answer came after 45 ms. The entries are cleared on each call, so an
  // earlier scan's lookup is not taken for this one's.
  return lookup ? lookup.startTime + lookup.duration - stopwatch.enterAt : NaN;
}

export async function measureOnlineScan(shops: BenchShops): Promise<Figure[]> {
  await using till = await openTill(await shops.withVariants(500));
  const page = await till.openCounter({ online: true });
  for (let line = 1; line <= LONG_BILL; line++) await page.keyboard.type(`${till.shop.barcode(line)}\n`);
  await shown(page, nthLine(LONG_BILL));
  await slowDown(page);

  const times = await onLongBill(page, till.shop, async (code) => {
    await shown(page, PAY_READY);
    // The scan has to finish first, as the lookup is read against its Enter. A line shown after
    // 120 ms with the answer at 45 counts as 75.
    return (await timeScan(page, code, LONG_BILL)) - (await page.evaluate(waitForLookup));
  });
  return [p95Figure("Online scan, 40th line, from the server's answer", times, AIM_MS)];
}
