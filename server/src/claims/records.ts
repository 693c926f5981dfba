import type { Claim, ClaimBatch, ClaimBatchView } from '@mirvo/domain/api/claims.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { collection } from '#core/collection.ts';
import type { JournalSource } from '#core/journal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stockMoves } from '#core/stockJournal.ts';

/** Its ages are worked out when it is read. */
export interface StoredClaim extends Omit<Claim, 'ageDays' | 'supplierDays'> {
  invoiceId: string | null;
  invoiceLineId: string | null;
  replacementVariantId?: string;
  /** The exchange desk's credit note, or the cancelled bill, with which the pair came into stock. */
  cameBackWith?: string | null;
  /** The pair had been written off, or counted as missing, before it went to its supplier. */
  wasLost?: boolean;
}

export type StoredClaimBatch = ClaimBatch & ClaimBatchView['batch'] & { supplierId: string };

export const claims = collection<StoredClaim>('claims', {
  what: 'claim',
  indexes: ['date', 'customerStatus', 'supplierStatus', 'customerId', 'invoiceLineId'],
});

export const claimBatches = collection<StoredClaimBatch>('claimBatches', { what: 'claimBatch' });

export const claimSource = ({ id, number }: StoredClaim): JournalSource => ({
  refType: 'claim',
  refId: id,
  refNo: number,
});

/** Credit or money for pairs that are in no catalogue. There is no sale to take back, so it is a cost by itself. */
export const claimsOutsideBooks = (shop: ShopContext, { from, to }: DateRange) =>
  claims
    .list(shop, {
      where: { variantId: null, resolution: { in: ['CREDIT', 'REFUND'] }, resolvedDate: { from, to } },
    })
    .map(({ number, customerName, resolvedDate, date, settledAmount }) => ({
      number,
      customerName,
      date: resolvedDate ?? date,
      amount: settledAmount ?? 0,
    }));

/** What suppliers gave for such pairs. */
export const creditsOutsideBooks = (shop: ShopContext, { from, to }: DateRange) =>
  claims
    .list(shop, {
      where: {
        variantId: null,
        resolution: { in: ['CREDIT', 'REFUND'] },
        supplierSettlement: 'CREDIT',
        supplierSettledDate: { from, to },
      },
    })
    .map(({ supplierSettledDate, date, supplierCreditAmount }) => ({
      date: supplierSettledDate ?? date,
      amount: 0 - (supplierCreditAmount ?? 0),
    }));

/** What left the shop for good. A pair that was given in place of another may have cost more or less than that. */
export const costOf = (shop: ShopContext, { id, resolution, cost }: StoredClaim) =>
  (resolution === 'REPLACE'
    ? stockMoves.first(shop, { where: { refId: id, type: 'CLAIM_OUT', bucket: 'GOOD' } })?.cost
    : cost) ?? 0;

/**
 * What the shop lost on a pair that it made good to its customer: its supplier refused it or paid for only a part. One that
 * was replaced and not taken in is lost, too, until its supplier is asked for it. What had been written off before that, or
 * was counted as missing, is not lost a second time.
 */
function lossOn(shop: ShopContext, claim: StoredClaim): number {
  const { variantId, resolution, supplierStatus, pairInStock, disposal, supplierCreditAmount, wasLost } = claim;
  if (variantId === null && resolution !== 'REPLACE') return 0;
  const isUnpaid =
    supplierStatus === 'NOT_SENT'
      ? resolution === 'REPLACE' && !pairInStock
      : disposal === 'WRITE_OFF' || (disposal && variantId === null) || supplierCreditAmount;
  const cost = costOf(shop, claim);
  return (isUnpaid && cost ? cost - (supplierCreditAmount ?? 0) : 0) - (wasLost ? cost : 0);
}

export const unpaidPairs = (shop: ShopContext, { from, to }: DateRange) =>
  claims
    .list(shop, {
      where: {
        supplierStatus: { in: ['ACCEPTED', 'REJECTED', 'NOT_SENT'] },
        resolution: { in: ['REPLACE', 'CREDIT', 'REFUND'] },
      },
    })
    .map((claim) => ({
      date: [claim.date, claim.resolvedDate ?? '', claim.supplierSettledDate ?? ''].toSorted().at(-1) ?? claim.date,
      amount: lossOn(shop, claim),
    }))
    .filter(({ date, amount }) => from <= date && date <= to && amount !== 0);
