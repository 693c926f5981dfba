/*
 * Drives the import routes of a test server from upload to undo, and looks at the shop's books for
 * the result. An uploaded list becomes a job that tells its totals and the problems of its rows; a
 * commit by the job's id writes to the books, and an undo takes that back. Most checks then ask
 * other routes, such as scans, ledgers and customer lists, what has become of the stock and the
 * balances. The server is shared, but each test opens a shop of its own, so the numbers it expects
 * depend on its own steps alone. Within a test the order counts, as a preview is judged against
 * the books of that moment.
 */
import { randomUUID } from 'node:crypto';
import type { ArticleList, CatalogueScan } from '@mirvo/domain/api/articles.ts';
import type { Customer } from '@mirvo/domain/api/customers.ts';
import type { ImportCommitResult, ImportJob, ImportJobEntry } from '@mirvo/domain/api/imports.ts';
import type { Brand } from '@mirvo/domain/api/masters.ts';
import type { SupplierLedgerView, SupplierListEntry } from '@mirvo/domain/api/suppliers.ts';
import { LANGUAGE_CODES } from '@mirvo/domain/languages.ts';
import { strFromU8, strToU8, unzipSync, zipSync } from 'fflate';
import { expect, it } from 'vitest';
import writeXlsxFile from 'write-excel-file/node';
import { arrangePurchasing } from '#purchases/testPurchases.ts';
import { type ApiClient, codeOf, failureOf } from '#testing/apiClient.ts';
import { offlineSaleOf, addArticle, addCustomer, sell, stockOf } from '#testing/arrange.ts';
import { readBooks } from '#testing/readBooks.ts';
import { testServer } from '#testing/testServer.ts';
import type { TestShop } from '#testing/testShop.ts';

const server = testServer();

/**
 * The answer is a job, not an import: the books change when commit is called with its id. The
 * extra fields travel with the file, as the name of the chosen sheet does.
 */
const upload = (api: ApiClient, kind: string, file: File, fields?: Record<string, string>) =>
  api.upload<ImportJob>(`/imports/${kind}/preview`, file, fields);
/**
 * The first line given is row 1 of the file, so with a single heading line the first entry is row
 * 2 in the problems that come back. Lines may be separated by commas or semicolons, as the reader
 * finds the mark by itself.
 */
const preview = (api: ApiClient, kind: string, ...lines: string[]) =>
  upload(api, kind, new File([lines.join('\r\n')], 'list.csv'));
/**
 * By default the rows with errors are left out and the rest is imported. Passing false is a check
 * in itself: the commit then fails with IMPORT_HAS_ERRORS if a single row has a problem.
 */
const commit = (api: ApiClient, { jobId }: ImportJob, skipErrors = true) =>
  api.post<ImportCommitResult>(`/imports/jobs/${jobId}/commit`, { skipErrors });
const undo = (api: ApiClient, { jobId }: ImportJob) => api.post(`/imports/jobs/${jobId}/undo`, {});

/**
 * A problem of the whole row has an empty field, which leaves two spaces in the text, as in "3
 * ARTICLE_HAS_ERRORS".
 */
const problemsOf = ({ errors }: ImportJob) => errors.map(({ row, field, code }) => `${row} ${field} ${code}`);

/**
 * Any other kind of answer ends the test here with the code in the message, so that callers can
 * read the variant without checking for it.
 */
async function scan(api: ApiClient, code: string) {
  const found = await api.get<CatalogueScan>('/catalog/scan', { code });
  if (found.kind !== 'VARIANT') throw new Error(`${code} is no barcode`);
  return found.variant;
}

/** Everything but what an undone import rightly leaves behind. */
function booksOf(shop: TestShop) {
  // Whatever else readBooks returns is compared, so a table added there later is covered by the
  // undo tests without a change here.
  const { audit, counters, importJobs, ...books } = server.inShop(shop, readBooks);
  return books;
}

it('reads each of its templates back, in every language', async () => {
  const shop = await server.openShop();
  // Money is in hundredths, and the underscore before the last two digits marks them: 1200_00 is
  // 1,200.00. The lists themselves are written in whole units, so 1200 in a cell is 1200_00 here.
  for (const [kind, layout, expected] of [
    ['articles', 'articles', { totals: { variants: 10, pairs: 20, stockValue: 16_000_00 } }],
    ['articles', 'variants', { layout: 'VARIANT_ROWS', totals: { articles: 1, pairs: 5 }, newCategories: [] }],
    ['articles', 'wide', { layout: 'WIDE_STOCK', preview: [{ colours: ['Black'], pairs: 8 }, { pairs: 6 }] }],
    ['customers', undefined, { totals: { customers: 1, udhaar: 1200_00 } }],
    ['suppliers', undefined, { totals: { suppliers: 1, payable: 25_000_00 } }],
  ] as const) {
    for (const lang of LANGUAGE_CODES) {
      const template = await shop.send('GET', `/imports/templates/${kind}?lang=${lang}&layout=${layout ?? ''}`);
      const job = await upload(shop, kind, new File([await template.blob()], 'template.xlsx'));
      expect(job, `${kind} ${layout} ${lang}`).toMatchObject({ ...expected, errors: [] });
      // A field without a column has a negative index in the mapping. As many fields as columns
      // must be matched, so a translated heading that is not recognised fails here even if its
      // column is optional and causes no error.
      expect(Object.values(job.mapping).filter((index) => index >= 0)).toHaveLength(job.columns.length);
    }
  }
});

