import { setTimeout as pause } from 'node:timers/promises';
import { openBarePage } from './barePage.ts';
import { growthFigure, type Figure } from './figures.ts';
import type { BenchShops } from './shops.ts';
import { installStopwatch } from './stopwatch.ts';
import { DONE_DIALOG, openTill, PAY_READY, PAYMENT, SCAN_FIELD } from './till.ts';

/** The page keeps an answer for five minutes after its last use. Here, these last five seconds. */
const SHORT_MINUTES = `{
  const wait = setTimeout;
  window.setTimeout = (work, ms, ...values) => wait(work, ms >= 300_000 ? ms / 60 : ms, ...values);
}`;
const CACHE_RUNS_OUT_MS = 10_000;

const SELECTORS = {
  field: `body:not(:has([role="dialog"])) ${SCAN_FIELD}`,
  ready: PAY_READY,
  payment: PAYMENT,
  done: DONE_DIALOG,
};

/** In the page: one bill for each code. */
async function sell(codes: string[], selectors: typeof SELECTORS): Promise<void> {
  for (const code of codes) {
    const field = await stopwatch.found(selectors.field);
    if (field instanceof HTMLInputElement) {
      field.value = code;
      field.form?.requestSubmit();
    }
    const pay = await stopwatch.found(selectors.ready);
    if (pay instanceof HTMLElement) pay.click();
    const payment = await stopwatch.found(selectors.payment);
    // The page books no total that its cashier had no time to read.
    await new Promise((read) => setTimeout(read, 350));
    if (payment instanceof HTMLFormElement) payment.requestSubmit();
    const done = await stopwatch.found(selectors.done);
    done.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }));
  }
}

/** Online bills, each for another pair, in one window. The CPU is not slowed, as that changes no byte. */
export async function measureMemory(shops: BenchShops): Promise<Figure[]> {
  await using till = await openTill(await shops.withVariants(500));
  await till.browser.close();
  await using page = await openBarePage(
    till.profile,
    till.address,
    `(${String(installStopwatch)})(); ${SHORT_MINUTES}`,
  );

  async function heldAfterBills(from: number, to: number): Promise<number> {
    const codes = Array.from({ length: to - from }, (_, n) => till.shop.barcode(from + n));
    await page.run(`(${String(sell)})(${JSON.stringify(codes)}, ${JSON.stringify(SELECTORS)})`);
    await pause(CACHE_RUNS_OUT_MS);
    return page.megabytesHeld();
  }

  const early = await heldAfterBills(0, 20);
  return [growthFigure('Page memory after 500 bills, against 20', await heldAfterBills(20, 500), early, 'MiB')];
}
