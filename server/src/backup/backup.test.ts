/*
 * Tests backup and restore over HTTP against one test server, whose database, copies and Drive
 * folder lie in a temporary folder. The tests share that server and its disk, but each opens shops
 * of its own, so their records and copies stay apart. Most take a copy, change or empty the shop,
 * restore the copy and check what came back and what outlived it. A successful restore ends the
 * earlier sign-ins, so a test signs in again before it goes on. Damaged files, full disks and
 * clock changes are staged through small helpers and the replaced disk query.
 */
import { randomBytes } from 'node:crypto';
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DatabaseSync } from 'node:sqlite';
import { gzipSync } from 'node:zlib';
import type { BackupList, RestoreResult } from '@mirvo/domain/api/backup.ts';
import type { InvoiceList, SavedInvoice } from '@mirvo/domain/api/invoices.ts';
import type { OwnerNotification } from '@mirvo/domain/api/push.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { afterAll, afterEach, expect, it, vi } from 'vitest';
import { takeCode } from '#core/numbering.ts';
import { replaceShopRecords } from '#core/shopDump.ts';
import { bookExchange, returnOf } from '#testing/afterSales.ts';
import { apiClient, codeOf, failureOf, type ApiClient } from '#testing/apiClient.ts';
import { addArticle, addCustomer, addOffer, offlineSaleOf, sell, stockOf } from '#testing/arrange.ts';
import { readBooks } from '#testing/readBooks.ts';
import { testServer } from '#testing/testServer.ts';
import { OWNER_PIN, STAFF_PIN, type Actor, type TestShop } from '#testing/testShop.ts';
import { seal, sealBackup } from './fileFormat.ts';
import { backupKey, makeRoomForBooks } from './shelf.ts';
import { takeNightlyBackups } from './takeBackup.ts';

/**
 * Vitest moves vi.mock above the imports, so the object that the mock reads has to be hoisted as
 * well. It holds a function, so a test can let the free space depend on the files present at that
 * moment.
 */
const disk = vi.hoisted(() => ({ free: () => Infinity }));
vi.mock('node:fs', async (load) => ({
  ...(await load<object>()),
  // With a block size of 1, the number of free blocks is the number of free bytes.
  statfsSync: () => ({ bavail: disk.free(), bsize: 1 }),
}));
afterEach(() => {
  disk.free = () => Infinity;
});

const folder = mkdtempSync(join(tmpdir(), 'mirvo-backups-'));
afterAll(() => rmSync(folder, { recursive: true }));
const server = testServer(folder);

const listOf = (shop: Actor) => shop.get<BackupList>('/backup');
const restore = (shop: TestShop, bytes: Buffer, confirm = 'true') =>
  shop.upload<RestoreResult>('/backup/restore', new File([new Uint8Array(bytes)], 'shop.mirvo'), { confirm });

/**
 * Returns both the name and the downloaded bytes, because a copy can be restored by name from the
 * server or as an uploaded file.
 */
async function backUp(shop: Actor, drive = false) {
  const { fileName } = await shop.post<{ fileName: string }>('/backup/run', { drive });
  const bytes = Buffer.from(await (await shop.send('GET', `/backup/files/${fileName}`)).arrayBuffer());
  return { fileName, bytes };
}

/** The file that these parts make. */
function fileOf(parts: Generator<Buffer, Buffer>): Buffer {
  const all: Buffer[] = [];
  // Stepped by hand because a for...of loop would drop the generator's return value.
  for (;;) {
    const { done, value } = parts.next();
    // The returned buffer takes the place of the first one yielded: a generator that yields A, B
    // and C and returns H makes the file H, B, C.
    if (done) return Buffer.concat([value, ...all.slice(1)]);
    all.push(value);
  }
}

