/*
 * Uploads small shop lists as real xlsx files and checks what the import preview makes of them.
 * Each list is written as text with bars between cells, turned into a workbook and posted to the
 * preview route of one kind, and the job that comes back is compared. The tables of cases cover
 * article totals, article preview entries and party balances, the last read both as customers and
 * as suppliers. The closing tests cover lists that must be questioned or refused rather than
 * guessed at. Nothing here commits an import.
 */
import type { ImportJob } from '@mirvo/domain/api/imports.ts';
import { expect, it } from 'vitest';
import writeXlsxFile from 'write-excel-file/node';
import { failureOf } from '#testing/apiClient.ts';
import { testServer } from '#testing/testServer.ts';

/**
 * Shared by all tests below; each read opens a shop on it.
 */
const server = testServer();

/** As small shops keep them. A cell is parted by a bar, a blank line stays one. */
const lines = (text: string) =>
  text
    .trim()
    .split('\n')
    .map((line) => line.split('|').map((cell) => cell.trim()));

/**
 * The kind is the last-but-one part of the route, so the same text can be sent as articles,
 * customers or suppliers. A refused upload is expected to reject, which the test of other kinds
 * relies on.
 */
async function read(kind: string, text: string): Promise<ImportJob> {
  const shop = await server.openShop();
  // Whole numbers of up to seven digits become number cells, as in a typed sheet. A ten-digit
  // mobile, "1,200/-" or "6/39" stays text, and an empty cell becomes null, while "0" becomes the
  // number 0.
  const rows = lines(text).map((cells) => cells.map((cell) => (/^\d{1,7}$/.test(cell) ? Number(cell) : cell || null)));
  const workbook = await writeXlsxFile(rows).toBuffer();
  return shop.upload(`/imports/${kind}/preview`, new File([new Uint8Array(workbook)], 'list.xlsx'));
}

// Pairs count under pairs only where their size is clear. K-1 has the five sizes 6-10 but one
// figure, so its 8 go to pairsOfNoSize; K-2 adds one size and 3 pairs, which makes 6 variants, and
// the Total of 11 adds nothing. In the register with colours 7 + 3 + 4 give 14, and the unnamed
// last line with 14 again must not double it. Codes 5001 to 5004 make two articles of two sizes
// each, but both Chappal lines have size 6 at different prices, so they stay two articles.
it.each([
  {
    of: 'old software, with an article’s stock in one figure',
    list: `
      Item Code | Item Name      | Group  | MRP  | Closing Stock
      1001      | Oxford classic | Formal | 1499 | 12
      1002      | Shoe polish    | Polish | 60   | 7`,
    totals: { articles: 2, pairs: 7, pairsOfNoSize: 12 },
  },
  {
    of: 'a run of sizes with one figure',
    list: `
      Art. No | Name  | Size | M.R.P. | Pur. Rate | Qty.
      K-1     | Derby | 6-10 | 900    | 500       | 8
      K-2     | Derby | 7/41 | 900    | 500       | 3
      Total   |       |      |        |           | 11`,
    totals: { articles: 2, variants: 6, pairs: 3, pairsOfNoSize: 8 },
  },
  {
    of: 'a register with "Size" over its columns',
    list: `
      Stock register 2026
      
      Article | Name   | Size |   |   |   |    | Qty | MRP
              |        | 6    | 7 | 8 | 9 | 10 |     |
      K-1     | Derby  | 2    | 3 | 3 | 1 | 1  | 10  | 900
      K-2     | Loafer |      | 2 |   | 2 |    | 4   | 700`,
    totals: { articles: 2, pairs: 14 },
  },
  {
    of: 'a register with the sizes above the names',
    list: `
         |         |        |     | 6/39 | 7/40 | 8/41 |
      Sr | Article | Name   | MRP | Qty  | Qty  | Qty  | Rack
      1  | K-1     | Derby  | 900 | 2    | 3    | 3    | A1
      2  | K-2     | Loafer | 700 | 1    |      | 2    | A2`,
    totals: { articles: 2, pairs: 11 },
  },
  {
    of: 'a register that numbers an article beside its first colour',
    list: `
      Art No | Colour | MRP | Sizes |   |   | Total | Value
             |        |     | 6     | 7 | 8 |       |
      K-1    | Black  | 900 | 2     | 3 | 2 | 7     | 6300
             | Brown  |     | 1     | - | 2 | 3     | 2700
      K-2    | Black  | 700 | 2     | 2 |   | 4     | 2800
             |        |     | 5     | 5 | 4 | 14    | 11800`,
    totals: { articles: 2, pairs: 14 },
  },
  {
    of: 'a program that gives each size a code of its own',
    list: `
      Item Code | Item Name | Size | MRP | Qty
      5001      | Derby     | 6    | 900 | 1
      5002      | Derby     | 7    | 900 | 2
      5003      | Loafer    | 6    | 700 | 3
      5004      | Loafer    | 7    | 700 | 4`,
    totals: { articles: 2, variants: 4, pairs: 10 },
  },
  {
    of: 'a program whose codes tell apart what has one name',
    list: `
      Item Code | Item Name | Size | MRP | Qty
      5001      | Chappal   | 6    | 200 | 1
      5002      | Chappal   | 6    | 300 | 2`,
    totals: { articles: 2, pairs: 3 },
  },
])('counts the pairs of $of', async ({ list, totals }) => {
  const job = await read('articles', list);
  // Comparing with an empty list, not a count, makes a failure show which row and code came up.
  expect(job.errors).toEqual([]);
  // Only the totals a case names are compared; others may be present.
  expect(job.totals).toMatchObject(totals);
});