it("imports another program's list of sizes and barcodes, and undoes it without a trace", async () => {
  const shop = await server.openShop();
  const before = booksOf(shop);
  // The title and the blank line put the heading on row 3. The comma in "Rs. 1,299/-" is inside
  // quotes and does not count when the separator is chosen. Doubled quotes become single ones, and
  // the semicolon before "lace" stays in the name. "Trek" and "TREK" are one new brand, and the
  // grand total is the one skipped row.
  const job = await preview(
    shop,
    'articles',
    '\uFEFFStock list',
    '',
    'Art. No;Item Name;Company;Group;Color;Size;EAN;Sale Price;Purchase Rate;Qty',
    ';Sock;;socks;;;;99;40;12',
    '1001;"Boot 6"" ""high""; lace";Trek;Hiking;BLACK;8;20000001;"Rs. 1,299/-";700;2',
    '1001;;TREK;;black;7;8901234567890;1199.50;600;3',
    'Grand Total;;;;;;;;;17',
  );
  expect(job).toMatchObject({
    headerRow: 3,
    validRows: 3,
    skippedRows: 1,
    newBrands: ['Trek'],
    newCategories: ['Hiking'],
  });
  // The sock brings 12 pairs at 40, which is 480, and the boot 2 at 700 and 3 at 600, which is
  // 3,200: 17 pairs worth 3,680 in all. The boot's cost is then 3,200 / 5 = 640 for both of its
  // sizes.
  expect(await commit(shop, job, false)).toMatchObject({ created: 2, pairs: 17, totals: { stockValue: 3680_00 } });
  expect(await codeOf(commit(shop, job))).toBe('IMPORT_ALREADY_COMMITTED');

  expect(await scan(shop, '20000001')).toMatchObject({
    name: 'Boot 6" "high"; lace',
    size: '8',
    mrp: 1299_00,
    stockQty: 2,
  });
  expect(await scan(shop, '8901234567890')).toMatchObject({
    brand: 'Trek',
    colour: 'Black',
    mrp: 1199_50,
    // As for every size of an article.
    cost: 640_00,
  });
  // The list gives the sock neither an article number nor a barcode. It gets 1002 and 20000002,
  // one above the numbers that the same list uses, so the new ones must not clash with those of
  // the rows beside it.
  expect(await scan(shop, '20000002')).toMatchObject({ articleNo: '1002', kind: 'ACCESSORY', gstRateBp: 500 });

  await undo(shop, job);
  expect(booksOf(shop)).toEqual(before);
});

it('taxes bags and polish as such, whatever category the list gives them', async () => {
  const shop = await server.openShop();
  // The rows differ in what they tell. The tote has a category and an HSN, the trolley and the
  // wallet have a category alone, and the polish has an HSN alone. The slip-on stands among the
  // bags, but its HSN 6404 makes it footwear.
  const job = await preview(
    shop,
    'articles',
    'Name,Category,HSN,Sizes,MRP,Barcode',
    'Tote,Ladies bags,42022200,Free,999,TOTE',
    'Trolley,Ladies bags,,Free,1999,TROLLEY',
    'Polish,,3405,,99,POLISH',
    'Wallet,Wallets,,,499,WALLET',
    'Slip-on,Ladies bags,6404,7,899,SLIPON',
    'School bag,,,Free,899',
  );
  expect(job.totals).toMatchObject({ articles: 6, asFootwear: 1 });
  await commit(shop, job, false);
  for (const code of ['TOTE', 'TROLLEY', 'POLISH', 'WALLET'])
    expect(await scan(shop, code)).toMatchObject({ kind: 'ACCESSORY', taxKind: 'FIXED', gstRateBp: 1800 });
  expect(await scan(shop, 'SLIPON')).toMatchObject({ kind: 'FOOTWEAR', taxKind: 'FOOTWEAR' });
});

it('adds up a size of which each lot has its own sticker, and finds one that lost its zeros in Excel', async () => {
  const shop = await server.openShop();
  const lots = (...rows: string[]) => preview(shop, 'articles', 'Item,Size,EAN,MRP,P.Rate,Qty', ...rows);
  // Both rows are the same size at the same MRP, so they become one variant with two barcodes and
  // 2 + 2 pairs. Its cost is the average by pairs, (2 × 500 + 2 × 600) / 4 = 550. A scan finds it
  // with leading zeros added, and in small letters.
  const job = await lots('Derby,7,12345678,900,500,2', 'Derby,7,LOT2,900,600,2');
  expect(await commit(shop, job, false)).toMatchObject({ created: 1, pairs: 4, totals: { variants: 1 } });
  for (const code of ['0012345678', 'lot2'])
    expect(await scan(shop, code)).toMatchObject({ stockQty: 4, cost: 550_00 });
  // Lots can be added up only if they agree in price and each has its sticker. The boots differ in
  // MRP and the first clog has no barcode, so the second row of either pair is a duplicate. The
  // filter drops the errors that merely pass on the trouble of another row.
  const unclear = await lots('Boot,7,LOT3,900,,2', 'Boot,7,LOT4,950,,2', 'Clog,7,,300,,2', 'Clog,7,LOT5,300,,2');
  expect(problemsOf(unclear).filter((problem) => !problem.includes('HAS_ERRORS'))).toEqual([
    '3 size VARIANT_DUPLICATE_IN_FILE',
    '5 size VARIANT_DUPLICATE_IN_FILE',
  ]);
});

