import type { EditSpecialOrderRequest } from '@mirvo/domain/api/specialOrders.ts';
import { unlessBlank } from '#ui/typedText.ts';

/** What is typed both for a new order and in an edit. */
export interface OrderTermsForm {
  qty: number | null;
  price: number | null;
  expectedDate: string;
  supplierId: string;
  note: string;
}

export function orderTerms({ qty, price, expectedDate, supplierId, note }: OrderTermsForm): EditSpecialOrderRequest {
  return {
    qty: qty ?? 1,
    price: price ?? undefined,
    expectedDate: unlessBlank(expectedDate),
    supplierId: unlessBlank(supplierId),
    note: unlessBlank(note),
  };
}
