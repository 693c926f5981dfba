/*
 * Drives the offline outbox through simulated counter pages and checks that bills reach the server
 * once, in order and under the numbers they were given. Each test builds its own counter, opens
 * pages on it, sells online or offline, and injects trouble through `faults.request` and
 * `faults.store`, where undefined means no fault. The result is read from `books`, where a bill's
 * position plus one is its serial, and from the page's outbox. Pages opened on one counter share
 * its store and books, so opening another stands for a restart. The last two tests replace fixed
 * stories by random sequences of steps and faults.
 */
import * as fc from 'fast-check';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { outboxOrder, type OutboxEntry } from './outboxEntry.ts';
import { testCounter } from './testCounter.ts';

// Only `Date` is faked, so timeouts still run by themselves. The chosen moment is 15:30 in India
// on the last day of financial year 26-27, which lets a test cross into the next year by moving
// the clock eight and a half hours.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-31T10:00:00Z') }));
afterEach(() => void vi.useRealTimers());

const statuses = (outbox: OutboxEntry[]) => outbox.map(({ id, status }) => `${id} ${status}`);

/** Holds back the answers to one path until `release` is called. */
function holdAnswers(counter: ReturnType<typeof testCounter>, heldPath: string) {
  // `asked` tells a test that the request is really under way, so that what it does next falls
  // between request and answer.
  const asked = Promise.withResolvers<void>();
  const released = Promise.withResolvers<void>();
  counter.faults.request = (path) => {
    if (path !== heldPath) return undefined;
    asked.resolve();
    // The promise resolves to undefined, so after the wait the request goes on without a fault.
    // Once released it stays resolved, and later requests to the same path pass straight through.
    return released.promise;
  };
  return { asked: asked.promise, release: () => released.resolve() };
}

