/** How one language writes an amount. Every list is indexed by the count, so its entry 0 is empty. */
export interface AmountWords {
  /** 0 to 19. */
  ones: readonly string[];
  /** By the tens digit, from twenty. */
  tens: readonly string[];
  /** A whole word for each of 0 to 99, where tens and ones do not simply stand side by side. */
  below100?: readonly string[];
  /** Counts fused with their unit. */
  hundreds?: readonly string[];
  thousands?: readonly string[];
  hundred: string;
  thousand: string;
  lakh: string;
  crore: string;
  oneLakh?: string;
  oneCrore?: string;
  lakhPlural?: string;
  crorePlural?: string;
  /** Endings and what replaces them before a following group; the first that matches is used. */
  joins?: readonly (readonly [ending: string, replacement: string])[];
  rupees: string;
  paise: string;
  and: string;
  only: string;
  minus: string;
  zeroPhrase: string;
}

/** The comma-separated words for 1, 2, 3 and so on, as a list indexed by the count. */
export function fromOne(words: string): string[] {
  return ['', ...words.split(',').map((word) => word.trim())];
}

/** The comma-separated words for 20, 30 up to 90, as a list indexed by the tens digit. */
export function fromTwenty(words: string): string[] {
  return ['', ...fromOne(words)];
}

/** The small-number lists of a language that has a word of its own for each of 1 to 99. */
export function wordForEach(below100: readonly string[]): Pick<AmountWords, 'ones' | 'tens' | 'below100'> {
  const tens = below100.filter((_, count) => count >= 20 && count % 10 === 0);
  return { ones: below100.slice(0, 20), tens: ['', '', ...tens], below100 };
}

/** Carries a list of 0 to 19 on to 99: each round ten, then its nine compounds. */
export function upTo99(
  below20: readonly string[],
  tens: readonly string[],
  compound: (ten: string, unit: string, tensDigit: number) => string,
): string[] {
  const units = below20.slice(1, 10);
  const decades = tens.flatMap((ten, digit) => (ten ? [ten, ...units.map((unit) => compound(ten, unit, digit))] : []));
  return [...below20, ...decades];
}

/**
 * Writes two words of a southern script as one. When the second opens with a vowel, that vowel's sign takes the
 * place of the sign that closes the first: ಇಪ್ಪತ್ತು and ಒಂದು make ಇಪ್ಪತ್ತೊಂದು.
 */
export function fuse(first: string, second: string, vowelSigns: Record<string, string>): string {
  const sign = vowelSigns[second.charAt(0)];
  return sign === undefined ? first + second : first.slice(0, -1) + sign + second.slice(1);
}
