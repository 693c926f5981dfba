/*
 * Checks the pure logic behind the production forms without rendering anything: drafts and
 * requests, totals, the saving of several rows, limits on counts, and texts. Each test builds its
 * own small input and compares the whole result or the part that matters. Amounts are whole paise,
 * quantities are thousandths of a unit and tax rates are hundredths of a percent, so 100_00 is
 * ₹100.00, 1000 is one unit and 500 is 5%.
 */
import type { BomEditorRecord } from '@mirvo/domain/api/production/boms.ts';
import type { KarigarStatement } from '@mirvo/domain/api/production/karigars.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { expect, test } from 'vitest';
import { stageName } from '#topics/print/production/texts.ts';
import { bomDraft, bomRequest, NEW_GROUP, NEW_LINE } from './bom/bomDraft.ts';
import { statementMessage } from './karigars/statementText.ts';
import { newWorkRow, saveWorkRows } from './karigars/workRows.ts';
import { countsShown, outcomeCaps } from './order/finishCounts.ts';
import {
  NEW_PURCHASE_LINE,
  NEXT_BILL,
  type PurchaseForm,
  purchaseRequest,
  purchaseTotals,
  withMaterial,
} from './purchase/purchaseForm.ts';

test('a bill of materials goes back as it came, and not while a line or group is incomplete', () => {
  // The group names a colour and no size, which the editor cannot set, so this proves that colours
  // survive the round trip.
  const lines = [{ materialId: 'upper', qtyMilli: 1500, overrides: [{ colours: ['Tan'], materialId: 'tan' }] }];
  const record: BomEditorRecord = {
    article: { articleNo: 'A1', name: 'Oxford', sizes: ['7'] },
    bom: { articleId: 'a', lines, labour: [{ stage: 'CUTTING', ratePaise: 0 }], notes: null },
    stages: [
      { code: 'CUTTING', name: 'Cutting', ratePaise: 500 },
      { code: 'PACKING', name: 'Packing', ratePaise: 200 },
    ],
  };
  const draft = bomDraft(record);
  // CUTTING keeps its saved 0 although the stage offers 500, while PACKING has no saved rate and
  // takes 200. toEqual ignores keys that are undefined, so the omitted wastage and sizes do not
  // count as differences.
  expect(bomRequest(draft, record.stages)).toEqual({
    lines,
    labour: [
      { stage: 'CUTTING', ratePaise: 0 },
      { stage: 'PACKING', ratePaise: 200 },
    ],
    overheadPaise: 0,
    notes: null,
  });

  const sole = { ...NEW_LINE, materialId: 'sole', qtyMilli: 1000 };
  // In turn: no line at all, a good line beside one with quantity 0, a group with a size but no
  // change, and a group with a change but no size or colour.
  const incomplete = [
    [],
    [sole, { ...sole, qtyMilli: 0 }],
    [{ ...sole, overrides: [{ ...NEW_GROUP, sizes: ['7'] }] }],
    [{ ...sole, overrides: [{ ...NEW_GROUP, qtyMilli: 5 }] }],
  ];
  for (const edited of incomplete) expect(bomRequest({ ...draft, lines: edited }, record.stages)).toBeNull();
});

test('a purchase takes GST line by line, ignores lines without a material and cannot be overpaid', () => {
  // One unit per line, so the amount before tax equals the rate.
  const line = (materialId: string | null, rate: number) => ({ materialId, qtyMilli: 1000, rate, gstRateBp: 500 });
  const form: PurchaseForm = {
    ...NEXT_BILL,
    supplierId: 's',
    date: todayIst(),
    lines: [line('a', 10), line('b', 11), line(null, 99)].map((typed) => ({ ...NEW_PURCHASE_LINE, ...typed })),
  };
  const paying = (amount: number): PurchaseForm => ({
    ...form,
    payments: [{ mode: 'CASH', amount, txnRef: '', bankAccountId: '' }],
    paidWhole: false,
  });
  // 5% of 10 and of 11 is 0.5 and 0.55, and each rounds up to 1, giving a tax of 2. Taxed
  // together, 21 would give only 1. The line at 99 has no material and stays out, so the total is
  // 23 and 3 remains after paying 20.
  expect(purchaseTotals(paying(20))).toMatchObject({ gst: 2, total: 23, onCredit: 3 });
  // Paying the whole overrides the typed 20 with the total.
  expect(purchaseRequest({ ...paying(20), paidWhole: true })).toMatchObject({ payments: [{ amount: 23 }] });
  expect(purchaseRequest(form)).toEqual({ supplierId: 's', lines: [line('a', 10), line('b', 11)] });
  // One paisa above the total of 23 is enough to refuse the purchase.
  expect(purchaseRequest(paying(24))).toBeNull();
  // Once a material is chosen the line counts as begun, so it blocks the request instead of being
  // skipped like the line without one.
  const begun = { ...NEW_PURCHASE_LINE, materialId: 'b' };
  expect(purchaseRequest({ ...form, lines: [...form.lines, begun] })).toBeNull();
});

