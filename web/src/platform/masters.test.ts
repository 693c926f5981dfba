/*
 * Checks the lookups built from a small set of masters, in which some entries are switched off.
 */
import { expect, test } from 'vitest';
import { masterLookups } from './masters.ts';

const location = (id: string, active: boolean, isDefault: boolean) => ({
  id,
  name: id,
  kind: 'GODOWN' as const,
  address: null,
  active,
  isDefault,
});
const ratio = (id: string, sizeScaleId: string | null, active = true) => ({
  id,
  name: id,
  sizeScaleId,
  sizes: [],
  pairs: [],
  active,
});

const masters = masterLookups({
  brands: [],
  categories: [],
  scales: [],
  seasons: [],
  colours: [{ id: 'c', name: 'Red', hex: '#FF0000' }],
  locations: [location('closed', false, true), location('front', true, false), location('back', true, false)],
  ratios: [ratio('men', 'M'), ratio('any', null), ratio('kids', 'K'), ratio('old', 'M', false)],
});

test('an entry that is switched off is never offered but keeps its name', () => {
  // "closed" is marked as the default but is not active, so no default is left among the active
  // ones and the first of them, "front", steps in.
  expect(masters.defaultLocation?.id).toBe('front');
  expect(masters.locationName('closed')).toBe('closed');
  // "any" has no scale and so fits each one; "kids" belongs to K, and "old" is switched off.
  expect(masters.ratiosFor('M').map(({ id }) => id)).toEqual(['men', 'any']);
});

test('colours are found in any case, and a category without a text of ours reads as typed', () => {
  expect(masters.colourHex('RED')).toBe('#FF0000');
  expect(masters.categoryLabel({ code: 'UNHEARD_OF', name: 'Mojari' })).toBe('Mojari');
});
