/*
 * Builds the Malayalam words for amounts. `upTo99` runs twice with the same `compound`: once for
 * the counts and once for the thousands, which are fused words of their own.
 */
import { type AmountWords, fromOne, fromTwenty, fuse, upTo99, wordForEach } from './amountWords.ts';

const ONES = fromOne(`
  ഒന്ന്, രണ്ട്, മൂന്ന്, നാല്, അഞ്ച്,
  ആറ്, ഏഴ്, എട്ട്, ഒമ്പത്, പത്ത്,
  പതിനൊന്ന്, പന്ത്രണ്ട്, പതിമൂന്ന്, പതിനാല്, പതിനഞ്ച്,
  പതിനാറ്, പതിനേഴ്, പതിനെട്ട്, പത്തൊമ്പത്`);
const TENS = fromTwenty(`
  ഇരുപത്, മുപ്പത്, നാൽപ്പത്, അമ്പത്, അറുപത്, എഴുപത്, എൺപത്, തൊണ്ണൂറ്`);
/**
 * The form a ten takes before a unit: ഇരുപത് alone, but ഇരുപത്തി in ഇരുപത്തിരണ്ട്.
 */
const JOINING_TENS = fromTwenty(`
  ഇരുപത്തി, മുപ്പത്തി, നാൽപ്പത്തി, അമ്പത്തി,
  അറുപത്തി, എഴുപത്തി, എൺപത്തി, തൊണ്ണൂറ്റി`);
const THOUSANDS_BELOW_20 = fromOne(`
  ആയിരം, രണ്ടായിരം, മൂവായിരം, നാലായിരം, അയ്യായിരം,
  ആറായിരം, ഏഴായിരം, എണ്ണായിരം, ഒമ്പതിനായിരം, പതിനായിരം,
  പതിനൊന്നായിരം, പന്ത്രണ്ടായിരം, പതിമൂവായിരം, പതിനാലായിരം, പതിനയ്യായിരം,
  പതിനാറായിരം, പതിനേഴായിരം, പതിനെണ്ണായിരം, പത്തൊമ്പതിനായിരം`);
const TENS_OF_THOUSANDS = fromTwenty(`
  ഇരുപതിനായിരം, മുപ്പതിനായിരം, നാൽപ്പതിനായിരം, അമ്പതിനായിരം,
  അറുപതിനായിരം, എഴുപതിനായിരം, എൺപതിനായിരം, തൊണ്ണൂറായിരം`);
/**
 * അ has no sign of its own, so its entry is empty, yet it must be listed: ഇരുപത്തി and അഞ്ച് make
 * ഇരുപത്തഞ്ച്. Left out, the two would merely be put side by side.
 */
const VOWEL_SIGNS = { അ: '', ആ: 'ാ', എ: 'െ', ഏ: 'േ', ഒ: 'ൊ' };

/**
 * The digit picks the joining form, so the `ten` passed in shows only in the round numbers that
 * `upTo99` adds itself.
 */
function compound(ten: string, unit: string, digit: number): string {
  // A lone thousand leaves its "one" unsaid, which twenty-one thousand cannot.
  return fuse(JOINING_TENS[digit] ?? ten, unit === 'ആയിരം' ? 'ഒന്നായിരം' : unit, VOWEL_SIGNS);
}

/**
 * `joins` lists the ending of a thousand twice because a fused word carries the vowel sign, while
 * ആയിരം alone opens with the full letter.
 */
export const MALAYALAM: AmountWords = {
  ...wordForEach(upTo99(ONES, TENS, compound)),
  hundreds: fromOne(`
    നൂറ്, ഇരുനൂറ്, മുന്നൂറ്, നാനൂറ്, അഞ്ഞൂറ്,
    അറുനൂറ്, എഴുനൂറ്, എണ്ണൂറ്, തൊള്ളായിരം`),
  thousands: upTo99(THOUSANDS_BELOW_20, TENS_OF_THOUSANDS, compound),
  hundred: 'നൂറ്',
  thousand: 'ആയിരം',
  lakh: 'ലക്ഷം',
  crore: 'കോടി',
  oneLakh: 'ഒരു ലക്ഷം',
  oneCrore: 'ഒരു കോടി',
  joins: [
    ['ായിരം', 'ായിരത്തി'],
    ['ആയിരം', 'ആയിരത്തി'],
    ['ൂറ്', 'ൂറ്റി'],
    ['ലക്ഷം', 'ലക്ഷത്തി'],
  ],
  rupees: 'രൂപ',
  paise: 'പൈസ',
  and: 'ഒപ്പം',
  only: 'മാത്രം',
  minus: 'മൈനസ്',
  zeroPhrase: 'രൂപ പൂജ്യം മാത്രം',
};
