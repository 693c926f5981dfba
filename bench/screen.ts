import { chromium, type Page } from '@playwright/test';
import { storeSession } from '../e2e/support/journey.ts';
import { findBrowser } from '../scripts/browser.ts';
import type { BenchShop } from './shops.ts';
import { offlineDataStored } from './till.ts';

/** Works beside a screen on a device of its own, which has fetched its offline copy and come to rest. */
export async function withScreen<T>({ owner }: BenchShop, path: string, work: (page: Page) => Promise<T>): Promise<T> {
  await using browser = await chromium.launch({ executablePath: findBrowser() });
  const context = await browser.newContext({ viewport: { width: 1366, height: 768 }, serviceWorkers: 'block' });
  await storeSession(context, owner);
  const page = await context.newPage();
  await page.goto(`${owner.url}/#${path}`, { waitUntil: 'networkidle' });
  await offlineDataStored(page);
  return await work(page);
}
