import { expect, test } from 'vitest';
import { openingDraft, resolveRequestOf, type ResolutionDraft } from './detail/resolution.ts';
import { lookupOrder } from './newClaim/findClaimBill.ts';

test.for([
  ['98765 43210', false, 'mobile'],
  ['+919876543210', false, 'mobile'],
  ['987654321', false, 'number'],
  ['9876543210', true, 'pair'],
] as const)('"%s" (scanned: %s) is looked up by %s first', ([text, scanned, first]) => {
  expect(lookupOrder(text, scanned)[0]).toBe(first);
});

test('digits that several bills have in their numbers list those bills last, a long code none', () => {
  expect(lookupOrder('0042', false)).toEqual(['number', 'pair', 'mobile']);
  expect(lookupOrder('8901234567890', false)).toEqual(['number', 'pair']);
});

test('a typed pair of nobody in particular can only be refunded or rejected as it stands', () => {
  const claim = { variantId: null, customerId: null, price: 500_00 };
  const settle = (draft: Partial<ResolutionDraft>) => resolveRequestOf(claim, { ...openingDraft(claim), ...draft });

  for (const resolution of ['REPLACE', 'REPAIR', 'CREDIT', 'REJECTED'] as const)
    expect(settle({ resolution })).toBeNull();
  expect(settle({ resolution: 'REFUND' })).toMatchObject({
    refund: [{ mode: 'CASH', amount: 500_00 }],
    takePair: true,
  });
  expect(settle({ resolution: 'REJECTED', note: ' Burnt ' })).toEqual({ resolution: 'REJECTED', note: 'Burnt' });
});