describe('numbering', () => {
  test('continues the online series, once for each id, and keeps the token out of the store', async () => {
    const counter = testCounter();
    const page = await counter.readyPage();
    await page.sell('online');
    // All three start together, yet the write queue runs the outbox jobs one by one. The second
    // 'a' finds the entry already stored and gets it back instead of drawing a third number.
    const [a, b, again] = await Promise.all(['a', 'b', 'a'].map((id) => page.sellOffline(id)));

    expect([a?.number, b?.number]).toEqual(['MF/C1/26-27/0002', 'MF/C1/26-27/0003']);
    expect(again).toEqual({ ...a, untold: false });
    expect(a?.body).toMatchObject({ id: 'a', date: '2027-03-31', proposedSerial: 2, expectTotal: 99900 });
    expect(a?.print?.opts.logoUrl).toBe('http://shop/api/uploads/logo.png');
    // 2 and 3 still wait in the shared store. Drawing does not move the counter, so the new page
    // reaches 4 only because it takes the waiting entries into account.
    expect((await (await counter.openPage()).sellOffline('c')).serial).toBe(4);
  });

  test('continues the online series also after a page that had no offline data yet', async () => {
    const { openPage } = testCounter();
    await (await openPage()).sell('online');
    expect((await (await openPage()).sellOffline('a')).serial).toBe(2);
  });

  test('stops without offline data and in a new financial year', async () => {
    const page = await testCounter().openPage();
    await expect(page.sellOffline('a')).rejects.toMatchObject({ code: 'OFFLINE_NO_DATA' });
    await page.refreshOfflineData();
    // 18:30 UTC is midnight in India, the first moment of 1 April 2027. The data fetched a moment
    // ago belongs to 26-27 and cannot number a bill of 27-28.
    vi.setSystemTime(new Date('2027-03-31T18:30:00Z'));
    await expect(page.sellOffline('a')).rejects.toMatchObject({ code: 'OFFLINE_NEW_FY' });
    expect(await page.readOutbox()).toEqual([]);
  });

  test.each(['get', 'put'])('a failed %s of the outbox loses no bill and uses no number', async (failing) => {
    const { faults, readyPage } = testCounter();
    const page = await readyPage();
    await page.sellOffline('a');
    // The two cases break the job at different points: a failed get stops it before a number is
    // drawn, a failed put after 'b' has drawn 2. Since only a stored entry guards a number, 'c'
    // gets 2 in both.
    faults.store = (call, key) => (call === failing && key.endsWith('outbox') ? 'fail' : undefined);
    await expect(page.sellOffline('b')).rejects.toThrow();

    faults.store = () => undefined;
    await page.sellOffline('c');
    expect((await page.readOutbox()).map(({ id, serial }) => `${id} ${serial}`)).toEqual(['a 1', 'c 2']);
  });

  test('an online bill takes no number that waits in a store which cannot be read after a start', async () => {
    const { books, faults, openPage, readyPage } = testCounter();
    await (await readyPage()).sellOffline('a');
    const page = await openPage();
    faults.store = (call) => (call === 'get' ? 'fail' : undefined);
    // If this sale went ahead, 'b' could take the number already given to 'a', which the page
    // cannot see. Refusing keeps the books in order: once reads work, 'a' goes out first and 'b'
    // follows.
    await expect(page.sell('b')).rejects.toMatchObject({ code: 'OFFLINE_NOT_STORED' });
    faults.store = () => undefined;
    await page.sell('b');
    expect(books).toEqual(['a', 'b']);

    // The same failure again, but now nothing waits, so the online sale must go through.
    faults.store = (call) => (call === 'get' ? 'fail' : undefined);
    await (await openPage()).sell('c');
    expect(books).toEqual(['a', 'b', 'c']);
  });

  test('an online bill that a full disk cannot take goes out after those that wait', async () => {
    const counter = testCounter();
    const page = await counter.readyPage();
    const waiting = Array.from({ length: 21 }, (_, i) => `waiting ${i}`);
    for (const id of waiting) await page.sellOffline(id);
    const { release } = holdAnswers(counter, '/sales/invoices');
    // Reads pass. The first other store call fails, removes this fault and lets the held invoices
    // go, so the failed write falls while the waiting bills are still on their way.
    counter.faults.store = (call) => {
      if (call === 'get') return undefined;
      counter.faults.store = () => undefined;
      release();
      return 'fail';
    };
    await page.sell('next');
    expect(counter.books).toEqual([...waiting, 'next']);
  });

  // The last column is the serial that 'z' must get. Voiding 'a' uses up 1, which leaves 2;
  // drawing 'b' as well and voiding both uses up 1 and 2, which leaves 3. The late answer must not
  // pull the counter back below that.
  test.each([
    ['voided', (page: Page) => page.discardOutboxEntry('a', 'mistake'), 2],
    ['drawn and voided', (page: Page) => page.sellOffline('b').then(() => discardAll(page)), 3],
  ])('a slow next-number answer does not free a number that was %s meanwhile', async (_, meanwhile, next) => {
    const counter = testCounter();
    const page = await counter.readyPage();
    await page.sellOffline('a');
    const answers = holdAnswers(counter, '/sales/next-number');
    const refresh = page.refreshOfflineData();
    await answers.asked;
    await meanwhile(page);
    answers.release();
    await refresh;
    expect((await page.sellOffline('z')).serial).toBe(next);
  });

  test.each([
    ['keeps its number', true, 2],
    ['frees it again when it is refused', false, 1],
  ])('a bill on its way %s, whatever a refresh hears meanwhile', async (_, isBooked, next) => {
    const counter = testCounter();
    const page = await counter.readyPage();
    // Imported after the page was opened, because opening loads the modules anew. `saveUnderClaim`
    // tests with `instanceof`, which an `ApiError` from an earlier load of the module would not
    // pass.
    const { ApiError } = await import('#platform/apiError.ts');
    const { promise, resolve, reject } = Promise.withResolvers<void>();
    counter.faults.request = (path) => (path === '/sales/invoices' ? promise : undefined);
    const saving = page.sell('a').catch(() => null);
    await vi.waitFor(() => expect(counter.books).toEqual(['a']));
    // Takes the booking back before the refresh, so the server reports 1 as free while the save
    // still has no answer.
    if (!isBooked) counter.books.pop();
    await page.refreshOfflineData();
    // An answer confirms number 1, so 'b' gets 2. A 409 lies between 400 and 499 and counts as a
    // refusal, which drops the new claim and frees 1 for 'b'.
    if (isBooked) resolve();
    else reject(new ApiError('TOTAL_MISMATCH', 409));
    await saving;
    expect((await page.sellOffline('b')).serial).toBe(next);
  });

  test('a number drawn for a bill that the server already held is voided, so that later bills go through', async () => {
    const { books, readyPage } = testCounter();
    // The server holds 'a' as 1 before the page fetches its data, so the device draws 2 for 'a'
    // and 3 for 'b'. Sending 'a' leaves 2 unused, and unless it is voided the server would see a
    // gap before 3.
    books.push('a');
    const page = await readyPage();
    await page.sellOffline('a');
    await page.sellOffline('b');
    expect(await page.syncOutbox()).toEqual({ synced: 2, failed: 0 });
    expect(books).toEqual(['a', 'void', 'b']);
  });

  test('follows the server back when it was restored from a backup', async () => {
    const counter = testCounter();
    counter.books.push('x', 'y');
    await counter.readyPage();
    counter.books.pop();
    // The first page heard that 3 was next, and after the loss of 'y' the server says 2. No entry
    // or claim stands in the way, so the counter may go down.
    expect((await (await counter.readyPage()).sellOffline('a')).serial).toBe(2);
  });
});

