/*
 * Times the pricing rules alone in a slowed browser page, without the application around them. The
 * rules are bundled in memory, added to an empty page as a script, and run there.
 */
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { build } from 'vite';
import { findBrowser } from '../scripts/browser.ts';
import { medianFigure, type Figure } from './figures.ts';
import { slowDown } from './till.ts';

/** The application's build exports nothing, so the same tool bundles the pricing rules by themselves. */
async function bundlePricing(): Promise<string> {
  // The "iife" format puts the entry's exports on a global named by `name`, which is how the page
  // can call `pricing.timePricing()` below.
  const lib = { entry: join(import.meta.dirname, 'pricingInPage.ts'), name: 'pricing', formats: ['iife' as const] };
  const [built] = [await build({ configFile: false, logLevel: 'error', build: { lib, write: false } })].flat();
  return built && 'output' in built ? built.output[0].code : '';
}

export async function measurePricing(): Promise<Figure[]> {
  await using browser = await chromium.launch({ executablePath: findBrowser() });
  const page = await browser.newPage();
  await page.addScriptTag({ content: await bundlePricing() });
  await slowDown(page);
  const times = await page.evaluate<number[]>('pricing.timePricing()');
  return [medianFigure('Pricing 50 lines under 30 offers', times, 2)];
}