it('brings back records and photos, keeps devices and used numbers, and can itself be undone', async () => {
  const shop = await server.openShop();
  const pair = (await addArticle(shop)).pair();
  const photo = new File([Buffer.from('ffd8ffe0', 'hex')], 'logo.jpg');
  const { file } = await shop.upload<{ file: string }>('/uploads/logo', photo);
  const cashier = await shop.addStaff('CASHIER');
  const dismissed = await shop.addStaff('SALESMAN');
  const { bytes } = await backUp(shop);
  // The article is called Oxford, so finding that name in the bytes would mean that the records
  // are readable in the file.
  expect(bytes.includes('Oxford')).toBe(false);
  // This and the new PIN come after the copy, and the restore treats them differently: the
  // dismissal still holds afterwards, while the owner's old PIN works again.
  await shop.put(`/staff/${dismissed.staff.id}`, { name: dismissed.staff.name, active: false });
  await shop.post('/staff/me/pin', { current: OWNER_PIN, pin: '999999' });

  await sell(shop, [pair]);
  const pairedSince = await shop.pairDevice();
  const elsewhere = await shop.signIn(cashier.staff.id, STAFF_PIN, pairedSince);
  const { rows, preRestoreBackup } = await restore(shop, bytes);

  expect((await listOf(shop)).backups).toMatchObject([
    { fileName: preRestoreBackup, kind: 'PRE_RESTORE' },
    { kind: 'MANUAL', rows, files: 1, valid: true },
  ]);
  // The sale made after the copy is undone, so the pair it took is back in stock.
  expect(await stockOf(shop, pair)).toBe(5);
  expect((await shop.send('GET', `/uploads/${file}`)).status).toBe(200);
  // A restore ends the sign-ins, on the device paired since the copy as well, and refresh tokens
  // no longer help. The device itself stays paired, as the cashier's next sign-in on it shows.
  expect((await failureOf(elsewhere.get('/shops/current'))).code).toBe('UNAUTHORIZED');
  expect((await failureOf(apiClient(server.url).post('/auth/refresh', shop.session.tokens))).code).toBe('UNAUTHORIZED');
  await shop.signIn(cashier.staff.id, STAFF_PIN, pairedSince);
  expect(await codeOf(shop.signIn(dismissed.staff.id, STAFF_PIN))).toBe('LOGIN_FAILED');
  // The undone sale had used 0001. That number may be on a customer's paper, so the next bill gets
  // 0002 although the restored books hold no bill.
  expect((await sell(shop, [pair, (await addArticle(shop)).pair()])).invoice.number).toMatch(/0002$/);

  const owner = await shop.signIn(shop.staff.id, OWNER_PIN);
  await owner.post(`/backup/restore/${preRestoreBackup}`, { confirm: true });
  // The safety copy was taken before the restore, so it holds the first bill and not the one
  // numbered 0002.
  expect(await owner.get('/sales/invoices')).toMatchObject({ rows: [{ number: expect.stringMatching(/0001$/) }] });
});

