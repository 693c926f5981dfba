import type { Supplier } from '@mirvo/domain/api/suppliers.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { gstOf, sumOf } from '@mirvo/domain/gst.ts';
import { owedOnReceipt } from '@mirvo/domain/purchasing.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { materialPurchases, type StoredMaterialPurchase } from '#production/records.ts';
import { isInputCredit, stateOf, supplierOn, taxOnReceipt, underHeads } from '#purchases/inputGst.ts';
import { consignmentDocuments, debitNotes, purchases } from '#purchases/records.ts';
import { suppliers } from '#suppliers/records.ts';
import { isReturnDue, taxDateOf, type TaxedPaper } from './returnsDue.ts';

interface SupplierDocument extends Pick<TaxedPaper, 'supplierWas'> {
  docType: 'PURCHASE' | 'MATERIAL_PURCHASE' | 'CONSIGNMENT_SETTLEMENT' | 'PURCHASE_RETURN';
  /** -1 for goods sent back. */
  sign: 1 | -1;
  number: string;
  date: string;
  supplierId: string;
  total: number;
  taxable: number;
  gst: number;
  billNo?: string | null;
  purchaseId?: string | null;
  /** The tax went into the cost of the goods, so it cannot be credit as well. */
  gstInCost?: boolean;
}

/** Which papers to read. */
interface When {
  date?: DateRange;
  taxDate?: DateRange | null;
}

type Source = (shop: ShopContext, when: When) => SupplierDocument[];

function materialBill(bill: StoredMaterialPurchase, sign: 1 | -1): SupplierDocument {
  const sum = (part: 'taxable' | 'gst') => sumOf(bill.lines, (line) => line[part]);
  return { ...bill, taxable: sum('taxable'), gst: sum('gst'), docType: 'MATERIAL_PURCHASE', sign };
}

const SOURCES: readonly Source[] = [
  // Sale-or-return stock is bought when it is settled, not when it arrives; its charges are due at once.
  (shop, when) =>
    purchases.list(shop, { where: { ...when, status: 'ACTIVE' } }).flatMap((bill): SupplierDocument[] => {
      const total = owedOnReceipt(bill);
      if (bill.consignment && total === 0) return [];
      return [{ ...bill, ...taxOnReceipt(bill), total, docType: 'PURCHASE', sign: 1, purchaseId: bill.id }];
    }),
  (shop, when) =>
    consignmentDocuments
      .list(shop, { where: { ...when, kind: 'SETTLEMENT' } })
      .map((paper) => ({ ...paper, gst: gstOf(paper), docType: 'CONSIGNMENT_SETTLEMENT', sign: 1 })),
  (shop, when) =>
    debitNotes
      .list(shop, { where: when })
      .map((note) => ({ ...note, gst: gstOf(note), docType: 'PURCHASE_RETURN', sign: -1, purchaseId: null })),
  (shop, when) =>
    materialPurchases
      .list(shop, { where: when })
      .filter(({ status, reversedOn }) => status === 'ACTIVE' || reversedOn)
      .map((bill) => materialBill(bill, 1)),
];

const PAPERS = [purchases, debitNotes, consignmentDocuments, materialPurchases];

const isCancelled = (paper: object) => 'status' in paper && paper.status === 'CANCELLED';

/**
 * A supplier that has moved, or has another GSTIN, leaves its earlier papers as they were. What was not known of it before
 * counts for them, too. Credit that was reported without a GSTIN is then claimed now, as nobody files those returns again.
 */
export function keepEarlierPapers(shop: ShopContext, before: Supplier, { gstin }: Supplier): void {
  const own = { where: { supplierId: before.id } };
  // What an earlier change has left as it was says nothing of the present GSTIN, unless it was claimed under that.
  const isReported = ({ supplierWas, taxDate, ...paper }: TaxedPaper & { date: string }) =>
    !isCancelled(paper) && (!supplierWas || taxDate) && isReturnDue(shop, taxDate ?? paper.date);
  // Before the first return since the last change is due, the supplier was mistyped rather than changed.
  if (!PAPERS.some((papers) => papers.list(shop, own).some(isReported))) return;

  for (const papers of PAPERS)
    for (const paper of papers.list(shop, own)) {
      const supplierWas = {
        stateCode: stateOf(before) ?? undefined,
        gstin: before.gstin ?? undefined,
        ...paper.supplierWas,
      };
      const isOver = ('gstInCost' in paper && paper.gstInCost) || isCancelled(paper);
      const isNewCredit = gstin && !supplierWas.gstin && !isOver;
      const taxDate = (isNewCredit && taxDateOf(shop, paper.taxDate ?? paper.date)) || undefined;
      papers.update(shop, paper.id, { supplierWas, taxDate });
    }
}

const takenBack = (shop: ShopContext, period: DateRange) =>
  materialPurchases
    .list(shop, { where: { reversedOn: period } })
    .map((bill) => materialBill({ ...bill, date: bill.reversedOn ?? bill.date }, -1));

/**
 * What suppliers charged or credited, by the return in which its tax counts unless asked for otherwise. The tax is
 * `eligible` for credit only where the supplier has a GSTIN.
 */
export function inwardDocuments(
  shop: ShopContext,
  period: DateRange,
  papers: readonly When[] = [{ date: period, taxDate: null }, { taxDate: period }],
) {
  const parties = suppliers.byId(shop);
  const regular = shop.settings.gstMode === 'REGULAR';
  return [...SOURCES.flatMap((read) => papers.flatMap((when) => read(shop, when))), ...takenBack(shop, period)]
    .map((paper) => {
      const supplier = supplierOn<Partial<Supplier>>(paper, parties.get(paper.supplierId) ?? {});
      const { name = '', gstin = null } = supplier;
      const eligible = isInputCredit(supplier, paper.gstInCost ?? !regular);
      return { ...paper, ...underHeads(shop, supplier, paper.gst), supplierName: name, gstin, eligible };
    })
    .toSorted((a, b) => a.date.localeCompare(b.date));
}
