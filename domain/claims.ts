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
export type ClaimCustomerStatus = 'OPEN' | 'RESOLVED' | 'REJECTED' | 'CANCELLED';
export type ClaimSupplierStatus = 'NA' | 'NOT_SENT' | 'SENT' | 'ACCEPTED' | 'REJECTED';

export interface ClaimWarranty {
  /** UNKNOWN when the date of the pair's bill is not known. */
  status?: 'IN' | 'OUT' | 'NONE' | 'UNKNOWN';
  /** Below zero once the warranty is over. */
  daysLeft?: number | null;
}
