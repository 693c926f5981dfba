export function isValidPriceCodeWord(word: string | null | undefined): word is string {
  return word?.length === 10 && new Set(word.toUpperCase()).size === 10;
}

/** The cost in whole rupees, spelt in the shop's secret word: its letters stand for 1 to 9, then 0. */
export function encodePriceCode(cost: number | null | undefined, word: string | null | undefined): string {
  if (!cost || cost < 0 || !isValidPriceCodeWord(word)) return '';
  const letters = word.toUpperCase();
  return String(Math.round(cost / 100)).replace(/\d/g, (digit) => letters.charAt((Number(digit) + 9) % 10));
}

/** The cost in paise that the letters stand for, or null when the word does not spell one with them. */
export function decodePriceCode(code: string | null | undefined, word: string | null | undefined): number | null {
  if (!code || !isValidPriceCodeWord(word)) return null;
  const places = Array.from(code.toUpperCase(), (letter) => word.toUpperCase().indexOf(letter));
  if (places.includes(-1)) return null;
  return Number(places.map((place) => (place + 1) % 10).join('')) * 100 || null;
}
