/*
 * Tests offline lookups and the device's stock count through pages opened by `testCounter`. Each
 * test hands it the server's rows, waits for a ready page, then scans or sells there.
 * `faults.store` lets a test watch the store or make it fail.
 */
import { expect, test, vi } from 'vitest';
import { testCounter } from './testCounter.ts';

function row(variantId: string, articleNo: string, name: string, barcode: string, more: object = {}) {
  return { variantId, articleId: articleNo, articleNo, name, barcode, stockQty: 5, cost: 0, ...more };
}

/**
 * The second derby's barcode is the sandal's article number, so a scan of `s20` shows which of the
 * two is tried first.
 */
const VARIANTS = [
  row('derby-7', 'D10', 'Derby Formal 20', 'm0001', { altBarcodes: ['8901234'], oldMrpQty: 1, seconds: 5 }),
  row('derby-8', 'D10', 'Derby Formal 20', 'S20', { stockQty: 0 }),
  row('sandal-6', 'S20', 'Formal Sandal 20', 'M0003', { stockQty: 1 }),
];

test('a scan is answered by barcode, then by article number, then by a part of either', async () => {
  const { faults, readyPage } = testCounter(VARIANTS);
  const page = await readyPage();
  // Set only once the page is ready, so that the loading before it isn't counted.
  faults.store = vi.fn();
  const derby = { kind: 'ARTICLE', articleNo: 'D10', variants: [{ stock: 5 }, { stock: 0 }] };
  // `formal  10` finds its words in different fields, the name and D10. ` formal ` fits both
  // articles, so the typed text becomes the title over all three pairs.
  const answers = {
    ' M0001 ': { kind: 'VARIANT', variant: { variantId: 'derby-7' } },
    '8901234': { kind: 'VARIANT', variant: { variantId: 'derby-7' } },
    '008901234': { kind: 'VARIANT', variant: { variantId: 'derby-7' } },
    s20: { kind: 'VARIANT', variant: { variantId: 'derby-8' } },
    d10: derby,
    erby: derby,
    d1: derby,
    'formal  10': derby,
    ' formal ': { articleNo: 'formal', variants: [{}, {}, { articleNo: 'S20' }] },
  };
  for (const [code, answer] of Object.entries(answers)) expect(await page.findOfflineItem(code)).toMatchObject(answer);
  // A gun may have read it in part.
  await expect(page.findOfflineItem(' 20 ')).rejects.toMatchObject({
    code: 'OFFLINE_ITEM_UNKNOWN',
    details: { code: '20' },
  });
  // On the desktop every read of the store parses the whole catalogue.
  expect(faults.store).not.toHaveBeenCalled();

  // The catalogue is kept by scope, and this one has none.
  page.signIn('other');
  await expect(page.findOfflineItem('M0001')).rejects.toMatchObject({ code: 'OFFLINE_NO_DATA' });
});

test("a bill lowers the stock once, by all of its good pairs, until the next refresh, and doesn't depend on that", async () => {
  const { faults, openPage, readyPage } = testCounter(VARIANTS);
  const page = await readyPage();
  const lines = [
    { variantId: 'derby-7', qty: 2 },
    { variantId: 'derby-7', qty: 1, oldMrp: true },
    { variantId: 'derby-7', qty: 4, bucket: 'SECONDS' as const },
    { variantId: 'sandal-6', qty: 2 },
  ];
  await page.sellOffline('a', lines);
  // The same id again must take nothing more off.
  await page.sellOffline('a', lines);
  // Good pairs sold are 2 + 1, so 5 - 3 leaves 2. The one old sticker is gone, and seconds are 5 -
  // 4 = 1.
  expect(await page.findOfflineItem('M0001')).toMatchObject({ variant: { stock: 2, oldMrpQty: 0, seconds: 1 } });
  const reopened = await openPage();
  expect(await reopened.findOfflineItem('D10')).toMatchObject({ variants: [{ stock: 2 }, { stock: 0 }] });
  // Two were sold of a stock of 1, and the result stops at 0.
  expect(await reopened.findOfflineItem('M0003')).toMatchObject({ variant: { stock: 0 } });

  // A refresh brings the server's stock and empties the count of sold pairs.
  await page.refreshOfflineData();
  expect(await page.findOfflineItem('M0001')).toMatchObject({ variant: { stock: 5, oldMrpQty: 1, seconds: 5 } });

  // Only the snapshots fail here, and the bill must still get its number.
  faults.store = (_, key) => (key.includes('snap.') ? 'fail' : undefined);
  expect((await page.sellOffline('b', lines)).serial).toBe(2);
});

test('every row of a large catalogue comes back as the server sent it', async () => {
  // The 150 article numbers recur, so the 4 pairs of each lie far apart. Some rows lack `hsn` or
  // have a cost of 0.
  const sent = Array.from({ length: 600 }, (_, n) =>
    row(`pair-${n}`, `A${n % 150}`, 'Derby', `B${n}`, {
      size: `${n % 7}`,
      cost: n % 4,
      ...(n % 9 ? { hsn: '6403' } : {}),
    }),
  );
  const page = await testCounter(sent).readyPage();
  for (const { stockQty, cost, ...facts } of sent) {
    // A cost of 0 is left out of the answer, and `toStrictEqual` would also object to a key that
    // is present but undefined.
    const variant = { ...facts, stock: stockQty, ...(cost ? { cost } : {}) };
    expect(await page.findOfflineItem(facts.barcode)).toStrictEqual({ kind: 'VARIANT', variant });
  }
});
