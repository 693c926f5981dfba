/*
 * Checks that Hindi names match with or without the dot below a letter, whether it is written as a
 * sign of its own (U+093C) or within the letter (U+095E).
 */
import { expect, it } from 'vitest';
import { isPartOf, namedIn } from './names.ts';

it('finds a Hindi name with or without the dot that many leave out, but first the one spelt as typed', () => {
  const find = (typed: string, ...names: string[]) => namedIn(names, typed, (name) => [name]);
  expect(find('सफेद', 'काला', 'सफ\u093cेद')).toBe('सफ\u093cेद');
  expect(find('स\u095eेद', 'काला', 'सफेद')).toBe('सफेद');
  expect(find('सफेद', 'सफ\u093cेद', 'सफेद')).toBe('सफेद');
  expect(isPartOf('मुनाफा', ['ब्रांड से मुनाफ\u093cा'])).toBe(true);
});