// Prices are expected in hundredths, so 900 becomes 900_00. Blocks have their own headings: L-1
// below the gents' block must take sizes 3 to 7 and not 6 to 8, and its 1 + 2 + 4 give 7 pairs.
// Blocks side by side come out line by line, G-1, L-1, then G-2. A blank brand cell means the
// brand above in the merged list, but stays null in the list where Bata is written again after a
// gap. Where both a sale price and an MRP are given, mrp takes the MRP, 500 and not 450.
it.each([
  {
    of: 'the ladies’ sizes below the gents’',
    list: `
      Gents
      Art No | MRP | Size |   |
             |     | 6    | 7 | 8
      G-1    | 900 | 1    | 2 | 3
      
      Ladies
      Art No | MRP | Size |   |   |   |   | Brand | Colour
             |     | 3    | 4 | 5 | 6 | 7 |       |
      L-1    | 700 |      | 1 | 2 |   | 4 | Trek  | Red`,
    preview: [
      { name: 'G-1', sizes: ['6', '7', '8'], mrp: 900_00, pairs: 6 },
      { name: 'L-1', sizes: ['7', '4', '5'], mrp: 700_00, pairs: 7, brand: 'Trek' },
    ],
  },
  {
    of: 'blocks with other words over their sizes',
    list: `
      Art | MRP | GENTS  |   |
          |     | 6      | 7 |
      G-1 | 900 | 1      | 2 |
      Art | MRP | LADIES |   | Maker
          |     | 3      | 4 |
      L-1 | 700 | 5      | 6 | Agra Shoes`,
    preview: [
      { name: 'G-1', sizes: ['6', '7'], pairs: 3 },
      { name: 'L-1', sizes: ['3', '4'], pairs: 11 },
    ],
  },
  {
    of: 'blocks side by side',
    list: `
      Art | 6 | 7 | MRP |  | Art | 3 | 4 | MRP
      G-1 | 1 | 2 | 900 |  | L-1 | 5 | 6 | 700
      G-2 | 4 |   | 800 |  |     |   |   |`,
    preview: [
      { name: 'G-1', sizes: ['6', '7'], mrp: 900_00, pairs: 3 },
      { name: 'L-1', sizes: ['3', '4'], mrp: 700_00, pairs: 11 },
      { name: 'G-2', sizes: ['6'], mrp: 800_00, pairs: 4 },
    ],
  },
  {
    of: 'sizes and their pairs by turns',
    list: `
      Art | MRP | Size | Qty | Size | Qty | Size | Qty | Size | Qty | Size | Qty | Size | Qty | Size | Qty
      K-1 | 900 | 6    | 2   |      |     |      |     |      |     |      |     |      |     | 7    | 3
      K-2 | 800 | 6    | 1   |`,
    preview: [
      { name: 'K-1', sizes: ['6'], pairs: 2 },
      { name: 'K-1', sizes: ['7'], pairs: 3 },
      { name: 'K-2', sizes: ['6'], pairs: 1 },
    ],
  },
  {
    of: 'numbers without names, and two prices',
    list: `
      Sr | Art No | Size | Qty | Sale Price | MRP | Supplier
      1  | 501    | 6    | 2   | 450        | 500 | Agra Shoes
      2  | 502    | 7    | 1   | 600        | 700 | Agra Shoes
      3  |        |      |     |            |     |`,
    preview: [
      { articleNo: '501', name: '501', mrp: 500_00 },
      { articleNo: '502', name: '502', mrp: 700_00 },
    ],
  },
  {
    of: 'merged brands, and a sum below each',
    list: `
      Brand        | Art | Colour | MRP | 6 | 7 | Total
      Bata         | 101 | Black  | 900 | 1 | 2 | 3
                   |     | Brown  |     | 1 | 1 | 2
                   | 102 | Black  | 800 | 1 | 1 | 2
      Bata Total   |     |        |     | 3 | 4 | 7
      Relaxo       | 201 | Blue   | 200 | 5 | 5 | 10
                   | 202 | Blue   | 200 | 5 | 5 | 10
      Relaxo Total |     |        |     | 10 | 10 | 20`,
    preview: ['Bata', 'Bata', 'Bata', 'Relaxo', 'Relaxo'].map((brand) => ({ brand })),
  },
  {
    of: 'brands that only some articles have',
    list: `
      Brand | Art | MRP | 6 | 7
      Bata  | 101 | 900 | 1 | 1
            | 102 | 200 | 1 | 1
      Bata  | 103 | 800 | 1 | 1
            | 104 | 200 | 1 | 1`,
    preview: ['Bata', null, 'Bata', null].map((brand) => ({ brand })),
  },
  {
    of: 'a Hindi register',
    list: `
      आर्टिकल | कंपनी | साइज | जोड़ी | एमआरपी
      101     | बाटा  | 7    | 3    | 999`,
    preview: [{ articleNo: '101', brand: 'बाटा', sizes: ['7'], pairs: 3, mrp: 999_00 }],
  },
])('reads $of as a person would', async ({ list, preview }) => {
  const job = await read('articles', list);
  expect(job.errors).toEqual([]);
  // Entries are compared in order, and so are the sizes inside them, so the 7, 4, 5 of L-1 is part
  // of what is pinned.
  expect(job.preview).toMatchObject(preview);
  // Sum lines and numbered but empty lines, such as the one with only Sr 3, must not turn up as
  // entries.
  expect(job.preview).toHaveLength(preview.length);
});

