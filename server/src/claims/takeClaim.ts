/*
 * Takes a customer's complaint about a pair and stores it as a claim that is open on both the
 * customer's and the supplier's side. The sale is established first, from the bill or from the
 * customer's word, then the catalogue's details are laid under it. Everything the later settlement
 * reads, such as price, cost, warranty end and bill line, is fixed here.
 */
import type { NewClaim } from '@mirvo/domain/api/claims.ts';
import { roundHalfAway } from '@mirvo/domain/gst.ts';
import { getPair } from '#articles/pairs.ts';
import { audit } from '#core/audit.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { customers } from '#customers/records.ts';
import { worthOf } from '#exchange/creditClaim.ts';
import { lineToTakeBack } from '#exchange/returnableBills.ts';
import { brands } from '#masters/records.ts';
import { invoices } from '#sales/records.ts';
import { suppliers } from '#suppliers/records.ts';
import { requireUploads } from '#uploads/uploads.ts';
import { replacementsAmong } from './heldPairs.ts';
import { claims, type StoredClaim } from './records.ts';
import { coverWithoutBill, warrantyToday } from './warranty.ts';

/** Nothing has been decided on either side yet. */
const UNDECIDED = {
  pairInStock: false,
  customerStatus: 'OPEN',
  resolution: null,
  resolutionNote: null,
  resolvedDate: null,
  replacementLabel: null,
  settledAmount: null,
  repairJobId: null,
  repairJobNo: null,
  supplierStatus: 'NOT_SENT',
  batchId: null,
  batchNo: null,
  supplierSentDate: null,
  courier: null,
  lrNo: null,
  supplierSettlement: null,
  supplierCreditAmount: null,
  supplierCreditNoteNo: null,
  supplierNote: null,
  supplierSettledDate: null,
  disposal: null,
} satisfies Partial<StoredClaim>;

/** Who bought which pair, when and for how much: as the bill says, or else as the customer does. */
function saleOf(shop: ShopContext, request: NewClaim) {
  const { invoiceId, invoiceLineId, customerId, variantId, billDate, price } = request;
  // Without a bill the request is taken at its word. The null line matters later: no bill line
  // vouches for the pair, so replacing or crediting it needs leave.
  if (!invoiceId) {
    // A missing date passes and so does today; only a later day is refused.
    if (billDate && billDate > shop.today) throw refusal('CLAIM_BILL_DATE_INVALID');
    return {
      invoiceLineId: null,
      invoiceNo: null,
      customerId,
      variantId,
      price,
      ...coverWithoutBill(shop, variantId, billDate),
    };
  }
  const invoice = invoices.get(shop, invoiceId);
  const line = lineToTakeBack(shop, invoice, invoiceLineId, 1);
  // Finds out whether the pair now in the customer's hands is one that an earlier claim gave. With
  // one pair billed and one replacement in another size, the billed pair counts as back first, so
  // the replacement is the one claimed. With two billed and one replaced, a billed pair is still
  // next and this stays undefined.
  const [replacement] = replacementsAmong(shop, line, 1);
  // The bill's customer outranks the one in the request. Cost is the line's share per pair, so
  // 1500 for 2 pairs gives 750; for a replacement, or a line without cost, the key is left out so
  // that the catalogue's cost stands.
  return {
    invoiceLineId,
    invoiceNo: invoice.number,
    customerId: invoice.customerId,
    variantId: replacement?.variantId ?? line.variantId,
    ...(line.cost && !replacement && { cost: roundHalfAway(line.cost / line.qty) }),
    price: worthOf(shop, { invoiceId, invoiceLineId }).total,
    billDate: invoice.date,
    warrantyUntil: line.warrantyTill,
  };
}

/**
 * A cost of 0 is stored as null, that is, as not known.
 */
function cataloguePair(shop: ShopContext, variantId: string) {
  const { article, variant } = getPair(shop, variantId);
  return {
    articleId: article.id,
    articleNo: article.articleNo,
    articleName: article.name,
    brand: brands.find(shop, article.brandId)?.name ?? null,
    colour: variant.colour,
    size: variant.size,
    cost: article.cost || null,
  };
}

/** Notes the complaint. The pair is still the customer's, so no stock or money moves until the claim is settled. */
export function takeClaim(shop: ShopContext, request: NewClaim): StoredClaim {
  const sale = saleOf(shop, request);
  // A claim may be taken without a customer, but credit or a new repair job is refused for it
  // later.
  const customer = sale.customerId ? customers.get(shop, sale.customerId) : null;
  // Being out of warranty does not stop the claim; it is only flagged.
  const { status } = warrantyToday(shop, sale);
  requireUploads(shop, request.photos);

  // The order of the spreads decides: the sale's cost and price override the catalogue and the
  // request, and the undecided state comes after them so that no request can preset a settlement.
  // A pair outside the catalogue keeps the brand, colour and size as the request gave them.
  const claim = claims.insert(shop, {
    ...request,
    ...(sale.variantId ? cataloguePair(shop, sale.variantId) : { articleId: null, articleNo: null, cost: null }),
    ...sale,
    ...UNDECIDED,
    number: takeNumber(shop, 'CL').number,
    date: shop.today,
    staffName: shop.staff.name,
    customerName: customer?.name ?? null,
    customerPhone: customer?.mobile ?? null,
    supplierName: request.supplierId && suppliers.get(shop, request.supplierId).name,
    outOfWarranty: status === 'OUT' || status === 'NONE',
  });
  const { id, number, defectType: defect, articleNo, colour, size } = claim;
  audit(shop, 'CLAIM_CREATE', { number, defect, articleNo, colour, size, customer: customer?.name }, { entityId: id });
  shop.emit('claim.changed', { id });
  return claim;
}