it("leaves out the template's example once there are rows of the shop's own", async () => {
  const example = 'Stride Agencies,9000000002,12 Market Road,Agra,Uttar Pradesh,,45,25000';
  const headings = 'Name,Mobile,Address,City,State,GSTIN,Credit days,Opening payable';
  // The example counts as long as it is the only entry, which the test of the templates relies on.
  // Beside the row for Trek it is skipped, so the payable is 700 and not 25,700.
  const job = await preview(await server.openShop(), 'suppliers', headings, example, 'Trek,,,,,,,700');
  expect(job).toMatchObject({ validRows: 1, skipped: [{ row: 2 }], totals: { payable: 700_00 } });
});

it('tells what is wrong with each row of articles, and holds back the whole article', async () => {
  const shop = await server.openShop();
  const { barcode } = (await addArticle(shop, { articleNo: 'OLD' })).pair();
  // The heading is row 1, so A is row 2 and G is row 12. Matching ignores case: "old" is the
  // shop's OLD, and "code1" repeats CODE1. A fault in one row holds back the others of its
  // article, which is why rows 3 and 9 are listed without a field. Of eleven rows just A is left
  // to import.
  const job = await preview(
    shop,
    'articles',
    'Article no,Name,Colour,Size,MRP,Cost,Qty,Barcode,HSN',
    'A,Sound,Black,7,500,,1,CODE1',
    'B,Held back,Black,7,500,,1',
    'B,Held back,Black,8,500,,1.5',
    'old,Oxford,Black,7,500',
    'C,Loss,Black,7,500,600',
    `D,Taken,Black,7,500,,,${barcode},64`,
    'E,Twice,Black,big,,,,code1',
    'F,Two prices,Black,7,500',
    'F,Two prices,Tan,7,600',
    'F,Two prices,Black,7,500',
    'G,Shortened,Black,7,cheap,,,8.90123E+12',
  );
  expect(problemsOf(job)).toEqual([
    '3  ARTICLE_HAS_ERRORS',
    '4 qty QTY_INVALID',
    '5 articleNo ARTICLE_EXISTS',
    '6 mrp MRP_BELOW_COST',
    '7 hsn HSN_INVALID',
    '7 barcode BARCODE_TAKEN',
    '8 size SIZES_INVALID',
    '8 barcode BARCODE_DUPLICATE_IN_FILE',
    '8 mrp REQUIRED',
    '9  ARTICLE_HAS_ERRORS',
    '10 mrp MRP_OF_OTHER_COLOUR',
    '11 size VARIANT_DUPLICATE_IN_FILE',
    '12 mrp NUMBER_INVALID',
    '12 barcode BARCODE_INVALID',
  ]);
  expect(job.errors.find(({ code }) => code === 'BARCODE_TAKEN')?.details).toEqual({ articleNo: 'OLD', size: '7' });
  // The refused commit changes nothing and does not use up the job, so the same job can be
  // committed below with its ten faulty rows left out.
  expect(await codeOf(commit(shop, job, false))).toBe('IMPORT_HAS_ERRORS');
  expect(await commit(shop, job)).toMatchObject({ created: 1, skippedErrorRows: 10 });
});

it('names the brand that the shop has for an article, where a stock sheet spells it otherwise', async () => {
  const shop = await server.openShop();
  const articles = await preview(shop, 'articles', 'Article,Brand,MRP,Sizes', 'K1,Stride,900,7', 'K2,Stride,900,7');
  await commit(shop, articles);
  // The columns headed 6 and 7 are sizes, and a dash means no pairs. "STRIDE" differs from the
  // shop's brand in case alone and is accepted, while "Stride India" is another name. The commit
  // therefore brings in just the 2 pairs of K2.
  const stock = await preview(shop, 'articles', 'Article,Brand,6,7', 'K1,Stride India,-,2', 'K2,STRIDE,-,2');
  expect(stock).toMatchObject({ errors: [{ row: 2, field: 'brand', details: { brand: 'Stride' } }] });
  expect(await commit(shop, stock)).toMatchObject({ pairs: 2 });
});

it("knows an old article's brand and colour by the digits of any script", async () => {
  const shop = await server.openShop();
  // The reader turns the digits of every cell into Latin ones, while the shop's own names keep
  // theirs. A match needs the stored brand and colour brought to the same form; compared as
  // stored, this row would find neither.
  const { id: brandId } = await shop.post<Brand>('/catalog/brands', { name: '७ स्टार' });
  const shoe = await addArticle(shop, { articleNo: 'OLD', brandId, colours: [{ name: 'शेड ७' }], stock: 0 });
  await commit(shop, await preview(shop, 'articles', 'Article,Brand,Colour,6,7', 'OLD,७ स्टार,शेड ७,-,2'));
  expect(await stockOf(shop, shoe.pair('7'))).toBe(2);
});

