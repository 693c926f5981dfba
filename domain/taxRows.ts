import type { TaxRow } from './api/gst.ts';
import { sumOf } from './gst.ts';

export const totalGst = ({ igst = 0, cgst = 0, sgst = 0 }: Partial<TaxRow>) => igst + cgst + sgst;

export function sumTaxableAndTax(rows: readonly TaxRow[]): { taxable: number; gst: number } {
  return { taxable: sumOf(rows, (row) => row.taxable), gst: sumOf(rows, totalGst) };
}
