import { z } from 'zod';
import { id, optionalText } from './fields.ts';
import { payment } from './payments.ts';

export interface ConsignmentCounts {
  received: number;
  sold: number;
  returned: number;
  inHand: number;
  /** Sold and not yet settled. */
  toSettle: number;
}

/** The pairs of one colour and size that came with one sale-or-return purchase. */
export interface ConsignmentLot extends ConsignmentCounts {
  lotId: string;
  articleNo: string;
  name: string;
  colour: string;
  size: string;
  purchaseNumber: string;
  date: string;
  rate: number;
}

export interface ConsignmentSupplier extends ConsignmentCounts {
  supplier: { id: string; name: string };
  inHandValue: number;
  toSettleValue: number;
  /** Only when one supplier is asked for. */
  lots?: ConsignmentLot[] | null;
}

export interface ConsignmentDocument {
  id: string;
  number: string;
  kind: 'SETTLEMENT' | 'RETURN';
  date: string;
  note?: string | null;
  pairs: number;
  /** Of a settlement. */
  total?: number | null;
  paidNow?: number | null;
}

export interface ConsignmentReport {
  suppliers: ConsignmentSupplier[];
  docs?: ConsignmentDocument[] | null;
}

export const settlementQuery = z.object({ supplierId: id });

/** Without pairs there is nothing to settle, and the rest means nothing. */
export interface ConsignmentSettlementPreview {
  pairs?: number | null;
  lines: (Pick<ConsignmentLot, 'lotId' | 'articleNo' | 'colour' | 'size' | 'toSettle' | 'rate'> & {
    taxable: number;
  })[];
  taxable: number;
  gst: number;
  total: number;
}

export const settleConsignmentRequest = z.object({ id, supplierId: id, payments: z.array(payment).max(20).optional() });
export type SettleConsignmentRequest = z.infer<typeof settleConsignmentRequest>;

export const returnConsignmentRequest = z.object({
  id,
  supplierId: id,
  /** Every unsold pair of the supplier, in place of `lines`. */
  all: z.boolean().optional(),
  lines: z
    .array(z.object({ lotId: id, qty: z.int().min(1) }))
    .max(5000)
    .optional(),
  note: optionalText(200).optional(),
});
export type ReturnConsignmentRequest = z.infer<typeof returnConsignmentRequest>;