type Page = Awaited<ReturnType<ReturnType<typeof testCounter>['openPage']>>;

async function discardAll(page: Page): Promise<void> {
  // Goes through the list as it was read once, so entries that leave the outbox meanwhile do not
  // disturb the loop.
  for (const { id } of await page.readOutbox()) await page.discardOutboxEntry(id, 'mistake');
}

describe('sending', () => {
  test('goes by financial year, then by serial', () => {
    const entry = (date: string, serial: number) => ({ kind: 'INVOICE', date, serial }) as OutboxEntry;
    const outbox = [entry('2026-04-01', 10), entry('2026-03-31', 41), entry('2026-04-01', 9)];
    // 31 March 2026 belongs to the year before, so 41 goes ahead of 9 and 10. Within a year
    // serials compare as numbers; as text, 10 would come before 9.
    expect(outbox.toSorted(outboxOrder).map(({ serial }) => serial)).toEqual([41, 9, 10]);
  });

  test('a refused bill holds back later ones, and new online saves, until it is retried', async () => {
    const { books, faults, readyPage } = testCounter();
    const page = await readyPage();
    for (const id of ['a', 'b', 'c']) await page.sellOffline(id);
    faults.request = (_, { id }) => (id === 'b' ? { refuse: 'STOCK_SHORT' } : undefined);
    expect(await page.syncOutbox()).toEqual({ synced: 1, failed: 1 });
    expect(page.offlineState.getState().outbox).toMatchObject([
      { id: 'b', status: 'FAILED', error: 'STOCK_SHORT', errorDetails: { available: 0 } },
      { id: 'c', status: 'PENDING' },
    ]);

    faults.request = () => undefined;
    // Removing the cause is not enough: 'b' is FAILED without being `unclear`, so a normal pass
    // leaves it alone and 'c' behind it. The retry sends both, hence `synced: 2`.
    expect(await page.sendWaitingBills()).toBe(false);
    expect(await page.retryOutboxEntry('b')).toEqual({ synced: 2, failed: 0 });
    expect(await page.sendWaitingBills()).toBe(true);
    expect(books).toEqual(['a', 'b', 'c']);
  });

  test.each([true, false])('what a server may not know goes out only if it does: %s', async (knows) => {
    const { own, faults, readyPage, openPage } = testCounter();
    own.server = knows;
    await (await readyPage()).sellOffline('a');
    const sent: object[] = [];
    // `push` returns a length, which would be taken for a fault; `void` turns it into undefined.
    faults.request = (_path, body) => void sent.push(body);
    await (await openPage()).syncOutbox();
    expect(sent).toMatchObject([{ id: 'a', proposedSerial: 1, expectTotal: 99900 }]);
    expect(['prefix', 'soldAt'].map((member) => member in (sent[0] ?? {}))).toEqual([knows, knows]);
  });

  test('a server error holds bills back only until the next pass', async () => {
    const { books, faults, readyPage } = testCounter();
    const page = await readyPage();
    for (const id of ['a', 'b']) await page.sellOffline(id);
    faults.request = () => ({ refuse: 'SERVER_ERROR', status: 500 });
    expect(await page.syncOutbox()).toEqual({ synced: 0, failed: 1 });
    expect(statuses(await page.readOutbox())).toEqual(['a FAILED', 'b PENDING']);
    faults.request = () => undefined;
    // No retry is needed here, unlike after STOCK_SHORT: a server error marks the entry `unclear`,
    // and `isToSend` lets such a FAILED entry out again.
    expect(await page.sendWaitingBills()).toBe(true);
    expect(books).toEqual(['a', 'b']);
  });

  test('a bill leaves by discarding only when its number is accounted for', async () => {
    const { books, faults, readyPage } = testCounter();
    const page = await readyPage();
    await page.sellOffline('a');
    faults.request = () => 'lose answer';
    await expect(page.discardOutboxEntry('a', 'mistake')).rejects.toMatchObject({ code: 'TIMEOUT' });
    // After a timeout nobody knows whether the number was voided, so the entry has to stay and
    // keep guarding it. Discarding again must not use up a second number, which is why the books
    // end with a single void.
    expect(statuses(await page.readOutbox())).toEqual(['a PENDING']);

    faults.request = () => undefined;
    await page.discardOutboxEntry('a', 'mistake');
    expect(await page.readOutbox()).toEqual([]);
    expect(books).toEqual(['void']);
  });

  test('a slow send does not hold up billing, and an online save waits for it', async () => {
    const counter = testCounter();
    const page = await counter.readyPage();
    await page.sellOffline('a');
    const answers = holdAnswers(counter, '/sales/invoices');
    const pass = page.syncOutbox();
    await answers.asked;
    await page.sellOffline('b');
    // A pass is already running, so this call returns at once with nothing counted. The running
    // pass picks up 'b' too, and its own count comes to 2.
    expect(await page.syncOutbox()).toEqual({ synced: 0, failed: 0 });
    const clear = page.sendWaitingBills();
    answers.release();
    expect([await pass, await clear]).toEqual([{ synced: 2, failed: 0 }, true]);
    expect(page.offlineState.getState().syncing).toBe(false);
  });

  test('a bill that the next person at the counter may not send goes out when its cashier is back', async () => {
    const counter = testCounter();
    const page = await counter.readyPage();
    await page.sellOffline('a');
    counter.faults.request = (path) => (path === '/sales/invoices' ? { refuse: 'FORBIDDEN', status: 403 } : undefined);
    page.signIn('shop', 'stock keeper');
    expect(await page.syncOutbox()).toEqual({ synced: 0, failed: 1 });
    counter.faults.request = () => undefined;
    page.signIn('shop');
    // The entry failed under the other role, yet it goes out without a retry, because a right that
    // the sender lacks says nothing against the bill.
    expect(await page.syncOutbox()).toEqual({ synced: 1, failed: 0 });
  });

  test("a change of shop in the middle of a pass keeps each shop's bills and numbers apart", async () => {
    const counter = testCounter();
    const page = await counter.readyPage();
    await page.sellOffline('a');
    await page.sellOffline('b');
    const answers = holdAnswers(counter, '/sales/invoices');
    const pass = page.syncOutbox();
    await answers.asked;
    page.signIn('other');
    answers.release();
    await pass;
    // `splice(0)` returns the books and empties them, so the other shop starts at serial 1. Only
    // 'a' was sent: the pass must not go on with 'b' under the new sign-in.
    expect(counter.books.splice(0)).toEqual(['a']);

    expect(await page.readOfflineCatalogue()).toBeNull();
    await page.refreshOfflineData();
    expect((await page.sellOffline('first')).serial).toBe(1);
    page.signIn('shop');
    // The answer for 'a' came after the change of shop and was still settled in the outbox it
    // belongs to.
    expect(statuses(await page.readOutbox())).toEqual(['b PENDING']);
  });

  test('the watcher sends and refreshes only while the server is healthy', async () => {
    const counter = testCounter();
    await (await counter.readyPage()).sellOffline('a');
    vi.setSystemTime(Date.now() + 301_000);
    const page = await counter.openPage();
    let status = 503;
    // Reads `status` at each call, so changing the variable later is enough to make the server
    // healthy.
    vi.stubGlobal('fetch', async () => new Response(null, { status }));
    const stop = page.watchConnection();
    await vi.waitFor(() => expect(page.offlineState.getState()).toMatchObject({ online: false, outbox: [{}] }));
    const { lastSnapshot } = page.offlineState.getState();
    expect(counter.books).toEqual([]);

    // The first request over the new connection still fails.
    window.dispatchEvent(new Event('online'));
    status = 200;
    // Waits longer than the default second, since recovery takes a further health check after the
    // failed one.
    await vi.waitFor(() => expect(page.offlineState.getState().lastSnapshot).not.toBe(lastSnapshot), 4000);
    expect(page.offlineState.getState()).toMatchObject({ online: true, outbox: [] });
    stop();
  });
});

