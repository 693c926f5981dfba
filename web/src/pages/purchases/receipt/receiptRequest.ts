import type { Payment } from '@mirvo/domain/api/payments.ts';
import type { PurchasePreviewRequest, SavePurchaseRequest } from '@mirvo/domain/api/purchases.ts';
import { todayIst } from '@mirvo/domain/dates.ts';
import { cleanPaymentRows, newPaymentRow, type PaymentRow } from '#topics/payments/paymentRows.ts';
import { blankToNull } from '#ui/typedText.ts';
import {
  appliedPrices,
  buildPurchaseLines,
  type PricingByArticle,
  type PurchaseEntryBlock,
  totalBlockPairs,
} from '../grid/entryBlocks.ts';

/** What is typed on a goods receipt, beside its supplier and location. */
export interface ReceiptValues {
  date: string;
  billNo: string;
  billDate: string;
  consignment: boolean;
  blocks: PurchaseEntryBlock[];
  freight: number | null;
  otherCharges: number | null;
  chargesGstBp: number | null;
  billDiscount: number | null;
  roundOff: number;
  payChoice: 'CREDIT' | 'PAID';
  payments: PaymentRow[];
  /** The one row holds the bill's total, whatever that becomes, until another amount is typed. */
  paidWhole: boolean;
  /** Empty follows the supplier's credit days. */
  dueDate: string;
  notes: string;
}

/** Whose goods come, where to, and against which order. */
export type ReceiptParties = Pick<PurchasePreviewRequest, 'supplierId' | 'locationId' | 'orderId'>;

export function blankReceipt(date = todayIst(), blocks: PurchaseEntryBlock[] = []): ReceiptValues {
  return {
    date,
    billNo: '',
    billDate: '',
    consignment: false,
    blocks,
    freight: null,
    otherCharges: null,
    chargesGstBp: null,
    billDiscount: null,
    roundOff: 0,
    payChoice: 'CREDIT',
    payments: [newPaymentRow()],
    paidWhole: true,
    dueDate: '',
    notes: '',
  };
}

export const hasCharges = (values: ReceiptValues): boolean => Boolean(values.freight || values.otherCharges);

export const paymentRows = ({ payments, paidWhole }: ReceiptValues, total: number | null): PaymentRow[] =>
  paidWhole ? payments.map((row) => ({ ...row, amount: total })) : payments;

export const isPaidNow = ({ payChoice, consignment }: ReceiptValues): boolean => payChoice === 'PAID' && !consignment;

export const paidNow = (values: ReceiptValues, total: number | null): Payment[] =>
  isPaidNow(values) ? cleanPaymentRows(paymentRows(values, total)) : [];

export function receiptPreviewRequest(parties: ReceiptParties, values: ReceiptValues): PurchasePreviewRequest {
  return {
    ...parties,
    date: values.date,
    billNo: blankToNull(values.billNo),
    billDate: values.billDate || null,
    billDiscount: values.billDiscount ?? 0,
    freight: values.freight ?? 0,
    otherCharges: values.otherCharges ?? 0,
    chargesGstBp: hasCharges(values) ? (values.chargesGstBp ?? 0) : 0,
    roundOff: values.roundOff,
    consignment: values.consignment,
    lines: buildPurchaseLines(values.blocks),
  };
}

/** Without `pricing` no price is changed. */
export function receiptSaveRequest(
  parties: ReceiptParties,
  values: ReceiptValues,
  total: number | null,
  pricing?: PricingByArticle,
): Omit<SavePurchaseRequest, 'id'> {
  const payments = paidNow(values, total);
  const prices = values.blocks
    .filter((block) => !block.isNew && totalBlockPairs([block]) > 0)
    .map((block) => ({ articleId: block.articleId, ...appliedPrices(block, pricing) }))
    .filter(({ mrp, wsp }) => mrp ?? wsp);
  return {
    ...receiptPreviewRequest(parties, values),
    lines: buildPurchaseLines(values.blocks, pricing),
    notes: blankToNull(values.notes),
    payments: payments.length > 0 ? payments : undefined,
    dueDate: (!values.consignment && values.dueDate) || undefined,
    prices: prices.length > 0 ? prices : undefined,
  };
}