it('adds stock to an old article once, and undoes only the latest import, while it is unused', async () => {
  const shop = await server.openShop();
  const shoe = await addArticle(shop, { articleNo: 'OLD', name: 'Model ४५', stock: 0 });
  // A function, because each call must be judged against the books as they are by then. The Total
  // column is no size: 1 + 2 gives the 3 pairs, and its own 3 is not added.
  const stockSheet = () => preview(shop, 'articles', 'Article,Colour,6,7,8,Total', 'old,black,1,2,-,3');
  const first = await preview(shop, 'articles', 'Name,Sizes,MRP,Barcode,Qty', 'Derby,8,900,DERBY8,1');
  await commit(shop, first);
  const second = await stockSheet();
  expect(await commit(shop, second)).toMatchObject({ created: 0, pairs: 3, totals: { existingArticles: 1 } });
  expect(problemsOf(await stockSheet())).toEqual(['2 size:6 STOCK_ALREADY_ENTERED', '2 size:7 STOCK_ALREADY_ENTERED']);
  const jobs = await shop.get<ImportJobEntry[]>('/imports/jobs');
  // Three jobs stand in the list: the first import, the stock sheet, and the same sheet again,
  // which was previewed but not committed. Of these the stock sheet is the latest import and the
  // one that can be undone.
  expect(jobs.map(({ canUndo }) => canUndo)).toEqual([false, true, false]);
  expect(await codeOf(undo(shop, first))).toBe('IMPORT_UNDO_NOT_LAST');

  await undo(shop, second);
  expect(await stockOf(shop, shoe.pair('7'))).toBe(0);
  await sell(shop, [{ variantId: (await scan(shop, 'DERBY8')).variantId }]);
  expect(await codeOf(undo(shop, first))).toBe('IMPORT_UNDO_USED');
  expect(await scan(shop, 'DERBY8')).toMatchObject({ stockQty: 0 });

  // There is no article number here, so the article is found by its name, in spite of the case and
  // the Devanagari digits of "Model ४५". It exists already, so the empty MRP is no error.
  const third = await preview(shop, 'articles', 'Name,Colour,6,7,8,MRP', 'model 45,black,1,2,,');
  await commit(shop, third);
  await sell(shop, [shoe.pair('7')]);
  expect(await codeOf(undo(shop, third))).toBe('IMPORT_UNDO_USED');
  await sell(shop, [shoe.pair('7')]);
  const other = await preview(shop, 'articles', 'Article,Name,MRP,6,7', 'OLD,Chappal,200,1,2');
  expect(other.errors).toMatchObject([{ code: 'ARTICLE_OF_OTHER_NAME', details: { name: 'Model ४५' } }]);
  // What has sold out stays so, and a size under the wrong heading is no further stock.
  expect(problemsOf(await preview(shop, 'articles', 'Article,7,8', 'old,2,'))).toHaveLength(1);
  expect(problemsOf(await preview(shop, 'articles', 'Article,7,8', 'old,,2'))).toHaveLength(1);
});

it('takes what was sold before the stock sheet came off its pairs, and brings it back with an undo', async () => {
  // Without this setting the sale below would be of a pair that the shop does not have in its
  // books.
  const shop = await server.openShop({ settings: { allowNegativeStock: true } });
  const [six, seven] = ['6', '7'];
  const shoe = await addArticle(shop, { articleNo: 'OLD', sizes: [six, seven], stock: 0 });
  await sell(shop, [shoe.pair(six)]);
  const sheet = () => preview(shop, 'articles', 'Article,6,7', 'old,5,2');
  const job = await sheet();
  expect(await commit(shop, job, false)).toMatchObject({ pairs: 7 });
  // The sheet's 5 pairs are added to the -1 that the sale left, which gives 4. The undo takes the
  // same 5 away again and so returns to -1, not to 0.
  expect([await stockOf(shop, shoe.pair(six)), await stockOf(shop, shoe.pair(seven))]).toEqual([4, 2]);
  expect((await sheet()).errors).toHaveLength(2);
  await undo(shop, job);
  expect([await stockOf(shop, shoe.pair(six)), await stockOf(shop, shoe.pair(seven))]).toEqual([-1, 0]);
});

it.each([null, 1200])('undone, and then imported again at %s, it leaves offline bills what they need', async (mrp) => {
  const shop = await server.openShop();
  const importShoe = async (price: number) => {
    const job = await preview(shop, 'articles', 'Name,Sizes,MRP,Barcode,Qty', `Derby,8,${price},DERBY8,3`);
    await commit(shop, job);
    return job;
  };
  const people = await preview(shop, 'customers', 'Name', 'Asha');
  await commit(shop, people);
  const shoes = await importShoe(900);
  const [customer] = await shop.get<Customer[]>('/customers');
  const payments = [{ mode: 'UDHAAR', amount: 900_00 }] as const;
  const pair = await scan(shop, 'DERBY8');
  // The bills are made while the import stands but are sent after its undo, as from a till that
  // was offline. Each carries the customer in asMade, so the server can bring back a person whom
  // it no longer has.
  const bills = [1, 2].map((proposedSerial) => {
    const bill = offlineSaleOf([pair], { customerId: customer?.id, payments: [...payments], proposedSerial });
    return { ...bill, asMade: bill.asMade && { ...bill.asMade, customer } };
  });
  // The shoes were imported last and so are undone first; the other order would be refused with
  // IMPORT_UNDO_NOT_LAST.
  await undo(shop, shoes);
  await undo(shop, people);
  if (mrp) await importShoe(mrp);

  for (const bill of bills) await shop.post('/sales/invoices', bill);
  // Two bills bring back one Asha, not two, and she owes 2 × 900. Without a new import the shoe
  // returns at its old 900 with -2 pairs. After one at 1,200 that price stays, and 3 - 2 leaves 1
  // pair.
  expect(await shop.get('/customers')).toMatchObject([{ name: 'Asha' }]);
  expect(await shop.get(`/customers/${customer?.id}`)).toMatchObject({ balances: { UDHAAR: 1800_00 } });
  expect(await scan(shop, 'DERBY8')).toMatchObject({ mrp: (mrp ?? 900) * 100, stockQty: mrp ? 1 : -2 });
});

