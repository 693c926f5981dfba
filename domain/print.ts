/** Sizes in millimetres. A roll has no height: it is cut after the content. */
export const PAPER_SIZES = {
  A4: { width: 210, height: 297 },
  A5: { width: 148, height: 210 },
  THERMAL80: { width: 80, height: null },
  THERMAL58: { width: 58, height: null },
} as const;

export const PAPERS = ['A4', 'A5', 'THERMAL80', 'THERMAL58'] as const;
export type Paper = (typeof PAPERS)[number];
export type ThermalPaper = Extract<Paper, `THERMAL${string}`>;

export function isThermalPaper(paper: string | null | undefined): paper is ThermalPaper {
  return paper === 'THERMAL80' || paper === 'THERMAL58';
}

export const PRINT_LANGUAGES = ['en', 'hi', 'bn', 'ta', 'ml'] as const;
export type PrintLanguage = (typeof PRINT_LANGUAGES)[number];

/** The language a paper is printed in: the one asked for when there are labels for it, else English. */
export function billPrintLanguage(code: string | null | undefined): PrintLanguage {
  return PRINT_LANGUAGES.find((language) => language === code) ?? 'en';
}
