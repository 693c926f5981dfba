/** "NIGHT_GUARD" as "Night guard", for a code that has no text. What somebody typed keeps its letters. */
export function codeInWords(code: string): string {
  const words = /[a-z]/.test(code) ? code : code.replaceAll('_', ' ').toLowerCase();
  return words.charAt(0).toUpperCase() + words.slice(1);
}