it('imports customers with their balances, until one of them is used', async () => {
  const shop = await server.openShop();
  await addCustomer(shop, { phone: '9847000099' });
  // Row 4 repeats Asha's mobile in another notation, and row 5 has the number of a customer added
  // above and a day that February lacks. A GSTIN begins with the code of its state: 32 is Kerala,
  // which suits row 3 but contradicts Goa in row 6.
  const lines = [
    'Party Name,Mobile No,Type,Closing Balance,As on,State,GSTIN',
    'Asha,+91 98470 00001,,"1,200.50 Dr",05/04/2024',
    'Bright Shoes,,wholesale,300 Cr,,Kerala,32abcde1234f1z5',
    'Again,09847000001',
    'Known,9847000099,,,31-02-2024',
    ',12345,dealer,,,Goa,32ABCDE1234F1Z5',
  ];
  const before = booksOf(shop);
  const job = await preview(shop, 'customers', ...lines);
  expect(problemsOf(job)).toEqual([
    '4 phone PHONE_DUPLICATE_IN_FILE',
    '5 asOnDate DATE_INVALID',
    '5 phone CUSTOMER_EXISTS',
    '6 name REQUIRED',
    '6 state STATE_GSTIN_MISMATCH',
    '6 phone PHONE_INVALID',
    '6 kind KIND_INVALID',
  ]);
  expect((await commit(shop, job)).totals).toEqual({ customers: 2, wholesale: 1, udhaar: 1200_50, advance: 300_00 });
  // A reminder run in between must neither block the undo nor leave anything behind, since the
  // books are compared with those from before the import.
  await shop.post('/messaging/reminders/UDHAAR_DUE/run');
  await undo(shop, job);
  expect(booksOf(shop)).toEqual(before);

  const again = await preview(shop, 'customers', ...lines);
  await commit(shop, again);
  const [asha, bright] = (await shop.get<Customer[]>('/customers')).filter(({ name }) => /Asha|Bright/.test(name));
  expect(await shop.get(`/customers/${asha?.id}`)).toMatchObject({ balances: { UDHAAR: 1200_50 } });
  // The opening balance entered by hand takes the place of the imported one. Were it set against
  // the advance of 300, the party would owe 700 and not the 1,000 expected below.
  await shop.post(`/wholesale/parties/${bright?.id}/opening`, { amount: 1000_00 });
  expect(await shop.get(`/customers/${bright?.id}`)).toMatchObject({ balances: { UDHAAR: 1000_00, ADVANCE: 0 } });
  await sell(shop, [(await addArticle(shop)).pair()], { customerId: asha?.id });
  expect(await codeOf(undo(shop, again))).toBe('IMPORT_UNDO_USED');
});

it('gives somebody who was billed already the old balance, once, and takes it back while nothing rests on it', async () => {
  const shop = await server.openShop();
  const asha = await addCustomer(shop, { name: 'Asha', phone: '9847000077' });
  const payments = [{ mode: 'UDHAAR' as const, amount: 1000_00 }];
  await sell(shop, [(await addArticle(shop)).pair()], { customerId: asha.id, payments });
  const owed = async () => (await shop.get<{ balances: object }>(`/customers/${asha.id}`)).balances;
  const before = booksOf(shop);
  const list = () => preview(shop, 'customers', 'Name,Mobile,City,Baki', 'Asha ji,98470 00077,Agra,500', 'Binu,,,300');
  const job = await list();
  // The customer is found by her mobile, and the shop's record wins: she stays "Asha" and gets no
  // city from the list. The old 500 comes on top of the 1,000 from her bill, so she owes 1,500,
  // and Binu is the one person created.
  expect(job.preview).toMatchObject([{ name: 'Asha', city: null, udhaar: 500_00 }, { name: 'Binu' }]);
  expect(await commit(shop, job, false)).toMatchObject({ created: 1, totals: { udhaar: 800_00 } });
  expect(await owed()).toMatchObject({ UDHAAR: 1500_00 });
  expect(await shop.get('/customers', { q: 'Asha' })).toMatchObject([asha]);
  await undo(shop, job);
  expect(booksOf(shop)).toEqual(before);

  const reminded = await list();
  await commit(shop, reminded, false);
  await shop.post('/messaging/reminders/UDHAAR_DUE/run');
  await undo(shop, reminded);
  expect(await shop.get('/messaging/logs')).toMatchObject({ rows: [{ status: 'SKIPPED' }] });

  const again = await list();
  await commit(shop, again, false);
  expect(problemsOf(await list())).toEqual(['2 phone CUSTOMER_EXISTS', '3 name CUSTOMER_NAME_EXISTS']);
  // The 1,200 paid is more than her bill of 1,000, so part of it settles the imported 500. Taking
  // that balance back would leave the payment without its debt, hence the refusal.
  const paid = { id: randomUUID(), customerId: asha.id, payments: [{ mode: 'CASH', amount: 1200_00 }] };
  await shop.post('/customers/receipts', paid);
  expect(await codeOf(undo(shop, again))).toBe('IMPORT_UNDO_USED');
  expect(await owed()).toMatchObject({ UDHAAR: 300_00 });
  // She now owes 300 in all, which is what this list says. Added as an old balance it would double
  // her debt, so the row is refused.
  const asOfToday = await preview(shop, 'customers', 'Name,Mobile,Baki', 'Asha,98470 00077,300');
  expect(problemsOf(asOfToday)).toEqual(['2 phone CUSTOMER_EXISTS']);
});