// Dr/Cr and To Receive/To Pay name a fixed side, so the same amounts change places between kinds:
// Asha's 1200 Dr is udhaar for a customer and advancePaid for a supplier. A plain Due goes with
// the kind, and in brackets it is an advance, as with Chitra's 250. Closing balances count, not
// opening ones. Sum lines are left out, yet Total Footwear with its phone number is a party:
// 1,00,500.50 + 300 = 1,00,800.50. Where one sheet holds debtors and creditors, each kind takes
// only its own part, 500 or 900.
it.each([
  {
    of: 'a list with the side in its own column',
    list: `
      Party Name | Mobile     | Opening | Dr/Cr | Closing Balance | Dr/Cr
      Asha       | 9847000001 | 100     | Cr    | Rs. 1,200/-     | Dr
      Binu       | 9847000002 | 200     | Dr    | 300             | Cr
                 |            | 100     | Dr    | 900             | Dr`,
    customers: { customers: 2, udhaar: 1200_00, advance: 300_00 },
    suppliers: { suppliers: 2, payable: 300_00, advancePaid: 1200_00 },
  },
  {
    of: 'short headings, a total by another name and notes below',
    list: `
      Sharma Footwear
      Name of party  | Ph. No      | Bal. Amount (Rs.)
      Asha           | 98470 00001 | ₹ 1,00,500.50
      Total Footwear | 9847000002  | 300

      G.T. Outstanding total |  | 100800.50

      Prepared by Ramesh`,
    customers: { customers: 2, udhaar: 100_800_50, advance: 0 },
    suppliers: { suppliers: 2, payable: 100_800_50 },
  },
  {
    of: 'a report that prints its titles on every page',
    list: `
      Sharma Footwear
      Party's Name | Total | Adv. | Due
      Asha         | 900   | 400  | 500
      Binu         | 300   | 300  | 0
      Page Total   |       |      | 500
      Page 2
      Sharma Footwear
      Party's Name | Total | Adv. | Due
      Chitra       | 100   | 350  | (250.00)
                   | 1300  | 1050 | 250`,
    customers: { customers: 3, udhaar: 500_00, advance: 250_00 },
    suppliers: { suppliers: 3, payable: 500_00, advancePaid: 250_00 },
  },
  {
    of: 'an app that heads the sides by what is to be done, typed side by side',
    list: `
      Name | To Receive | To Pay | Name   | To Receive | To Pay
      Asha | 500        |        | Chitra | 200        |
      Binu |            | 300    |        |            |`,
    customers: { customers: 3, udhaar: 700_00, advance: 300_00 },
    suppliers: { suppliers: 3, payable: 300_00, advancePaid: 700_00 },
  },
  {
    of: 'areas under their own headings, with the side behind the amount',
    list: `
      Sadar
      Name   | Mobile     | Balance
      Asha   | 9847000001 | 500 To Receive
      Total  |            | 500
      Civil Lines
      Name   | Balance        | Mobile
      Binu   | 300 To Pay     | 9847000002/9847000003
      Chitra | 200 To Receive | 9847000004`,
    customers: { customers: 3, udhaar: 700_00, advance: 300_00 },
    suppliers: { suppliers: 3, payable: 300_00, advancePaid: 700_00 },
  },
  {
    of: 'debtors with creditors below them',
    list: `
      Sundry Debtors
      Name       | 2024 | 2025 | Amount
      Asha       | 100  | 400  | 500

      Sundry Creditors
      Name       | 2024 | 2025 | Amount
      Agra Shoes |      | 900  | 900`,
    customers: { customers: 1, udhaar: 500_00 },
    suppliers: { suppliers: 1, payable: 900_00 },
  },
  {
    of: 'customers with suppliers beside them',
    list: `
      Customer | Amount | Supplier   | Amount
      Asha     | 500    | Agra Shoes | 900`,
    customers: { customers: 1, udhaar: 500_00 },
    suppliers: { suppliers: 1, payable: 900_00 },
  },
  {
    of: 'an app that names the kind of each party',
    list: `
      Party Name | Party Type | Balance
      Asha       | Customer   | 500
      Agra Shoes | Supplier   | 900`,
    customers: { customers: 1, udhaar: 500_00 },
    suppliers: { suppliers: 1, payable: 900_00 },
  },
  {
    of: 'what was sold or bought on credit',
    list: `
      Party | Credit
      Asha  | 500`,
    customers: { customers: 1, udhaar: 500_00, advance: 0 },
    suppliers: { suppliers: 1, payable: 500_00 },
  },
])('adds up the balances of $of', async ({ list, customers, suppliers }) => {
  // The same list is read as both kinds, since a side that is right for customers may still be
  // wrong for suppliers.
  const [debtors, creditors] = [await read('customers', list), await read('suppliers', list)];
  expect([debtors.errors, creditors.errors]).toEqual([[], []]);
  expect(debtors.totals).toMatchObject(customers);
  expect(creditors.totals).toMatchObject(suppliers);
});

