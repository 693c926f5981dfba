/*
 * Builds the request for a template message that tells a customer how a claim stands. It only
 * shapes data and sends nothing: the caller passes the claim and the shop text, and gets back the
 * recipient, a reference to the claim and the template's parameters.
 */
import type { Claim } from '@mirvo/domain/api/claims.ts';
import type { MessageSendRequest } from '@mirvo/domain/api/messages.ts';
import type { ClaimNews, ClaimResolution } from '@mirvo/domain/claims.ts';
import { shownSize } from '@mirvo/domain/footwear.ts';

/**
 * CREDIT and REFUND share one news value, so the message does not tell them apart.
 */
const NEWS_OF_RESOLUTION: Record<ClaimResolution, ClaimNews> = {
  REPLACE: 'REPLACED',
  REPAIR: 'REPAIRED',
  CREDIT: 'CREDITED',
  REFUND: 'CREDITED',
  REJECTED: 'REJECTED',
};

export function claimUpdateMessage(claim: Claim, shop: string): MessageSendRequest {
  const { id, number, customerId, customerPhone, customerName, customerStatus, resolution } = claim;
  // Used only while nothing is settled: a REJECTED customer status comes first, then the
  // resolution, then this.
  const unsettled: ClaimNews = claim.supplierStatus === 'SENT' ? 'SENT_TO_SUPPLIER' : 'RECEIVED';
  return {
    template: 'CLAIM_UPDATE',
    ...(customerId ? { customerId } : { to: customerPhone }),
    refType: 'claim',
    refId: id,
    params: {
      name: customerName ?? '',
      shop,
      number,
      item: [claim.articleNo, claim.articleName, claim.colour, shownSize(claim.size)].filter(Boolean).join(' '),
      status: customerStatus === 'REJECTED' ? customerStatus : resolution ? NEWS_OF_RESOLUTION[resolution] : unsettled,
    },
  };
}
