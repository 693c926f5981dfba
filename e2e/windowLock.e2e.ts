import { fileURLToPath } from 'node:url';
import { expect, test, type BrowserContext, type Page } from '@playwright/test';
import { build } from 'vite';

// The lock that keeps two windows from writing the outbox at once, tried by itself in a real browser.

declare const lock: { withWindowLock<T>(name: string, job: () => Promise<T>): Promise<T> };
declare const countVisit: (step: 1 | -1) => Promise<void>;

async function bundleLock(): Promise<string> {
  const entry = fileURLToPath(new URL('../web/src/platform/windowLock.ts', import.meta.url));
  const result = await build({
    configFile: false,
    logLevel: 'silent',
    build: { write: false, lib: { entry, formats: ['iife'], name: 'lock' } },
  });
  const [bundle] = [result].flat();
  return bundle && 'output' in bundle ? bundle.output[0].code : '';
}

async function serveLock(context: BrowserContext, address: string, before = ''): Promise<void> {
  const body = `<script>${before}${await bundleLock()}</script>`;
  await context.route(address, (route) => route.fulfill({ contentType: 'text/html', body }));
}

async function openWindow(context: BrowserContext, address: string): Promise<Page> {
  const page = await context.newPage();
  await page.goto(address);
  return page;
}

const SHOPS = [
  { way: 'Web Locks', address: 'https://shop.test/', before: '' },
  { way: 'a database, on a plain-http address', address: 'http://shop.test/', before: '' },
  { way: 'local storage, without a database', address: 'http://shop.test/', before: 'indexedDB.open = null;' },
];

for (const { way, address, before } of SHOPS) {
  test(`windows take turns through ${way}, and a closed one holds nobody up`, async ({ context }) => {
    await serveLock(context, address, before);
    let inside = 0;
    let mostInside = 0;
    await context.exposeFunction('countVisit', (step: number) => (mostInside = Math.max(mostInside, (inside += step))));
    const windows = await Promise.all([1, 2, 3].map(() => openWindow(context, address)));

    const takeTurns = async () => {
      for (let turn = 0; turn < 8; turn++) {
        await lock.withWindowLock('test', () => countVisit(1).then(() => countVisit(-1)));
      }
    };
    await Promise.all(windows.map((page) => page.evaluate(takeTurns)));
    expect(mostInside).toBe(1);

    const holder = await openWindow(context, address);
    await holder.evaluate(
      () => new Promise<void>((held) => void lock.withWindowLock('test', () => new Promise(() => held()))),
    );
    const waiting = windows[0]?.evaluate(() => lock.withWindowLock('test', async () => 'my turn'));
    await holder.close();
    expect(await waiting).toBe('my turn');
  });
}

test('a turn that comes just while the page opens another window is not lost', async ({ context }) => {
  const address = 'https://shop.test/';
  await serveLock(context, address);
  const page = await openWindow(context, address);
  const turns = await page.evaluate(async () => {
    const taken: number[] = [];
    for (let turn = 0; turn < 5; turn++) {
      const taking = lock.withWindowLock('test', async () => void taken.push(turn));
      window.open('about:blank')?.close();
      await taking;
    }
    return taken;
  });
  expect(turns).toEqual([0, 1, 2, 3, 4]);
});