describe('a bill that went out', () => {
  test('is told of in the end, when its page went away before the answer', async () => {
    const counter = testCounter();
    const page = await counter.readyPage();
    counter.faults.request = (path) => (path === '/sales/invoices' ? 'lose answer' : undefined);
    await page.sell('a', { told: false });
    counter.faults.request = () => undefined;

    const reloaded = await counter.openPage();
    // The server booked the bill but its answer was lost, so the stored entry is what lets the
    // reloaded page find it.
    expect(await reloaded.findOutAbout('a')).toMatchObject({ id: 'a', status: 'BOOKED', serial: 1 });
    expect(await reloaded.sendWaitingBills()).toBe(true);
    const [entry] = await reloaded.readOutbox();
    // Number and total match the BOOKED entry, so `noteToldOf` removes it even though it is told
    // of as `offline`.
    await reloaded.noteToldOf('a', { number: entry?.number ?? '', total: entry?.amount, offline: true });
    expect([await reloaded.readOutbox(), await reloaded.findOutAbout('a')]).toEqual([[], null]);
  });

  test('stays on the list when the server books it under another number than the one on screen', async () => {
    const counter = testCounter();
    const page = await counter.readyPage();
    const { number, amount: total } = await page.sellOffline('a');
    counter.books.push('of another device', 'a');
    await page.syncOutbox();
    // As the done dialog does once more when the counter is unlocked.
    await page.noteToldOf('a', { number, total, offline: true });
    // The screen showed serial 1, but the server holds 'a' as 2. The numbers differ, so the entry
    // remains until somebody is shown the real one.
    expect(await page.readOutbox()).toMatchObject([{ id: 'a', status: 'BOOKED', serial: 2 }]);
  });

  test('is found even while it waits for another one to be saved', async () => {
    const counter = testCounter();
    const page = await counter.readyPage();
    const answers = holdAnswers(counter, '/sales/invoices');
    const saves = [page.sell('a')];
    await answers.asked;
    saves.push(page.sell('b', { told: false }));
    // Asked before the answer to 'a' is released, while 'b' is still queued. Finding nothing here
    // would make a bill that is about to be saved look lost.
    const found = page.findOutAbout('b');
    answers.release();
    expect(await found).toMatchObject({ id: 'b' });
    await Promise.all(saves);
  });

  test('may be saved afresh once the server has refused it', async () => {
    const counter = testCounter();
    const page = await counter.readyPage();
    counter.faults.request = (path) => (path === '/sales/invoices' ? 'fail' : undefined);
    await page.sell('a', { told: false });
    counter.faults.request = (path) => (path === '/sales/invoices' ? { refuse: 'STOCK_SHORT' } : undefined);
    await expect(page.findOutAbout('a')).rejects.toMatchObject({ code: 'STOCK_SHORT' });
    await expect(page.sell('a')).rejects.toMatchObject({ code: 'STOCK_SHORT' });
    counter.faults.request = () => undefined;
    await page.sell('a');
    // The first attempt had used number 1. It is voided after the refusal, and the bill saved
    // afresh is booked as 2.
    expect([counter.books, await page.readOutbox()]).toEqual([['void', 'a'], []]);
  });

  test('keeps what it went out with, and is not removed while the server holds it', async () => {
    const counter = testCounter();
    const page = await counter.readyPage();
    const first = await page.sellOffline('a', [{ variantId: 'first', qty: 1 }]);
    // The second sale has other contents, but the id is known, so the stored entry comes back
    // unchanged with `earlier: true`.
    expect(await page.sell('a', { online: false })).toEqual({ entry: { ...first, untold: false }, earlier: true });

    counter.books.push('a');
    // Voiding would cancel a bill that the server holds. The answer is false, and the entry turns
    // BOOKED instead of leaving.
    expect(await page.discardOutboxEntry('a', 'mistake')).toBe(false);
    expect(statuses(await page.readOutbox())).toEqual(['a BOOKED']);
    expect(counter.books).toEqual(['a']);
  });
});

