/** How a claim is settled with the customer, in the order they are offered. */
export const CLAIM_RESOLUTIONS = ['REPLACE', 'REPAIR', 'CREDIT', 'REFUND', 'REJECTED'] as const;
export type ClaimResolution = (typeof CLAIM_RESOLUTIONS)[number];

export const CLAIM_DEFECTS = [
  'SOLE_DETACH',
  'STITCHING',
  'COLOUR_FADE',
  'STRAP_BROKEN',
  'SIZE_ISSUE',
  'OTHER',
] as const;
export type ClaimDefect = (typeof CLAIM_DEFECTS)[number];

/** A claim is settled twice, apart from each other: with the customer, and with the pair's supplier. */
export const CLAIM_CUSTOMER_STATUSES = ['OPEN', 'RESOLVED', 'REJECTED', 'CANCELLED'] as const;
export type ClaimCustomerStatus = (typeof CLAIM_CUSTOMER_STATUSES)[number];
export type ClaimSupplierStatus = 'NA' | 'NOT_SENT' | 'SENT' | 'ACCEPTED' | 'REJECTED';

export const SUPPLIER_SETTLEMENTS = ['CREDIT', 'REPLACEMENT'] as const;
export type SupplierSettlement = (typeof SUPPLIER_SETTLEMENTS)[number];

/** What becomes of a pair that its supplier refused. */
export const CLAIM_DISPOSALS = ['WRITE_OFF', 'SECONDS'] as const;
export type ClaimDisposal = (typeof CLAIM_DISPOSALS)[number];

/** Where a claim stands, as its customer is told. The server words it in the message's language. */
export type ClaimNews = 'RECEIVED' | 'SENT_TO_SUPPLIER' | 'REPLACED' | 'REPAIRED' | 'CREDITED' | 'REJECTED';

export interface ClaimWarranty {
  /** UNKNOWN when the date of the pair's bill is not known. */
  status?: 'IN' | 'OUT' | 'NONE' | 'UNKNOWN';
  /** Below zero once the warranty is over. */
  daysLeft?: number | null;
}
