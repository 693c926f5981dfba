import type { PurchasePricingRow } from '@mirvo/domain/api/purchases.ts';
import { expect, test } from 'vitest';
import { billTermsOf } from '../grid/billTerms.ts';
import {
  buildOrderLines,
  hasMissingRate,
  newArticleBlock,
  newColourRow,
  type PurchaseColourRow,
  withColour,
} from '../grid/entryBlocks.ts';
import { blankReceipt, receiptSaveRequest, type ReceiptValues } from './receiptRequest.ts';

const NEW_ARTICLE = {
  id: 'new',
  name: 'Loafer',
  brandId: null,
  categoryId: null,
  sizeScaleId: 'uk',
  sizes: ['7', '8'],
  mrp: 0,
};
const PARTIES = { supplierId: 'agra' };

const row = (colour: string, fields: Partial<PurchaseColourRow>) => ({
  ...newColourRow(colour, null, null),
  ...fields,
});
const newBlock = (...rows: PurchaseColourRow[]) => ({ ...newArticleBlock(NEW_ARTICLE, ''), rows, applyMrp: true });
const oldBlock = (articleId: string, ...rows: PurchaseColourRow[]) => ({
  ...newBlock(...rows),
  articleId,
  isNew: undefined,
});
const advice = (articleId: string): [string, PurchasePricingRow] => [
  articleId,
  {
    articleId,
    articleNo: '',
    name: '',
    landingCost: 0,
    mrp: 0,
    wsp: 0,
    suggestedMrp: 999_00,
    suggestedWsp: 700_00,
    marginBp: 0,
    warnings: [],
    costChangeBp: null,
    previousCost: null,
  },
];

test('a bill sends only what has pairs, and a new article on its first such line', () => {
  const blocks = [
    newBlock(
      row('Red', { qty: { 7: 0 } }),
      row('Tan', { qty: { 7: 2, 8: 0 }, rate: 500, gstRateBp: 0, discountBp: 0, barcodes: { 7: 'AAA', 8: 'BBB' } }),
      row('Black', { free: { 8: 1 } }),
    ),
    oldBlock('billed', row('Black', { qty: { 8: 1 }, rate: 1, discountBp: 500 })),
    oldBlock('emptied', row('Black', {})),
  ];
  const pricing = new Map(['new', 'billed', 'emptied'].map(advice));
  const { lines, prices } = receiptSaveRequest(PARTIES, blankReceipt('2026-05-02', blocks), 1, pricing);
  expect(hasMissingRate(blocks)).toBe(false);
  expect(lines).toEqual([
    {
      article: { ...NEW_ARTICLE, mrp: 999_00 },
      colour: 'Tan',
      sizes: { 7: 2 },
      rate: 500,
      gstRateBp: 0,
      barcodes: { 7: 'AAA' },
    },
    { articleId: 'new', colour: 'Black', sizes: {}, rate: 0, free: { 8: 1 } },
    { articleId: 'billed', colour: 'Black', sizes: { 8: 1 }, rate: 1, discountBp: 500 },
  ]);
  expect(prices).toEqual([{ articleId: 'billed', mrp: 999_00 }]);
  expect(buildOrderLines(blocks.slice(1))).toEqual([
    { articleId: 'billed', colour: 'Black', sizes: { 8: 1 }, rate: 1 },
  ]);
});

test('what a choice has hidden is not sent', () => {
  const typed: ReceiptValues = {
    ...blankReceipt(),
    chargesGstBp: 1200,
    payChoice: 'PAID',
    dueDate: '2026-06-01',
  };
  expect(receiptSaveRequest(PARTIES, { ...typed, consignment: true }, 100)).toMatchObject({
    chargesGstBp: 0,
    payments: undefined,
    dueDate: undefined,
  });
  expect(receiptSaveRequest(PARTIES, { ...typed, payChoice: 'CREDIT' }, 100).payments).toBeUndefined();
  expect(receiptSaveRequest(PARTIES, typed, 100).payments).toMatchObject([{ mode: 'CASH', amount: 100 }]);
  expect(receiptSaveRequest(PARTIES, { ...typed, paidWhole: false }, 100).payments).toBeUndefined();
});

test('a further colour takes the spelling of the article and the terms of the last row, once', () => {
  const block = {
    ...oldBlock('shoe', row('Black', { rate: 500, discountBp: 200 })),
    known: [{ name: 'Tan', hex: '#C68E55' }],
  };
  const withTan = withColour(block, ' tan ', () => null);
  expect(withTan.rows[1]).toMatchObject({ colour: 'Tan', hex: '#C68E55', rate: 500, discountBp: 200 });
  expect(withColour(withTan, 'TAN', () => null)).toBe(withTan);
});

test("a row's landing cost weighs only the lines that have one, in whatever order", () => {
  const line = (pairs: number, landingCost?: number) => ({
    articleId: 'a',
    colour: 'Tan',
    pairs,
    landingCost,
    gstRateBp: 500,
  });
  const lines = [line(5), line(2, 10_000), line(1, 13_000)];
  for (const order of [lines, lines.toReversed()]) {
    expect(billTermsOf({ lines: order, taxMode: 'GST' }, false).rowInfos.get('a|tan')).toEqual({
      landing: 11_000,
      taxable: null,
      gstRates: [500],
    });
  }
});
