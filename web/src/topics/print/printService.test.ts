/*
 * Checks what reaches the desktop shell when papers are printed, saved as PDF or sent raw, with a
 * stub in place of the real bridge. Settings are written to localStorage as text, the print
 * functions read them back, and the assertions look at the stub's arguments, the returned value or
 * the error code. Storage and stub are reset before each test, so a test stores the settings it
 * needs itself.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { sessionStore } from '#platform/session.ts';
import { withPrintFonts } from './fonts.ts';
import { printOutboxEntry } from './printBill.ts';
import { billPaper, loadPrinterSettings, savePrinterSettings } from './printerSettings.ts';
import { printDocument, printOrSave, saveAsPdf, sendRawToPrinter } from './printService.ts';
import { BILL, OPTIONS } from './samplePapers.ts';
import { slipPaperAndLanguage } from './slipOptions.ts';

const shell = { printHtml: vi.fn(), printRaw: vi.fn(), htmlToPdf: vi.fn(), savePdf: vi.fn() };
const store = (text: string) => localStorage.setItem('mirvo.printers.v1', text);

beforeEach(() => {
  localStorage.clear();
  vi.stubGlobal('mirvoDesktop', shell);
  // One reply serves all four methods: printing needs ok, htmlToPdf also base64, and savePdf also
  // path.
  for (const call of Object.values(shell))
    call.mockReset().mockResolvedValue({ ok: true, base64: 'UERG', path: 'C:/a.pdf' });
});

// The rows cover the choice of printer: a roll goes to the receipt printer, or to the invoice
// printer when none is named, as in the last row. Without any printer the job cannot be silent,
// though silent is true by default.
test.each([
  [
    { receiptPrinter: 'Roll', invoicePrinter: 'Laser' },
    { paper: 'THERMAL80' },
    { printer: 'Roll', silent: true, pageWidthMm: 80, copies: 1 },
  ],
  [{ invoicePaper: 'THERMAL58' }, {}, { silent: false, pageWidthMm: 58, copies: 1 }],
  [{ receiptPrinter: 'Roll', invoicePrinter: 'Laser', copies: 3 }, {}, { printer: 'Laser', silent: true, copies: 3 }],
  [
    { invoicePrinter: 'Laser', silent: false },
    { paper: 'THERMAL58', copies: 2 },
    { printer: 'Laser', silent: false, pageWidthMm: 58, copies: 2 },
  ],
] as const)('with the settings %j the job %j reaches the shell as %j', async (settings, options, job) => {
  store(JSON.stringify(settings));
  await printDocument('page', options);
  expect(shell.printHtml).toHaveBeenCalledWith('page', job);
});

test("a device follows the shop's template until it has settings of its own", () => {
  const shop = { invoiceTemplate: 'THERMAL58', invoiceLanguage: 'ta' } as const;
  expect([billPaper(null), billPaper(shop), slipPaperAndLanguage(shop).paper]).toEqual([
    'A4',
    'THERMAL58',
    'THERMAL58',
  ]);
  // Saving untouched defaults already counts as settings of its own, because billPaper looks at
  // whether the key holds anything.
  expect(savePrinterSettings(loadPrinterSettings())).toBe(true);
  expect([billPaper(shop), slipPaperAndLanguage(shop).paper]).toEqual(['A4', 'A5']);
  // Damaged text still fills the key, so the paper comes from the defaults and not from the shop's
  // THERMAL58.
  store('{damaged');
  expect(billPaper(shop)).toBe('A4');
});

test('a PDF is named after its document, and a cancelled save is no failure', async () => {
  await printOrSave('page', 'MF/C1/26-27/0007', 'THERMAL80', true);
  expect(shell.htmlToPdf).toHaveBeenCalledWith('page', { pageWidthMm: 80 });
  expect(shell.savePdf).toHaveBeenCalledWith('UERG', 'MF-C1-26-27-0007.pdf');
  // Without a saved file the answer is null; an ok of false from htmlToPdf would throw instead.
  shell.savePdf.mockResolvedValue({ ok: false });
  expect(await saveAsPdf('page', 'a.pdf')).toBeNull();
});

test('what the shell refuses fails with a code', async () => {
  for (const call of Object.values(shell)) call.mockResolvedValue({ ok: false, error: 'Out of paper' });
  await expect(printDocument('page')).rejects.toMatchObject({ code: 'PRINT_FAILED', message: 'Out of paper' });
  await expect(saveAsPdf('page', 'a.pdf')).rejects.toMatchObject({ code: 'PDF_FAILED' });
  await expect(sendRawToPrinter('CLS', 'Tags')).rejects.toMatchObject({ code: 'PRINT_FAILED' });
  // With no printer passed and no tag printer stored, this fails before the shell is called.
  await expect(sendRawToPrinter('CLS')).rejects.toMatchObject({ code: 'RAW_PRINT_UNAVAILABLE' });
});

// The stored address has no token; it is added at printing, with the space encoded as %20.
test("a bill made offline prints with today's token on its logo", async () => {
  sessionStore.setState({ tokens: { accessToken: 'new token', refreshToken: 'r' } });
  await printOutboxEntry({
    print: { doc: BILL, opts: { ...OPTIONS, logoUrl: 'http://shop/logo.png' }, paper: 'THERMAL58' },
  });
  expect(shell.printHtml).toHaveBeenCalledWith(
    expect.stringContaining('src="http://shop/logo.png?access_token=new%20token"'),
    expect.objectContaining({ pageWidthMm: 58 }),
  );
});

test("a document takes along the page's Noto Sans fonts, by absolute address", () => {
  document.head.innerHTML = `<style>
    @font-face { font-family: "Inter"; src: url(inter.woff2); }
    @font-face { font-family: "Noto Sans Tamil Variable"; src: url(assets/tamil.woff2); }
  </style>`;
  const page = withPrintFonts('<head></head>');
  expect(page).toContain(`url("${location.origin}/assets/tamil.woff2")`);
  expect(page).not.toContain('Inter');
});
