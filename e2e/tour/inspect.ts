import { expect, type Locator, type Page } from '@playwright/test';
import { axeFindings } from '../support/accessibility.ts';

/** Answers a function that waits until the page has no request under way and shows no spinner. */
export function watchLoading(page: Page): () => Promise<void> {
  const underWay = new Set<object>();
  page.on('request', (request) => !request.url().includes('/ws') && underWay.add(request));
  page.on('requestfinished', (request) => underWay.delete(request));
  page.on('requestfailed', (request) => underWay.delete(request));
  const spinners = page.locator('.MuiCircularProgress-indeterminate:visible, .MuiSkeleton-root:visible');

  return async () => {
    let quietLooks = 0;
    async function look() {
      // On a busy machine the next screen is still being drawn while the last one shows.
      await page.evaluate(() => new Promise((resolve) => requestIdleCallback(resolve, { timeout: 1000 })));
      return (quietLooks = underWay.size + (await spinners.count()) > 0 ? 0 : quietLooks + 1);
    }
    await expect.poll(look, { message: `${page.url()} loads`, intervals: [30] }).toBeGreaterThan(1);
  };
}

/** What is wrong with the screen as it stands. Errors, crashes and raw keys are caught by the journey itself. */
export async function screenFaults(page: Page, part: string): Promise<string[]> {
  const { overflow, text } = await page.evaluate(() => ({
    // A phone's browser widens its viewport to fit a page that is too wide.
    overflow: document.documentElement.scrollWidth - Math.min(innerWidth, screen.width),
    text: document.body.innerText,
  }));
  // The theme's colours are fixed, so their contrast is not judged here.
  const findings = await axeFindings(page, { rules: { 'color-contrast': { enabled: false } } }, part);

  return [
    ...(overflow > 0 ? [`scrolls ${overflow} px sideways`] : []),
    ...(text.match(/\{\{\w+\}\}|\$t\(/g) ?? []).map((placeholder) => `shows ${placeholder}`),
    ...findings.filter(({ impact }) => impact === 'serious' || impact === 'critical').map((finding) => finding.text),
  ];
}

/** What switches a screen between its views: its tabs, and its first row of chips. */
export function viewSwitches(page: Page): Record<'tab' | 'chip', Locator> {
  const main = page.getByRole('main');
  return {
    tab: main.getByRole('tablist').first().getByRole('tab'),
    chip: main.locator(':has(> [aria-pressed])').first().locator('> [aria-pressed]'),
  };
}

/** The addresses within the application that the screen links to. */
export function linkedAddresses(page: Page): Promise<string[]> {
  return page.evaluate(() =>
    [...document.querySelectorAll('a')].flatMap((link) =>
      link.origin === location.origin && link.hash.startsWith('#/') ? link.hash.slice(1) : [],
    ),
  );
}