test('whatever becomes of screens and answers, the books hold the bills that somebody is told of, and no others', async () => {
  const step = fc.record({
    fault: fc.constantFrom(undefined, 'fail' as const, 'lose answer' as const, { refuse: 'STOCK_SHORT' }),
    online: fc.boolean(),
    /** Else the screen was closed, and only the list of offline bills is left to tell of it. */
    told: fc.boolean(),
  });
  const property = fc.asyncProperty(fc.array(step, { minLength: 8 }), async (steps) => {
    const { books, faults, readyPage } = testCounter();
    const page = await readyPage();
    const confirmed = new Map<string, number>();
    for (const [turn, { fault, ...how }] of steps.entries()) {
      const id = `bill ${turn}`;
      // Only a bill's own first request is refused: a later refusal needs the owner.
      faults.request = (path, body) =>
        path === '/sales/invoices' && (typeof fault !== 'object' || body.id === id) ? fault : undefined;
      const outcome = await page.sell(id, how).catch(() => null);
      if (outcome && how.told)
        confirmed.set(id, 'answer' in outcome ? outcome.answer.invoice.serial : outcome.entry.serial);
    }
    faults.request = () => undefined;
    expect(await page.sendWaitingBills()).toBe(true);
    // Bills whose screen was closed are confirmed by the list itself. This must come after the
    // last sending, when the entries carry their final serials.
    for (const { id, serial } of await page.readOutbox()) confirmed.set(id, serial);
    // Compares in both directions: a confirmed bill that is absent, one that nobody was told of, a
    // void or a shifted serial each make the maps differ.
    expect(new Map(books.map((id, at) => [id, at + 1]))).toEqual(confirmed);
  });
  await fc.assert(property, { numRuns: 60 });
}, 300_000);