it.each([
  {
    kind: 'customers',
    heading: 'Name,Mobile,Baki',
    path: (id: string) => `/customers/${id}/ledger`,
    account: 'UDHAAR',
  },
  { kind: 'suppliers', heading: 'Name,Mobile,Due', path: (id: string) => `/suppliers/${id}/ledger`, account: 'MONEY' },
])(
  'corrects the old balance of $kind by a second list, and shows it once',
  async ({ kind, heading, path, account }) => {
    const shop = await server.openShop();
    const { supplier, buy } = await arrangePurchasing(shop, { name: 'Asha', phone: '9847000077' });
    await buy();
    const { id } = kind === 'suppliers' ? supplier : await addCustomer(shop, { name: 'Asha', phone: '9847000077' });
    const bought = kind === 'suppliers' ? 2100_00 : 0;
    // The ledger must hold a single opening entry with the new amount. A correction that was
    // written as a second entry could give the right balance and still fail here.
    const shows = async (opening: number) => {
      const { entries, balances } = await shop.get<SupplierLedgerView>(path(id));
      expect(balances).toMatchObject({ [account]: bought + opening });
      expect(entries.filter(({ type }) => type === 'OPENING')).toMatchObject([{ amount: opening }]);
    };
    const list = (asha: number, binu: number) =>
      preview(shop, kind, heading, `Asha,9847000077,${asha}`, `Binu,,${binu}`);
    await commit(shop, await list(500, 0), false);
    // Asha's 500 is there already, so her row is an error and is left out by the default of
    // commit, while Binu goes from 0 to 300.
    await commit(shop, await list(500, 300));
    await shows(500_00);
    expect((await list(500, 300)).validRows).toBe(0);
    // For the supplier this is the whole balance of today, 500 + 2,100 = 2,600. It must be known
    // as such and not be taken for a new old balance. The customer bought nothing, so for her the
    // line repeats the one above.
    expect((await list(500 + bought / 100, 300)).validRows).toBe(0);
    const corrected = await list(700, 0);
    expect(await commit(shop, corrected, false)).toMatchObject({ created: 0 });
    await shows(700_00);
    // Undoing a correction restores the amount that the earlier list gave, not a ledger without an
    // opening.
    await undo(shop, corrected);
    await shows(500_00);
  },
);

it('takes a customer without a mobile for the one of the same name, not for another', async () => {
  const shop = await server.openShop();
  await addCustomer(shop, { name: 'Chitra' });
  const list = ['Name,Mobile,Udhaar', 'Asha,,500', 'Binu,,700'];
  await commit(shop, await preview(shop, 'customers', ...list));
  const again = await preview(shop, 'customers', ...list, 'ASHA,9000000001,500', 'Chitra,9000000002,500');
  // Row 4 is refused although it has a mobile, as Asha got her balance from the first list. Row 5
  // passes, because Chitra was added by hand and has no old balance yet.
  expect(problemsOf(again)).toEqual([2, 3, 4].map((row) => `${row} name CUSTOMER_NAME_EXISTS`));

  await addCustomer(shop, { name: 'Ravi', phone: '9000000003', altPhone: '9000000004' });
  // A second number leads to its owner only together with the name. Families may share a phone, so
  // Sita is taken for somebody new.
  const withSecondNumber = (name: string) => preview(shop, 'customers', 'Name,Mobile', `${name},9000000004`);
  expect(problemsOf(await withSecondNumber('RAVI'))).toEqual(['2 phone CUSTOMER_EXISTS']);
  expect(problemsOf(await withSecondNumber('Sita'))).toEqual([]);
});

it.each([
  ['one row', ['Particulars,Debit,Credit']],
  ['two rows', ['Particulars,Closing Balance,', ',Debit,Credit']],
])('reads both sides of a ledger list that is headed by %s', async (_, headings) => {
  const shop = await server.openShop();
  // Under two heading rows, "Debit" takes the place of "Closing Balance" above it and "Credit"
  // fills the empty cell beside it, so both cases read alike. The same debit is owed by a customer
  // but paid in advance to a supplier. The grand total must not count as a party.
  const lines = ['Sundry accounts', ...headings, 'Asha,"1,200.00",', 'Binu,,300.00', 'Grand Total,"1,200.00",300.00'];
  const [customers, suppliers] = [
    await preview(shop, 'customers', ...lines),
    await preview(shop, 'suppliers', ...lines),
  ];
  expect(customers).toMatchObject({ errorRows: 0, totals: { customers: 2, udhaar: 1200_00, advance: 300_00 } });
  expect(suppliers).toMatchObject({ errorRows: 0, totals: { suppliers: 2, payable: 300_00, advancePaid: 1200_00 } });
});

it('takes what holds now from a list that also tells how the period began', async () => {
  const shop = await server.openShop();
  const headings = ['Particulars,Opening Balance,Transactions,,Closing Balance', ',,Debit,Credit,'];
  // The closing column decides: 1,000 + 2,000 - 500 is Asha's 2,500. The last party's closing cell
  // is empty, so its opening 200 Cr must not be used instead, which would make the advance 900.
  const dues = ['Asha,1000 Dr,2000,500,2500 Dr', 'Binu,,100,800,700 Cr', 'Settled,200 Cr,1000,800,'];
  expect(await preview(shop, 'customers', ...headings, ...dues)).toMatchObject({
    totals: { udhaar: 2500_00, advance: 700_00 },
  });
  const stock = ['Item Name,Size,MRP,Opening Stock,Inward,Outward,Closing Stock', 'Derby,7,999,10,5,8,7'];
  expect(await preview(shop, 'articles', ...stock)).toMatchObject({ totals: { pairs: 7 } });
});

