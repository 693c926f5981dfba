import type { TaxRow } from '@mirvo/domain/api/gst.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { consignmentDocuments, debitNotes, purchases } from '#purchases/records.ts';
import { suppliers } from '#suppliers/records.ts';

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

const SOURCES: readonly Source[] = [
  // Sale-or-return stock is bought when it is settled, not when it arrives.
  (shop, date) =>
    purchases.list(shop, { where: { date, status: 'ACTIVE', consignment: false } }).map((bill) => {
      const { chargesGst, interState } = bill;
      const half = interState ? 0 : chargesGst / 2;
      const taxable = bill.taxable + (chargesGst > 0 ? bill.freight + bill.otherCharges : 0);
      const taxes = { igst: bill.igst + (interState ? chargesGst : 0), cgst: bill.cgst + half, sgst: bill.sgst + half };
      return { ...bill, ...taxes, taxable, docType: 'PURCHASE', sign: 1, purchaseId: bill.id };
    }),
  (shop, date) =>
    consignmentDocuments
      .list(shop, { where: { date, kind: 'SETTLEMENT' } })
      .map((paper) => ({ ...paper, docType: 'CONSIGNMENT_SETTLEMENT', sign: 1 })),
  (shop, date) =>
    debitNotes
      .list(shop, { where: { date } })
      .map((note) => ({ ...note, docType: 'PURCHASE_RETURN', sign: -1, purchaseId: null })),
];

/** What suppliers charged or credited. Its tax is `eligible` for credit only where the supplier has a GSTIN. */
export function inwardDocuments(shop: ShopContext, period: DateRange) {
  const parties = suppliers.byId(shop);
  const regular = shop.settings.gstMode === 'REGULAR';
  return SOURCES.flatMap((read) => read(shop, period))
    .map((paper) => {
      const { name = '', gstin = null } = parties.get(paper.supplierId) ?? {};
      return { ...paper, supplierName: name, gstin, eligible: regular && gstin !== null && !paper.gstInCost };
    })
    .toSorted((a, b) => a.date.localeCompare(b.date));
}
