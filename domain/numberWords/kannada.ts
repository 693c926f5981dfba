/*
 * Builds the Kannada words for amounts. Only 1 to 19 and the round tens are spelled out; `upTo99`
 * joins them through `compound`, and `wordForEach` then derives the small-number lists from the
 * result.
 */
import { type AmountWords, fromOne, fromTwenty, fuse, upTo99, wordForEach } from './amountWords.ts';

const ONES = fromOne(`
  ಒಂದು, ಎರಡು, ಮೂರು, ನಾಲ್ಕು, ಐದು, ಆರು, ಏಳು, ಎಂಟು, ಒಂಬತ್ತು, ಹತ್ತು,
  ಹನ್ನೊಂದು, ಹನ್ನೆರಡು, ಹದಿಮೂರು, ಹದಿನಾಲ್ಕು, ಹದಿನೈದು, ಹದಿನಾರು, ಹದಿನೇಳು, ಹದಿನೆಂಟು, ಹತ್ತೊಂಬತ್ತು`);
const TENS = fromTwenty(`
  ಇಪ್ಪತ್ತು, ಮೂವತ್ತು, ನಲವತ್ತು, ಐವತ್ತು, ಅರವತ್ತು, ಎಪ್ಪತ್ತು, ಎಂಬತ್ತು, ತೊಂಬತ್ತು`);
const VOWEL_SIGNS = { ಆ: 'ಾ', ಎ: 'ೆ', ಏ: 'ೇ', ಐ: 'ೈ', ಒ: 'ೊ' };

/** A ten drops its closing vowel before a consonant too: ಇಪ್ಪತ್ತಮೂರು. */
function compound(ten: string, unit: string): string {
  // ಎರಡು opens with a vowel of the table, so ಇಪ್ಪತ್ತು gives ಇಪ್ಪತ್ತೆರಡು. Both branches cut one
  // character, so each ten must end in its vowel sign.
  return unit.charAt(0) in VOWEL_SIGNS ? fuse(ten, unit, VOWEL_SIGNS) : ten.slice(0, -1) + unit;
}

/**
 * The slice keeps entries 0 to 10, and `count &&` leaves entry 0 empty instead of a bare ಸಾವಿರ.
 */
export const KANNADA: AmountWords = {
  ...wordForEach(upTo99(ONES, TENS, compound)),
  hundreds: fromOne(`
    ನೂರು, ಇನ್ನೂರು, ಮುನ್ನೂರು, ನಾನೂರು, ಐನೂರು,
    ಆರುನೂರು, ಏಳುನೂರು, ಎಂಟುನೂರು, ಒಂಬೈನೂರು`),
  thousands: ONES.slice(0, 11).map((count) => count && `${count} ಸಾವಿರ`),
  hundred: 'ನೂರು',
  thousand: 'ಸಾವಿರ',
  lakh: 'ಲಕ್ಷ',
  crore: 'ಕೋಟಿ',
  joins: [
    ['ನೂರು', 'ನೂರ'],
    ['ಸಾವಿರ', 'ಸಾವಿರದ'],
    ['ಲಕ್ಷ', 'ಲಕ್ಷದ'],
  ],
  rupees: 'ರೂಪಾಯಿ',
  paise: 'ಪೈಸೆ',
  and: 'ಮತ್ತು',
  only: 'ಮಾತ್ರ',
  minus: 'ಋಣ',
  zeroPhrase: 'ರೂಪಾಯಿ ಶೂನ್ಯ ಮಾತ್ರ',
};