it('takes the bills that a counter made since the copy, though their pairs, prices and customer are younger', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop);
  const { staff: cashier } = await shop.addStaff('CASHIER');
  const { bytes } = await backUp(shop);
  await shop.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: false });
  const newShoe = await addArticle(shop, { name: 'Derby', mrp: 900_00 });
  const { id, name } = await addOffer(shop);
  const customer = await addCustomer(shop);
  // Amounts are in paise. The offer takes 10 % off (1000 basis points), so 1200.00 becomes
  // 1080.00; the two pairs of the second bill make 1200.00 + 900.00 = 2100.00, which becomes
  // 1890.00.
  const unanswered = offlineSaleOf([{ ...shoe.pair('8'), mrp: 1200_00 }], {
    payments: [{ mode: 'CASH', amount: 1080_00 }],
    expectTotal: 1080_00,
  });
  // The server books this bill before the restore, which then wipes it out. The counter sends the
  // same bill again below, as one would that had received no answer.
  await shop.post('/sales/invoices', { ...unanswered, proposedSerial: undefined });
  const bill = offlineSaleOf([{ ...shoe.pair(), mrp: 1200_00 }, newShoe.pair()], {
    proposedSerial: 2,
    customerId: customer.id,
    payments: [{ mode: 'CASH', amount: 1890_00 }],
    expectTotal: 1890_00,
  });
  const offers = [{ id, name, kind: 'PERCENT_OFF', valueBp: 1000 } as const];
  await restore(shop, bytes);

  const counter = await shop.signIn(shop.staff.id, OWNER_PIN);
  // The restored books know neither this customer nor the offer, so the bill has to bring both
  // along. It also names its cashier, who differs from the owner sending it, and the notification
  // shows the cashier.
  const asMade = { ...bill.asMade, customer, offers, cashierId: cashier.id };
  await counter.post('/sales/invoices', { ...unanswered, asMade: { ...unanswered.asMade, offers } });
  await counter.post('/sales/invoices', { ...bill, asMade });
  const [told] = await counter.get<OwnerNotification[]>('/push/notifications');
  expect(told).toMatchObject({
    title: 'MF/C1/26-27/0002 · Test cashier',
    body: expect.stringMatching(/Price change: ₹900.00 · 1002. Price change: ₹10.00$/),
  });
  expect(await counter.get(`/sales/invoices/${bill.id}`)).toMatchObject({
    invoice: { total: 1890_00, customer: { name: customer.name } },
    lines: [{ name: 'Oxford' }, { name: 'Derby' }],
  });
  // The Derby was added after the copy, so the restored shop has no stock of it, and selling one
  // pair leaves 0 - 1 = -1.
  expect(await stockOf(counter, newShoe.pair())).toBe(-1);
});

it('refuses a damaged, foreign or unconfirmed file and changes nothing', async () => {
  const [shop, neighbour] = [await server.openShop(), await server.openShop()];
  const { fileName, bytes } = await backUp(shop);
  const theirs = await backUp(neighbour);
  // XOR with 7 flips the lowest three bits, so the byte is sure to change: 1 becomes 6.
  // Buffer.from copies first, which leaves the good bytes intact for the other cases.
  const withByte = (at: number) => Buffer.from(bytes).fill(bytes.readUint8(at) ^ 7, at, at + 1);
  // Files sealed with the server's own key get past the key check, so the last two cases fail at
  // the later steps they are meant for.
  const key = server.inShop(shop, (books) => backupKey(books.server));
  // The summary promises two rows. One brand breaks that promise, whereas the same brand twice
  // keeps the count and fails only because its id is repeated.
  const summary = { shopId: shop.id, createdAt: new Date().toISOString(), rows: 2, files: 0 };
  // Changed after the copy, so a restore that went through even in part could be seen by the city
  // falling back.
  await shop.put('/shops/current', { city: 'Kochi' });

  const twice = ['brands', '{"id":"twice"}'] as const;
  const cases: [string, Buffer, string?][] = [
    ['RESTORE_CONFIRM_REQUIRED', bytes, 'false'],
    ['BACKUP_FILE_INVALID', Buffer.from('name,phone')],
    ['BACKUP_FORMAT_UNSUPPORTED', withByte(8)],
    ['BACKUP_KEY_MISMATCH', fileOf(sealBackup(randomBytes(32), summary, []))],
    ['BACKUP_FILE_CORRUPT', withByte(200)],
    ['BACKUP_FILE_CORRUPT', bytes.subarray(0, -1)],
    ['RESTORE_ID_CONFLICT', theirs.bytes],
    ['RESTORE_VERIFY_FAILED', fileOf(sealBackup(key, summary, [['brands', '{"id":"one"}']]))],
    ['RESTORE_FAILED', fileOf(sealBackup(key, summary, [twice, twice]))],
  ];
  for (const [code, file, confirm] of cases) expect((await failureOf(restore(shop, file, confirm))).code).toBe(code);
  expect((await shop.get<Shop>('/shops/current')).city).toBe('Kochi');
  // An upload that was refused must not leave its file behind.
  expect(readdirSync(join(folder, 'incoming'))).toEqual([]);

  // Encoding turns the slashes into part of a single path parameter, so the names reach the route
  // whole. Neither another shop's copy nor the key file may be served.
  for (const name of [`../${neighbour.id}/${theirs.fileName}`, '../../backup.key'])
    expect((await shop.send('GET', `/backup/files/${encodeURIComponent(name)}`)).status).toBe(404);
  // A copy damaged on the disk stays in the list, marked as not valid, instead of vanishing.
  writeFileSync(join(folder, 'backups', shop.id, fileName), withByte(200));
  expect((await listOf(shop)).backups.at(-1)).toMatchObject({ fileName, kind: 'MANUAL', valid: false });
});

