/*
 * Checks the printed papers by what a reader would see. Sample records are varied through spread
 * overrides, turned into a full HTML page by the layout under test, reduced to plain text and
 * searched for phrases that must or must not occur. The report test at the end searches the raw
 * page instead, because it is about styles and markup.
 */
import type { BillPrintDocument, BillPrintOptions } from '@mirvo/domain/api/billPrint.ts';
import { describe, expect, test } from 'vitest';
import { billHtml } from './bill/billHtml.ts';
import { BILL, CLAIM, CLAIM_LIST, OPTIONS, RECEIPT, TICKET } from './samplePapers.ts';
import { claimSlipHtml, supplierClaimListHtml } from './slip/claimSlips.ts';
import { moneyReceiptHtml } from './slip/moneyReceipt.ts';
import { repairTicketHtml } from './slip/repairTicket.ts';
import { buildReportHtml } from './tableReport.ts';

/**
 * Has no angle brackets, so it survives the removal of tags in `textOf`.
 */
const QR = '[QR]';

/** The page as read: its texts in order, with a mark where a QR symbol stands. */
function textOf(page: string): string {
  // Starting at the body keeps the title and the styles out of the search. Paths must be marked
  // before tags are stripped, or the symbol would leave no trace. Each tag becomes a space and
  // runs of space shrink to one, so cells holding 5% and 298.00 read "5% 298.00" and one phrase
  // can check neighbouring cells and their order. Character references stay encoded.
  return page
    .slice(page.indexOf('<body>'))
    .replace(/<path /g, `>${QR}<`)
    .replace(/<[^>]*>/g, ' ')
    .replace(/\s+/g, ' ');
}

/**
 * The search respects case, which lets a page contain "Composition taxable" while "Taxable" is
 * listed as absent. Separate phrases are not checked for their order among each other.
 */
function expectText(page: string, present: string[], absent: string[] = []): void {
  const text = textOf(page);
  for (const phrase of present) expect(text).toContain(phrase);
  for (const phrase of absent) expect(text).not.toContain(phrase);
}

describe('a bill', () => {
  const ROLL = { paper: 'THERMAL80' } as const;

  // Each row holds a name, changes to the bill, changes to the options, and the phrases expected
  // and ruled out. The sheet case adds up: 3,050.08 + 283.80 is the taxable 3,333.88, and 2,000.00
  // of cash for 1,897.00 returns 103.00. Two cases share `composition: true` but differ in tax
  // mode, which shows that the bill's own mode decides whether tax is printed.
  test.each<[string, Partial<BillPrintDocument>, Partial<BillPrintOptions>, present: string[], absent: string[]]>([
    [
      'on a sheet',
      {},
      {},
      [
        'TAX INVOICE Original',
        '14 Laxmi Road, Pune, Maharashtra, 411030',
        '★ Festive 10% · Warranty till 06-07-2026 6403 1 3,999.00 399.90 3,050.08 18% 3,599.10',
        'Cotton Socks · Black Seconds 2 149.00 283.80 5% 298.00 Pairs 3 3,897.10',
        'Discount − 399.90 Taxable value 3,333.88 CGST 281.61 SGST 281.61 Round off -0.10 Total ₹3,897.00',
        'Rupees Three Thousand Eight Hundred Ninety Seven Only',
        'UPI (412345678901) 2,000.00 Cash 1,897.00 Cash given 2,000.00 Change returned 103.00',
        QR,
      ],
      ['IGST', 'Other charges', 'Pay by'],
    ],
    [
      'on a roll',
      { copy: 'DUPLICATE' },
      ROLL,
      ['TAX INVOICE · Duplicate copy', '1 × 3,999.00 − 399.90 [18%] 3,599.10', '5% : 283.80 CGST 7.10 + SGST 7.10', QR],
      ['In words', 'Kavita'],
    ],
    [
      'of supply',
      { taxMode: 'NONE' },
      { composition: true },
      ['BILL OF SUPPLY', 'MRP Disc. Amount', 'Composition taxable'],
      ['Taxable', 'CGST', 'include GST'],
    ],
    [
      'from before the shop joined the composition scheme',
      {},
      { composition: true },
      ['CGST'],
      ['Composition taxable'],
    ],
    [
      'to another state',
      { interState: true, placeOfSupply: '29', igst: 56322 },
      {},
      ['Place of supply Karnataka', 'IGST 563.22'],
      ['CGST'],
    ],
    [
      'on udhaar',
      { udhaarAmount: 100, dueDate: '2026-05-07', changeReturned: 0 },
      ROLL,
      ['Pay by 07-05-2026'],
      ['Cash given'],
    ],
    ['that is cancelled', { cancelled: true }, ROLL, ['*** CANCELLED ***'], [QR]],
    [
      'that is an estimate',
      { kind: 'ESTIMATE', validTill: '2026-04-14', customer: null },
      {},
      ['ESTIMATE This is not a tax invoice', 'Valid till 14-04-2026', 'Cash customer'],
      [QR],
    ],
  ])('%s', (_, doc, options, present, absent) => {
    // Overrides come last and win, while the other sample fields remain. The interstate case thus
    // still carries CGST in its record, and its absence on paper shows that the layout chose by
    // `interState`.
    expectText(billHtml({ ...BILL, ...doc }, { ...OPTIONS, ...options }), present, absent);
  });
});

