/*
 * Builds the Tamil words for amounts. The counts up to 99 are put together first, and each
 * thousand is then derived from its count, so a change to a unit or a joining ten reaches both
 * lists.
 */
import { type AmountWords, fromOne, fromTwenty, fuse, upTo99, wordForEach } from './amountWords.ts';

const ONES = fromOne(`
  ஒன்று, இரண்டு, மூன்று, நான்கு, ஐந்து,
  ஆறு, ஏழு, எட்டு, ஒன்பது, பத்து,
  பதினொன்று, பன்னிரண்டு, பதின்மூன்று, பதினான்கு, பதினைந்து,
  பதினாறு, பதினேழு, பதினெட்டு, பத்தொன்பது`);
const TENS = fromTwenty(`
  இருபது, முப்பது, நாற்பது, ஐம்பது, அறுபது, எழுபது, எண்பது, தொண்ணூறு`);
const JOINING_TENS = fromTwenty(`
  இருபத்து, முப்பத்து, நாற்பத்து, ஐம்பத்து,
  அறுபத்து, எழுபத்து, எண்பத்து, தொண்ணூற்று`);
const VOWEL_SIGNS = { ஆ: 'ா', இ: 'ி', எ: 'ெ', ஏ: 'ே', ஐ: 'ை', ஒ: 'ொ' };

/**
 * ஒன்று opens with a vowel and fuses into இருபத்தொன்று; மூன்று does not, and is simply added:
 * இருபத்துமூன்று.
 */
const BELOW_100 = upTo99(ONES, TENS, (ten, unit, digit) => fuse(JOINING_TENS[digit] ?? ten, unit, VOWEL_SIGNS));

/** A closing "one" changes before "thousand": பதினொன்று makes பதினோராயிரம். */
function thousandsOf(count: string): string {
  // The full letter ஒ keeps a lone "one" from matching the ending tested below, so it needs its
  // own case.
  if (count === 'ஒன்று') return 'ஆயிரம்';
  // Only three itself changes so; பதின்மூன்று falls through to `fuse` and makes பதின்மூன்றாயிரம்.
  if (count === 'மூன்று') return 'மூவாயிரம்';
  if (count.endsWith('ொன்று')) return count.replace('ொன்று', 'ோராயிரம்');
  // The regular case: இரண்டு makes இரண்டாயிரம்.
  return fuse(count, 'ஆயிரம்', VOWEL_SIGNS);
}

/**
 * `count &&` keeps entry 0 empty, where `thousandsOf` would return a word without its first
 * letter.
 */
export const TAMIL: AmountWords = {
  ...wordForEach(BELOW_100),
  hundreds: fromOne(`
    நூறு, இருநூறு, முந்நூறு, நானூறு, ஐந்நூறு,
    அறுநூறு, எழுநூறு, எண்ணூறு, தொள்ளாயிரம்`),
  thousands: BELOW_100.map((count) => count && thousandsOf(count)),
  hundred: 'நூறு',
  thousand: 'ஆயிரம்',
  lakh: 'லட்சம்',
  crore: 'கோடி',
  oneLakh: 'ஒரு லட்சம்',
  oneCrore: 'ஒரு கோடி',
  joins: [
    ['ாயிரம்', 'ாயிரத்து'],
    ['ஆயிரம்', 'ஆயிரத்து'],
    ['ூறு', 'ூற்று'],
    ['லட்சம்', 'லட்சத்து'],
    ['கோடி', 'கோடியே'],
  ],
  rupees: 'ரூபாய்',
  paise: 'பைசா',
  and: 'மற்றும்',
  only: 'மட்டும்',
  minus: 'கழித்தல்',
  zeroPhrase: 'ரூபாய் பூஜ்ஜியம் மட்டும்',
};
