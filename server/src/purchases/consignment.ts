import type {
  ConsignmentCounts,
  ConsignmentDocument,
  ConsignmentLot,
  ConsignmentReport,
  ConsignmentSettlementPreview,
  ConsignmentSupplier,
  ReturnConsignmentRequest,
  SettleConsignmentRequest,
} from '@mirvo/domain/api/consignment.ts';
import { KEPT_APART } from '@mirvo/domain/footwear.ts';
import { applyBp, gstOf, sumOf } from '@mirvo/domain/gst.ts';
import { settleClaimsSentWith } from '#claims/supplierSide.ts';
import { audit } from '#core/audit.ts';
import { totalOf } from '#core/dayBook.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { takeOut } from '#core/stockJournal.ts';
import { pairsHere } from '#stock/marks.ts';
import { bookSupplierPayments, dueDateFor } from '#suppliers/account.ts';
import { suppliers } from '#suppliers/records.ts';
import { type CountedLot, countedLots } from './consignmentLots.ts';
import { giveBack } from './costs.ts';
import { addUpTaxed, taxTerms } from './inputGst.ts';
import { consignmentDocuments, consignmentLots, purchases, type StoredConsignmentDocument } from './records.ts';

/** Damaged pairs are the first that a supplier gets back. */
const WORST_FIRST = [...KEPT_APART, 'GOOD'] as const;

function supplierRow(shop: ShopContext, id: string, lots: readonly CountedLot[]): ConsignmentSupplier {
  const sum = (count: keyof ConsignmentCounts) => sumOf(lots, (lot) => lot[count]);
  return {
    supplier: { id, name: suppliers.get(shop, id).name },
    received: sum('received'),
    sold: sum('sold'),
    returned: sum('returned'),
    inHand: sum('inHand'),
    toSettle: sum('toSettle'),
    inHandValue: sumOf(lots, (lot) => lot.inHand * lot.rate),
    toSettleValue: priceSettlement(shop, id, lots).amounts.total,
  };
}

const lotView = ({
  id,
  articleId,
  variantId,
  supplierId,
  purchaseId,
  locationId,
  gstRateBp,
  settled,
  ...lot
}: CountedLot): ConsignmentLot => lot;

const documentView = ({
  supplierId,
  taxable,
  cgst,
  sgst,
  igst,
  taxDate,
  supplierWas,
  gstInCost,
  ...document
}: StoredConsignmentDocument): ConsignmentDocument => document;

export function consignmentReport(shop: ShopContext, supplierId?: string): ConsignmentReport {
  const bySupplier = Map.groupBy(countedLots(shop, { supplierId }), (lot) => lot.supplierId);
  const rows = Array.from(bySupplier, ([id, lots]) => ({
    ...supplierRow(shop, id, lots),
    lots: supplierId ? lots.map(lotView) : undefined,
  }));
  return {
    suppliers: rows.toSorted((a, b) => a.supplier.name.localeCompare(b.supplier.name)),
    docs: supplierId
      ? consignmentDocuments.list(shop, { where: { supplierId }, newestFirst: true }).map(documentView)
      : undefined,
  };
}

function priceSettlement(
  shop: ShopContext,
  supplierId: string,
  lots: readonly CountedLot[] = countedLots(shop, { supplierId }),
) {
  const sold = lots.filter((lot) => lot.toSettle > 0).map((lot) => ({ ...lot, taxable: lot.toSettle * lot.rate }));
  const lines = taxTerms(shop, suppliers.get(shop, supplierId), shop.today).tax(sold);
  return { lines, pairs: sumOf(lines, (line) => line.toSettle), amounts: addUpTaxed(lines) };
}

export function previewSettlement(shop: ShopContext, supplierId: string): ConsignmentSettlementPreview {
  const { lines, pairs, amounts } = priceSettlement(shop, supplierId);
  return {
    pairs,
    lines: lines.map(({ lotId, articleNo, colour, size, toSettle, rate, taxable }) => ({
      lotId,
      articleNo,
      colour,
      size,
      toSettle,
      rate,
      taxable,
    })),
    taxable: amounts.taxable,
    gst: gstOf(amounts),
    total: amounts.total,
  };
}