it('asks where a list can be meant in two ways', async () => {
  // The other rows say Dr or Cr, so Chitra's 200 without a side could be owed either way. The
  // heading is row 1, which puts her in row 4; no other row may be reported.
  const job = await read(
    'customers',
    `
      Name     | Balance | Type
      Asha     | 500     | Dr
      Binu     | 300     | Cr
      Chitra   | 200     |
      Baki sab | 400     | Dr`,
  );
  expect(job.errors).toMatchObject([{ row: 4, field: 'balance', code: 'AMOUNT_INVALID' }]);
  // Kul baki has 800, just what Asha and Binu add up to (500 + 300). It could be a party or a sum,
  // so it is reported instead of being dropped silently.
  const sum = await read('customers', 'Name | Udhaar\nAsha | 500\nBinu | 300\nKul baki | 800');
  expect(sum.errors).toMatchObject([{ row: 4, code: 'LOOKS_LIKE_TOTAL' }]);
  // Here the possible sums stand above their parts: Agra's 800 is 500 + 300 from the two rows
  // below it, and Pune's 200 equals Chitra's. Those are rows 2 and 5.
  const groups = await read('customers', 'Name | Due\nAgra | 800\nAsha | 500\nBinu | 300\nPune | 200\nChitra | 200');
  expect(groups.errors).toMatchObject([2, 5].map((row) => ({ row, code: 'LOOKS_LIKE_TOTAL' })));
  // Asha's two bills share a name, so both rows are reported, not just the repeat. In 1200,50 the
  // comma leaves open whether 1200.50 or 120050 is meant, so the amount is an error too.
  const bills = await read('customers', 'Name | Total | Due\nAsha | 900 | 500\nAsha | 300 | 300\nBinu | 90 | 1200,50');
  expect(bills.errors).toMatchObject([
    // Leaving out the second bill alone would bring in a part of the debt.
    { row: 2, code: 'CUSTOMER_NAME_EXISTS' },
    { row: 3, code: 'CUSTOMER_NAME_EXISTS' },
    { row: 4, code: 'AMOUNT_INVALID' },
  ]);
  // Both rows have article number 101 under different brands. The clash is reported at the second
  // row, with the first row's brand in its details, and the first row is marked as well because
  // its article has a faulty row.
  const numbers = 'Brand | Art | Size | MRP\nBata | 101 | 8 | 900\nAction | 101 | 9 | 900';
  expect((await read('articles', numbers)).errors).toMatchObject([
    { row: 2, code: 'ARTICLE_HAS_ERRORS' },
    { row: 3, field: 'brand', code: 'ARTICLE_OF_OTHER_BRAND', details: { brand: 'Bata' } },
  ]);
});

it('knows a list of others from one that only mentions them', async () => {
  const creditors = 'Sundry Creditors\nName | Amount\nAgra Shoes | 900';
  // The heading Sundry Creditors settles the matter for the whole sheet, so the upload itself
  // fails instead of giving a job with row errors. The promise is passed on without awaiting it,
  // so that failureOf can take the rejection.
  expect(await failureOf(read('customers', creditors))).toMatchObject({ code: 'IMPORT_OTHER_KIND' });
  // Supplier appears here as a column heading and as a cell value, but neither makes Asha or Binu
  // a supplier: both count as customers, with 500 + 300 = 800.
  const mentioned = await read(
    'customers',
    'Name | Baki | Supplier | Known from\nAsha | 500 | No | Supplier\nBinu | 300 | No |',
  );
  expect(mentioned.totals).toMatchObject({ customers: 2, udhaar: 800_00 });
});
