import type { ImportPreview, ImportSheetLayout, ImportTotals } from '@mirvo/domain/api/imports.ts';
import type { JournalSource } from '#core/journal.ts';
import { Refusal, refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import type { Additions, UploadedSheet } from './records.ts';
import type { SheetRow } from './sheetRow.ts';

/** What importing the sound rows of a sheet would do. Nothing is written before `save`. */
export interface ImportPlan {
  layout: ImportSheetLayout;
  firstRows: ImportPreview;
  totals: ImportTotals;
  newBrands?: string[];
  newCategories?: string[];
  save(source: JournalSource): Additions;
}

/** Checks the rows against each other and the shop's records, and leaves each row's problems on it. */
export type Planner = (shop: ShopContext, rows: readonly SheetRow[], sheet: UploadedSheet) => ImportPlan;

export const PREVIEW_ROWS = 50;

/** Names the row if the books refuse what its check let through. */
export function savingRow<T>(row: number, save: () => T): T {
  try {
    return save();
  } catch (error) {
    throw error instanceof Refusal ? refusal('IMPORT_ROW_FAILED', { row, cause: error.code }) : error;
  }
}

/** Answers a test of whether a key has been met before. */
export function repeatFinder(): (key: string) => boolean {
  const met = new Set<string>();
  return (key) => met.size === met.add(key).size;
}