/** Turns every sold pair that is not yet settled into money owed to the supplier. */
export function settleConsignment(
  shop: ShopContext,
  { id, supplierId, payments = [] }: SettleConsignmentRequest,
): ConsignmentDocument {
  const supplier = suppliers.get(shop, supplierId);
  const { lines, pairs, amounts } = priceSettlement(shop, supplierId);
  const { total } = amounts;
  if (pairs === 0) throw refusal('CONSIGNMENT_NOTHING_TO_SETTLE');
  if (totalOf(payments) > total) throw refusal('PAYMENT_EXCEEDS_PAYABLE');

  const { number } = takeNumber(shop, 'CST');
  const source = { refType: 'consignment', refId: id, refNo: number };
  for (const lot of lines) consignmentLots.update(shop, lot.id, { settled: lot.sold });
  supplierLedger.post(shop, source, {
    partyId: supplierId,
    account: 'MONEY',
    type: 'CONSIGNMENT_SETTLE',
    amount: total,
    dueDate: dueDateFor(supplier, shop.today),
  });
  bookSupplierPayments(shop, source, supplier, payments);

  audit(shop, 'CONSIGNMENT_SETTLE', { number, supplier: supplier.name, pairs, total }, { entityId: id });
  shop.emit('consignment.changed');
  const document = consignmentDocuments.insert(shop, {
    id,
    number,
    kind: 'SETTLEMENT',
    supplierId,
    date: shop.today,
    note: null,
    pairs,
    ...amounts,
    gstInCost: shop.settings.gstMode !== 'REGULAR',
    paidNow: totalOf(payments) || null,
  });
  return documentView(document);
}

/** All that can go back today: a pair on its way between two locations stays in its lot until it has arrived. */
function unsoldInShop(shop: ShopContext, lots: readonly CountedLot[]): { lot: CountedLot; qty: number }[] {
  const taken = new Map<string, number>();
  return lots.map((lot) => {
    const before = taken.get(lot.variantId) ?? 0;
    const qty = Math.min(lot.inHand, pairsHere(shop, lot.variantId) - before);
    taken.set(lot.variantId, before + qty);
    return { lot, qty };
  });
}

export function returnConsignment(
  shop: ShopContext,
  { id, supplierId, all, lines = [], note = null }: ReturnConsignmentRequest,
): ConsignmentDocument {
  const supplier = suppliers.get(shop, supplierId);
  const lots = countedLots(shop, { supplierId });
  if (lines.some(({ lotId }) => !lots.some((lot) => lot.id === lotId))) throw refusal('NOT_FOUND', { what: 'lot' });
  const asked = (lot: CountedLot) => sumOf(lines, ({ lotId, qty }) => (lotId === lot.id ? qty : 0));
  const chosen = all ? unsoldInShop(shop, lots) : lots.map((lot) => ({ lot, qty: asked(lot) }));
  const going = chosen.filter(({ qty }) => qty > 0);
  if (going.length === 0) throw refusal('CONSIGNMENT_NOTHING_TO_RETURN');

  const { number } = takeNumber(shop, 'CRT');
  const source = { refType: 'consignment', refId: id, refNo: number, note };
  for (const { lot, qty } of going) {
    const { articleNo, colour, size, inHand: unsold } = lot;
    if (qty > unsold) throw refusal('CONSIGNMENT_RETURN_EXCEEDS', { articleNo, colour, size, unsold, wanted: qty });
    consignmentLots.update(shop, lot.id, { returned: lot.returned + qty });
    const purchase = purchases.get(shop, lot.purchaseId);
    // What it took to bring them stays owed.
    const gst = purchase.gstInCost ? applyBp(lot.rate, lot.gstRateBp) : 0;
    giveBack(shop, [{ ...lot, qty, value: qty * (lot.rate + gst) }], purchase);
    takeOut(shop, source, { ...lot, type: 'PURCHASE_RETURN', qty, cost: lot.rate }, WORST_FIRST);
  }
  settleClaimsSentWith(shop, id, supplierId);

  const pairs = sumOf(going, ({ qty }) => qty);
  audit(shop, 'CONSIGNMENT_RETURN', { number, supplier: supplier.name, pairs }, { entityId: id });
  shop.emit('consignment.changed');
  const document = consignmentDocuments.insert(shop, {
    id,
    number,
    kind: 'RETURN',
    supplierId,
    date: shop.today,
    note,
    pairs,
    ...addUpTaxed([]),
    paidNow: null,
  });
  return documentView(document);
}
