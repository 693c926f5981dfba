/*
 * Checks the wording of amounts against known phrases in each listed language, then that different
 * amounts never share a phrase, and last the whole-rupee form used on papers.
 */
import { expect, test } from 'vitest';
import { amountInWords, amountInWordsWholeRupees } from './amountInWords.ts';
import { AMOUNT_WORDS } from './numberWords/languages.ts';

// The language "constructor" is a name that every plain object inherits; it must fall back to
// English and not find that inherited member.
test.each([
  ['en', 0, 'Rupees Zero Only'],
  ['en', 0.004, 'Rupees Zero Only'],
  ['en', 0.75, 'Seventy Five Paise Only'],
  ['en', -5, 'Minus Rupees Five Only'],
  ['en', 1234.5, 'Rupees One Thousand Two Hundred Thirty Four and Fifty Paise Only'],
  ['en', 2_05_00_000, 'Rupees Two Crore Five Lakh Only'],
  ['en', 1200_00_00_000, 'Rupees One Thousand Two Hundred Crore Only'],
  ['constructor', 101, 'Rupees One Hundred One Only'],
  ['hi', 1_21_099, 'रुपये एक लाख इक्कीस हज़ार निन्यानवे मात्र'],
  ['bn', 2149, 'টাকা দুই হাজার একশত ঊনপঞ্চাশ মাত্র'],
  ['mr', 100, 'रुपये शंभर मात्र'],
  ['mr', 125, 'रुपये एकशे पंचवीस मात्र'],
  ['te', 2500, 'రూపాయలు రెండు వేల ఐదు వందలు మాత్రమే'],
  ['te', 2_00_00_000, 'రూపాయలు రెండు కోట్లు మాత్రమే'],
  ['ta', 2000, 'ரூபாய் இரண்டாயிரம் மட்டும்'],
  ['ta', 2500, 'ரூபாய் இரண்டாயிரத்து ஐந்நூறு மட்டும்'],
  ['ta', 1_11_125, 'ரூபாய் ஒரு லட்சத்து பதினோராயிரத்து நூற்று இருபத்தைந்து மட்டும்'],
  ['gu', 299, 'રૂપિયા બસો નવ્વાણું માત્ર'],
  ['kn', 21_123, 'ರೂಪಾಯಿ ಇಪ್ಪತ್ತೊಂದು ಸಾವಿರದ ನೂರ ಇಪ್ಪತ್ತಮೂರು ಮಾತ್ರ'],
  ['or', 550, 'ଟଙ୍କା ପାଞ୍ଚ ଶହ ପଚାଶ ମାତ୍ର'],
  ['ml', 21_995, 'രൂപ ഇരുപത്തൊന്നായിരത്തി തൊള്ളായിരത്തി തൊണ്ണൂറ്റഞ്ച് മാത്രം'],
  ['pa', 3060, 'ਰੁਪਏ ਤਿੰਨ ਹਜ਼ਾਰ ਸੱਠ ਮਾਤਰ'],
  ['as', 280, 'টকা দুশ আশী মাথোন'],
])('%s writes %d', (language, amount, words) => {
  expect(amountInWords(amount, language)).toBe(words);
});

test.each(Object.keys(AMOUNT_WORDS))('no two amounts read alike in %s', (language) => {
  // Covers 0 to 999 and the same counts in thousands. Zero occurs twice, so the 2000 entries hold
  // 1999 distinct amounts, which is why both sides are compared as sets.
  const amounts = Array.from({ length: 1000 }, (_, count) => [count, count * 1000]).flat();
  expect(new Set(amounts.map((amount) => amountInWords(amount, language))).size).toBe(new Set(amounts).size);
});

test('papers drop the sign and round half a rupee up', () => {
  expect(amountInWordsWholeRupees(-250, 'en')).toBe('Rupees Three Only');
});
