/*
 * Holds the starting state for settling a claim and turns it into a request once it is complete.
 * Both steps work from the same few facts of the claim. A null result means that something is
 * still missing, so one call can serve as the validity test and as the payload.
 */
import type { Claim, ResolveClaimRequest } from '@mirvo/domain/api/claims.ts';
import type { ClaimResolution } from '@mirvo/domain/claims.ts';
import { istDatePlusDays } from '@mirvo/domain/dates.ts';
import type { ChosenPair } from '#topics/footwear/PairPicker.tsx';
import { cleanPaymentRows, openingPaymentRows, sumPayments, type PaymentRow } from '#topics/payments/paymentRows.ts';
import { repairServicesPayload, type ServiceRow } from '#topics/repair/serviceRows.ts';
import { unlessBlank } from '#ui/typedText.ts';

export interface ResolutionDraft {
  resolution: ClaimResolution | null;
  note: string;
  takePair: boolean;
  /**
   * Null means no other pair was picked; the claim's own variant is then enough for REPLACE, and
   * no replacementVariantId is sent.
   */
  replacement: Omit<ChosenPair, 'stock'> | null;
  amount: number | null;
  refund: PaymentRow[];
  services: ServiceRow[];
  promisedDate: string;
}

type Facts = Pick<Claim, 'variantId' | 'customerId' | 'price'>;

export const openingDraft = ({ price }: Facts): ResolutionDraft => ({
  resolution: null,
  note: '',
  takePair: true,
  replacement: null,
  amount: price ?? null,
  refund: openingPaymentRows(price),
  services: [],
  promisedDate: istDatePlusDays(3),
});

/** Nothing until the chosen way of settling has all that it needs. */
export function resolveRequestOf({ variantId, customerId }: Facts, draft: ResolutionDraft): ResolveClaimRequest | null {
  const { resolution, takePair, replacement, amount, refund } = draft;
  if (!resolution) return null;
  const note = unlessBlank(draft.note);
  // All five entries are worked out, but only the one for the chosen way is read, and a falsy one
  // means incomplete. An amount of 0 blocks CREDIT, as rows adding up to 0 block REFUND. REJECTED
  // needs just a note, since an empty object is truthy.
  const fields = {
    REPLACE: (replacement ?? variantId) && { replacementVariantId: replacement?.variantId, takePair },
    REPAIR: customerId && {
      services: repairServicesPayload(draft.services, true),
      promisedDate: unlessBlank(draft.promisedDate),
    },
    CREDIT: customerId && amount && { amount, takePair },
    REFUND: sumPayments(refund) > 0 && { refund: cleanPaymentRows(refund), takePair },
    REJECTED: note && {},
  }[resolution];
  return fields ? { resolution, note, ...fields } : null;
}
