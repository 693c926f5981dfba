import type { Claim, ClaimBatch } from '@mirvo/domain/api/claims.ts';
import { collection } from '#core/collection.ts';
import type { JournalSource } from '#core/journal.ts';

/** Its ages are worked out when it is read. */
export type StoredClaim = Omit<Claim, 'ageDays' | 'supplierDays'> & { replacementVariantId?: string };

export const claims = collection<StoredClaim>('claims', {
  what: 'claim',
  indexes: ['date', 'customerStatus', 'supplierStatus', 'customerId', 'invoiceLineId'],
});

export const claimBatches = collection<ClaimBatch>('claimBatches', { what: 'claimBatch' });

export const claimSource = ({ id, number }: StoredClaim): JournalSource => ({
  refType: 'claim',
  refId: id,
  refNo: number,
});
