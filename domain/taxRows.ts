import type { TaxPart } from './api/gst.ts';
import { sumOf } from './gst.ts';

export const totalGst = ({ igst, cgst, sgst }: Partial<TaxPart>) => (igst ?? 0) + (cgst ?? 0) + (sgst ?? 0);

export function sumTaxableAndTax(rows: readonly TaxPart[]): { taxable: number; gst: number } {
  return { taxable: sumOf(rows, (row) => row.taxable), gst: sumOf(rows, totalGst) };
}
