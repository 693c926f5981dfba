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

function readWord(word: string): string {
  if (/^(footwear|j(oo|u)t[ae])$/.test(word)) return 'shoe';
  const single = word.replace(/(?<=\p{L}{3})s$/u, '').replace(/े$/, 'ा');
  return (readCommonColour(word) ?? readGender(word) ?? single).toLowerCase();
}

const MOST_KNOWN = 100_000;
const known = new Map<string, string>();

/**
 * What the words of a text say, each after a blank: "Loafers (काला), size 8" and "black loafer 8" say the same, and so do
 * "D-101" and "d101".
 */
export function plainWords(text: string): string {
  const before = known.get(text);
  if (before !== undefined) return before;
  const words = undotted(comparable(text))
    .replace(/['’]/g, '')
    .replaceAll('navy blue', 'navy')
    .replace(/(?<![\p{L}\p{M}\p{N}])(\p{L}{1,2})-(?=\d)/gu, '$1')
    .split(/[^\p{L}\p{M}\p{N}\p{Cf}.]+|(?<!\d)\.|\.(?!\d)/u)
    // "UK8" and "8no" are sizes.
    .map((word) => word.replace(/^\p{L}+(?=\d)|(?<=\d)\p{L}+$/gu, (label) => (isNeedless(label) ? '' : label)))
    .filter((word) => word && !isNeedless(word));
  const plain = words.map((word) => ` ${readWord(word)}`).join('');
  if (known.size >= MOST_KNOWN) known.clear();
  known.set(text, plain);
  return plain;
}

/** An article's number may be named in part, but a size (8 or M) is no part of it, and "tan" no part of "standard". */
export const isNamed = (word: string, called: string) =>
  /^(\d\d?|\p{L})$/u.test(word)
    ? `${called} `.includes(` ${word} `)
    : called.includes(/\d/.test(word) ? word : ` ${word}`);