it(
  'brings back a month of every business line whole, also on a new shop that replaces a lost one',
  { timeout: 60_000 },
  async () => {
    const lost = await server.openShop({ name: 'Old Bazaar' });
    await lost.post('/demo/seed');
    const screensOf = (api: ApiClient) =>
      Promise.all(['/dashboard', '/demo/status', '/production/wip', '/staff'].map((address) => api.get(address)));
    // Both lists are blanked on each side of the comparison, since backing up and restoring add
    // entries of their own between the two readings.
    const booksOf = () => ({ ...server.inShop(lost, readBooks), audit: [], backupRuns: [] });
    const [screens, books] = [await screensOf(lost), booksOf()];
    const { bytes } = await backUp(lost);

    await lost.post('/demo/clear');
    await restore(lost, bytes);
    expect(booksOf()).toEqual(books);

    // Empties the lost shop first. While its records were still there, their ids would clash and
    // the restore would end in RESTORE_ID_CONFLICT, as with the neighbour's file above.
    server.inShop(lost, (scope) => replaceShopRecords(scope, []));
    const shop = await server.openShop();
    await restore(shop, bytes);
    const owner = await shop.signIn(lost.staff.id, OWNER_PIN);
    // The new shop keeps its own identity and takes its name from the copy, while the staff member
    // who signs in comes from the lost shop.
    expect(await owner.get('/shops/current')).toMatchObject({ ...shop.session.shop, name: 'Old Bazaar' });
    expect(await screensOf(owner)).toEqual(screens);
  },
);

it('opens a copy that the first version of the software made', async () => {
  const shop = await server.openShop();
  const { id, name } = await addCustomer(shop);
  const copy = server.inShop(shop, (books) => {
    const { shops, staff, pins, customers } = readBooks(books);
    // The extra table stands for one that the program no longer has. Its row counts towards the
    // summary's total, so the restore has to skip the table without failing the row check.
    const records = { shops, staff, pins, customers, noLongerKept: [{ id: 'one' }] };
    const rows = Object.values(records).flat().length;
    const summary = { shopId: shop.id, createdAt: server.now(), rows, files: 0 };
    // Format 1 holds all tables as one gzipped JSON object, unlike sealBackup, which is given the
    // records one by one.
    return fileOf(seal(backupKey(books.server), 1, summary, [gzipSync(JSON.stringify(records))]));
  });
  await restore(shop, copy);
  const owner = await shop.signIn(shop.staff.id, OWNER_PIN);
  expect(await owner.get(`/customers/${id}`)).toMatchObject({ customer: { name } });
});

