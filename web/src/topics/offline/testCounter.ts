/*
 * Builds a till in memory for tests: a map stands for the desktop's disk, a list of serials for
 * the server's books, and replaceable functions make either fail. Each openPage loads the offline
 * modules anew over these, with transport and bill printing mocked, signs a cashier in and returns
 * the modules' functions beside helpers that sell. A request reaches the mocked transmit, which
 * asks for a fault and then lets the books answer. Disk, books and faults outlive a page, so
 * opening another acts as a reload or a second window.
 */
import type { BillPrintRecord } from '@mirvo/domain/api/billPrint.ts';
import type { SaveInvoiceRequest } from '@mirvo/domain/api/sales.ts';
import type { Staff } from '@mirvo/domain/api/staff.ts';
import { financialYearOf, todayIst } from '@mirvo/domain/dates.ts';
import { composeBillNumber } from '@mirvo/domain/numbering.ts';
import { vi } from 'vitest';
import { deviceStorage } from '#platform/storage.ts';
import type { ApiRequest } from '#platform/transport.ts';

interface Posted {
  id?: string;
  serial?: number;
  proposedSerial?: number;
}

/** What a test may do to one request or one call of the store. */
type Fault = 'fail' | 'lose answer' | { refuse: string; status?: number } | Promise<unknown> | undefined;

const LOGO = 'http://shop/api/uploads/logo.png?access_token=secret';

/**
 * A counter for tests: the real offline engine and HTTP client, between a desktop store and a server that can both
 * be made to fail. The server keeps the numbering rules and nothing else.
 */