it('imports suppliers from the chosen sheet, once the name has its column', async () => {
  const shop = await server.openShop();
  const data = [['Stockist', 'Balance', 'As on'], ['Stride', '5000 Cr'], ['Trek', '500 Dr'], ['STRIDE']];
  const workbook = await writeXlsxFile([
    { sheet: 'Notes', data: [['Name']] },
    { sheet: 'Dues', data },
  ]).toBuffer();
  const file = new File([new Uint8Array(workbook)], 'dues.xlsx');
  expect(await codeOf(upload(shop, 'suppliers', file, { sheet: 'Notes' }))).toBe('IMPORT_NO_ROWS');
  const job = await upload(shop, 'suppliers', file);
  expect(job).toMatchObject({ sheet: 'Dues', ready: false, missingRequired: ['name'] });
  expect(await codeOf(commit(shop, job))).toBe('IMPORT_REQUIRED_COLUMN_MISSING');

  // Maps a field to the index of its column, counted from 0. One column cannot serve two fields.
  // The accepted mapping is kept with the job, so the commit below needs nothing more than the
  // job's id.
  const rematch = (mapping: object) => shop.post<ImportJob>(`/imports/jobs/${job.jobId}/preview`, { mapping });
  expect(await codeOf(rematch({ name: 1, balance: 1 }))).toBe('IMPORT_MAPPING_INVALID');
  expect(problemsOf(await rematch({ name: 0, balance: 1 }))).toEqual(['4 name SUPPLIER_DUPLICATE_IN_FILE']);
  await commit(shop, job);
  const listed = await shop.get<SupplierListEntry[]>('/suppliers');
  expect(listed.map(({ balances }) => balances?.MONEY)).toEqual([5000_00, -500_00]);

  const payments = [{ mode: 'CASH', amount: 100_00 }];
  await shop.post(`/suppliers/${listed[0]?.supplier.id}/payments`, { id: randomUUID(), payments });
  expect(await codeOf(undo(shop, job))).toBe('IMPORT_UNDO_USED');
});

it("reads a balance with the Dr or Cr that its cell's format shows", async () => {
  // The first section is for amounts above zero and the second for those below. Their words are
  // written in different ways, quoted in one and with a backslash before each letter in the other,
  // and both must be understood.
  const bySign = '[$₹]#,##0.00" Dr";#,##0.00\\ \\C\\r';
  const workbook = await writeXlsxFile([
    ['Name', 'Balance'],
    ['Asha', { value: 5000, format: '0.00" Cr"' }],
    ['Binu', { value: -750.5, format: bySign }],
    ['Chitra', { value: 300, format: bySign }],
    ['Devi', { value: 40, format: '[<0]0" Dr";[>=0]0" Cr"' }],
    ['Esha', { value: 7, format: '0.00' }],
    ['Farid', { value: 9, format: '"INR"0[$Cr]' }],
  ]).toBuffer();
  const file = new File([new Uint8Array(workbook)], 'ledger.xlsx');
  // Binu's -750.5 falls in the second section and reads "-750.5 Cr"; the minus and the Cr mean the
  // same thing and must not cancel out. Devi's 40 meets the condition [>=0]. Esha's format names
  // no side, so her plain amount is owed.
  expect((await upload(await server.openShop(), 'customers', file)).preview).toMatchObject([
    { advance: 5000_00 },
    { advance: 750_50 },
    { udhaar: 300_00 },
    { advance: 40_00 },
    { udhaar: 7_00 },
    { advance: 9_00 },
  ]);
});

it('does not take a failed formula for an empty cell', async () => {
  const parts = unzipSync(
    await writeXlsxFile([
      ['Name', 'Balance'],
      ['Asha', 777],
    ]).toBuffer(),
  );
  const sheet = 'xl/worksheets/sheet1.xml';
  // The 777 is there to be found and swapped for a failed formula. If the text were not found, the
  // file would import without errors and the check below would fail.
  const failed = strFromU8(parts[sheet] ?? new Uint8Array()).replace('><v>777<', ' t="e"><v>#REF!<');
  const file = new File([new Uint8Array(zipSync({ ...parts, [sheet]: strToU8(failed) }))], 'dues.xlsx');
  const { errors } = await upload(await server.openShop(), 'customers', file);
  expect(errors).toEqual([{ row: 2, field: 'balance', code: 'AMOUNT_INVALID', value: '#REF!' }]);
});

const packed = (parts: Record<string, string>) =>
  new Uint8Array(zipSync(Object.fromEntries(Object.entries(parts).map(([name, xml]) => [name, strToU8(xml)]))));
const zipOf = (xml: Uint8Array) => new Uint8Array(zipSync({ 'xl/worksheets/sheet1.xml': xml }, { level: 0 }));

function claimingGigabyte(): Uint8Array<ArrayBuffer> {
  const zip = Buffer.from(zipOf(strToU8('<a/>')));
  // The size of a part before packing stands 24 bytes into its entry in the zip's central
  // directory. It now claims a gigabyte for a part of four bytes, far above the 120 MB allowed, so
  // the file is refused on its stated size before anything is unpacked.
  zip.writeUInt32LE(2 ** 30, zip.indexOf('PK\x01\x02') + 24);
  return new Uint8Array(zip);
}

