/*
 * Supplies the English words for amounts. It has no `below100` or fused lists, because English
 * tens and ones simply stand side by side.
 */
import { type AmountWords, fromOne, fromTwenty } from './amountWords.ts';

/**
 * `fromOne` trims each word, so the line breaks inside these lists do no harm.
 */
export const ENGLISH: AmountWords = {
  ones: fromOne(`
    One, Two, Three, Four, Five, Six, Seven, Eight, Nine, Ten,
    Eleven, Twelve, Thirteen, Fourteen, Fifteen, Sixteen, Seventeen, Eighteen, Nineteen`),
  tens: fromTwenty(`
    Twenty, Thirty, Forty, Fifty, Sixty, Seventy, Eighty, Ninety`),
  hundred: 'Hundred',
  thousand: 'Thousand',
  lakh: 'Lakh',
  crore: 'Crore',
  rupees: 'Rupees',
  paise: 'Paise',
  and: 'and',
  only: 'Only',
  minus: 'Minus',
  zeroPhrase: 'Rupees Zero Only',
};
