import { z } from 'zod';
import type { VariantRecord } from './articles.ts';
import { bookDate, requiredText } from './fields.ts';
import { invoicePrefix } from './shop.ts';

export interface OfflineVariant extends VariantRecord {
  /** Suppliers' barcodes linked to the same pair. */
  altBarcodes: string[];
  seconds: number;
}

export interface OfflineCatalogue {
  variants: OfflineVariant[];
}

/** Where the signed-in device's bill series stands. */
export interface NextNumber {
  series: string;
  fyCode: string;
  next: number;
}

/** Gives up the number of a discarded offline bill, so that the series has no gap. */
export const voidNumberRequest = z.object({
  serial: z.int().min(1),
  /** As printed. */
  prefix: invoicePrefix.optional(),
  date: bookDate,
  reason: requiredText(500),
});
export type VoidNumberRequest = z.infer<typeof voidNumberRequest>;