export function testCounter(variants: object[] = []) {
  deviceStorage.clear();
  // Keyed by the key alone, whatever store is named, so two stores must not share a key.
  const disk = new Map<string, unknown>();
  /** What holds each serial, from 1: a bill's id or "void". */
  const books: string[] = [];
  // Tests assign their own functions here. They are looked up at each call, so a change also
  // reaches pages already open. Any truthy result from `store` makes that call throw, even a
  // promise, which is not awaited.
  const faults = {
    request: (_path: string, _body: Posted): Fault => undefined,
    store: (_call: 'get' | 'put', _key: string): Fault => undefined,
  };
  const numbered = (serial: number) => ({
    invoice: { ...series(), serial, number: composeBillNumber({ prefix: 'MF', ...series(), serial }) },
  });
  const series = () => ({ series: 'C1', fyCode: financialYearOf(todayIst()).code });

  // With one bill "a" booked, "b" gets 2 if it proposes 2 or nothing, NUMBER_ALREADY_USED for 1
  // and NUMBER_GAP for 3. Sending "a" again skips these checks and returns its serial 1, so a
  // retry never books twice. A void is checked each time, as many serials may be void.
  function book(holder: string, serial = books.length + 1): string | object {
    if (holder === 'void' || !books.includes(holder)) {
      if (serial <= books.length) return 'NUMBER_ALREADY_USED';
      if (serial > books.length + 1) return 'NUMBER_GAP';
      books.push(holder);
    }
    // The last match, because "void" can stand in the list several times and the one just added is
    // meant.
    return numbered(books.lastIndexOf(holder) + 1);
  }

  const known = (id: string) => (books.includes(id) ? numbered(books.indexOf(id) + 1) : 'NOT_FOUND');

  // A string is an error code, which transmit throws as a 409; an object is the successful answer.
  function answer(path: string, body: Posted): string | object {
    if (path === '/sales/invoices') return book(body.id ?? '', body.proposedSerial);
    if (path === '/sales/void-number') return book('void', body.serial);
    if (path.startsWith('/sales/invoices/')) return known(path.slice('/sales/invoices/'.length));
    if (path === '/sales/next-number') return { ...series(), next: books.length + 1 };
    return path === '/catalog/offline' ? new Blob([JSON.stringify({ variants })]) : [];
  }

  const offline = {
    async get(_store: string, key: string) {
      if (faults.store('get', key)) throw new Error('unreadable');
      // Copied on the way out as on the way in, so a page that alters what it read changes nothing
      // on disk until it puts it back.
      return structuredClone(disk.get(key));
    },
    async put(_store: string, key: string, value: unknown) {
      if (faults.store('put', key)) throw new Error('disk full');
      disk.set(key, structuredClone(value));
    },
  };
  vi.stubGlobal('mirvoDesktop', { offline, session: { load: () => null, save: async () => true } });

  /** Whether the server knows our own additions to the requests. */
  const own = { server: true };
  vi.stubGlobal('fetch', () =>
    Promise.resolve(new Response('', { headers: own.server ? { 'Books-State': '1' } : {} })),
  );

  /** Starts the page afresh: it keeps nothing but the store. */
  async function openPage() {
    vi.resetModules();
    // Imported after the reset, so that errors thrown by the mock are of the same class that this
    // page's modules test for. The mocks below must likewise be set before the modules that use
    // them are imported.
    const { ApiError } = await import('#platform/apiError.ts');
    vi.doMock('#topics/print/printBill.ts', () => ({ printOutboxEntry: vi.fn() }));
    vi.doMock('#platform/transport.ts', () => ({
      async transmit({ path, body }: ApiRequest & { body?: Posted }) {
        // The order decides what the server remembers. "fail" and a refusal throw before the books
        // are touched; "lose answer" and a promise act after them, so a bill can be booked while
        // the page still waits or sees a TIMEOUT.
        const fault = faults.request(path, body ?? {});
        if (fault === 'fail') throw new ApiError('NETWORK', 0);
        if (typeof fault === 'object' && 'refuse' in fault)
          throw new ApiError(fault.refuse, fault.status ?? 409, { available: 0 });
        const result = answer(path, body ?? {});
        await fault;
        if (fault === 'lose answer') throw new ApiError('TIMEOUT', 0);
        if (typeof result === 'string') throw new ApiError(result, 409);
        return result;
      },
    }));
    const { sessionStore } = await import('#platform/session.ts');
    const invoices = await import('./invoices.ts');
    invoices.registerOfflineInvoices();

    function signIn(shopId: string, staffId = 'cashier'): void {
      sessionStore.setState({
        staff: { id: staffId } as Staff,
        shop: { id: shopId, name: 'Sharma Shoes', code: 'SHARMA' },
        device: { id: 'till', secret: 's', kind: 'DESKTOP', name: 'Till', seriesCode: 'C1' },
        tokens: { accessToken: 'access', refreshToken: 'refresh' },
      });
    }
    signIn('shop');

    const print = () => ({ opts: { logoUrl: LOGO } }) as BillPrintRecord;
    const saves = await import('./saveInvoice.ts');
    const outbox = await import('./outbox.ts');
    const { offlineState } = await import('./offlineState.ts');

    /** As the counter saves a bill, and then tells of it unless its page ends first. */
    async function sell(id: string, { online = true, told = true, lines = [] as SaveInvoiceRequest['lines'] } = {}) {
      offlineState.getState().set({ online });
      const request = { id, lines, payments: [] };
      const sureToStand = { needsServer: null, needsApproval: false, short: false };
      const bill = { request, total: 99900, prefix: 'MF', print, ...sureToStand };
      const outcome = await saves.saveInvoice(bill);
      if (told) {
        const shown = 'answer' in outcome ? outcome.answer.invoice : { ...outcome.entry, total: 99900, offline: true };
        // A store made to fail must not hide the outcome of the sale itself.
        await outbox.noteToldOf(id, shown).catch(() => undefined);
      }
      return outcome;
    }

    return {
      ...invoices,
      ...saves,
      ...outbox,
      offlineState,
      ...(await import('./catalogue.ts')),
      ...(await import('./snapshots.ts')),
      ...(await import('./sync.ts')),
      ...(await import('./watcher.ts')),
      signIn,
      sell,
      async sellOffline(id: string, lines?: SaveInvoiceRequest['lines']) {
        const outcome = await sell(id, { online: false, lines });
        if ('answer' in outcome) throw new Error('sold online');
        return outcome.entry;
      },
    };
  }

  /** A page that has fetched its offline data. */
  async function readyPage() {
    const page = await openPage();
    await page.refreshOfflineData();
    return page;
  }

  return { disk, books, faults, own, openPage, readyPage };
}
