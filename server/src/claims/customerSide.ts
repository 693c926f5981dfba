import { randomUUID } from 'node:crypto';
import type { ClaimDecision } from '@mirvo/domain/api/claims.ts';
import { newRepairRequest } from '@mirvo/domain/api/repair.ts';
import type { ClaimResolution } from '@mirvo/domain/claims.ts';
import { shownSize } from '@mirvo/domain/footwear.ts';
import { getPair, mrpOf, type Pair } from '#articles/pairs.ts';
import { audit } from '#core/audit.ts';
import { bookPayments, totalOf } from '#core/dayBook.ts';
import { customerLedger } from '#core/ledgers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockAt } from '#core/stockJournal.ts';
import { creditClaim } from '#exchange/creditClaim.ts';
import type { StoredCreditNote } from '#exchange/records.ts';
import { exchangeWindow, lineToTakeBack } from '#exchange/returnableBills.ts';
import { repairJobs } from '#repair/records.ts';
import { takeRepairJob } from '#repair/takeJob.ts';
import { invoiceLines, invoices } from '#sales/records.ts';
import { moveClaimPair, placeOfPair } from './claimStock.ts';
import { claims, claimSource, type StoredClaim } from './records.ts';

/** What the claim keeps about its settlement. Credit or money for a pair of the catalogue has a note of its own. */
type Outcome = Partial<StoredClaim> & { creditNote?: StoredCreditNote };
type Settle = (shop: ShopContext, claim: StoredClaim, decision: ClaimDecision) => Outcome;

/** As at the exchange desk: money handed out, and what no bill vouches for, need the owner's leave. */
function requireLeave(
  shop: ShopContext,
  { number, articleNo }: Pick<StoredClaim, 'number' | 'articleNo'>,
  amount: number,
): void {
  if (!shop.can('claims', 'approve')) shop.requireApproval('RETURN', { amount, number, articleNo });
}

/** As at the exchange desk, for a pair that neither its exchange time nor its warranty covered when it was brought in. */
function requireCover(shop: ShopContext, claim: StoredClaim, amount: number): void {
  const { date, warrantyUntil, number, articleNo } = claim;
  const invoice = invoices.find(shop, claim.invoiceId);
  // Without a bill the owner is asked for leave to give anything at all.
  if (!invoice || shop.special('exchangeAfterWindow')) return;
  const { days, lastDay } = exchangeWindow(shop, invoice);
  const isCovered = (days > 0 && date <= lastDay) || (warrantyUntil !== null && date <= warrantyUntil);
  if (!isCovered) shop.requireApproval('EXCHANGE_WINDOW', { amount, number, articleNo });
}

/** Somebody who keeps the pair as well gets more than it was worth. */
const comesBack = ({ supplierStatus }: StoredClaim, takePair: boolean) => takePair || supplierStatus !== 'NOT_SENT';

/**
 * A bill vouches for one replacement of each of its pairs, by the same article or by one that is no dearer, unless money
 * has made up for the fault already.
 */
function isVouchedFor(shop: ShopContext, claim: StoredClaim, { article, variant }: Pair): boolean {
  const line = invoiceLines.find(shop, claim.invoiceLineId);
  if (!line) return false;
  const madeGood = claims
    .list(shop, { where: { invoiceLineId: line.id, resolution: { in: ['REPLACE', 'CREDIT', 'REFUND'] } } })
    .filter(({ resolution, supplierStatus }) => resolution === 'REPLACE' || supplierStatus === 'NA');
  const price = mrpOf(article, variant.size);
  const allowed = article.id === claim.articleId && claim.size ? mrpOf(article, claim.size) : line.unitPrice;
  // A new article may have no MRP yet, which does not make it a cheap one.
  return madeGood.length + line.returnedQty < line.qty && price > 0 && price <= allowed;
}

const replace: Settle = (shop, claim, decision) => {
  const variantId = decision.replacementVariantId ?? claim.variantId;
  if (!variantId) throw refusal('CLAIM_REPLACEMENT_REQUIRED');
  const pair = getPair(shop, variantId);
  const { article, variant } = pair;
  if (!isVouchedFor(shop, claim, pair) || !comesBack(claim, decision.takePair))
    requireLeave(shop, { number: claim.number, articleNo: article.articleNo }, mrpOf(article, variant.size));
  requireCover(shop, claim, mrpOf(article, variant.size));
  moveClaimPair(shop, claim, 'replacementOut', { variantId });
  return {
    replacementVariantId: variantId,
    replacementLabel: [`${article.articleNo} ${article.name}`, variant.colour, shownSize(variant.size)]
      .filter(Boolean)
      .join(' · '),
  };
};

const credit: Settle = (shop, claim, { amount, takePair }) => {
  const { customerId, number } = claim;
  if (!customerId) throw refusal('CUSTOMER_REQUIRED');
  if (amount === 0) throw refusal('AMOUNT_INVALID');
  if (!claim.invoiceId || !comesBack(claim, takePair)) requireLeave(shop, claim, amount);
  requireCover(shop, claim, amount);
  if (claim.variantId)
    return { settledAmount: amount, creditNote: creditClaim(shop, claim, { amount, refund: [], takePair }) };
  const source = { ...claimSource(claim), noteCode: 'CLAIM_CREDIT', noteParams: { number } } as const;
  customerLedger.post(shop, source, { partyId: customerId, account: 'CREDIT_NOTE', type: 'CN_ISSUED', amount });
  return { settledAmount: amount };
};

