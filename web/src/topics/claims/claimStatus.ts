/*
 * Maps claim and warranty states to the colours and words that the chips show.
 */
import type { ClaimCustomerStatus, ClaimSupplierStatus, ClaimWarranty } from '@mirvo/domain/claims.ts';
import type { Translate } from '#platform/messages.ts';
import type { Tone } from '#ui/tones.ts';

/** Cancelled claims have no tab of their own: they are only under ALL. */
export const CLAIM_LIST_TABS = ['OPEN', 'RESOLVED', 'REJECTED', 'ALL'] as const;

/**
 * A status without an entry, such as a cancelled claim, gets the default tone.
 */
const CUSTOMER_TONES: Partial<Record<ClaimCustomerStatus, Tone>> = {
  OPEN: 'warning',
  RESOLVED: 'success',
  REJECTED: 'error',
};

const SUPPLIER_TONES: Partial<Record<ClaimSupplierStatus, Tone>> = {
  NOT_SENT: 'accent',
  SENT: 'warning',
  ACCEPTED: 'success',
  REJECTED: 'error',
};

export function claimStatusTone(status: ClaimCustomerStatus): Tone {
  return CUSTOMER_TONES[status] ?? 'default';
}

export function supplierClaimTone(status: ClaimSupplierStatus): Tone {
  return SUPPLIER_TONES[status] ?? 'default';
}

/**
 * `daysLeft` runs below zero once the warranty is over, so -40 reads as 40 days ago. A missing
 * count reads as 0, and a missing status as unknown.
 */
export function warrantyText(t: Translate, { status, daysLeft }: ClaimWarranty): string {
  if (status === 'IN') return t('claims.warranty.in', { count: daysLeft ?? 0 });
  if (status === 'OUT') return t('claims.warranty.out', { count: Math.abs(daysLeft ?? 0) });
  return t(status === 'NONE' ? 'claims.warranty.none' : 'claims.warranty.unknown');
}
