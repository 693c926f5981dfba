import { growthFigure, median, medianFigure, type Figure } from './figures.ts';
import type { BenchShops } from './shops.ts';
import { BILL_LINE, openTill, SCAN_FIELD, slowDown, type Till } from './till.ts';

const STARTS = 5;

/** In the page: scans the moment that there is a field to scan into, and answers when the line is on screen. */
async function scanAtOnce([scanField, billLine, code]: readonly [string, string, string]): Promise<number> {
  const field = await stopwatch.found(scanField);
  if (field instanceof HTMLInputElement) {
    field.value = code;
    field.form?.requestSubmit();
  }
  return stopwatch.shown(billLine);
}

/** From opening a new window until its first scan is on the bill. The server is gone, so the stored catalogue answers. */
async function timeStart({ shop, browser, address }: Till): Promise<number> {
  await browser.setOffline(true);
  await using page = await browser.newPage();
  await slowDown(page);
  await page.goto(address, { waitUntil: 'commit' });
  return await page.evaluate(scanAtOnce, [SCAN_FIELD, BILL_LINE, shop.barcode(1)] as const);
}

export async function measureStart(shops: BenchShops): Promise<Figure[]> {
  await using largeTill = await openTill(await shops.withVariants(50_000));
  await using smallTill = await openTill(await shops.withVariants(500));
  for (const till of [largeTill, smallTill]) await timeStart(till);

  const large: number[] = [];
  const small: number[] = [];
  // In turns, so that a busy moment of the machine weighs on both.
  for (let round = 0; round < STARTS; round++) {
    large.push(await timeStart(largeTill));
    small.push(await timeStart(smallTill));
  }
  return [
    medianFigure('Warm start to the first line, 50,000 variants', large, 1500),
    growthFigure('  against 500 variants', median(large), median(small), 'ms'),
  ];
}
