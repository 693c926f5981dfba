/*
 * Turns stored claims into the answers of the claims API: one claim, a list, the bill to claim on,
 * what waits with suppliers, and a batch sent to one. Single, listed and pending claims pass
 * through withAges, which counts days up to shop.today and takes the supplier status from
 * supplierStatusOf instead of straight from the record. A batch skips that step and shows its
 * claims as they are stored.
 */
import {
  BATCH_CLAIM_MEMBERS,
  type Claim,
  type ClaimBatchView,
  type ClaimInvoice,
  type ClaimList,
  type claimListQuery,
  type ClaimView,
  type SupplierClaimsPending,
} from '@mirvo/domain/api/claims.ts';
import { daysBetween } from '@mirvo/domain/dates.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { z } from 'zod';
import { articles } from '#articles/records.ts';
import { pick } from '#core/answers.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';
import { customers } from '#customers/records.ts';
import { findBills, returnableBill } from '#exchange/returnableBills.ts';
import { suppliers } from '#suppliers/records.ts';
import { claimBatches, claims, type StoredClaim } from './records.ts';
import { warrantyToday } from './warranty.ts';

/** No supplier answers for a pair that the shop's own karkhana made. Until its claim is settled, one may still be named. */
export function supplierStatusOf(shop: ShopContext, claim: StoredClaim): Claim['supplierStatus'] {
  const { articleId, supplierId, supplierStatus, customerStatus } = claim;
  // NA is worked out at each read and not stored here. A claim that was sent, is still open, names
  // a supplier or has no article keeps its stored status, without the two lookups below.
  if (supplierStatus !== 'NOT_SENT' || customerStatus === 'OPEN' || supplierId || !articleId) return supplierStatus;
  // Both halves are needed: an article may simply lack a supplier, and only a PRODUCTION move
  // shows that it was made here. An article that is not found counts as having no supplier.
  const isOwnMake =
    !articles.find(shop, articleId)?.supplierId && stockMoves.first(shop, { where: { articleId, type: 'PRODUCTION' } });
  return isOwnMake ? 'NA' : supplierStatus;
}

function withAges(shop: ShopContext, stored: StoredClaim): Claim {
  const { today } = shop;
  // Naming these members keeps them out of the answer, as everything else in the record is spread
  // into it. A new member that is for the server alone has to be added here.
  const { invoiceId, invoiceLineId, replacementVariantId, cameBackWith, wasLost, ...claim } = stored;
  const supplierDays = claim.supplierSentDate ? daysBetween(claim.supplierSentDate, today) : null;
  return {
    ...claim,
    // A pair that never had a warranty has not outlived it.
    outOfWarranty: claim.outOfWarranty && claim.warrantyUntil !== null,
    supplierStatus: supplierStatusOf(shop, stored),
    ageDays: daysBetween(claim.date, today),
    supplierDays,
  };
}

export function claimView(shop: ShopContext, claim: StoredClaim): ClaimView {
  const phone = customers.find(shop, claim.customerId)?.mobile ?? claim.customerPhone;
  const now = warrantyToday(shop, claim);
  // A warranty that ran out while the claim waited covers the pair all the same.
  const warranty = now.status === 'OUT' && !claim.outOfWarranty ? ({ status: 'IN', daysLeft: 0 } as const) : now;
  return { claim: withAges(shop, claim), phone, warranty };
}

export function listClaims(shop: ShopContext, query: z.output<typeof claimListQuery>): ClaimList {
  const { q, customerStatus, customerId, pageSize } = query;
  // The page is fixed at the first, so a longer list is had by asking for a larger pageSize.
  const { rows, total } = claims.page(shop, {
    where: { customerStatus, customerId },
    search: { text: q ?? undefined, in: ['number', 'customerName', 'customerPhone', 'articleNo', 'articleName'] },
    orderBy: '-date',
    newestFirst: true,
    page: 1,
    limit: pageSize,
  });
  return { rows: rows.map((claim) => withAges(shop, claim)), total };
}

/** By its id, or by as much of its number as no other bill has. */
export function claimInvoice(shop: ShopContext, numberOrId: string): ClaimInvoice {
  // Two matches are enough to tell one bill from several. With none or two, the same text is tried
  // as an id, so an ambiguous number ends like an unknown one.
  const [only, another] = findBills(shop, { number: numberOrId, code: null, mobile: null, limit: 2 });
  const { invoice, lines } = only && !another ? only : returnableBill(shop, numberOrId);
  const { id, number, date, status, customer } = invoice;
  if (status === 'CANCELLED') throw refusal('INVOICE_CANCELLED', { number });
  return {
    id,
    number,
    date,
    customerName: customer?.name ?? null,
    customerPhone: customer?.phone ?? null,
    lines: lines.map(({ lineId, articleNo, name, colour, size, paidPerPair, returnable, warranty }) => ({
      invoiceLineId: lineId,
      articleNo,
      name,
      colour,
      size,
      price: paidPerPair,
      returnable,
      warranty: warrantyToday(shop, { billDate: date, warrantyUntil: warranty.till ?? null }),
    })),
  };
}

/**
 * A claim without a cost counts as 0, so costs of 500_00 and null add up to 500_00.
 */
export const valueOfClaims = (rows: readonly Pick<Claim, 'cost'>[]): number => sumOf(rows, (claim) => claim.cost ?? 0);

/** The supplier who has kept the shop waiting longest comes first. */
export function pendingWithSuppliers(shop: ShopContext, onlySupplierId?: string): SupplierClaimsPending {
  // The status is filtered twice because the query sees only the stored one: own-made pairs are
  // stored as NOT_SENT and become NA in withAges.
  const pending = claims
    .list(shop, {
      where: { supplierId: onlySupplierId, supplierStatus: { in: ['NOT_SENT', 'SENT'] } },
      orderBy: 'date',
    })
    .map((claim) => withAges(shop, claim))
    .filter((claim) => claim.supplierStatus !== 'NA');
  // Grouping keeps the order by date, so own[0] is a supplier's oldest claim and the groups need
  // no sorting. Claims of A, B and A again, 9, 5 and 2 days old, give A first with oldestDays 9.
  return {
    pairs: pending.length,
    value: valueOfClaims(pending),
    suppliers: [...Map.groupBy(pending, (claim) => claim.supplierId)].map(([supplierId, own]) => ({
      supplierId,
      supplierName: suppliers.find(shop, supplierId)?.name ?? null,
      pairs: own.length,
      value: valueOfClaims(own),
      oldestDays: own[0]?.ageDays ?? null,
      sent: own.filter((claim) => claim.supplierStatus === 'SENT').length,
      claims: own,
    })),
  };
}

export function claimBatchView(shop: ShopContext, id: string): ClaimBatchView {
  const batch = claimBatches.get(shop, id);
  const { name, phone, gstin, address } = suppliers.get(shop, batch.supplierId);
  const sent = claims.list(shop, { where: { batchId: id } });
  return {
    // Without a single cost there is no sum to ask the supplier for.
    batch: { ...pick(batch, ['number', 'date', 'courier', 'lrNo', 'note', 'pairs']), value: batch.value || null },
    supplier: { name, phone, gstin, address },
    claims: sent.map((claim) => pick(claim, BATCH_CLAIM_MEMBERS)),
  };
}
