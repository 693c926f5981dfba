import { setTimeout } from 'node:timers/promises';
import type { BrowserContext } from '@playwright/test';

/** As from a shop whose server is far away. The routes of a page come first, and pass on with `fallback`. */
export const delayAnswers = (context: BrowserContext, milliseconds: number) =>
  context.route('**/api/**', async (route) => {
    await setTimeout(milliseconds);
    // The page may have been left meanwhile.
    await route.fallback().catch(() => undefined);
  });
