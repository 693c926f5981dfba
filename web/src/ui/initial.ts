/** The letter shown in a person's badge. */
export const initialOf = (name: string | undefined): string => Array.from(name?.trim() ?? '')[0]?.toUpperCase() ?? '?';
