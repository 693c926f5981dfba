import type { MaterialPurchase, RawMaterial } from '@mirvo/domain/api/production/materials.ts';
import type { ShopSettings } from '@mirvo/domain/api/shop.ts';
import { exTaxValue, sumOf } from '@mirvo/domain/gst.ts';
import { purchaseLineGst, purchaseLineValue } from '@mirvo/domain/production.ts';
import { cleanPaymentRows, type PaymentRow, sumPayments } from '#topics/payments/paymentRows.ts';
import { unlessBlank } from '#ui/typedText.ts';
import { dateAndNote } from '../kit/saving.tsx';

interface ShopGst {
  settings: Pick<ShopSettings, 'gstMode'>;
}

export interface PurchaseLine {
  materialId: string | null;
  qtyMilli: number | null;
  rate: number | null;
  gstRateBp: number | null;
  /** Those of the two that somebody has typed. The others are the material's own, and go with it. */
  typed: Partial<Pick<PurchaseLine, 'rate' | 'gstRateBp'>>;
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
  /** The one payment holds the whole bill, whatever that becomes, until another amount is typed. */
  paidWhole: boolean;
  note: string;
}

export const NEW_PURCHASE_LINE: PurchaseLine = {
  materialId: null,
  qtyMilli: null,
  rate: null,
  gstRateBp: null,
  typed: {},
};

/** What is emptied for the next bill; the supplier and the day stay. */
export const NEXT_BILL: Omit<PurchaseForm, 'supplierId' | 'date'> = {
  billNo: '',
  billDate: '',
  lines: [NEW_PURCHASE_LINE],
  otherCharges: null,
  payments: null,
  paidWhole: true,
  note: '',
};

/**
 * The material's own cost and GST fill only what has not been typed. A shop outside the regular scheme gets no GST back,
 * so its costs hold it already.
 */
export function withMaterial(
  line: PurchaseLine,
  material: Pick<RawMaterial, 'id' | 'avgCost' | 'gstRateBp'> | null,
  shop?: ShopGst,
): PurchaseLine {
  if (!material) return NEW_PURCHASE_LINE;
  const gstInCost = shop && shop.settings.gstMode !== 'REGULAR';
  const gstRateBp = line.typed.gstRateBp ?? (material.gstRateBp || null);
  const usualRate = exTaxValue(material.avgCost ?? 0, gstInCost ? (gstRateBp ?? 0) : 0);
  return {
    ...line,
    materialId: material.id,
    rate: line.typed.rate ?? (usualRate || null),
    gstRateBp,
  };
}

const completeLines = (lines: readonly PurchaseLine[]): MaterialPurchase['lines'] =>
  lines.flatMap(({ materialId, qtyMilli, rate, gstRateBp }) =>
    materialId && qtyMilli ? { materialId, qtyMilli, rate: rate ?? 0, gstRateBp: gstRateBp ?? 0 } : [],
  );

export function purchaseTotals({ lines, otherCharges, payments: typed, paidWhole }: PurchaseForm) {
  const value = sumOf(completeLines(lines), purchaseLineValue);
  const gst = sumOf(completeLines(lines), purchaseLineGst);
  const total = value + gst + (otherCharges ?? 0);
  const payments = paidWhole ? typed?.map((row) => ({ ...row, amount: total || null })) : typed;
  const paid = sumPayments(payments ?? []);
  return { value, gst, total, payments, paid, onCredit: total - paid };
}

/** Null while the form cannot be saved. */
export function purchaseRequest(form: PurchaseForm): Omit<MaterialPurchase, 'id'> | null {
  const { supplierId, billNo, billDate, otherCharges } = form;
  const { payments, onCredit } = purchaseTotals(form);
  const lines = completeLines(form.lines);
  const lacksQuantity = form.lines.some((line) => line.materialId && !line.qtyMilli);
  if (!supplierId || lines.length === 0 || lacksQuantity || onCredit < 0) return null;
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