test('whatever fails and whenever, each confirmed bill is booked once under its printed number', async () => {
  const step = fc.constantFrom('sell', 'sell', 'sell', 'sync', 'refresh', 'restart');
  const requestFault = fc.constantFrom(undefined, undefined, 'fail' as const, 'lose answer' as const);
  // One roll in the eight possible values fails, so long runs of store calls can still succeed.
  const storeFault = fc.nat(7).map((roll) => (roll === 0 ? ('fail' as const) : undefined));
  const faultLists = [fc.array(requestFault, { size: 'medium' }), fc.array(storeFault, { size: 'large' })] as const;

  const property = fc.asyncProperty(fc.array(step, { minLength: 8 }), ...faultLists, async (steps, network, store) => {
    const { books, faults, openPage, readyPage } = testCounter();
    let page = await readyPage();
    const printed = new Map<string, number>();
    const background: Promise<unknown>[] = [];
    const settle = () => Promise.allSettled(background);
    // Whichever request comes next takes the next fault off the list, and an empty list gives
    // undefined. Both lists are connected after `readyPage`, so the start itself is undisturbed.
    faults.request = () => network.pop();
    faults.store = () => store.pop();

    for (const [turn, name] of steps.entries()) {
      // Not awaited, so that passes and refreshes overlap with the sales that follow. Their errors
      // are expected and must not end the run.
      if (name === 'sync') background.push(page.syncOutbox().catch(() => null));
      if (name === 'refresh') background.push(page.refreshOfflineData().catch(() => null));
      // Lets the old page's work finish first, so that two pages do not write to the same store at
      // once.
      if (name === 'restart') page = await settle().then(openPage);
      if (name === 'sell') {
        const entry = await page.sellOffline(`bill ${turn}`).catch(() => null);
        // Only a sale that returned an entry counts as printed. One that threw must not turn up in
        // the books.
        if (entry) printed.set(entry.id, entry.serial);
      }
    }
    await settle();
    // Empties the lists that the faults are popped from, which ends all trouble before the final
    // sending.
    network.length = store.length = 0;
    expect(await page.sendWaitingBills()).toBe(true);
    expect(new Map(books.map((id, at) => [id, at + 1]))).toEqual(printed);
  });
  await fc.assert(property, { numRuns: 40 });
  // Each restart loads the page's modules anew, which takes a busy machine its time.
}, 300_000);
