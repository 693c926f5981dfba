/*
 * Measures how long a page's main thread works for one press on a screen with a long list, once
 * with ten entries and once at full length. The data of a run is made through the API before its
 * screen opens, and a DevTools counter is then read before and after each timed press. All runs
 * share one shop, so what one makes is still there for the next. The full length gives the figure,
 * and the median for ten entries goes into its detail.
 */
import { randomUUID } from 'node:crypto';
import type { ArticleList } from '@mirvo/domain/api/articles.ts';
import type { Page } from '@playwright/test';
import type { ApiClient } from '../server/src/testing/apiClient.ts';
import { addCustomer } from '../server/src/testing/arrange.ts';
import { medianFigure, rounded, median, type Figure } from './figures.ts';
import { withScreen } from './screen.ts';
import type { BenchShop, BenchShops } from './shops.ts';

const PRESSES = 9;
/**
 * Must be at least PRESSES + 1: in the table of bank lines the uncounted press takes row 10 and
 * the timed ones rows 1 to 9.
 */
const SHORT = 10;
const SETTLED_MS = 500;

interface LongList {
  what: string;
  length: number;
  aim: number;
  /** Makes a list so long, and answers the path of its screen. */
  make: (owner: ApiClient, length: number) => Promise<string>;
  open?: (page: Page) => Promise<void>;
  press: (page: Page, n: number) => Promise<void>;
}

/** A supplier's bill, which was ordered before and so begins with all its articles. */
async function orderArticles(owner: ApiClient, length: number): Promise<string> {
  const { rows } = await owner.get<ArticleList>('/articles', { limit: length });
  const { id: supplierId } = await owner.post<{ id: string }>('/suppliers', { name: `Supplier of ${length}` });
  const lines = rows.map(({ id: articleId }) => ({ articleId, colour: 'Black', sizes: { 7: 2 }, rate: 500_00 }));
  const order = { id: randomUUID(), supplierId, lines };
  await owner.post('/purchase-orders', order);
  return `/purchases/new?order=${order.id}`;
}

/** Each transfer is two lines of the bank's. */
async function moveMoney(owner: ApiClient, length: number): Promise<string> {
  // Steps by two, so 1,500 lines take 750 transfers; an odd length would end one line over.
  for (let line = 0; line < length; line += 2)
    await owner.post('/accounts/transfer', { id: randomUUID(), from: 'UPI', to: 'CARD', amount: 100_00 });
  return '/bank-reco';
}

async function offerToTown(owner: ApiClient, length: number): Promise<string> {
  // Both runs add customers to the same shop, so the length in the city's name keeps their two
  // groups apart in the offer's filter.
  const city = `Town of ${length}`;
  for (let n = 0; n < length; n++) await addCustomer(owner, { name: `Customer ${n}`, city });
  const offer = { id: randomUUID(), occasion: 'OTHER', message: { en: 'Everything 20 % off' }, filters: { city } };
  await owner.post('/messaging/broadcasts', offer);
  return '/messages?tab=broadcasts';
}

/** In the page itself: Playwright's own look for a button works longer than the press. */
async function click(page: Page, selector: string): Promise<void> {
  await page.evaluate((wanted) => document.querySelector<HTMLElement>(wanted)?.click(), selector);
}

const SEND = '[role="dialog"] button.MuiButton-contained';

const LISTS: LongList[] = [
  {
    what: "A digit in a supplier's bill of 60 articles",
    length: 60,
    aim: 100,
    make: orderArticles,
    open: (page) => page.focus('main [role="group"] input'),
    // Even presses add a digit and odd ones take it off, so the number does not grow. The
    // uncounted press is number 9, a Backspace.
    press: (page, n) => page.keyboard.press(n % 2 ? 'Backspace' : '1'),
  },
  {
    what: 'A tick in a bank reconciliation of 1,500 lines',
    length: 1500,
    aim: 50,
    make: moveMoney,
    press: (page, n) => click(page, `tbody tr:nth-child(${n + 1}) input`),
  },
  {
    what: '"Send on WhatsApp" of an offer to 1,650 customers',
    length: 1650,
    aim: 50,
    make: offerToTown,
    async open(page) {
      await page.evaluate('window.open = () => ({})');
      await page.getByRole('button', { name: 'Open', exact: true }).first().click();
      await page.locator(SEND).first().waitFor();
    },
    press: (page) => click(page, SEND),
  },
];

/** The milliseconds that the page's thread has worked so far. */
async function taskReader(page: Page): Promise<() => Promise<number>> {
  const devTools = await page.context().newCDPSession(page);
  // Thread ticks count the time that the thread really runs, so the pauses between presses add
  // nothing. TaskDuration is a running total in seconds: 0.25 becomes 250 ms. Without that metric
  // the result is NaN, not a false zero.
  await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async () => {
    const { metrics } = await devTools.send('Performance.getMetrics');
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? NaN) * 1000;
  };
}

async function timePresses(shop: BenchShop, { make, open, press }: LongList, length: number): Promise<number[]> {
  return withScreen(shop, await make(shop.owner, length), async (page) => {
    await open?.(page);
    // The first press is not counted: the screen still draws the server's first answers.
    await press(page, PRESSES);
    await page.waitForTimeout(6 * SETTLED_MS);
    const taskTime = await taskReader(page);
    const times: number[] = [];
    for (let n = 0; n < PRESSES; n++) {
      const before = await taskTime();
      await press(page, n);
      // The second reading waits, so that rendering and requests set off by the press are counted
      // too, not just its event handler.
      await page.waitForTimeout(SETTLED_MS);
      times.push((await taskTime()) - before);
    }
    return times;
  });
}

/** All that the page does about one press, until it rests again. The CPU is not slowed. */
export async function measureLongLists(shops: BenchShops): Promise<Figure[]> {
  const shop = await shops.withVariants(5000);
  const figures: Figure[] = [];
  for (const list of LISTS) {
    // The short list has to come first: the shop keeps the long one's entries, and a later run of
    // ten would open among them.
    const ofTen = median(await timePresses(shop, list, SHORT));
    const figure = medianFigure(list.what, await timePresses(shop, list, list.length), list.aim);
    figures.push({ ...figure, detail: `${figure.detail}; of ten ${rounded(ofTen)}` });
  }
  return figures;
}