it('gives none of the numbers again that a lost shop gave after its last backup', async () => {
  const lost = await server.openShop();
  const shoe = await addArticle(lost);
  await sell(lost, [shoe.pair()]);
  const { bytes } = await backUp(lost);
  // Gives the four numbers that one round of trade uses up: article, barcode, invoice and credit
  // note, in that order.
  const trade = async (counter: Actor, name: string) => {
    const { articleNo, ...added } = await addArticle(counter, { name });
    const bill = await sell(counter, [shoe.pair()]);
    const { creditNote } = await bookExchange(counter, returnOf(bill));
    return [articleNo, added.pair().barcode, bill.invoice.number, creditNote.number];
  };
  // This counter is paired after the backup, so the copy knows nothing of it or of the numbers it
  // gives.
  const since = await lost.signIn(lost.staff.id, OWNER_PIN, await lost.pairDevice());
  // A new season has come in.
  server.inShop(lost, (books) => Array.from({ length: 3000 }, () => takeCode(books, 'barcode')));
  // The 3000 barcodes taken above put these far beyond the last one in the copy, so resuming just
  // a little higher after the restore would give some of them twice.
  const given = new Set([...(await trade(lost, 'Derby')), ...(await trade(since, 'Boot'))]);

  server.inShop(lost, (scope) => replaceShopRecords(scope, []));
  const shop = await server.openShop();
  // Paired with the new shop before the restore, and used after it for the second round of trade.
  const device = await shop.pairDevice();
  await restore(shop, bytes);
  const again = [
    ...(await trade(await shop.signIn(lost.staff.id, OWNER_PIN), 'Clog')),
    ...(await trade(await shop.signIn(lost.staff.id, OWNER_PIN, device), 'Sandal')),
  ];
  expect(again.filter((number) => given.has(number))).toEqual([]);
  // Index 2 is the first invoice number. The new shop's counter bills under D1, a series that the
  // lost shop's counters did not use, and can therefore start at 0001.
  expect(again[2]).toMatch(/D1.*0001$/);
});

it('takes what the counters of a lost shop had printed as it stands on the paper, once', async () => {
  server.setClock('2026-07-10T10:00+05:30');
  const lost = await server.openShop();
  const shoe = await addArticle(lost);
  const second = await lost.pairDevice();
  const { bytes } = await backUp(lost);
  const late = await addArticle(lost, { name: 'Derby' });
  // Builds a bill as a counter of the lost shop had printed it, with that shop's id, its own
  // series and serial, and the date of the sale.
  const leftOf = (series: string, pairs: Parameters<typeof offlineSaleOf>[0], proposedSerial: number) => ({
    ...offlineSaleOf(pairs, { proposedSerial }),
    date: '2026-07-10',
    soldAt: server.now(),
    prefix: 'MF',
    shopId: lost.id,
    series,
  });
  const [first, next, elsewhere, renamed] = [
    leftOf('C1', [shoe.pair('7')], 61),
    leftOf('C1', [late.pair('8')], 62),
    leftOf(second.seriesCode ?? '', [shoe.pair('7')], 9),
    leftOf('C1', [shoe.pair('9'), shoe.pair('9')], 63),
  ];

  server.inShop(lost, (scope) => replaceShopRecords(scope, []));
  server.setClock('2026-07-12T10:00+05:30');
  const shop = await server.openShop();
  // Until the copy is restored, the new shop has no link to the lost one and can't take its bills.
  expect(await codeOf(shop.post('/sales/invoices/left', first))).toBe('NOT_FOUND');
  await restore(shop, bytes);
  const counter = await shop.signIn(lost.staff.id, OWNER_PIN);
  // The new price and the switch to COMPOSITION must not touch the printed bills, which are
  // checked below for their old total and tax.
  await counter.post(`/articles/${shoe.id}/mrp`, { mrp: 1200_00, keepOldSticker: false });
  await counter.put('/shops/current/settings', { gstMode: 'COMPOSITION' });
  const again = await addArticle(counter, { name: 'Derby' });
  // Stands for a printed bill that someone has typed in by hand. The Derby came after the copy, so
  // it had to be added again as another article, and the match with the left bill can't rest on
  // the article's id.
  const typedIn = await sell(counter, [again.pair('8')]);
  await counter.put(`/articles/${shoe.id}`, { name: 'Oxford classic' });
  // One line of two pairs, under a new article name, where the printed bill has two lines of one
  // pair each. It must still be recognised as the same sale.
  await sell(counter, [{ ...shoe.pair('9'), qty: 2 }]);

  const send = (bill: object) => counter.post<SavedInvoice>('/sales/invoices/left', bill);
  // The first bill is sent twice and must be booked once, as a counter may repeat a bill whose
  // answer was lost.
  for (const bill of [elsewhere, first, first]) await send(bill);
  expect((await failureOf(send(next))).details).toEqual({ number: typedIn.invoice.number });
  // With isAnother the sender states that this is a separate sale, and the bill is booked despite
  // its likeness to the typed one.
  await send({ ...next, isAnother: true });
  expect(await codeOf(send(renamed))).toBe('BILL_TYPED_IN');
  // Serial 62 of C1 now belongs to the bill just booked, and serial 2 of D1 to this shop's own
  // second sale.
  expect(await codeOf(send(leftOf('C1', [shoe.pair('9')], 62)))).toBe('NUMBER_ALREADY_USED');
  expect(await codeOf(send(leftOf('D1', [shoe.pair('9')], 2)))).toBe('NUMBER_ALREADY_USED');
  const printed = { date: '2026-07-10', total: 1000_00 };
  expect((await counter.get<InvoiceList>('/sales/invoices')).rows).toMatchObject([
    { number: 'MF/D1/26-27/0002', date: '2026-07-12' },
    { number: 'MF/D1/26-27/0001', date: '2026-07-12' },
    { ...printed, number: 'MF/C1/26-27/0062' },
    { ...printed, number: 'MF/C1/26-27/0061' },
    { ...printed, number: 'MF/C2/26-27/0009' },
  ]);
  // The total includes 5 % tax: 1000.00 / 1.05 = 952.38 leaves 47.62, half of which is 23.81.
  expect(await counter.get(`/sales/invoices/${first.id}/print`)).toMatchObject({
    invoice: { cgst: 23_81, total: 1000_00 },
  });
  // Five pairs less one for each of the two bills with size 7 leaves three; the repeated bill
  // takes nothing.
  expect(await stockOf(counter, shoe.pair('7'))).toBe(3);
});

