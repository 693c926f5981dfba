/** What was typed, trimmed, for a request that takes null for nothing. */
export const blankToNull = (text: string): string | null => text.trim() || null;

/** What was typed, trimmed, for a request that leaves an empty field out. */
export const unlessBlank = (text: string): string | undefined => text.trim() || undefined;