test('another material brings its own rate and GST, unless they were typed', () => {
  const leather = withMaterial(
    { ...NEW_PURCHASE_LINE, qtyMilli: 12_000 },
    { id: 'leather', avgCost: 100_00, gstRateBp: 500 },
  );
  const thread = { id: 'thread', avgCost: 40_00, gstRateBp: 1200 };
  // The first material had filled in 100_00 by itself, so the second may replace it. The quantity
  // belongs to the line and stays.
  expect(withMaterial(leather, thread)).toMatchObject({ qtyMilli: 12_000, rate: 40_00, gstRateBp: 1200 });
  // Only the rate is marked as typed here, so it holds while the tax rate still follows the new
  // material.
  expect(withMaterial({ ...leather, typed: { rate: 100_00 } }, thread)).toMatchObject({
    rate: 100_00,
    gstRateBp: 1200,
  });
});

test('saving work goes on after a refusal, and leaves the failed and the begun rows under their ids', async () => {
  const row = (karigarId: string | null, pairs: number | null) => ({
    ...newWorkRow({ karigarId: null, orderId: null }),
    stage: 'CUTTING',
    karigarId,
    pairs,
    isTyped: karigarId !== null,
  });
  // The refused row stands before a good one, to show that the loop carries on to b.
  const rows = [row('a', 1), row('refused', 2), row('begun', null), row(null, null), row('b', 3)];
  const outcome = await saveWorkRows(rows, ({ karigarId }) =>
    karigarId === 'refused' ? Promise.reject('no') : Promise.resolve(),
  );
  // The row with neither worker nor pairs appears in no count and is not left over, while the
  // begun one comes back unchanged and without an error.
  expect(outcome).toEqual({ saved: 2, failed: 1, left: [{ ...rows[1], error: 'no' }, rows[2]] });
});

test('the three outcomes of a cell together stay within its order, and good pairs give way until they are typed', () => {
  const ordered = [{ colour: 'Black', size: '7', qty: 10 }];
  const pairs = (qty: number) => ({ Black: { 7: qty } });
  const typed = { good: {}, seconds: pairs(3), rejected: {} };
  // With 3 seconds typed out of 10 ordered, the suggested 10 good pairs shrink to 7. A suggestion
  // of 6 fits beside the 3 and is left alone.
  expect(countsShown(ordered, pairs(10), typed).good).toEqual(pairs(7));
  expect(countsShown(ordered, pairs(6), typed).good).toEqual(pairs(6));
  expect(outcomeCaps(ordered, typed, 'good')).toEqual(pairs(7));
  // Good pairs that were not typed take up no room, so 10 less 3 leaves 7 for rejects. Once 7 good
  // pairs are typed, nothing is left.
  expect(outcomeCaps(ordered, typed, 'rejected')).toEqual(pairs(7));
  expect(outcomeCaps(ordered, { ...typed, good: pairs(7) }, 'rejected')).toEqual(pairs(0));
});

// A given name wins over the built-in one, an unknown code gets the general text, and an empty
// code gives an empty text even with a name.
test.each([
  ['STITCHING', undefined, 'Upper stitching'],
  ['CUTTING', 'Katai', 'Katai'],
  ['POLISH', undefined, 'Other work'],
  ['', 'Cutting', ''],
])('the stage %s named %s shows as "%s"', (code, name, shown) => {
  expect(stageName(code, name)).toBe(shown);
});

test("a statement's message ends with the advance that the karigar holds", () => {
  // The closing balance is 0 + 100 − 600 = −500 rupees. Below zero, the worker holds money in
  // advance, and the message shows the amount without its sign.
  const statement: KarigarStatement = {
    karigar: { id: 'k', name: 'Ramu', kind: 'KARIGAR', phone: null, address: null, notes: null },
    from: '2026-06-01',
    to: '2026-06-07',
    opening: 0,
    earned: 100_00,
    pairs: 10,
    advances: 600_00,
    paid: 0,
    recovered: 0,
    closing: -500_00,
    byStage: [{ stage: 'Cutting', pairs: 10, amount: 100_00 }],
    work: [],
    entries: [],
  };
  expect(statementMessage(statement).split('\n')).toEqual([
    'Ramu — work statement',
    '01 Jun 2026 – 07 Jun 2026',
    '',
    'Opening balance: ₹0.00',
    'Work done: ₹100.00 (10 pairs)',
    '  • Cutting: 10 = ₹100.00',
    'Advances: ₹600.00',
    'Paid: ₹0.00',
    '*Advance with karigar: ₹500.00*',
  ]);
});