it('reports a copy that could not be written, and does not restore without one', async () => {
  const shop = await server.openShop();
  const { fileName, bytes } = await backUp(shop);
  mkdirSync(join(folder, 'drive-test'), { recursive: true });
  // A plain file where the shop's folder should be makes writing there fail.
  writeFileSync(join(folder, 'drive-test', shop.id), 'a file in place of the folder');
  expect(await shop.post('/backup/drive/upload')).toEqual({ driveStatus: 'FAILED', driveError: 'DRIVE_UPLOAD_FAILED' });

  const copies = join(folder, 'backups', shop.id);
  writeFileSync(join(copies, 'half.mirvo.part'), 'left by a power cut');
  disk.free = () => 19_000_000;
  expect((await failureOf(shop.post('/backup/run'))).code).toBe('BACKUP_FAILED');
  // There is 1,000 bytes more than 20,000,000, which is too little for the safety copy, and
  // without that copy the restore doesn't begin.
  disk.free = () => 20_001_000;
  expect(await codeOf(shop.post(`/backup/restore/${fileName}`, { confirm: true }))).toBe('PRE_RESTORE_BACKUP_FAILED');
  expect(await codeOf(restore(shop, bytes)), 'an upload would fill the disk').toBe('SERVER_ERROR');
  const books = new DatabaseSync(join(folder, 'mirvo.sqlite'));
  // SQLite reports busy as 1 if another connection blocks the checkpoint, so 0 shows that the
  // failed copies have ended their reads.
  expect(books.prepare('PRAGMA wal_checkpoint(TRUNCATE)').get(), 'nothing still reads the log').toMatchObject({
    busy: 0,
  });
  books.close();
  disk.free = () => Infinity;
  // Just the first good copy remains: the unfinished file left in the folder is gone, and the
  // failed attempts have added none.
  expect(readdirSync(copies)).toHaveLength(1);

  rmSync(copies, { recursive: true });
  writeFileSync(copies, 'a file in place of the folder');
  expect((await failureOf(shop.post('/backup/run'))).code).toBe('BACKUP_FAILED');
  expect((await failureOf(restore(shop, bytes))).code).toBe('PRE_RESTORE_BACKUP_FAILED');
  // Newest first: two failed backups and two failed safety copies, then the first good one. The
  // upload that the full disk turned away never got as far as a run.
  expect((await listOf(shop)).runs.map(({ status }) => status)).toEqual(['FAILED', 'FAILED', 'FAILED', 'FAILED', 'OK']);
});