const refund: Settle = (shop, claim, { refund: payments, takePair }) => {
  if (!shop.settings.refundAllowed) throw refusal('REFUND_NOT_ALLOWED');
  const { customerId, customerName: partyName } = claim;
  const amount = totalOf(payments);
  if (amount === 0) throw refusal('AMOUNT_INVALID');
  requireLeave(shop, claim, amount);
  requireCover(shop, claim, amount);
  if (claim.variantId)
    return { settledAmount: amount, creditNote: creditClaim(shop, claim, { amount: 0, refund: payments, takePair }) };
  bookPayments(shop, claimSource(claim), { direction: 'OUT', category: 'REFUND', payments, partyName, customerId });
  return { settledAmount: amount };
};

/** With the repair line off the decision is only noted. */
const repair: Settle = (shop, claim, { repairJobId, services, promisedDate }) => {
  const { id: claimId, customerId, brand, colour, size, photos, description } = claim;
  if (repairJobId) {
    const job = repairJobs.get(shop, repairJobId);
    if (job.claimId !== claimId) throw refusal('NOT_FOUND', { what: 'repair' });
    return { repairJobId, repairJobNo: job.number };
  }
  if (!customerId) throw refusal('CUSTOMER_REQUIRED');
  if (!shop.settings.lines.repair) return {};
  const pair = { brand: brand?.slice(0, 60), colour, size, photos, conditionNotes: description?.slice(0, 300) };
  const job = takeRepairJob(
    shop,
    newRepairRequest.parse({ id: randomUUID(), claimId, customerId, services, promisedDate, ...pair }),
  );
  return { repairJobId: job.id, repairJobNo: job.number };
};

const reject: Settle = (_shop, _claim, { note }) => {
  if (!note) throw refusal('CLAIM_REASON_REQUIRED');
  return { customerStatus: 'REJECTED' };
};

const SETTLEMENTS: Record<ClaimResolution, Settle> = {
  REPLACE: replace,
  REPAIR: repair,
  CREDIT: credit,
  REFUND: refund,
  REJECTED: reject,
};

/** A claim whose customer side is about to be closed. */
function openClaim(shop: ShopContext, id: string): StoredClaim {
  const claim = claims.get(shop, id);
  if (claim.customerStatus !== 'OPEN') throw refusal('CLAIM_CLOSED');
  shop.emit('claim.changed', { id });
  return claim;
}

export function resolveClaim(shop: ShopContext, id: string, decision: ClaimDecision): StoredClaim {
  const claim = openClaim(shop, id);
  const { resolution, note, takePair } = decision;
  const isHere = claim.supplierStatus === 'NOT_SENT';
  const isPaidFor = resolution === 'CREDIT' || resolution === 'REFUND';
  const customerKeepsPair = resolution === 'REPAIR' || resolution === 'REJECTED' || (isPaidFor && isHere && !takePair);
  // Since the claim was taken, its bill may have been cancelled or its pair returned.
  if (claim.invoiceId && (isPaidFor || resolution === 'REPLACE'))
    lineToTakeBack(shop, invoices.get(shop, claim.invoiceId), claim.invoiceLineId, 1);

  const { creditNote, ...outcome } = SETTLEMENTS[resolution](shop, claim, {
    ...decision,
    takePair: !customerKeepsPair,
  });
  // What the supplier refused had gone into seconds, and what came in its place among the good pairs. It may have been sold.
  const { variantId } = claim;
  const place = placeOfPair(shop, claim, claim.supplierSettlement === 'REPLACEMENT' ? 'GOOD' : 'SECONDS');
  if (customerKeepsPair && variantId && place && stockAt(shop, variantId, place.locationId, place.bucket) > 0)
    moveClaimPair(shop, claim, 'backToCustomer', place);
  const pairInStock = isHere && !customerKeepsPair && takePair && claim.variantId !== null;
  if (pairInStock)
    moveClaimPair(shop, { ...claim, resolution }, creditNote ? 'returnIn' : 'defectiveIn', { creditNote });
  const resolved = claims.update(shop, id, {
    customerStatus: 'RESOLVED',
    resolution,
    resolutionNote: note,
    resolvedDate: shop.today,
    pairInStock,
    supplierStatus: isHere && customerKeepsPair ? 'NA' : claim.supplierStatus,
    ...outcome,
  });
  const { number, settledAmount: amount, replacementLabel: replacement, repairJobNo: repairNo } = resolved;
  audit(shop, 'CLAIM_RESOLVE', { number, resolution, amount, replacement, repairNo }, { entityId: id });
  return resolved;
}

export function cancelClaim(shop: ShopContext, id: string, reason: string): StoredClaim {
  const { number, supplierStatus } = openClaim(shop, id);
  if (supplierStatus !== 'NOT_SENT') throw refusal('CLAIM_SUPPLIER_STATUS_INVALID');
  audit(shop, 'CLAIM_CANCEL', { number, reason }, { entityId: id });
  return claims.update(shop, id, {
    customerStatus: 'CANCELLED',
    supplierStatus: 'NA',
    resolutionNote: reason,
    resolvedDate: shop.today,
  });
}
