/*
 * Checks the purchase papers in two ways: the exact lines of the text message, and that no rupee
 * sign gets into papers meant to be without money. One small order serves both tests.
 */
import { expect, test } from 'vitest';
import {
  debitNoteHtml,
  purchaseOrderHtml,
  type PurchaseOrderPrintDocument,
  purchaseOrderText,
} from './purchasePapers.ts';

const SHOP = { name: 'Metro Footwear' };
/**
 * Size 6 has no quantity, so it must not be listed. The figures agree: 2 and 3 make 5 pairs, and 5
 * at 500 rupees make 2,500.
 */
const ORDER: PurchaseOrderPrintDocument = {
  number: 'PO/26-27/0001',
  date: '2026-05-02',
  expectedDate: null,
  notes: 'By road',
  pairs: 5,
  amount: 2500_00,
  supplier: { name: 'Agra Shoe Works', address: null, city: 'Agra', phone: null, gstin: null },
  groups: [
    {
      articleNo: 'D10',
      name: 'Derby',
      colour: 'Tan',
      sizes: ['6', '7', 'FREE'],
      qty: { 7: 2, FREE: 3 },
      pairs: 5,
      rate: 500_00,
      amount: 2500_00,
    },
  ],
};

test('an order as a WhatsApp text', () => {
  expect(purchaseOrderText(ORDER, SHOP, 'en').split('\n')).toEqual([
    '*Purchase Order PO/26-27/0001*',
    'Metro Footwear',
    'Date: 02 May 2026',
    '',
    '*D10* Derby — Tan',
    '7×2  –×3  = 5',
    '',
    'Total: 5 Pairs',
    'Notes: By road',
  ]);
  // The cancelled mark has to be the second line, straight after the title and before the shop's
  // name.
  expect(purchaseOrderText({ ...ORDER, status: 'CANCELLED' }, SHOP, 'hi').split('\n')[1]).toBe('*रद्द*');
});

test('papers print no money for those who may not see it', () => {
  // This note has no `total`, though its groups still carry rates and amounts, so the test shows
  // that a missing total is enough to hide them.
  const note = { ...ORDER, purchaseNumber: null, billNo: null, reason: null };
  expect(purchaseOrderHtml(ORDER, SHOP, 'ta')).toContain('₹2,500.00');
  expect(purchaseOrderHtml(ORDER, SHOP, 'ta', { showRates: false })).not.toContain('₹');
  expect(debitNoteHtml(note, SHOP, 'hi')).not.toContain('₹');
});
