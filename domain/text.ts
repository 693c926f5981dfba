/** The zeros of Hindi, Bengali, Tamil and Malayalam keyboards end in a hexadecimal 6, and the other digits follow. */
export const toLatinDigits = (typed: string): string =>
  typed.replace(/[०-९০-৯௦-௯൦-൯]/g, (digit) => String((digit.charCodeAt(0) & 15) - 6));

/** Letters that look the same as others, or that older keyboards write in another way, often with an invisible joiner. */
const SPELLINGS = new Map([
  ['ന്\u200dറ', 'ന്റ'],
  ['ണ്\u200d', 'ൺ'],
  ['ന്\u200d', 'ൻ'],
  ['ര്\u200d', 'ർ'],
  ['ല്\u200d', 'ൽ'],
  ['ള്\u200d', 'ൾ'],
  ['ക്\u200d', 'ൿ'],
  ['ൻ്റ', 'ന്റ'],
  ['ൌ', 'ൗ'],
  ['ত্\u200d', 'ৎ'],
  ['র\u200c্য', 'র\u200d্য'],
  ['ஶ்ரீ', 'ஸ்ரீ'],
  ['ा\u0945', 'ॉ'],
  ['ा\u0947', 'ो'],
  ['ा\u0948', 'ौ'],
]);
const OTHER_SPELLING = new RegExp([...SPELLINGS.keys()].join('|'), 'g');
/** Many write the "au" of "கௌதம்" as two letters. In "வெள்ளை" they are two. */
const AU_IN_TWO = /ெள(?=[க-ஹ])/g;
/**
 * Converted lists join the letters of "स्टॉक", which they do by themselves, and older Malayalam keyboards part "ഷൂസ്"
 * from a letter that doesn't follow.
 */
const NEEDLESS_JOINER = /(?<=[क-यल-ह]़?्)\u200d(?=[क-ह])|\u200c(?![\p{L}\p{M}])/gu;

/**
 * Some keyboards write ड़, য় or ൻ as one sign, others as two or three. On the screen they are alike, so the books and
 * whatever is compared with them have one form of each.
 */
export const oneForm = (text: string): string =>
  text
    .normalize()
    .replace(OTHER_SPELLING, (spelling) => SPELLINGS.get(spelling) ?? spelling)
    .replace(AU_IN_TWO, 'ௌ')
    .replace(NEEDLESS_JOINER, '');

/** For searches: many leave out the dot below Hindi letters, as of "सफ़ेद". */
export const undotted = (text: string): string => text.replaceAll('\u093c', '');

/** What two texts have in common that say the same, whatever their keyboards, letter case and stray blanks. */
export const comparable = (text: string): string =>
  toLatinDigits(oneForm(text)).trim().replace(/\s+/g, ' ').toLowerCase();