describe('slips', () => {
  const { shop } = OPTIONS;
  const A5 = { paper: 'A5', lang: 'en' } as const;

  test('a receipt and a refund show the balances that matter to each', () => {
    expectText(
      moneyReceiptHtml(RECEIPT, shop, A5),
      ['31 Mar 2026', 'Total ₹1,250.50', 'Fifty One Only', 'Udhaar balance now ₹0.00', 'Thank you!'],
      ['Advance balance', 'Credit note'],
    );
    // The amount is in paise, so 250 must print as ₹2.50, and the mode `LOYALTY` is expected to
    // read "Other".
    const refund = { ...RECEIPT, kind: 'REFUND' as const, payments: [{ mode: 'LOYALTY', amount: 250 }] };
    expectText(
      moneyReceiptHtml(refund, shop, A5),
      ['Paid to Ravi', 'Other ₹2.50', 'Advance balance now ₹0.00'],
      ['Thank'],
    );
  });

  test('a cancelled slip is marked and thanks nobody', () => {
    expectText(moneyReceiptHtml({ ...RECEIPT, cancelled: true }, shop, A5), ['PAYMENT RECEIPT CANCELLED'], ['Thank']);
    expectText(repairTicketHtml({ ...TICKET, status: 'CANCELLED' }, shop, A5), ['CANCELLED']);
  });

  test('a repair ticket charges nothing under warranty, and translates only unchanged service names', () => {
    // The advance exceeds the total: 350.00 − 450.00 is -100.00, which must appear as a positive
    // amount to give back.
    expectText(repairTicketHtml({ ...TICKET, advance: 45000, balance: -10000 }, shop, A5), [
      'Estimate ₹300.00 Total ₹350.00 Advance paid ₹450.00 To give back ₹100.00',
      'GST 18% · SAC 998721',
    ]);
    // Ruling out "₹" covers the whole ticket, so no price may remain anywhere once the repair is
    // under warranty.
    expectText(
      repairTicketHtml({ ...TICKET, underWarranty: true }, shop, { ...A5, lang: 'hi' }),
      ['पॉलिश —', 'Heel change, rubber —'],
      ['₹', 'SAC'],
    );
    // The number must be followed directly by the next caption, so neither the barcode's text nor
    // a drawn path may stand between them.
    expectText(repairTicketHtml({ ...TICKET, barcode: 'जूता' }, shop, A5), [`TICKET ${TICKET.number} No.`]);
  });

  test('a claim names its problem, and the supplier list carries money only with a value', () => {
    expectText(claimSlipHtml({ ...CLAIM, defectType: null, outOfWarranty: true }, shop, A5), [
      'Problem Other — At the left toe',
      'Out of warranty',
    ]);
    expectText(claimSlipHtml({ ...CLAIM, size: 'FREE' }, shop, A5), [], ['FREE']);
    // Rebuilds the batch as well as the list, since a spread copies one level only and the shared
    // sample must stay unchanged.
    const list = (value: number | null) =>
      supplierClaimListHtml({ ...CLAIM_LIST, batch: { ...CLAIM_LIST.batch, value } }, shop, 'en');
    expectText(list(0), ['Total: 1 Pairs ₹0.00']);
    // A value of 0 is still an amount and prints as ₹0.00; only `null` removes the money and its
    // heading.
    expectText(list(null), ['Total: 1 Pairs'], ['₹', 'Value']);
  });
});

// The cases sit on both sides of the turn from portrait to landscape, at 8 and 9 columns, and add
// a wide table that needs smaller type.
test.each([
  [8, 'portrait', '9pt'],
  [9, 'landscape', '9pt'],
  [13, 'landscape', '7.5pt'],
])('a report of %d columns prints %s at %s', (columns, orientation, size) => {
  // Markup serves as cell text, so that a value printed without escaping would show up as a real
  // tag.
  const cells = Array.from({ length: columns }, () => '<b>');
  const page = buildReportHtml({
    title: 'Sales',
    shopName: 'Shop',
    tables: [{ headers: cells, numeric: [], rows: [cells] }],
  });
  expect(page).toContain(`size: A4 ${orientation}`);
  expect(page).toContain(`font-size: ${size}`);
  // The pattern includes `class="` because the shared styles mention `.closing` on every page;
  // only a closing row in the body would match, and this table asks for none.
  expect(page).not.toMatch(/<b>|class="closing/);
});
