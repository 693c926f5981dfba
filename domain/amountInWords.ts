/*
 * Writes an amount of money in words from a table for each language. The amount is rounded to
 * paise and split into rupees and paise; the rupees are then divided into crores, lakhs, thousands
 * and the rest, and each group is worded by its own function. Special forms in a table go before
 * the regular composition, and groups are joined last, since a group's ending can depend on
 * whether another follows.
 */
import type { AmountWords } from './numberWords/amountWords.ts';
import { AMOUNT_WORDS } from './numberWords/languages.ts';

const THOUSAND = 1000;
const LAKH = 100_000;
const CRORE = 10_000_000;

const spaced = (...words: (string | false | undefined)[]) => words.filter(Boolean).join(' ');

/** The form that a group of words takes when another follows it: Tamil நூறு becomes நூற்று. */
function joinForm(text: string, words: AmountWords): string {
  // The first matching ending wins, so a longer ending must stand before a shorter one that it
  // contains.
  const join = words.joins?.find(([ending]) => text.endsWith(ending));
  return join ? text.slice(0, -join[0].length) + join[1] : text;
}

function joinGroups(groups: (string | false)[], words: AmountWords): string {
  const present = groups.filter((group) => group !== false);
  return present.map((group, index) => (index < present.length - 1 ? joinForm(group, words) : group)).join(' ');
}

function below100(count: number, words: AmountWords): string {
  // An empty entry counts as absent here and falls through to the next form. In English 34 is put
  // together from tens[3] and ones[4].
  return (
    words.below100?.[count] || words.ones[count] || spaced(words.tens[Math.floor(count / 10)], words.ones[count % 10])
  );
}

function below1000(count: number, words: AmountWords): string {
  const hundreds = Math.floor(count / 100);
  const rest = count % 100;
  return joinGroups(
    [
      hundreds > 0 && (words.hundreds?.[hundreds] || spaced(words.ones[hundreds], words.hundred)),
      rest > 0 && below100(rest, words),
    ],
    words,
  );
}

function lakhGroup(count: number, words: AmountWords): string {
  if (count === 1 && words.oneLakh) return words.oneLakh;
  return spaced(below100(count, words), (count > 1 && words.lakhPlural) || words.lakh);
}

/** Crores have no larger unit, so their count is itself a whole number: "One Thousand Crore". */
function croreGroup(count: number, words: AmountWords): string {
  if (count === 1 && words.oneCrore) return words.oneCrore;
  // For 1200 crore the count 1200 goes through wholeNumber again. This ends, because each round
  // divides by a crore.
  return spaced(wholeNumber(count, words), (count > 1 && words.crorePlural) || words.crore);
}

function wholeNumber(count: number, words: AmountWords): string {
  const crores = Math.floor(count / CRORE);
  const lakhs = Math.floor((count % CRORE) / LAKH);
  const thousands = Math.floor((count % LAKH) / THOUSAND);
  const rest = count % THOUSAND;
  return joinGroups(
    [
      crores > 0 && croreGroup(crores, words),
      lakhs > 0 && lakhGroup(lakhs, words),
      thousands > 0 && (words.thousands?.[thousands] || spaced(below100(thousands, words), words.thousand)),
      rest > 0 && below1000(rest, words),
    ],
    words,
  );
}

function composeAmountInWords(amount: number, words: AmountWords): string {
  // Rounding comes before the split, so 1.999 becomes 200 paise and reads as two rupees, never as
  // one rupee and a hundred paise.
  const totalPaise = Math.round(Math.abs(amount) * 100);
  if (totalPaise === 0) return words.zeroPhrase;
  const rupees = Math.floor(totalPaise / 100);
  const paise = totalPaise % 100;
  return spaced(
    amount < 0 && words.minus,
    rupees > 0 && spaced(words.rupees, wholeNumber(rupees, words)),
    rupees > 0 && paise > 0 && words.and,
    paise > 0 && spaced(below100(paise, words), words.paise),
    words.only,
  );
}

/** An amount of rupees in the Indian system of numbering; English for a language without a word table. */
export function amountInWords(amount: number, language = 'en'): string {
  // Searching the table's own entries keeps inherited names such as "constructor" from passing as
  // a language.
  const words = Object.entries(AMOUNT_WORDS).find(([code]) => code === language)?.[1];
  return composeAmountInWords(amount, words ?? AMOUNT_WORDS.en);
}

/** Papers state their total in whole rupees and without its sign. */
export function amountInWordsWholeRupees(paise: number, language: string): string {
  return amountInWords(Math.round(Math.abs(paise) / 100), language);
}
