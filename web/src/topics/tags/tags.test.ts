/*
 * Checks labels at each stage: the coded cost, the exact printer commands, the split into pages
 * and the choice of printing path. One sample tag and one set of default options serve nearly all
 * cases, which override just the fields they are about. The last test replaces the desktop bridge
 * with stubs, so nothing reaches a printer.
 */
import { type LabelEntry, type LabelOptions, labelOptionsFromSettings } from '@mirvo/domain/labelModel.ts';
import { encodePriceCode } from '@mirvo/domain/priceCode.ts';
import { buildTsplLabels } from '@mirvo/domain/tsplLabels.ts';
import { afterEach, expect, test, vi } from 'vitest';
import { loadPrinterSettings, savePrinterSettings } from '#topics/print/printerSettings.ts';
import { labelsHtmlDocument } from './labelHtml.ts';
import { labelPrintMode, printLabels } from './printLabels.ts';

/**
 * Money is in paise: 1299_00 is Rs 1,299.
 */
const TAG: LabelEntry = {
  articleNo: 'A-1021',
  colour: 'Black',
  size: '8',
  mrp: 1299_00,
  barcode: '10000123',
  cost: 485_50,
};
const OPTIONS = labelOptionsFromSettings(null, 'Shoe House');
/**
 * Commands end in CRLF, so the split leaves an empty text as the last item.
 */
const tspl = (entry: Partial<LabelEntry>, options: Partial<LabelOptions> = {}) =>
  buildTsplLabels([{ ...TAG, ...entry }], { ...OPTIONS, ...options }).split('\r\n');

afterEach(() => vi.unstubAllGlobals());

// Each letter stands for a digit, the first for 1 and the tenth for 0: in BLACKHORSE, 485 reads C,
// R, K. Paise are rounded to whole rupees, so 1099.50 becomes 1100, or BBEE, and 49 paise become
// 0, or E. A cost of zero gives no code, and neither does a word that repeats a letter, whatever
// its case.
test.each([
  [485_00, 'blackhorse', 'CRK'],
  [1099_50, 'BLACKHORSE', 'BBEE'],
  [49, 'BLACKHORSE', 'E'],
  [0, 'BLACKHORSE', ''],
  [485_00, 'BLACKHORSb', ''],
])('a cost of %i paise in the word %s reads "%s"', (cost, word, code) => {
  expect(encodePriceCode(cost, word)).toBe(code);
});

test('a tag as printer commands', () => {
  expect(tspl({})).toEqual([
    'SIZE 50 mm, 25 mm',
    'GAP 3 mm, 0 mm',
    'DIRECTION 1',
    'CODEPAGE 1252',
    'DENSITY 8',
    'SPEED 3',
    'CLS',
    'TEXT 8,6,"1",0,1,1,"Shoe House"',
    'TEXT 360,22,"5",0,1,1,"8"',
    'TEXT 8,22,"2",0,1,1,"A-1021"',
    'TEXT 8,44,"1",0,1,1,"Black"',
    'TEXT 8,60,"2",0,1,1,"MRP Rs 1,299"',
    'BARCODE 8,84,"128",90,1,0,2,2,"10000123"',
    'PRINT 1,1',
    '',
  ]);
});

// Positions are in dots, 8 to the millimetre: the second tag starts 50 + 3 mm further right, so
// its size moves from 360 to 360 + 424 = 784. Quotes and line breaks in a value would end the text
// or start a new command; a quote turns into an apostrophe and a line break is dropped. The odd
// code word shows this for a cost rounded to 486, whose letters are a quote, a line break and F.
test.each<[string, Partial<LabelEntry>, Partial<LabelOptions>, string]>([
  ['the second tag of a row', { copies: 2 }, { up: 2 }, 'TEXT 784,22,"5",0,1,1,"8"'],
  ['a box label, one across whatever the settings', {}, { size: '100x50', up: 2 }, 'SIZE 100 mm, 50 mm'],
  ['the wide bars of a box label', {}, { size: '100x50' }, 'BARCODE 8,156,"128",218,1,0,3,3,"10000123"'],
  [
    'a long code on a small label',
    { barcode: 'ABCDEFGHIJKL' },
    { size: '38x25' },
    'BARCODE 8,84,"128",90,1,0,1,1,"ABCDEFGHIJKL"',
  ],
  ['an MRP with paise', { mrp: 1299_50 }, {}, 'TEXT 8,60,"2",0,1,1,"MRP Rs 1,299.50"'],
  ['a colour that holds commands', { colour: 'Tan"\r\nCLS é' }, {}, `TEXT 8,44,"1",0,1,1,"Tan'CLS"`],
  [
    'a code word that holds a quote and a line break',
    {},
    { priceCodeWord: 'ABC"EFG\nIJ' },
    `TEXT 376,182,"1",0,1,1,"'F"`,
  ],
])('%s', (_, entry, options, command) => {
  expect(tspl(entry, options)).toContain(command);
});

// Fractions of a copy are dropped, so 5.7 gives five tags, and a negative number gives no page at
// all.
test.each<[Partial<LabelOptions>, number, number[]]>([
  [{ size: 'A4_65' }, 66, [65, 1]],
  [{ up: 2 }, 5.7, [2, 2, 1]],
  [{ size: '100x50', up: 2 }, 2, [1, 1]],
  [{}, -1, []],
])('with %o, %d copies fill the pages %o', (options, copies, tagsByPage) => {
  const page = new DOMParser().parseFromString(
    labelsHtmlDocument([{ ...TAG, copies }], { ...OPTIONS, ...options }),
    'text/html',
  );
  // The body's children are the pages, and their children are the tags.
  expect(Array.from(page.body.children, (sheet) => sheet.children.length)).toEqual(tagsByPage);
});

test('the desktop sends commands only to a tag printer set up for them, and reports a failed print', async () => {
  const printRaw = vi.fn(async () => ({ ok: true }));
  const printHtml = vi.fn(async () => ({ ok: false, error: 'Out of paper' }));
  vi.stubGlobal('mirvoDesktop', { printRaw, printHtml });

  // TSPL without a printer falls back to HTML, where the stub's failure must come out as an error.
  savePrinterSettings({ ...loadPrinterSettings(), tagMode: 'TSPL', tagPrinter: null });
  await expect(printLabels([TAG], { ...OPTIONS, up: 2 })).rejects.toMatchObject({ code: 'PRINT_FAILED' });
  expect(printHtml).toHaveBeenCalledWith(expect.any(String), {
    silent: false,
    pageWidthMm: 103,
    pageHeightMm: 25,
    copies: 1,
  });

  // `tagMode` is still TSPL from the save above, so naming a printer is enough to switch.
  savePrinterSettings({ ...loadPrinterSettings(), tagPrinter: 'TSC' });
  expect(labelPrintMode('A4_65')).toBe('HTML');
  expect(await printLabels([TAG], OPTIONS)).toBe('TSPL');
  expect(printRaw).toHaveBeenCalledWith({ printer: 'TSC', data: buildTsplLabels([TAG], OPTIONS) });
});
