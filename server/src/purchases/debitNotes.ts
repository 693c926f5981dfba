import type {
  DebitNote,
  DebitNoteDetailView,
  DebitNotePreview,
  DebitNotePreviewRequest,
  SaveDebitNoteRequest,
} from '@mirvo/domain/api/debitNotes.ts';
import type { Supplier } from '@mirvo/domain/api/suppliers.ts';
import { gstOf, roundHalfAway, sumOf } from '@mirvo/domain/gst.ts';
import { rateBehindCost } from '@mirvo/domain/purchasing.ts';
import { settleClaimsSentWith } from '#claims/supplierSide.ts';
import { audit } from '#core/audit.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import { ShopContext } from '#core/shopContext.ts';
import { moveStock, takeOut } from '#core/stockJournal.ts';
import { taxDateOf } from '#gst/returnsDue.ts';
import { defaultLocation } from '#masters/records.ts';
import { supplierBalance } from '#suppliers/account.ts';
import { suppliers } from '#suppliers/records.ts';
import { ifCostSeen } from '#suppliers/rights.ts';
import { refuseConsignedPairs } from './consignmentLots.ts';
import { comparedCost, giveBack } from './costs.ts';
import { goodsRows, groupLines, isSamePair } from './goodsRows.ts';
import { addUpTaxed, isInputCredit, supplierOn, type TaxTerms, taxTerms, underHeads } from './inputGst.ts';
import { pairsOf } from './priceBill.ts';
import { variantOf } from './receiveRows.ts';
import { debitNotes, purchases, type StoredDebitNote, type StoredPurchase, type TaxedLine } from './records.ts';

/** Each pair takes its share of the line's value, counted so that sending all back undoes the line to the paisa. */
function linesAgainstBill(shop: ShopContext, purchase: StoredPurchase, request: DebitNotePreviewRequest): TaxedLine[] {
  if (purchase.status === 'CANCELLED') throw refusal('PURCHASE_CANCELLED');
  if (purchase.consignment) throw refusal('CONSIGNMENT_USE_RETURN');
  return goodsRows(shop, request.lines)
    .flatMap((row) => row.cells)
    .map((cell) => {
      const { articleNo, colour, size, qty } = cell;
      const billed = purchase.lines.find((line) => isSamePair(line, cell));
      const available = billed ? pairsOf(billed) - billed.returned : 0;
      if (!billed || qty > available)
        throw refusal('RETURN_QTY_EXCEEDS', { articleNo, colour, size, available, wanted: qty });

      const { free, returned, landingCost, ...line } = billed;
      const upTo = (amount: number, pairs: number) => roundHalfAway((amount * pairs) / pairsOf(billed));
      const share = (amount: number) => upTo(amount, returned + qty) - upTo(amount, returned);
      return {
        ...line,
        qty,
        taxable: share(line.taxable),
        cgst: share(line.cgst),
        sgst: share(line.sgst),
        igst: share(line.igst),
      };
    });
}

function linesWithoutBill(
  shop: ShopContext,
  supplier: Supplier,
  terms: TaxTerms,
  request: DebitNotePreviewRequest,
): TaxedLine[] {
  const { date = shop.today } = request;
  const lines = goodsRows(shop, request.lines).flatMap(({ article, cells }) =>
    cells.map(({ free, ...cell }) => {
      const rate =
        cell.rate ?? rateBehindCost({ ...article, cost: comparedCost(article) }, shop.settings, date, supplier);
      const { id: variantId } = variantOf(shop, cell);
      const gstRateBp = terms.rateOf(article, rate);
      return { ...cell, rate, variantId, hsn: article.hsn, gstRateBp, taxable: cell.qty * rate };
    }),
  );
  return terms.tax(lines);
}

function priceDebitNote(shop: ShopContext, request: DebitNotePreviewRequest) {
  const { date = shop.today } = request;
  const purchase = request.purchaseId ? purchases.get(shop, request.purchaseId) : undefined;
  const supplierId = purchase?.supplierId ?? request.supplierId;
  if (!supplierId) throw refusal('SUPPLIER_REQUIRED');
  if (purchase && date < purchase.date) throw refusal('DEBIT_NOTE_DATE_INVALID');
  const supplier = suppliers.get(shop, supplierId);
  const terms = taxTerms(shop, supplier, date);
  const lines = purchase ? linesAgainstBill(shop, purchase, request) : linesWithoutBill(shop, supplier, terms, request);
  if (lines.length === 0) throw refusal('RETURN_EMPTY');
  for (const line of lines) refuseConsignedPairs(shop, line);
  const { total, ...taxes } = addUpTaxed(lines);
  // The last pairs that were paid for take the bill's round-off with them, so that a bill gone back whole comes to nothing.
  const isLast = purchase && purchase.returnedAmount + total === purchase.taxable + gstOf(purchase);
  const roundOff = isLast ? purchase.roundOff : 0;
  const amounts = { ...taxes, roundOff, total: total + roundOff };
  return { date, purchase, supplier, lines, amounts, gstInCost: (purchase ?? terms).gstInCost };
}

