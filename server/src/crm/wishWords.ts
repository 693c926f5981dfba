import { comparable, undotted } from '@mirvo/domain/text.ts';
import { readCommonColour } from '#imports/articles/catalogue.ts';
import { readGender } from '#imports/articles/readRow.ts';
import { wordReader } from '#imports/words.ts';

// How people write down the pair that a customer asked for.

/** Words that stand beside a size, a colour or a number, and say nothing themselves. */
const isNeedless = wordReader(
  ['size', 'colour', 'article'],
  ({ common: { size, colour, article } }) => ({ size, colour, article }),
  {
    size: 'uk, eu, no, number, नंबर, नम्बर, नं',
    colour: 'color, in, for, ka, ki, ke, wala, wali, wale, me, mein, का, की, के, में, वाला, वाली, वाले, कलर',
    article: 'art, pair',
  },
);

function readWord(typed: string): string {
  const [, label = '', number = ''] = /^(\p{L}+)\.?(\d.*)$/u.exec(typed) ?? [];
  const word = isNeedless(label) ? number : typed;
  const single = word.replace(/(?<=\p{L}{3})s$/u, '').replace(/े$/, 'ा');
  return (readCommonColour(word) ?? readGender(word) ?? single).toLowerCase();
}

/**
 * What the words of a text say, each after a blank: "Loafers (काला), size 8" and "black loafer 8" say the same, and so do
 * "D-101" and "d101".
 */
export function plainWords(text: string): string {
  const words = undotted(comparable(text))
    .replace(/['’]/g, '')
    .replaceAll('navy blue', 'navy')
    .replace(/(?<=kids )footwear|\b(juta|joota|joote)\b/g, 'shoe')
    .replace(/(\d)(no|number|uk)(?!\p{L})/gu, '$1 $2')
    .replace(/(?<![\p{L}\p{M}\p{N}])(\p{L}{1,2})-(?=\d)/gu, '$1')
    .split(/[^\p{L}\p{M}\p{N}\p{Cf}.]+|\.(?!\d)/u);
  return words.map((word) => (word && !isNeedless(word) ? ` ${readWord(word)}` : '')).join('');
}

/** An article's number may be named in part, but a size (8 or M) is no part of it, and "tan" no part of "standard". */
export const isNamed = (word: string, called: string) =>
  /^(\d\d?|\p{L})$/u.test(word)
    ? `${called} `.includes(` ${word} `)
    : called.includes(/\d/.test(word) ? word : ` ${word}`);

export const isForChild = (wish: string): boolean =>
  / (kid|boy|girl|baby|school|स्कूल|স্কুল|பள்ளி|സ്കൂൾ)/.test(plainWords(wish));

/** Whoever wears a grown-up's 8 to 13 is no kid any more. */
export const isForSmallChild = (wish: string): boolean =>
  /^(?=.* (kid|boy|girl|baby)).* ([89]|1[0-3])( |$)/.test(plainWords(wish));

/** Children's sizes are often written without their C: where nothing comes in 12, that is 12C. */
export const withChildSizes = (text?: string | null) => text?.replace(/(?<!\d\.)\b\d\d?\b(?!\.\d)/g, '$&C');

/** "Black or tan" is either. */
export const choicesIn = (text: string): string[] => text.split(/ (?:or|ya|या|বা|அல்லது|അല്ലെങ്കിൽ) /iu);
