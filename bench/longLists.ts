import { randomUUID } from 'node:crypto';
import type { ArticleList } from '@mirvo/domain/api/articles.ts';
import type { Page } from '@playwright/test';
import { medianFigure, rounded, median, type Figure } from './figures.ts';
import { withScreen } from './screen.ts';
import type { BenchShop, BenchShops } from './shops.ts';

const DIGITS = 11;
const SETTLED_MS = 500;
const PAIRS_FIELD = 'main [role="group"] input';

/** The milliseconds that the page's thread has worked so far. */
async function taskReader(page: Page): Promise<() => Promise<number>> {
  const devTools = await page.context().newCDPSession(page);
  await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async () => {
    const { metrics } = await devTools.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? NaN) * 1000;
  };
}

/** Types pairs into a supplier's bill, which was ordered before and so begins with all its articles. */
async function timeDigits(shop: BenchShop, articleCount: number): Promise<number[]> {
  const { owner } = shop;
  const { rows } = await owner.get<ArticleList>('/articles', { limit: articleCount });
  const { id: supplierId } = await owner.post<{ id: string }>('/suppliers', { name: `Supplier of ${articleCount}` });
  const lines = rows.map(({ id: articleId }) => ({ articleId, colour: 'Black', sizes: { 7: 2 }, rate: 500_00 }));
  const order = { id: randomUUID(), supplierId, lines };
  await owner.post('/purchase-orders', order);

  return withScreen(shop, `/purchases/new?order=${order.id}`, async (page) => {
    const taskTime = await taskReader(page);
    await page.focus(PAIRS_FIELD);
    const times: number[] = [];
    for (let n = 0; n < DIGITS; n++) {
      const before = await taskTime();
      await page.keyboard.press(n % 2 ? 'Backspace' : '1');
      await page.waitForTimeout(SETTLED_MS);
      times.push((await taskTime()) - before);
    }
    return times;
  });
}

/** The CPU is not slowed. */
export async function measureLongLists(shops: BenchShops): Promise<Figure[]> {
  const shop = await shops.withVariants(5000);
  const figure = medianFigure("A digit in a supplier's bill of 60 articles", await timeDigits(shop, 60), 50);
  const ofTwo = median(await timeDigits(shop, 2));
  return [{ ...figure, detail: `${figure.detail}; of 2 articles ${rounded(ofTwo)}` }];
}