it('lets the oldest copies go while the disk is full, but neither the last two nor the one that it restores', async () => {
  const shop = await server.openShop();
  const copies = join(folder, 'backups', shop.id);
  const names = () => readdirSync(copies).filter((name) => name.endsWith('.mirvo'));
  const taken: string[] = [];
  const takeCopies = async (count: number) => {
    while (count-- > 0) taken.push((await backUp(shop)).fileName);
  };
  await takeCopies(3);
  const photo = new File([Buffer.from('ffd8ffe0', 'hex')], 'logo.jpg');
  disk.free = () => 19_000_000;
  expect(await codeOf(shop.upload('/uploads/logo', photo)), 'all copies together are too small').toBe('SERVER_ERROR');
  // Deleting all three would still not free enough, so none is given up for nothing.
  expect(names()).toEqual(taken);
  // One byte short of 20,000,000 for as long as more than two copies exist, so deleting the oldest
  // one is enough.
  disk.free = () => (names().length > 2 ? 19_999_999 : Infinity);
  await shop.upload('/uploads/logo', photo);
  expect(names()).toEqual(taken.slice(-2));

  await takeCopies(1);
  const running = server.inShop(shop, (context) => context.server);
  makeRoomForBooks(running);
  expect(names(), 'none goes while the books can be written').toEqual(taken.slice(-3));
  const health = async () => (await fetch(`${server.url}/api/health`)).status;
  // Without a busy timeout, a write that meets a lock fails at once instead of waiting.
  running.db.transaction(() => running.db.run('PRAGMA busy_timeout = 0', []));
  const books = new DatabaseSync(join(folder, 'mirvo.sqlite'));
  // Takes SQLite's write lock on a second connection, so the server can't write its books until
  // that connection closes and the transaction is rolled back.
  books.exec('BEGIN IMMEDIATE');
  expect(await health(), 'the counters go on without the server').toBe(503);
  makeRoomForBooks(running);
  books.close();
  expect([await health(), names()]).toEqual([200, taken.slice(-2)]);
  await takeCopies(2);
  expect(names()).toEqual(taken.slice(-3));

  const [oldest = '', , newest = ''] = names();
  const { preRestoreBackup = '' } = await shop.post<RestoreResult>(`/backup/restore/${oldest}`, { confirm: true });
  // The copy being restored is spared although it is the oldest. The other two go, even the
  // newest, and the safety copy takes the second place.
  expect(names()).toEqual([oldest, preRestoreBackup]);
  expect(taken.at(-1)).toBe(newest);

  const owner = await shop.signIn(shop.staff.id, OWNER_PIN);
  // With two copies there are 100,000 bytes above 20,000,000, enough for the safety copy. That
  // third file cuts the margin to 1,000, so the restore itself fails.
  disk.free = () => (names().length > 2 ? 20_001_000 : 20_100_000);
  expect(await codeOf(owner.post(`/backup/restore/${oldest}`, { confirm: true }))).toBe('RESTORE_FAILED');
  expect(statSync(join(folder, 'mirvo.sqlite-wal')).size, 'the room is given back').toBe(0);

  disk.free = () => Infinity;
  while (names().length < 4) await backUp(owner);
  // Random bytes hardly compress, so the next copy is bound to be more than 200,000 bytes long.
  await owner.upload('/uploads/logo', new File([photo, randomBytes(200_000)], 'logo.jpg'));
  const kept = names();
  const stored = () => sumOf(readdirSync(copies), (name) => statSync(join(copies, name)).size);
  const room = 20_000_000 + stored();
  // Free space now follows the real file sizes: it starts at exactly 20,000,000 and grows by the
  // size of each copy that is deleted.
  disk.free = () => room - stored();
  expect(await codeOf(backUp(owner))).toBe('BACKUP_FAILED');
  expect(names(), 'old copies don’t go for one that is too long all the same').toEqual(kept);
});

