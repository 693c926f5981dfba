export function isValidPriceCodeWord(word: string | null | undefined): word is string {
  return word?.length === 10 && new Set(word.toUpperCase()).size === 10;
}

/** The cost in whole rupees, spelt in the shop's secret word: its letters stand for 1 to 9, then 0. */
export function encodePriceCode(cost: number | null | undefined, word: string | null | undefined): string {
  if (!cost || cost < 0 || !isValidPriceCodeWord(word)) return '';
  const letters = word.toUpperCase();
  return String(Math.round(cost / 100)).replace(/\d/g, (digit) => letters.charAt((Number(digit) + 9) % 10));
}