/** A few kilobytes, whose cells would take ten gigabytes if each had its text to itself. */
function sharingOneText(): Uint8Array<ArrayBuffer> {
  // The sheet spans 10,000 cells and unpacks to little, so it passes the limits on both. The text
  // has about 1.2 million characters and counts anew for each cell that shows it, which exceeds
  // the limit of 30 million at the 26th row.
  const cells = Array.from(
    { length: 10_000 },
    (_, row) => `<row r="${row + 1}"><c r="A${row + 1}" t="s"><v>0</v></c></row>`,
  );
  const parts = {
    'xl/workbook.xml': '<workbook><sheets><sheet name="A" sheetId="1" r:id="r1"/></sheets></workbook>',
    'xl/_rels/workbook.xml.rels':
      '<Relationships><Relationship Id="r1" Type="http://schemas.openxmlformats.org/officeDocument/2006/relationships/worksheet" Target="worksheets/sheet1.xml"/></Relationships>',
    'xl/sharedStrings.xml': `<sst><si><t>${'Asha  '.repeat(200_000)}</t></si></sst>`,
    'xl/worksheets/sheet1.xml': `<worksheet><sheetData>${cells.join('')}</sheetData></worksheet>`,
  };
  return packed(parts);
}

/** A few kilobytes, whose cells would keep the server busy for hours if each were searched for its end. */
function withoutEnds(): Uint8Array<ArrayBuffer> {
  // The format must show a side, since without one the cells are not searched at all and the test
  // would prove nothing. The 400,000 opening tags then each fail to match as soon as the next one
  // begins.
  const format = '<numFmt numFmtId="164" formatCode="0&quot; Cr&quot;"/><cellXfs><xf numFmtId="164"/></cellXfs>';
  const parts = { 'xl/styles.xml': format, 'xl/worksheets/sheet1.xml': '<c s="0">'.repeat(400_000) };
  return packed(parts);
}

it.each<[name: string, content: string | Uint8Array<ArrayBuffer>, code: string]>([
  ['bill.pdf', '%PDF-1.7', 'IMPORT_FILE_TYPE'],
  ['photo.csv', 'GIF89a\0\0', 'IMPORT_FILE_TYPE'],
  ['renamed.xlsx', new Uint8Array([0xd0, 0xcf, 0x11, 0xe0]), 'IMPORT_XLS_NOT_SUPPORTED'],
  ['cut.xlsx', 'PK\x03\x04 and no more', 'IMPORT_FILE_UNREADABLE'],
  ['foreign.xlsx', zipOf(strToU8('<a/>')), 'IMPORT_FILE_UNREADABLE'],
  ['quote.csv', 'Name\n"Asha\nBinu', 'IMPORT_FILE_UNREADABLE'],
  ['swollen.xlsx', claimingGigabyte(), 'IMPORT_FILE_TOO_LARGE'],
  ['far.xlsx', zipOf(strToU8('<c r="XFD1048576"/>')), 'IMPORT_FILE_TOO_LARGE'],
  ['shared.xlsx', sharingOneText(), 'IMPORT_FILE_TOO_LARGE'],
  ['endless.xlsx', withoutEnds(), 'IMPORT_FILE_UNREADABLE'],
  ['long.csv', `Name${'\nAsha'.repeat(20_001)}`, 'IMPORT_TOO_MANY_ROWS'],
])('refuses %s and keeps nothing of it', async (name, content, code) => {
  const shop = await server.openShop();
  expect(await codeOf(upload(shop, 'customers', new File([content], name)))).toBe(code);
  // A refusal has to come before the job is stored, or the list would show a file that cannot be
  // imported.
  expect(await shop.get('/imports/jobs')).toEqual([]);
});

it('tells the true number of rows of a file that is far too long', async () => {
  // Every second line is blank apart from its comma and must not be counted. The reader keeps
  // 20,100 filled rows, the heading among them, and merely counts the other 29,901, which together
  // make 50,000 entries.
  const file = new File([`Name${'\nAsha\n ,'.repeat(50_000)}`], 'long.csv');
  const { details } = await failureOf(upload(await server.openShop(), 'customers', file));
  expect(details).toMatchObject({ rows: 50_000, max: 20_000 });
});

it("asks for the kind's own right, and keeps costs from those who may not see them", async () => {
  const shop = await server.openShop();
  // The clerk may change settings and enter stock but has no right to customers, so the commit of
  // their list is forbidden.
  const clerk = await shop.addStaff('MANAGER', {
    permissions: { modules: { settings: ['view', 'edit'], stock: ['view', 'create'] }, special: {} },
  });
  const customers = await preview(shop, 'customers', 'Name', 'Asha');
  expect(await codeOf(commit(clerk, customers))).toBe('FORBIDDEN');
  const { jobId } = await preview(shop, 'articles', 'Name,Sizes,MRP,Cost,Qty', 'Derby,8,900,437,1');
  // The raw answer is searched, so a cost is found under whatever name it is sent. One pair at 437
  // would show as 43700, both as its cost and as the value of the stock.
  expect(JSON.stringify(await clerk.get(`/imports/jobs/${jobId}`))).not.toMatch(/43700|stockValue/);
});

it('imports 5,000 articles', { timeout: 120_000 }, async () => {
  const shop = await server.openShop();
  // "6-10" stands for five sizes with 2 pairs each, so an article brings 10 pairs and the whole
  // list 50,000.
  const rows = Array.from({ length: 5000 }, (_, n) => `Shoe ${n},Brand ${n % 40},Sports,Black,6-10,999,500,2`);
  const job = await preview(shop, 'articles', 'Name,Brand,Category,Colours,Sizes,MRP,Cost,Opening pairs', ...rows);
  expect(await commit(shop, job)).toMatchObject({ created: 5000, pairs: 50_000 });
  await undo(shop, job);
  expect((await shop.get<ArticleList>('/articles')).total).toBe(0);
});
