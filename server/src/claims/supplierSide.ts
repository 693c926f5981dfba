import type { acceptClaimRequest, RejectClaimRequest, sendClaimsRequest } from '@mirvo/domain/api/claims.ts';
import type { z } from 'zod';
import { pick } from '#core/answers.ts';
import { audit } from '#core/audit.ts';
import { supplierLedger } from '#core/ledgers.ts';
import { takeNumber } from '#core/numbering.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockAt, stockLevels, stockMoves } from '#core/stockJournal.ts';
import { suppliers } from '#suppliers/records.ts';
import { moveClaimPair, placeOfPair, type StockPlace } from './claimStock.ts';
import { supplierStatusOf, valueOfClaims } from './claimViews.ts';
import { claimBatches, claims, claimSource, type StoredClaim, type StoredClaimBatch } from './records.ts';

/** A claim whose supplier side is about to move on from this status. */
function claimAt(shop: ShopContext, id: string, status: 'NOT_SENT' | 'SENT'): StoredClaim {
  const claim = claims.get(shop, id);
  if (supplierStatusOf(shop, claim) !== status) throw refusal('CLAIM_SUPPLIER_STATUS_INVALID');
  shop.emit('claim.changed', { id });
  return claim;
}

/** Where the books have the pair that came in with the claim, at the exchange desk or with its cancelled bill. */
function placeInStock(shop: ShopContext, claim: StoredClaim): StockPlace | null {
  const { pairInStock, cameBackWith: refId, variantId } = claim;
  if (!refId || !variantId) return pairInStock ? placeOfPair(shop, claim, 'DAMAGED') : null;
  const move = stockMoves.first(shop, { where: { refId, variantId, qty: { above: 0 } }, newestFirst: true });
  return move ? pick(move, ['bucket', 'locationId']) : null;
}

/**
 * The place from which a pair can be taken that came in at the given one. Staff may have put it among the good pairs
 * since; if it was counted as missing or written off, it has left the books already, which must not keep it from being
 * sent. The move that emptied its place tells.
 */
function stillInStock(shop: ShopContext, variantId: string, place: StockPlace): StockPlace | undefined {
  const { bucket, locationId } = place;
  if (stockAt(shop, variantId, locationId, bucket) > 0) return place;
  const latest = { newestFirst: true } as const;
  const emptied = stockMoves.first(shop, { where: { variantId, ...place }, ...latest });
  if (emptied?.refType !== 'rebucket') return undefined;
  const into = stockMoves.first(shop, { where: { refId: emptied.refId, bucket: { not: bucket } }, ...latest });
  return into && stockAt(shop, variantId, locationId, into.bucket) > 0 ? into : undefined;
}

export function sendClaims(shop: ShopContext, request: z.output<typeof sendClaimsRequest>): StoredClaimBatch {
  const { courier, lrNo, note } = request;
  const chosen = [...new Set(request.claimIds)].map((id) => claimAt(shop, id, 'NOT_SENT'));
  if (chosen.length === 0) throw refusal('CLAIM_NONE_SELECTED');
  const supplierId = request.supplierId ?? chosen[0]?.supplierId;
  if (!supplierId) throw refusal('SUPPLIER_REQUIRED');
  const stray = chosen.find((claim) => claim.supplierId && claim.supplierId !== supplierId);
  if (stray) throw refusal('CLAIM_SUPPLIER_MISMATCH', { number: stray.number });

  const sending = { supplierId, supplierName: suppliers.get(shop, supplierId).name, courier, lrNo };
  const { number } = takeNumber(shop, 'SC');
  const pairs = chosen.length;
  const batch = claimBatches.add(shop, {
    ...sending,
    number,
    date: shop.today,
    note,
    pairs,
    value: valueOfClaims(chosen),
  });
  for (const claim of chosen) {
    const place = placeInStock(shop, claim);
    const from = place && claim.variantId && stillInStock(shop, claim.variantId, place);
    const sent = claims.update(shop, claim.id, {
      ...sending,
      supplierStatus: 'SENT',
      supplierSentDate: shop.today,
      batchId: batch.id,
      batchNo: number,
      pairInStock: false,
      wasLost: place !== null && !from,
    });
    if (from) moveClaimPair(shop, sent, 'toSupplier', { bucket: from.bucket, locationId: from.locationId });
  }
  const told = { number, supplier: sending.supplierName, pairs, claims: chosen.map((claim) => claim.number) };
  audit(shop, 'CLAIM_SEND', told, { entityId: batch.id });
  return batch;
}

