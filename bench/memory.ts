import type { Page } from '@playwright/test';
import { growthFigure, type Figure } from './figures.ts';
import type { BenchShops } from './shops.ts';
import { DONE_DIALOG, openTill, PAY_READY, PAYMENT } from './till.ts';

/**
 * In the page: fits a day's bills into a minute or two. Short waits, above all the one before a price is asked for,
 * end at once, and the minutes for which an answer stays cached pass as seconds.
 */
function hurryTimers(): void {
  const wait = window.setTimeout;
  const hurried = (ms: number) => (ms <= 300 ? 0 : ms >= 60_000 ? ms / 60 : ms);
  Object.assign(window, {
    setTimeout: (job: TimerHandler, ms = 0, ...rest: unknown[]) => wait(job, hurried(ms), ...rest),
  });
}

/** What scripts and the document hold after a garbage collection, with the inspector's record of each request. */
async function megabytesHeld(page: Page): Promise<number> {
  const devTools = await page.context().newCDPSession(page);
  await page.waitForTimeout(1000);
  await devTools.send('HeapProfiler.collectGarbage');
  const { usedSize, embedderHeapUsedSize } = await devTools.send('Runtime.getHeapUsage');
  await devTools.detach();
  return (usedSize + embedderHeapUsedSize) / 2 ** 20;
}

/** Online bills, each for another pair, in one window. The CPU is not slowed, as that changes no byte. */
export async function measureMemory(shops: BenchShops): Promise<Figure[]> {
  await using till = await openTill(await shops.withVariants(500));
  await till.browser.addInitScript(hurryTimers);
  const page = await till.openCounter({ online: true });
  await page.emulateMedia({ reducedMotion: 'reduce' });
  const found = (selector: string) => page.evaluate((wanted) => stopwatch.found(wanted).then(Boolean), selector);

  let sold = 0;
  async function heldAfter(bills: number): Promise<number> {
    for (; sold < bills; sold++) {
      await page.keyboard.insertText(till.shop.barcode(sold));
      await page.keyboard.press('Enter');
      await found(PAY_READY);
      await page.keyboard.press('F9');
      await found(PAYMENT);
      await page.keyboard.press('Enter');
      await found(DONE_DIALOG);
      await page.keyboard.press('Escape');
      await found('body:not(:has([role="dialog"])) main form input:focus');
    }
    return megabytesHeld(page);
  }

  const early = await heldAfter(20);
  return [growthFigure('Page memory after 500 bills, against 20', await heldAfter(500), early, 'MiB')];
}
