import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from '@playwright/test';
import { hasOfflineData } from '../e2e/support/counterPage.ts';
import { storeSession } from '../e2e/support/journey.ts';
import { findBrowser } from '../scripts/browser.ts';
import type { BenchShop } from './shops.ts';
import { installStopwatch } from './stopwatch.ts';

export const SLOWDOWN = 4;

export const SCAN_FIELD = 'main form input';
export const BILL_LINE = 'main ul[aria-label="Pairs"] > li';
/** Of the counter's two dialogs, only the payment is a form. */
export const PAYMENT = '[role="dialog"] form';
export const DONE_DIALOG = '[role="dialog"]:not(:has(form))';
export const PAY_READY = 'button.pay:enabled';

export async function slowDown(page: Page): Promise<void> {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
}

/** Answers the page's time at the end of the first frame that has the element. */
export const shown = (page: Page, selector: string) => page.evaluate((wanted) => stopwatch.shown(wanted), selector);

/** Types the text and Enter, and answers the milliseconds from that Enter until the element is on screen. */
export async function timeEnter(page: Page, selector: string, text = ''): Promise<number> {
  // Before the first key: a busy page takes keys and draws before it reads a script, which would miss its frame.
  await using watch = await page.evaluateHandle((wanted) => ({ end: stopwatch.shown(wanted) }), selector);
  await page.keyboard.type(`${text}\n`);
  return await watch.evaluate(async ({ end }) => (await end) - stopwatch.enterAt);
}

export async function offlineDataStored(page: Page): Promise<void> {
  const giveUpAt = Date.now() + 120_000;
  while (!(await page.evaluate(hasOfflineData))) {
    if (Date.now() > giveUpAt) throw new Error('The page never stored its offline data');
    await page.waitForTimeout(250);
  }
}

export type Till = Awaited<ReturnType<typeof openTill>>;

/**
 * A signed-in browser that has been at the counter before: the service worker has the build, and the catalogue is
 * stored. Its profile is on disk, as a shop's is; a private window would keep the store in memory.
 */
export async function openTill(shop: BenchShop) {
  const profile = mkdtempSync(join(tmpdir(), 'mirvo-bench-'));
  const browser = await chromium.launchPersistentContext(profile, {
    executablePath: findBrowser(),
    viewport: { width: 1366, height: 768 },
    locale: 'en-IN',
    timezoneId: 'Asia/Kolkata',
  });
  await storeSession(browser, shop.owner);
  await browser.addInitScript(installStopwatch);
  const address = `${shop.owner.url}/#/billing/new`;

  const first = await browser.newPage();
  await first.goto(address);
  await first.waitForFunction(() => navigator.serviceWorker.controller !== null);
  await offlineDataStored(first);
  await first.close();

  return {
    shop,
    browser,
    profile,
    address,

    /** The new-bill screen in a window of its own, at full speed, once it has come to rest. */
    async openCounter({ online }: { online: boolean }): Promise<Page> {
      await browser.setOffline(false);
      const page = await browser.newPage();
      await page.goto(address, { waitUntil: 'networkidle' });
      await browser.setOffline(!online);
      await page.focus(SCAN_FIELD);
      return page;
    },

    async [Symbol.asyncDispose](): Promise<void> {
      await browser.close();
      rmSync(profile, { recursive: true, force: true });
    },
  };
}
