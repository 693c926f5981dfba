/** The zeros of Hindi, Bengali, Tamil and Malayalam keyboards end in a hexadecimal 6, and the other digits follow. */
export const toLatinDigits = (typed: string): string =>
  typed.replace(/[०-९০-৯௦-௯൦-൯]/g, (digit) => String((digit.charCodeAt(0) & 15) - 6));

/** Letters that look the same as others, or were once written with the invisible joiner U+200D or U+200C. */
const SPELLINGS = new Map([
  ['ണ്\u200d', 'ൺ'],
  ['ന്\u200d', 'ൻ'],
  ['ര്\u200d', 'ർ'],
  ['ല്\u200d', 'ൽ'],
  ['ള്\u200d', 'ൾ'],
  ['ക്\u200d', 'ൿ'],
  ['ൻ്റ', 'ന്റ'],
  ['ত্\u200d', 'ৎ'],
  ['র\u200c্য', 'র\u200d্য'],
  ['ஶ்ரீ', 'ஸ்ரீ'],
]);
const OTHER_SPELLING = new RegExp([...SPELLINGS.keys()].join('|'), 'g');
/** Converted lists join the letters of "स्टॉक" by it, which they do by themselves. */
const NEEDLESS_JOINER = /([क-यल-ह]़?्)\u200d(?=[क-ह])/g;

/**
 * Some keyboards write ड़, য় or ൻ as one sign, others as two or three. On the screen they are alike, so the books and
 * whatever is compared with them have one form of each.
 */
export const oneForm = (text: string): string =>
  text
    .normalize()
    .replace(OTHER_SPELLING, (spelling) => SPELLINGS.get(spelling) ?? spelling)
    .replace(NEEDLESS_JOINER, '$1');

/** What two texts have in common that say the same, whatever their keyboards, letter case and stray blanks. */
export const comparable = (text: string): string =>
  toLatinDigits(oneForm(text)).trim().replace(/\s+/g, ' ').toLowerCase();