export function previewDebitNote(shop: ShopContext, request: DebitNotePreviewRequest): DebitNotePreview {
  const { supplier, amounts } = priceDebitNote(shop, request);
  const { taxable, roundOff, total } = amounts;
  const balanceBefore = supplierBalance(shop, supplier.id);
  return {
    taxable,
    gst: gstOf(amounts),
    roundOff,
    total: ifCostSeen(shop, total),
    ledger: { balanceBefore, balanceAfter: balanceBefore - total },
  };
}

function markReturned(shop: ShopContext, purchase: StoredPurchase, note: StoredDebitNote): void {
  const sentBack = (variantId: string) => note.lines.find((line) => line.variantId === variantId)?.qty ?? 0;
  purchases.update(shop, purchase.id, {
    lines: purchase.lines.map((line) => ({ ...line, returned: line.returned + sentBack(line.variantId) })),
    returnedPairs: purchase.returnedPairs + note.pairs,
    returnedAmount: purchase.returnedAmount + note.total,
  });
}

export function postDebitNote(shop: ShopContext, request: SaveDebitNoteRequest): DebitNoteDetailView {
  const { id, bucket = 'GOOD', reason = null } = request;
  const { date, purchase, supplier, lines, amounts, gstInCost } = priceDebitNote(shop, request);
  if (date > shop.today) throw refusal('DATE_IN_FUTURE');
  const note = debitNotes.insert(shop, {
    id,
    number: takeNumber(shop, 'DN', { date }).number,
    date,
    taxDate: taxDateOf(shop, date, purchase?.taxDate),
    supplierWas: purchase?.supplierWas,
    purchaseId: purchase?.id ?? null,
    purchaseNumber: purchase?.number ?? null,
    billNo: purchase?.billNo ?? null,
    supplierId: supplier.id,
    supplierName: supplier.name,
    reason,
    pairs: sumOf(lines, (line) => line.qty),
    staffName: shop.staff.name,
    ...amounts,
    gstInCost,
    locationId: purchase?.locationId ?? request.locationId ?? defaultLocation(shop).id,
    bucket,
    lines,
  });

  const { number, pairs, total, locationId } = note;
  const source = { refType: 'purchase_return', refId: id, refNo: number, date, note: reason };
  if (purchase) markReturned(shop, purchase, note);
  const valued = lines.map((line) => ({ ...line, value: line.taxable + (gstInCost ? gstOf(line) : 0) }));
  giveBack(shop, valued, purchase);
  for (const { value, ...line } of valued) {
    const cost = roundHalfAway(value / line.qty);
    const change = { ...line, type: 'PURCHASE_RETURN', locationId, cost } as const;
    // A note against a bill names no location, and the bill's pairs may have been moved since.
    if (purchase) takeOut(shop, source, change, [bucket]);
    else moveStock(shop, source, [{ ...change, bucket, qty: -line.qty }]);
  }
  const against = purchase && { noteCode: 'AGAINST_PURCHASE' as const, noteParams: { number: purchase.number } };
  supplierLedger.post(
    shop,
    { ...source, ...against },
    { partyId: supplier.id, account: 'MONEY', type: 'PURCHASE_RETURN', amount: -total },
  );
  settleClaimsSentWith(shop, id, supplier.id);

  audit(
    shop,
    'PURCHASE_RETURN',
    { number, supplier: supplier.name, pairs, total, refNo: note.purchaseNumber },
    { entity: 'purchase_return', entityId: id },
  );
  shop.emit('purchase.returned');
  return debitNoteView(shop, id);
}

export function debitNoteRow(
  shop: ShopContext,
  { lines, bucket, locationId, gstInCost, belowCost, taxDate, supplierWas, total, ...note }: StoredDebitNote,
): DebitNote {
  const heads = underHeads(shop, supplierOn({ supplierWas }, suppliers.get(shop, note.supplierId)), gstOf(note));
  return { ...note, ...heads, total: ifCostSeen(shop, total) };
}

export function debitNoteView(shop: ShopContext, id: string): DebitNoteDetailView {
  const note = debitNotes.get(shop, id);
  const supplier = supplierOn(note, suppliers.get(shop, note.supplierId));
  const { name, address, city, phone, gstin } = supplier;
  return {
    return: debitNoteRow(shop, note),
    groups: groupLines(shop, note.lines, (lines) => ({ taxable: sumOf(lines, (line) => line.taxable) })),
    lines: note.lines.map(({ qty }) => ({ bucket: note.bucket, qty })),
    supplier: { name, address, city, phone, gstin },
    gstReversal: isInputCredit(supplier, note.gstInCost) ? { gst: gstOf(note) } : null,
  };
}