/**
 * A paper with which pairs went back to their supplier names no claims. Where it leaves fewer damaged pairs than claims
 * wait with, theirs were among them, and the supplier is not asked for those again.
 */
export function settleClaimsSentWith(shop: ShopContext, paperId: string, supplierId: string): void {
  const supplierName = suppliers.get(shop, supplierId).name;
  const gone = stockMoves.list(shop, { where: { refId: paperId, bucket: 'DAMAGED' } });
  for (const { variantId, qty, date, refNo } of gone) {
    const left = stockLevels.sum(shop, 'DAMAGED', { where: { variantId } });
    const waiting = claims
      .list(shop, { where: { variantId, supplierStatus: 'NOT_SENT' }, newestFirst: true })
      .filter((claim) => placeInStock(shop, claim)?.bucket === 'DAMAGED');
    for (const { id } of waiting.slice(left).slice(0, -qty)) {
      claims.update(shop, id, {
        supplierId,
        supplierName,
        supplierStatus: 'ACCEPTED',
        supplierSentDate: date,
        batchNo: refNo,
        pairInStock: false,
        supplierSettlement: 'CREDIT',
        supplierSettledDate: date,
      });
      shop.emit('claim.changed', { id });
    }
  }
}

/** A credit comes off what the shop owes the supplier; a replacement comes into stock. */
export function acceptClaim(shop: ShopContext, id: string, request: z.output<typeof acceptClaimRequest>): StoredClaim {
  const claim = claimAt(shop, id, 'SENT');
  const { number, supplierId, supplierName: supplier, batchNo } = claim;
  const { mode, creditNoteNo, note } = request;
  const amount = mode === 'CREDIT' ? (request.creditAmount ?? claim.cost ?? null) : null;
  if (mode === 'CREDIT' && !amount) throw refusal('AMOUNT_INVALID');
  if (mode === 'REPLACEMENT') moveClaimPair(shop, claim, 'replacementIn');
  if (amount && supplierId) {
    supplierLedger.post(
      shop,
      { ...claimSource(claim), noteCode: 'CLAIM_SUPPLIER_CREDIT', noteParams: { creditNoteNo, batchNo } },
      { partyId: supplierId, account: 'MONEY', type: 'PURCHASE_RETURN', amount: -amount },
    );
  }
  audit(shop, 'CLAIM_SUPPLIER_ACCEPT', { number, supplier, mode, amount }, { entityId: id });
  return claims.update(shop, id, {
    supplierStatus: 'ACCEPTED',
    supplierSettlement: mode,
    supplierCreditAmount: amount,
    supplierCreditNoteNo: creditNoteNo,
    supplierNote: note,
    supplierSettledDate: shop.today,
  });
}

/** The pair left the stock when it was sent, so writing it off moves nothing more. */
export function refuseClaim(shop: ShopContext, id: string, { reason, disposal }: RejectClaimRequest): StoredClaim {
  const claim = claimAt(shop, id, 'SENT');
  if (disposal === 'SECONDS') moveClaimPair(shop, claim, 'backAsSeconds');
  audit(
    shop,
    'CLAIM_SUPPLIER_REJECT',
    { number: claim.number, supplier: claim.supplierName, reason, disposal },
    { entityId: id },
  );
  return claims.update(shop, id, {
    supplierStatus: 'REJECTED',
    supplierNote: reason,
    supplierSettledDate: shop.today,
    disposal,
  });
}
