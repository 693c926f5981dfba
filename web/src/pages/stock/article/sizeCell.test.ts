/*
 * Checks which actions are offered, and in what order.
 */
import { expect, test } from 'vitest';
import { cellActions } from './sizeCell.ts';

test.each([
  [{}, true, ['addBarcode', 'retire']],
  [{ seconds: 3 }, true, ['backToGood', 'writeOff', 'addBarcode']],
  [{ qty: 2 }, true, ['markDamaged', 'display', 'addBarcode']],
  [{ qty: 2, damaged: 1 }, false, ['display', 'addBarcode']],
  [{ made: false }, true, ['restore']],
])('a size with %j, for one who may adjust stock (%s), offers %j', (state, adjusts, actions) => {
  const cell = { made: true, qty: 0, damaged: 0, seconds: 0, ...state };
  // Every ordinary right is granted, so the cases differ only in the size's state and the right to
  // adjust stock. Without that right, damaged pairs offer neither backToGood nor writeOff.
  expect(cellActions(cell, { can: () => true, special: () => adjusts })).toEqual(actions);
});
