import type { TaxRow } from '@mirvo/domain/api/gst.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { owedOnReceipt } from '@mirvo/domain/purchasing.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { materialPurchases, type StoredMaterialPurchase } from '#production/records.ts';
import { consignmentDocuments, debitNotes, purchases } from '#purchases/records.ts';
import { suppliers } from '#suppliers/records.ts';
import { addTax } from './outward.ts';

interface SupplierDocument extends TaxRow {
  docType: 'PURCHASE' | 'MATERIAL_PURCHASE' | 'CONSIGNMENT_SETTLEMENT' | 'PURCHASE_RETURN';
  /** -1 for goods sent back. */
  sign: 1 | -1;
  number: string;
  date: string;
  supplierId: string;
  total: number;
  billNo?: string | null;
  purchaseId?: string | null;
  /** The tax went into the cost of the goods, so it cannot be credit as well. */
  gstInCost?: boolean;
}

type Source = (shop: ShopContext, date: DateRange) => SupplierDocument[];

function underHeads(taxable: number, gst: number, interState: boolean): TaxRow {
  const cgst = interState ? 0 : Math.round(gst / 2);
  return { taxable, igst: interState ? gst : 0, cgst, sgst: interState ? 0 : gst - cgst };
}

function materialBill(bill: StoredMaterialPurchase, sign: 1 | -1): SupplierDocument {
  const taxes = addTax(bill.lines.map(({ taxable, gst }) => underHeads(taxable, gst, bill.interState)));
  return { ...bill, ...taxes, docType: 'MATERIAL_PURCHASE', sign };
}

const SOURCES: readonly Source[] = [
  // Sale-or-return stock is bought when it is settled, not when it arrives; its charges are due at once.
  (shop, date) =>
    purchases.list(shop, { where: { date, status: 'ACTIVE' } }).flatMap((bill): SupplierDocument[] => {
      const { freight, otherCharges, chargesGst, interState, consignment } = bill;
      const total = owedOnReceipt(bill);
      if (consignment && total === 0) return [];
      const charges = underHeads(chargesGst > 0 ? freight + otherCharges : 0, chargesGst, interState);
      const taxes = addTax(consignment ? [charges] : [bill, charges]);
      return [{ ...bill, ...taxes, total, docType: 'PURCHASE', sign: 1, purchaseId: bill.id }];
    }),
  (shop, date) =>
    consignmentDocuments
      .list(shop, { where: { date, kind: 'SETTLEMENT' } })
      .map((paper) => ({ ...paper, docType: 'CONSIGNMENT_SETTLEMENT', sign: 1 })),
  (shop, date) =>
    debitNotes
      .list(shop, { where: { date } })
      .map((note) => ({ ...note, docType: 'PURCHASE_RETURN', sign: -1, purchaseId: null })),
  (shop, date) => [
    ...materialPurchases
      .list(shop, { where: { date } })
      .filter(({ status, reversedOn }) => status === 'ACTIVE' || reversedOn)
      .map((bill) => materialBill(bill, 1)),
    ...materialPurchases
      .list(shop, { where: { reversedOn: date } })
      .map((bill) => materialBill({ ...bill, date: bill.reversedOn ?? bill.date }, -1)),
  ],
];

/** What suppliers charged or credited. Its tax is `eligible` for credit only where the supplier has a GSTIN. */
export function inwardDocuments(shop: ShopContext, period: DateRange) {
  const parties = suppliers.byId(shop);
  const regular = shop.settings.gstMode === 'REGULAR';
  return SOURCES.flatMap((read) => read(shop, period))
    .map((paper) => {
      const { name = '', gstin = null } = parties.get(paper.supplierId) ?? {};
      const gstInCost = paper.gstInCost ?? !regular;
      return { ...paper, supplierName: name, gstin, eligible: gstin !== null && !gstInCost };
    })
    .toSorted((a, b) => a.date.localeCompare(b.date));
}
