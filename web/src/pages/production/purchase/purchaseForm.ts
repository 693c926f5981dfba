import type { MaterialPurchase, RawMaterial } from '@mirvo/domain/api/production/materials.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { purchaseLineGst, purchaseLineValue } from '@mirvo/domain/production.ts';
import { cleanPaymentRows, type PaymentRow, sumPayments } from '#topics/payments/paymentRows.ts';
import { unlessBlank } from '#ui/typedText.ts';
import { dateAndNote } from '../kit/saving.tsx';

export interface PurchaseLine {
  materialId: string | null;
  qtyMilli: number | null;
  rate: number | null;
  gstRateBp: number | null;
}

export interface PurchaseForm {
  supplierId: string | null;
  date: string;
  billNo: string;
  billDate: string;
  lines: PurchaseLine[];
  otherCharges: number | null;
  /** Null while nothing is paid now. */
  payments: PaymentRow[] | null;
  note: string;
}

export const NEW_PURCHASE_LINE: PurchaseLine = { materialId: null, qtyMilli: null, rate: null, gstRateBp: null };

/** What is emptied for the next bill; the supplier and the day stay. */
export const NEXT_BILL: Omit<PurchaseForm, 'supplierId' | 'date'> = {
  billNo: '',
  billDate: '',
  lines: [NEW_PURCHASE_LINE],
  otherCharges: null,
  payments: null,
  note: '',
};

/** The material's own cost and GST fill only what has not been typed. */
export function withMaterial(line: PurchaseLine, material: RawMaterial | null): PurchaseLine {
  if (!material) return NEW_PURCHASE_LINE;
  return {
    ...line,
    materialId: material.id,
    rate: line.rate ?? (material.avgCost || null),
    gstRateBp: line.gstRateBp ?? (material.gstRateBp || null),
  };
}

const completeLines = (lines: readonly PurchaseLine[]): MaterialPurchase['lines'] =>
  lines.flatMap(({ materialId, qtyMilli, rate, gstRateBp }) =>
    materialId && qtyMilli ? { materialId, qtyMilli, rate: rate ?? 0, gstRateBp: gstRateBp ?? 0 } : [],
  );

export function purchaseTotals({ lines, otherCharges, payments }: PurchaseForm) {
  const value = sumOf(completeLines(lines), purchaseLineValue);
  const gst = sumOf(completeLines(lines), purchaseLineGst);
  const total = value + gst + (otherCharges ?? 0);
  const paid = sumPayments(payments ?? []);
  return { value, gst, total, paid, onCredit: total - paid };
}

/** Null while the form cannot be saved. */
export function purchaseRequest(form: PurchaseForm): Omit<MaterialPurchase, 'id'> | null {
  const { supplierId, billNo, billDate, otherCharges, payments } = form;
  const lines = completeLines(form.lines);
  const lacksQuantity = form.lines.some((line) => line.materialId && !line.qtyMilli);
  if (!supplierId || lines.length === 0 || lacksQuantity || purchaseTotals(form).onCredit < 0) return null;
  return {
    supplierId,
    ...dateAndNote(form),
    billNo: unlessBlank(billNo),
    billDate: unlessBlank(billDate),
    lines,
    otherCharges: otherCharges ?? undefined,
    payments: payments ? cleanPaymentRows(payments) : undefined,
  };
}