it('can restore the oldest of its safety copies', async () => {
  const shop = await server.openShop();
  const { fileName } = await backUp(shop);
  let owner: Actor = shop;
  const again = async (name: string) => {
    const { preRestoreBackup } = await owner.post<RestoreResult>(`/backup/restore/${name}`, { confirm: true });
    // The restore has ended the owner's sign-in, so the next round needs a new one.
    owner = await shop.signIn(shop.staff.id, OWNER_PIN);
    return preRestoreBackup ?? '';
  };
  const first = await again(fileName);
  // Four more restores bring the safety copies to five. Restoring the first then makes a sixth,
  // and the oldest must survive that because it is the one in use.
  for (let count = 1; count < 5; count++) await again(fileName);
  await again(first);
  expect((await listOf(owner)).backups.map((copy) => copy.fileName)).toContain(first);
});

it('copies once a night, an hour later if that failed, to Drive too when that is on, and keeps the newest ten manual copies', async () => {
  server.setClock('2026-05-01T23:40:00+05:30');
  const shop = await server.openShop({ settings: { driveBackup: true } });
  const running = server.inShop(shop, (books) => books.server);
  // The clock goes to 23:45, 00:05, 00:10, 01:05 and 01:10. The attempt at 00:05 fails on the full
  // disk, 00:10 is too soon to repeat it, 01:05 succeeds, and 01:10 finds the night's copy made.
  for (const minutes of [5, 20, 5, 55, 5]) {
    server.passMinutes(minutes);
    disk.free = () => (minutes === 20 ? 0 : Infinity);
    await takeNightlyBackups(running);
  }
  const owner = await shop.signIn(shop.staff.id, OWNER_PIN);
  const { backups, runs } = await listOf(owner);
  expect(runs).toMatchObject([
    { kind: 'NIGHTLY', status: 'OK', driveStatus: 'OK', byName: null },
    { status: 'FAILED', driveStatus: 'SKIPPED' },
  ]);
  const [onDrive = ''] = readdirSync(join(folder, 'drive-test', shop.id));
  expect(readFileSync(join(folder, 'drive-test', shop.id, onDrive))).toHaveLength(backups[0]?.sizeBytes ?? 0);

  const manual = [];
  for (let count = 0; count < 11; count++) manual.unshift((await backUp(owner)).fileName);
  // Of the eleven manual copies the oldest is dropped. The nightly one doesn't count towards the
  // ten and stays, though it is older than all of them.
  expect((await listOf(owner)).backups.map(({ fileName }) => fileName)).toEqual([...manual.slice(0, 10), onDrive]);
});

it('copies every night again, and keeps these copies, once a clock that was a month ahead is right', async () => {
  server.setClock('2026-06-01T10:00+05:30');
  const shop = await server.openShop();
  const running = server.inShop(shop, (books) => books.server);
  // The first day is the wrong clock's; then it is set back to May. Two calls a day must give one
  // copy, even though a copy with a later date already exists.
  const days = ['2026-06-02', '2026-05-03', '2026-05-04'];
  for (const day of days) {
    server.setClock(`${day}T10:00+05:30`);
    await takeNightlyBackups(running);
    await takeNightlyBackups(running);
  }
  // The order is that in which the copies were made, not that of their dates, so the one from June
  // comes last.
  expect((await listOf(shop)).backups.map(({ date }) => date)).toEqual(['2026-05-04', '2026-05-03', '2026-06-02']);
});
