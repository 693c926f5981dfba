import type { Page } from '@playwright/test';
import axeCore from 'axe-core';

declare const axe: typeof axeCore;

/** What axe finds in a part of the page. Its script is put in once for each load, which is most of a check's time. */
export async function axeFindings(page: Page, options: axeCore.RunOptions, part = 'html') {
  if (await page.evaluate(() => typeof axe === 'undefined')) await page.evaluate(axeCore.source);
  return page.evaluate(
    async ([selector, chosen]) => {
      const root = document.querySelector(selector) ?? document;
      const { violations } = await axe.run(root, { ...chosen, resultTypes: ['violations'], iframes: false });
      return violations.map(({ id, impact, nodes }) => ({ impact, text: `${id}: ${nodes[0]?.html.slice(0, 200)}` }));
    },
    [part, options] as const,
  );
}
