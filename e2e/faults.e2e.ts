import { join } from 'node:path';
import type { Page } from '@playwright/test';
import { Database } from '../server/src/core/database.ts';
import { dayBook } from '../server/src/core/dayBook.ts';
import { invoiceLines, invoices, voidedNumbers } from '../server/src/sales/records.ts';
import { addArticle, stockOf } from '../server/src/testing/arrange.ts';
import { openShop } from '../server/src/testing/testShop.ts';
import { clearOutbox, makeBill } from './faults/cashier.ts';
import { hostileNetwork, seededRandom, type HostileNetwork } from './faults/hostileNetwork.ts';
import { counterPage } from './support/counterPage.ts';
import { expect, test as journey } from './support/journey.ts';

const BILLS = Number(process.env.MIRVO_FAULT_BILLS ?? 24);
const SEED = Number(process.env.MIRVO_FAULT_SEED ?? 1);
/** Bills that each window makes before the network calms down and the owner looks at the offline bills. */
const ROUND = 6;
const OPENING_STOCK = 5000;

const test = journey.extend<{ network: HostileNetwork }>({
  network: async ({ server }, provide) => {
    const network = await hostileNetwork(join(server.dataFolder, 'killable'), seededRandom(SEED));
    await provide(network);
    await network.stop();
  },
  baseURL: ({ network }, provide) => provide(network.url),
  shop: async ({ network }, provide) =>
    provide(await openShop(network.url, network.code, { settings: { autoLockMinutes: 0 } })),
});

// As installed, so that a window can be reloaded while the server is down.
test.use({ serviceWorkers: 'allow' });

function readBooks(file: string, shopId: string) {
  const shop = { db: new Database(file), id: shopId };
  const books = shop.db.transaction(() => ({
    booked: invoices.list(shop),
    voided: voidedNumbers.list(shop),
    pairsSold: invoiceLines.sum(shop, 'qty'),
    moneyTaken: dayBook.sum(shop, 'amount'),
  }));
  shop.db.close();
  return books;
}

const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);

test(`no bill of ${BILLS} is lost or doubled, whatever fails`, async ({
  page,
  context,
  open,
  shop,
  server,
  network,
}) => {
  test.setTimeout(120_000 + BILLS * 5000);
  const shoe = await addArticle(shop, { stock: OPENING_STOCK, mrp: 1299_50 });
  const pairs = ['7', '8', '9'].map((size) => shoe.pair(size));
  await context.route(/\/api\/sales\/(invoices|next-number|void-number)$/, network.carry);
  await open('/billing/new');
  await counterPage(page).readyForOffline();
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  const windows = [page, await context.newPage()];
  await windows[1]?.goto('/#/billing/new');

  const made: { id: string; number: string | null }[] = [];
  const removed: string[] = [];
  const random = seededRandom(SEED + 1);
  let started = 0;
  async function work(window: Page) {
    for (let count = 0; count < ROUND && started++ < BILLS; count++) {
      const codes = pairs.slice(Math.floor(random() * pairs.length)).map((pair) => pair.barcode);
      const reloadAfterMs = started % 10 === 0 ? random() * 60 : null;
      if (reloadAfterMs !== null) network.counts.reloads = (network.counts.reloads ?? 0) + 1;
      made.push(await makeBill(window, codes, reloadAfterMs));
    }
  }
  while (made.length < BILLS) {
    network.storm.on = true;
    await Promise.all(windows.map(work));
    await network.calm();
    removed.push(...(await clearOutbox(page)));
  }

  const stock = await Promise.all(pairs.map((pair) => stockOf(shop, pair)));
  await network.stop();
  const { booked, voided, pairsSold, moneyTaken } = readBooks(
    join(server.dataFolder, 'killable/mirvo.sqlite'),
    shop.id,
  );
  const outcomes = made.map(({ id, number }) => {
    const invoice = booked.find((one) => one.id === id);
    if (!invoice) return removed.includes(number ?? '') ? 'refused' : `lost: ${number}`;
    return invoice.number === (number ?? invoice.number) ? 'booked' : `renumbered: ${number} is ${invoice.number}`;
  });
  const refused = outcomes.filter((outcome) => outcome === 'refused').length;
  const offline = booked.filter((invoice) => invoice.offline).length;
  process.stdout.write(
    `${JSON.stringify({ bills: BILLS, booked: booked.length, offline, refused, ...network.counts })}\n`,
  );

  expect(outcomes.filter((outcome) => outcome.includes(':'))).toEqual([]);
  expect(booked).toHaveLength(BILLS - refused);
  const serials = [...booked, ...voided].map(({ serial }) => serial).toSorted((a, b) => a - b);
  expect(serials).toEqual(serials.map((_, index) => index + 1));
  expect(sum(stock.map((left) => OPENING_STOCK - left))).toBe(pairsSold);
  expect(moneyTaken).toBe(sum(booked.map(({ total }) => total)));
});
