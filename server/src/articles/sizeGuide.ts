/*
 * Answers with the size chart of one fit, turning its rows of plain numbers into rows of text.
 */
import type { SizeGuideFit, SizeGuideRow } from '@mirvo/domain/api/articles.ts';

/** UK, EU, US and the length of the foot in centimetres. Children's UK sizes start again at 1 after 13. */
const CHARTS: Record<SizeGuideFit, [number, number, number, number][]> = {
  MEN: [
    [5, 39, 6, 24],
    [6, 40, 7, 24.8],
    [7, 41, 8, 25.7],
    [8, 42, 9, 26.5],
    [9, 43, 10, 27.3],
    [10, 44, 11, 28.2],
    [11, 45, 12, 29],
    [12, 46, 13, 29.9],
  ],
  WOMEN: [
    [2, 35, 4, 21.5],
    [3, 36, 5, 22.3],
    [4, 37, 6, 23.1],
    [5, 38, 7, 24],
    [6, 39, 8, 24.8],
    [7, 40, 9, 25.7],
    [8, 41, 10, 26.5],
    [9, 42, 11, 27.3],
  ],
  KIDS: [
    [5, 22, 6, 13],
    [6, 23, 7, 13.8],
    [7, 24, 8, 14.7],
    [8, 26, 9, 15.5],
    [9, 27, 10, 16.4],
    [10, 28, 11, 17.2],
    [11, 29, 12, 18],
    [12, 31, 13, 18.9],
    [13, 32, 1, 19.7],
    [1, 33, 2, 20.6],
    [2, 34, 3, 21.4],
    [3, 36, 4, 22.3],
    [4, 37, 5, 23.1],
  ],
};

export function sizeGuide(fit: SizeGuideFit): SizeGuideRow[] {
  // Centimetres get one fixed decimal, so 24 reads 24.0 beside 24.8, while the sizes keep their
  // plain form. Rows are built anew on each call, so a caller that changes them leaves CHARTS as
  // it was.
  return CHARTS[fit].map(([uk, eu, us, cm]) => ({ uk: String(uk), eu: String(eu), us: String(us), cm: cm.toFixed(1) }));
}
