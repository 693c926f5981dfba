import type { Locator, Page, Route } from '@playwright/test';
import { controlsOf } from './controls.ts';

export const button = (within: Page | Locator, name: string | RegExp) => controlsOf(within).button(name);
export const field = (within: Page | Locator, name: string | RegExp) => controlsOf(within).field(name);
export const card = (page: Page, name: string | RegExp) => page.getByRole('region', { name, exact: true });
export const press = (within: Page | Locator, name: string | RegExp) => button(within, name).click();

/** Presses the button that cancels a document, gives the reason and confirms. */
export async function cancelForReason(page: Page, action: string, reason: string): Promise<void> {
  await press(page, action);
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel('Reason').fill(reason);
  await press(dialog, action);
}

/** Has the page look for the server now, rather than at its next round. */
export const checkConnection = (page: Page) => page.evaluate(() => window.dispatchEvent(new Event('online')));

/** The next POST to this path reaches the server, but its answer never arrives. */
export async function loseNextAnswer(page: Page, apiPath: string): Promise<void> {
  await page.route(
    `**/api${apiPath}`,
    async (route) => {
      await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
}

/** The server refuses the offline bill of that number, however often it comes. No honest bill gives ours a reason to. */
export function refuseBill(page: Page, number: string): Promise<unknown> {
  const serial = Number(number.split('/').at(-1));
  return page.route('**/api/sales/invoices', (route) =>
    route.request().postDataJSON().proposedSerial === serial
      ? route.fulfill({ status: 409, json: { code: 'TOTAL_MISMATCH' } })
      : route.fallback(),
  );
}

/** Holds the next request to this path until the answered function lets it go on to `outcome`. */
export async function holdNext(
  page: Page,
  apiPath: string,
  outcome = (route: Route) => route.continue(),
): Promise<() => void> {
  const { promise, resolve } = Promise.withResolvers<void>();
  await page.route(`**/api${apiPath}`, (route) => promise.then(() => outcome(route)), { times: 1 });
  return resolve;
}

/** The application can then be reloaded without its server. Fetching all of it takes a busy machine its time. */
export const installed = (page: Page) =>
  page.waitForFunction(() => navigator.serviceWorker.controller, null, { timeout: 60_000 });

/** As the browser does it: the new tab starts with a copy of this one's storage. */
export async function duplicateTab(page: Page): Promise<Page> {
  const opened = page.context().waitForEvent('page');
  await page.evaluate(() => void window.open(location.href));
  return opened;
}

/** Keeps WhatsApp from opening. Answers a reader of the texts that were handed to it. */
export async function catchWhatsApp(page: Page): Promise<() => string[]> {
  const links: string[] = [];
  await page.exposeFunction('reportOpened', (link: string) => void links.push(link));
  await page.addInitScript('window.open = (link) => (reportOpened(link), {})');
  return () => links.map((link) => new URL(link).searchParams.get('text') ?? '');
}
