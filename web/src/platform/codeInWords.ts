/** "NIGHT_GUARD" as "Night guard", for a code that has no text. */
export function codeInWords(code: string): string {
  const words = code.replaceAll('_', ' ').toLowerCase();
  return words.charAt(0).toUpperCase() + words.slice(1);
}
