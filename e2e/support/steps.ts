import type { Locator, Page } from '@playwright/test';
import { controlsOf } from './controls.ts';

export const button = (within: Page | Locator, name: string | RegExp) => controlsOf(within).button(name);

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

/** Keeps WhatsApp from opening. Answers a reader of the texts that were handed to it. */
export async function catchWhatsApp(page: Page): Promise<() => string[]> {
  const links: string[] = [];
  await page.exposeFunction('reportOpened', (link: string) => void links.push(link));
  await page.addInitScript('window.open = (link) => (reportOpened(link), {})');
  return () => links.map((link) => new URL(link).searchParams.get('text') ?? '');
}
