import { setTimeout as pause } from 'node:timers/promises';
import { medianFigure, type Figure } from './figures.ts';
import type { BenchShops } from './shops.ts';
import { BILL_LINE, DONE_DIALOG, openTill, PAY_READY, PAYMENT, shown, slowDown, timeEnter } from './till.ts';

const BILLS = 11;
/** The cashier takes the money. */
const PAYING_MS = 500;

/** Bills of three pairs, paid in cash, from the Enter that saves each until the done dialog shows. */
export async function measureSave(shops: BenchShops): Promise<Figure[]> {
  await using till = await openTill(await shops.withVariants(20_000));
  const page = await till.openCounter({ online: false });
  await slowDown(page);

  const times: number[] = [];
  for (let bill = 0; bill < BILLS; bill++) {
    for (const pair of [0, 1, 2]) await page.keyboard.type(`${till.shop.barcode(bill * 3 + pair)}\n`);
    await shown(page, `${BILL_LINE}:nth-child(3)`);
    await shown(page, PAY_READY);
    await page.keyboard.press('F9');
    await shown(page, PAYMENT);
    await pause(PAYING_MS);
    times.push(await timeEnter(page, DONE_DIALOG));
  }
  return [medianFigure('Offline save to the done dialog, 20,000 variants', times, 300)];
}
